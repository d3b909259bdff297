#pragma once

#include "vehicle_bridge/parts/car_component.h"

// The surroundings as the player's car mirrors them.
class CarRealtimeReflection : public RaceCarComponent {
public:
    virtual void RenderFullCube() = 0;  // all faces at once
};
