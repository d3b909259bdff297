#pragma once

#include "engine/objects/scene_object.h"

class TrafficController;

// For test scenes: moves the player's car between two places, and lets the traffic begin anew there.
class TrafficDirectionToggle : public Component {
public:
    Ref<Transform> playerCar, pointA, pointB;
    Ref<TrafficController> trafficController;

    void ToggleDirection();

private:
    bool isAtPointA = true;
};
