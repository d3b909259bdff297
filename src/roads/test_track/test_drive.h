#pragma once

#include "engine/objects/scene_object.h"

class Label;
class Panel;
class Torvex_CarController;

// Puts the player into a car: the camera beside this component follows it, and the screen tells how it drives.
class TestDrive : public Component {
public:
    Ref<Torvex_CarController> car;
    Ref<Label> speed, gear, engineSpeed;
    Ref<Panel> revs;  // a bar that grows with the engine speed

    void Start();
    void LateUpdate();
};
