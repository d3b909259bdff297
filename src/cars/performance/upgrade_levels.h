#pragma once

#include "engine/core/object.h"
#include "foundation/types/cars.h"

class CarUpgradeVariablesHolder;

// How far a car is upgraded, from 0 (stock) to 5; parts give fractions. Screens count stages, which are one more.
struct CarUpgradeLevels {
    static constexpr float MaxLevel = 5;

    float TopSpeed = 0, Acceleration = 0, Handling = 0, Brakes = 0;

    static constexpr CarUpgradeLevels Uniform(float level) { return {level, level, level, level}; }
    static constexpr CarUpgradeLevels Stock() { return {}; }
    static constexpr CarUpgradeLevels Max() { return Uniform(MaxLevel); }
    static CarUpgradeLevels From(const Ref<CarUpgradeVariablesHolder>& holder);  // with stars and parts
    static CarUpgradeLevels FromFinalUpgradeLevels(const std::function<float(CarUpgradeType)>& stageOf);

    float& operator[](CarUpgradeType type);
    bool IsStock() const { return *this == Stock(); }
    std::string ToText() const;  // "TS2.5 AC0 HA5 BR1"
    bool operator==(const CarUpgradeLevels&) const = default;
};
