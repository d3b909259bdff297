// The road around the car as the search for a gap sees it: its lanes, and everything on it as a band across it.
#pragma once

#include "engine/core/scratch.h"
#include "race_ai/perception/traffic_view.h"
#include "race_ai/planning/race_planner_math.h"

class Collider;

namespace RaceAI {

struct GapObstacle {
    Band band;           // of a car beside its lane also the way back into it
    float distance = 0;  // m ahead, of its middle
    float reach = 0;     // m: at this distance the bumpers touch
    float speed = 0;     // m/s along the lane
    bool isPlayer = false;
    float deceleration = 0, floorSpeed = 0;  // when it brakes
    LateralMotion motion;

    bool IsAhead() const { return distance > 0; }
    bool Stands() const { return speed < 1; }
    float Gap() const { return distance - reach; }  // from bumper to bumper
};

// What stands on the road and is small enough to drive around.
struct StaticObstacle {
    Ref<Collider> collider;
    Vector3 middle;
};

inline constexpr size_t kUsualObstacles = 48;

class ObstacleScan : public DriverPart {
public:
    using DriverPart::DriverPart;

    // Of the last scan
    LanePlace frame;
    float ownLateral = 0, ownLateralSpeed = 0, ownSpeed = 0;
    float playerLateral = 0;
    Band road;                       // in the car's direction
    std::vector<float> laneCentres;  // its own first
    std::vector<GapObstacle> obstacles = WithRoom<GapObstacle>(kUsualObstacles);
    std::vector<Band> alongside = WithRoom<Band>(kUsualObstacles);  // now, or coming up from behind
    std::vector<Band> occupied = WithRoom<Band>(kUsualObstacles);   // what the next move has to respect, from the left
    std::vector<StaticObstacle> statics;

    bool Scan();  // false where the lane has no direction
    void Shift(float by);

    Band OwnBand() const;
    float AlongsideReach(const GapObstacle& other) const { return other.reach + tuning.blindSpotLongitudinalMargin; }
    float PassingSpeed(const GapObstacle& other) const;  // at which it closes on it, or would to pass it
    float TimeToReach(const GapObstacle& other) const;   // at that speed; less for what stands

    // Shared with the search for the blocker
    uint32_t VehicleLayers() const;
    std::span<const Ref<Collider>> Overlap(Vector3 middle, Vector3 halfSize, Vector3 forward, uint32_t layers) const;
    bool IsOtherVehicle(const Collider& collider) const;  // that the scans do not know otherwise
    Footprint VehicleAt(const Collider& collider, const LanePlace& place) const;
    Footprint StaticAt(const Collider& collider, const LanePlace& place) const;

private:
    void FindRoad();
    void AddTraffic();
    void AddColleagues();
    void AddPlayer();
    void AddVehicles();
    void AddStatics();
    void FindOccupied();
    bool IsStaticObstacle(const Collider& collider) const;
    float ExtentOf(const Collider& collider, Vector3 axis) const;
    float RearReach(const Footprint& other) const;
    bool IsLeftBehind(const Footprint& other) const { return other.distance < -std::max(RearReach(other), 5.f); }
    float RearWindow() const { return tuning.blindSpotMaxRearDistance + 5; }
    GapObstacle& Add(const Footprint& other, bool isPlayer = false);
};

}  // namespace RaceAI
