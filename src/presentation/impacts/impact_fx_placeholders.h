#pragma once

#include "engine/math/gradient.h"
#include "presentation/impacts/impact_fx_settings.h"

class ParticleSystem;

// The look of an effect whose settings name no template.
class ImpactFxPlaceholders {
public:
    static void Configure(ImpactFxType type, ParticleSystem& system, const FxType& fx);
    // The alpha begins to change at holdUntil.
    static ::Gradient Gradient(Color from, Color to, float alphaFrom, float alphaTo, float holdUntil);
};
