// Drives the player's car over the same metres at the same speed, as often as the run wants, and passes through traffic.
#pragma once

#include "engine/core.h"

class Torvex_CarController;

class GraphicsBenchAutoDrive : public Component {
public:
    // Answers the driver that is there already when there is one.
    static Ref<GraphicsBenchAutoDrive> Install(bool drive, float targetKmh, float meters, int passes, const std::string& lane, float start,
                                               bool hold);
    static void Uninstall();
    static inline Ref<GraphicsBenchAutoDrive> Instance;

    float Distance = -1;  // m along the lane; -1: the car has not been found yet
    int Pass = 0;         // from 1; 0 while the car settles at the start
    bool Done = false;
    std::string Status = "init";
    bool Follow = true;   // traffic ahead limits the speed

    void SetOffset(float meters, float from, float to);  // beside the lane, to the right, between these distances
    Ref<Torvex_CarController> Car() const { return car; }
    float PathLength() const { return pathLength; }
    float RouteMeters() const { return meters; }
    float StartDistance() const;  // -1: where the car stood
    std::string Role() const;     // auto, reset or manual
    Vector3 PathPoint(float distance) const;
    Vector3 DrivePoint(float distance) const;  // beside it, where the car shall be
    std::string TrafficText() const;

private:
    Ref<Torvex_CarController> car;
    float pathLength = 0, meters = 0;
};
