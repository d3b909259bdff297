/*
 * Works out when each group of a light bar is lit and hands the rhythms to the shaders.
 * IsLitAtStep is the one place that decides: IsLit asks it for the game's code, BuildTexture for
 * every texel, so both see the same flashes. PushGlobals bakes the texture if there is none and
 * must be called again after a new bake.
 */
#include "presentation/lights/siren/siren_patterns.h"

#include "engine/render/material.h"
#include "engine/render/texture.h"

DESCRIBE_ENUM(SirenGroup, Left, Right, Centre, Extra);
DESCRIBE(CarLightPatternLibrary_SO::Burst) {
    FIELD(startMs);
    FIELD(count);
    FIELD(onMs);
    FIELD(offMs);
}
DESCRIBE(CarLightPatternLibrary_SO::Pattern) {
    FIELD(name);
    FIELD(cycleMs);
    FIELD(left);
    FIELD(right);
    FIELD(centre);
    FIELD(extra);
}
DESCRIBE(CarLightPatternLibrary_SO) { FIELD(patterns); }

const List<CarLightPatternLibrary_SO::Burst>& CarLightPatternLibrary_SO::Pattern::Channel(SirenGroup group) const {
    switch (group) {
        case SirenGroup::Left: return left;
        case SirenGroup::Right: return right;
        case SirenGroup::Centre: return centre;
        default: return extra;
    }
}

int CarLightPatternLibrary_SO::IndexOf(std::string_view pattern) const {
    // Rows past MaxPatterns have no place in the texture and count as not found. Of two equal
    // names the first wins.
    for (int row = 0; row < std::min(patterns.Count(), MaxPatterns); ++row)
        if (patterns[row].name == pattern) return row;
    return -1;
}

float CarLightPatternLibrary_SO::CycleSeconds(int row) const { return HasRow(row) ? patterns[row].cycleMs / 1000 : 0; }

bool CarLightPatternLibrary_SO::IsLit(int row, SirenGroup group, float cyclePosition) const {
    return HasRow(row) && IsLitAtStep(patterns[row], group, PhaseStep(cyclePosition, Steps));
}

bool CarLightPatternLibrary_SO::IsLitAtStep(const Pattern& pattern, SirenGroup group, int step) {
    if (pattern.cycleMs <= 0) return false;
    // The middle of the step is tested. In a cycle of 960 ms step 7 stands for 56.25 ms and step 8
    // for 63.75 ms, so a flash of 60 ms from 0 lights steps 0 to 7.
    const float now = (static_cast<float>(step) + 0.5f) / Steps * pattern.cycleMs;
    for (const Burst& burst : pattern.Channel(group))
        for (int flash = 0; flash < burst.count; ++flash) {
            const float start = burst.startMs + static_cast<float>(flash) * (burst.onMs + burst.offMs);
            // Repeat carries a flash over the end of the cycle: one that starts at 950 of 960 ms
            // is 13.75 ms old at 3.75 ms and still lit if it lasts 60.
            if (Repeat(now - start, pattern.cycleMs) < burst.onMs) return true;
        }
    return false;
}

void CarLightPatternLibrary_SO::BuildTexture() {
    if (!texture) {
        texture = New<Texture>(Steps, MaxPatterns);
        texture->name = "Car Light Siren Patterns (runtime)";
        // Blending would mix neighbouring steps into half-lit ones and neighbouring rows into each
        // other.
        texture->SetFilter(Filter::Nearest);
        texture->SetWrap(Wrap::Clamp);
    }
    std::vector<uint8_t> texels(Steps * MaxPatterns * 4);
    cycles = {};
    for (int row = 0; row < std::min(patterns.Count(), MaxPatterns); ++row) {
        cycles[row].x = std::max(CycleSeconds(row), 0.1f);
        // Four bytes to a step, one for each group: at 30 is step 7, group 2. Bytes not written
        // stay 0, which is dark.
        for (int at = 0; at < Steps * 4; ++at)
            if (IsLitAtStep(patterns[row], static_cast<SirenGroup>(at % 4), at / 4)) texels[row * Steps * 4 + at] = 255;
    }
    texture->Write(0, 0, Steps, MaxPatterns, texels.data());
    // The texture object stays the same after a new bake, so only this flag tells PushGlobals that
    // the cycles must be sent again.
    isPushed = false;
}

void CarLightPatternLibrary_SO::PushGlobals() {
    if (!texture) BuildTexture();
    PropertyValues& globals = ShaderGlobals::Values();
    const PropertyValues::Value* held = globals.Find("_QuenbrelSirenPattern");
    // Another library may have put its own texture there since, so the flag alone is not enough.
    if (std::exchange(isPushed, true) && held && held->texture == texture) return;
    globals.SetTexture("_QuenbrelSirenPattern", texture);
    globals.SetArray("_QuenbrelSirenCycle", cycles);
}
