#pragma once

#include "engine/objects/scene_object.h"
#include "vehicle_bridge/extras/car_light_states.h"

class Texture;

enum class CarLampType {
    Headlight,
    TailLight,
    BrakeLight,
    TurnSignal,
    Siren,
    Reverse,
    RoadPool,  // what the headlights throw on the road in the dark; it lies flat, its up axis points ahead
};

// Marks where a lamp glows. The object's scale along x and y is the glow's size.
class CarLightGlow : public Component {
public:
    CarLampType lampType = CarLampType::Headlight;
    SirenGroup sirenGroup = SirenGroup::Left;
    int sequentialStep = 0;  // from 1: which segment of a running signal it is
    float intensity = 1;
    bool faceCamera = true;
    Ref<Texture> overrideTexture;
    bool overrideColor = false;
    Color color{1, 0.35f, 0.02f, 1};

    // Degrees off its axis. The lamp of the car's far side fades earlier, as the body comes to hide it.
    bool overrideFadeAngles = false;
    float fullBrightnessAngle = 20, invisibleAngle = 85;
    float farSideFadeStart = 35, farSideInvisibleAngle = 65;
};
