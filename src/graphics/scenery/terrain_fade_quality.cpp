/*
 * Sets how far the terrain fade reaches, and whether it uses lean slices, by the name of the
 * quality level. Apply does so before the first scene and then listens for changes of level; both
 * ways end in ApplyTier, which hands a scale and a keyword to all shaders.
 */
#include "graphics/scenery/terrain_fade_quality.h"

#include "engine/app/loop.h"
#include "engine/render/material.h"
#include "engine/render/quality.h"
#include "engine/text/format.h"
#include "engine/text/utf8.h"

namespace {
const AtStart fadeTerrain(StartMoment::BeforeFirstScene, TerrainFadeQuality::Apply);
}

void TerrainFadeQuality::Apply() {
    ApplyTier(Quality::Current().name);
    // Removed before it is added, so that a repeated Apply does not leave it subscribed twice.
    Quality::OnChanged -= &OnQualityLevelChanged;
    Quality::OnChanged += &OnQualityLevelChanged;
}

void TerrainFadeQuality::OnQualityLevelChanged(int level) { ApplyTier(Quality::Levels().at(level).name); }

void TerrainFadeQuality::ApplyTier(std::string_view qualityName) {
    const int index = IndexForQuality(qualityName);
    SetScale(ScaleForQuality(qualityName));
    SetLeanSlices(index >= 0 && Tiers[index].LeanSlices);
}

// Upper and lower case do not matter, and the longest match wins: a name with "VeryLow" in it also
// contains "Low", but the longer entry is the closer one. Of equally long ones the first stays; -1
// means none.
int TerrainFadeQuality::IndexForQuality(std::string_view qualityName) {
    const std::string name = ToUpper(qualityName);
    int best = -1;
    for (int i = 0; i < std::ssize(Tiers); ++i) {
        const bool longer = best < 0 || Tiers[i].Match.size() > Tiers[best].Match.size();
        if (longer && name.find(ToUpper(Tiers[i].Match)) != name.npos) best = i;
    }
    return best;
}

float TerrainFadeQuality::ScaleForQuality(std::string_view qualityName) {
    const int index = IndexForQuality(qualityName);
    // A name that matches no tier keeps the distances as they are.
    return index < 0 ? 1 : Tiers[index].Scale;
}

void TerrainFadeQuality::SetScale(float scale) {
    // A negative scale counts as 0.
    _current = std::max(scale, 0.f);
    ShaderGlobals::Values().SetFloat(ScaleProperty, _current);
}

void TerrainFadeQuality::SetLeanSlices(bool on) { ShaderGlobals::SetKeyword(LeanSlicesKeyword, on); }

// A fade from 1000 to 2000 m at a scale of 0.5 is listed as 500 - 1000 m.
std::string TerrainFadeQuality::Describe(float fadeStart, float fadeEnd) {
    std::string text = Format("ceiling {0}-{1} m\n", fadeStart, fadeEnd);
    for (const Tier& tier : Tiers) {
        if (tier.Match == "VeryLow") continue;
        text += Format("   {0,-9} x{1:F4}  {2:F0} - {3:F0} m{4}\n", tier.Match, tier.Scale, fadeStart * tier.Scale,
                       fadeEnd * tier.Scale, tier.LeanSlices ? "   (2 slices)" : "");
    }
    return text;
}
