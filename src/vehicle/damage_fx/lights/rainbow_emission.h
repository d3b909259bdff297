#pragma once

#include "engine/objects/scene_object.h"

class Material;

// Lets an object glow in all hues, one after the other.
class Torvex_RainbowEmission : public Component {
public:
    std::string targetName = "Plane";
    float cycleSpeed = 0.25f;  // rounds a second
    float intensity = 1;

    void Start();
    void Update();

private:
    Ref<Material> targetMaterial;
    float hue = 0;
};
