// The traffic around the car in this step.
#pragma once

#include "race_ai/lanes/lane.h"
#include "race_ai/perception/footprint.h"

class TrafficCar;
class TrafficController;

namespace RaceAI {

// m: what is farther off than a scan reaches by more than this is not worth projecting onto the lane.
inline constexpr float kProjectionSlack = 40;

// Holds for one step.
struct TrafficSighting {
    TrafficCar* car = nullptr;
    Vector3 position, offset;  // the latter from the own car
    float distance = 0;        // m

    bool IsOncoming(Vector3 forward) const;
    Vector3 Velocity() const;
    Footprint At(const LanePlace& place) const;
};

class TrafficView : public DriverPart {
public:
    using DriverPart::DriverPart;

    void Look();
    const std::vector<TrafficSighting>& All() const { return all; }
    const std::vector<TrafficSighting>& Heeded();  // without wrecks, and without what the car passes through
    float LookAheadDistance() const;               // m

    bool IsTouching() const;
    Sides SideContacts(Vector3 right) const;
    bool IsCloseAhead() const;
    // 1 where traffic and other police leave a direction free, down to 0 where one of them is right there.
    float Clearance(Vector3 direction);

private:
    Ref<TrafficController> controller;
    double retryTime = 0;
    std::vector<TrafficSighting> all, heeded;
    bool heededKnown = false;
};

}  // namespace RaceAI
