#pragma once

#include "engine/core.h"

// By how much the whole number that is shown of a figure rises.
class ValueHelper {
public:
    static int GetEffectValueWithFloatCalculations(float oldValue, float added) {
        return ToInt(oldValue + added - static_cast<float>(ToInt(oldValue)));
    }
    static int GetEffectValueWithDifferenceFloatCalculations(float oldValue, float newValue) {
        return ToInt(newValue) - ToInt(oldValue);
    }
};
