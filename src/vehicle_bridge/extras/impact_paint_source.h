#pragma once

#include "engine/math/shapes.h"

// On a car's body: tells the colour of the chips that fly when it is hit.
class IImpactFxPaintSource {
public:
    virtual ~IImpactFxPaintSource() = default;
    virtual std::optional<Color> TryGetImpactPaint() const = 0;
};
