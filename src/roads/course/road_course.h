#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

// A straight or a bend.
struct RoadLeg {
    float straight = 0;           // m; all straights give a little, so that the loop closes
    float bend = 0;               // degrees, positive to the right; those of a road add up to a full turn
    float radius = 0;             // m
    std::optional<float> height;  // m at its end; none: as at its beginning
};

// The middle of a road, as a closed curve through space. Distances are metres along it, and go round.
class RoadCourse {
public:
    static constexpr float kStep = 8;      // between its points
    static constexpr float kLegUnit = 16;  // legs are a multiple of it long,
    static constexpr float kRhythm = 48;   // and the whole of this: dashes and lamps keep their beat across the seam

    RoadCourse() = default;
    explicit RoadCourse(List<RoadLeg> legs);  // throws std::invalid_argument when they make no loop

    struct Place {
        Vector3 position;
        Vector3 forward;  // with the slope
        Vector3 right;    // level

        Vector3 Beside(float across, float up = 0) const { return position + right * across + Vector3::Up() * up; }
        Quaternion Rotation() const { return Quaternion::LookRotation(forward); }
        Place Turned(bool round) const { return round ? Place{position, -forward, -right} : *this; }
    };
    Place At(float distance) const;
    float CurvatureAt(float distance) const;  // 1/m, positive to the right

    float Length() const { return legStarts.back(); }
    float LegStart(int leg) const { return legStarts[leg]; }
    float LegEnd(int leg) const { return legStarts[leg + 1]; }
    int LegAt(float distance) const;

private:
    void MeasureLegs(const List<RoadLeg>& legs);
    List<float> Headings(const List<RoadLeg>& legs) const;
    List<float> Heights(const List<RoadLeg>& legs) const;
    int StepCount() const { return RoundToInt(Length() / kStep); }

    List<float> legStarts = {0};  // and the end
    List<Place> places;
};
