/*
 * Computes the glow's strength and its two side colours from the time elapsed. Begin must come
 * before the first Animate, as it resets the cycle count and draws the first random mix. In a mix,
 * x is for the left side and y for the right, each running from 0, the offer's left colour, to 1,
 * its right one.
 */
#include "ui/race/pause/continue_glow.h"

#include "career/constants/race_rules.h"
#include "engine/math/random.h"
#include "ui/framework/effects/screen_edge_fade_graphic.h"

float ContinueGlow::Pulse(float cycles) {
    const float part = Repeat(cycles, 1);
    // Rises fast and falls slowly: 0.1 of a cycle gives 0.5, 0.2 gives 1, and 0.6 gives 0.5 again.
    return SmoothStep(0, 1, part < 0.2f ? part / 0.2f : (1 - part) / 0.8f);
}

Vector2 ContinueGlow::RandomColorMix() {
    // Leaves out 0.3 to 0.7, where both colours would blend into a middle tone.
    const auto draw = [] { return Random::Chance(0.5f) ? Random::Range(0.f, 0.3f) : Random::Range(0.7f, 1.f); };
    return {draw(), draw()};
}

void ContinueGlow::Begin(ScreenEdgeFadeGraphic& glow, const RaceContinueOffer& offer) {
    colorCycle = 0;
    // Both ends are equal, so the colours hold still during the first cycle.
    colorMixFrom = colorMixTo = RandomColorMix();
    glow.SetColors(offer.fadeColorLeft, offer.fadeColorRight, offer.fadeMidAlpha);
}

void ContinueGlow::Animate(ScreenEdgeFadeGraphic& glow, const RaceContinueOffer& offer, const RaceContinueSettings& settings,
                           float elapsed) {
    const float cycles = elapsed / settings.fadeBlinkPeriod;
    glow.SetAlpha(Lerp(settings.fadeAlphaMinMax.x, settings.fadeAlphaMinMax.y, Pulse(cycles)));

    Vector2 mix{0, 1};
    if (offer.fadeRandomColors) {
        // Once per new whole cycle the old target becomes the start, so the colours go on without
        // a jump.
        if (std::exchange(colorCycle, ToInt(cycles)) != ToInt(cycles)) colorMixFrom = std::exchange(colorMixTo, RandomColorMix());
        // The factor 2 ends the change halfway through the cycle; the rest of it holds the new
        // mix.
        mix = Lerp(colorMixFrom, colorMixTo, SmoothStep(0, 1, Repeat(cycles, 1) * 2));
    } else if (offer.fadeSwapSides) {
        // Starts at 0, the offer's own sides, is fully swapped after half a period and back after
        // a whole one.
        const float swapped = 0.5f - 0.5f * std::cos(elapsed * 2 * kPi / settings.fadeSwapPeriod);
        mix = {swapped, 1 - swapped};
    }
    glow.SetColors(Lerp(offer.fadeColorLeft, offer.fadeColorRight, mix.x), Lerp(offer.fadeColorLeft, offer.fadeColorRight, mix.y),
                   offer.fadeMidAlpha);
}
