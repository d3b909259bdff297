#pragma once

#include "engine/math/matrix.h"
#include "engine/objects/transform.h"

class ImpactFxSettings_SO;

// Finds where a car's pipes end. Each is its middle in the car's space, and its diameter.
class ExhaustPipes {
public:
    static constexpr int MaxPipes = 8, MaxPerZone = 4;
    static constexpr float MinDiameter = 0.04f;  // m

    static List<Vector4> Resolve(const Transform& root, const ImpactFxSettings_SO& settings);
    static bool IsExhaust(std::string_view objectName);
    // Side by side; with less than one asked for, as many as fit.
    static void AddZone(List<Vector4>& pipes, Vector3 center, float width, float height, int perZone);
    static List<Vector4> FromBounds(const Matrix& meshToCar, const Bounds& bounds);
};
