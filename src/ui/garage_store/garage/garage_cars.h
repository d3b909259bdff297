#pragma once

#include "engine/objects/component.h"

// Where the player's cars stand in the main menu.
class InstantiatePosHolder : public Component {
public:
    virtual void SetLookOfCircles() = 0;  // after each frame's updates
};

class InstantiateCarsInGarage : public Component {
public:
    virtual void StartInit(const Ref<InstantiatePosHolder>& places) = 0;  // in the first frame
    virtual void OnEnableInit() = 0;
    virtual void OnDisableInit() = 0;
};
