/*
 * Finds the engine's quality level for a tier by its name, and the tier for a level the same way
 * back. PipelineOverride writes a custom selection straight into the current level and keeps one
 * snapshot of what stood there. Every Apply first restores from it, so selections never pile up on
 * one another.
 */
#include "graphics/quality/graphics_quality_levels.h"

#include "engine/app/loop.h"
#include "engine/render/quality.h"
#include "graphics/quality/resolved_graphics_settings.h"

std::string GraphicsQualityLevels::LevelName(std::string_view prefix, int tier) {
    if (tier < 0 || tier >= std::ssize(TierNames)) return {};
    return std::string(prefix) + " - " + TierNames[tier];
}

int GraphicsQualityLevels::FindLevel(int tier) {
    std::vector<std::string> names;
    for (const QualityLevel& level : Quality::Levels()) names.push_back(level.name);
    return FindLevel(names, tier, PlatformPrefix);
}

int GraphicsQualityLevels::FindLevel(const std::vector<std::string>& names, int tier, std::string_view prefix) {
    const auto found = std::find(names.begin(), names.end(), LevelName(prefix, tier));
    if (found != names.end()) return static_cast<int>(found - names.begin());
    // Any other prefix gets a second try with Android's, which also ends the recursion: "iOS -
    // High", then "Android - High", then -1.
    return prefix == AndroidPrefix ? -1 : FindLevel(names, tier, AndroidPrefix);
}

// Both platforms' names count, since FindLevel may have fallen back to the other one.
int GraphicsQualityLevels::TierOf(std::string_view levelName) {
    for (int tier = 0; tier < std::ssize(TierNames); ++tier)
        if (levelName == LevelName(AndroidPrefix, tier) || levelName == LevelName(IosPrefix, tier)) return tier;
    return -1;
}

int GraphicsQualityLevels::CurrentTier() { return TierOf(Quality::Current().name); }

namespace {

struct Snapshot {
    int level;
    float renderScale, shadowDistance;
    int shadowResolution, cascades;
    bool upscaler;
};
// At most one level is changed at a time; empty means that none is.
std::optional<Snapshot> snapshot;

// Takes a custom selection back out of the level when the game quits.
const AtStart restoreAtQuit(StartMoment::BeforeFirstScene, [] { Loop::OnQuit += &PipelineOverride::Restore; });

}  // namespace

void PipelineOverride::Apply(const ResolvedGraphicsSettings& resolved) {
    // Must come first: the snapshot below would otherwise save the last selection's values as the
    // authored ones. For a preset this is all there is to do.
    Restore();
    if (!resolved.OverridesPipelineAsset()) return;
    QualityLevel& level = Quality::Current();
    snapshot = {Quality::Level(), level.renderScale,    level.shadowDistance,
                level.shadowSize, level.shadowCascades, level.sharpUpscaling};
    level.renderScale = resolved.renderScale;
    level.sharpUpscaling = resolved.fsrUpscaler;
    level.shadowDistance = resolved.shadowDistance;
    // Zero or less keeps the authored value, here and for the cascades, which are capped at 4.
    if (resolved.shadowResolution > 0) level.shadowSize = resolved.shadowResolution;
    if (resolved.shadowCascadeCount > 0) level.shadowCascades = std::min(resolved.shadowCascadeCount, 4);
}

void PipelineOverride::Restore() {
    if (!snapshot) return;
    // Goes by the saved index, because the current level may have been switched since Apply.
    QualityLevel& level = Quality::Levels().at(snapshot->level);
    level.renderScale = snapshot->renderScale;
    level.shadowDistance = snapshot->shadowDistance;
    level.shadowSize = snapshot->shadowResolution;
    level.shadowCascades = snapshot->cascades;
    level.sharpUpscaling = snapshot->upscaler;
    // With the snapshot gone, a second Restore changes nothing.
    Reset();
}

void PipelineOverride::Reset() { snapshot.reset(); }
