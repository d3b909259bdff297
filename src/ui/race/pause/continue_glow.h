#pragma once

#include "engine/core.h"

class RaceContinueOffer;
struct RaceContinueSettings;
class ScreenEdgeFadeGraphic;

// How the glow around an offer to go on pulses and changes its colours.
class ContinueGlow {
public:
    void Begin(ScreenEdgeFadeGraphic& glow, const RaceContinueOffer& offer);
    void Animate(ScreenEdgeFadeGraphic& glow, const RaceContinueOffer& offer, const RaceContinueSettings& settings,
                 float elapsed);

    static float Pulse(float cycles);  // up to 1 in the first fifth of each, and down again

private:
    static Vector2 RandomColorMix();  // for the left and the right side: near one of the offer's two colours

    int colorCycle = 0;
    Vector2 colorMixFrom, colorMixTo;
};
