// Which lane the car takes for its own, and how far along it is. It changes lanes by a lateral, not by following another one.
#pragma once

#include "race_ai/lanes/lane.h"

namespace RaceAI {

class LaneTracker : public DriverPart {
public:
    using DriverPart::DriverPart;

    const Lane* current = nullptr;
    float progress = 0;         // m along it
    float headingErrorDeg = 0;  // by which the road points to the right of the car's nose

    void Forget();
    void LocateStartingLane();
    bool FindLaneOrWait();  // false while there is none
    void SetCurrent(const Lane* lane);
    void Advance(float seconds);

    const std::vector<Lane>& All();
    LanePlace Ahead(float distance = 0) const { return current->Sample(progress + distance); }
    const std::optional<LanePlace>& Beside() const { return beside; }  // the lane's place that is nearest to the car
    // Where something stands beside the lane; the place's distance counts from the car.
    std::optional<LanePlace> Project(Vector3 point, float behind, float ahead) const;
    std::pair<const Lane*, LanePlace> NearestLane(Vector3 point, Vector3 direction, float maxDistance);

    Vector3 RoadForward() const;  // the car's forward, turned along the road
    Vector3 FlatRoadForward() const { return FlatDirection(RoadForward()); }
    bool IsMisaligned() const { return std::abs(headingErrorDeg) > tuning.misalignedHeadingThresholdDeg; }
    float RoadYawRateDeg(float window) const;  // per s: how a car turns that follows the road at this one's speed

    // The lateral of another lane that runs alongside in the same direction, no farther off than `reach`.
    std::optional<float> LateralOf(const Lane& other, const LanePlace& from, float reach) const;

private:
    void FindPlaceBeside();

    std::shared_ptr<const LaneSet> set;
    std::optional<LanePlace> beside;
    float reprojectTimer = 0;  // s
    double retryTime = 0;
    bool missingLogged = false;
};

}  // namespace RaceAI
