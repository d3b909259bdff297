#pragma once

#include "engine/math/vector.h"

class Material;
class PropertyValues;

// The light that comes to a place from all around, as a function of the direction: nine numbers for red, green and blue.
struct LightProbe {
    std::array<std::array<float, 9>, 3> sh{};
    // Of the scene's surroundings, which are the same everywhere.
    static LightProbe At(Vector3 position);
};

// Hands it to shaders that read _SHAr, _SHAg, _SHAb (constant and linear), _SHBr, _SHBg, _SHBb and _SHC (quadratic).
class LightProbeUtility {
public:
    static void SetSHCoefficients(const LightProbe& probe, PropertyValues& values);
    static void SetSHCoefficients(Vector3 position, PropertyValues& values);
    static void SetSHCoefficients(Vector3 position, Material& material);
};
