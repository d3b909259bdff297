#pragma once

#include "engine/math/shapes.h"

// A colour as the player's sliders have it, each from 0 to 1.
struct HSVColorData {
    float hue = 0, saturation = 0, brightness = 0;
    float transparency = 0;  // the alpha: 1 covers

    static HSVColorData Of(Color color);
    Color GetRGBColor() const { return FromHsv(hue, saturation, brightness).WithAlpha(transparency); }
    void SetFromRGBColor(Color color) { *this = Of(color); }
    bool operator==(const HSVColorData&) const = default;
};
