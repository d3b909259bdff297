/*
 * Enabled volumes lay the values set in their profiles over settings that the caller hands in.
 * ApplyAll picks the volumes that count for the given layers, sorts them by priority and lets each
 * profile blend over what the one before it left, so the order decides the result. A value that a
 * profile leaves empty passes through, apart from a lower limit on the glow's downscale.
 */
#include "engine/render/post_volume.h"

#include "engine/core/scratch.h"

DESCRIBE(PostOverrides::Bloom) {
    FIELD(intensity);
    FIELD(filter);
    FIELD(downscale);
    FIELD(maxIterations);
    FIELD(highQualityFiltering);
}
DESCRIBE(PostOverrides::Effect) { FIELD(intensity); }
DESCRIBE(PostOverrides::ColorAdjustments) {
    FIELD(postExposure);
    FIELD(contrast);
    FIELD(saturation);
    FIELD(hueShift);
    FIELD(colorFilter);
}
DESCRIBE(PostOverrides::WhiteBalance) {
    FIELD(temperature);
    FIELD(tint);
}
DESCRIBE(PostOverrides::SplitToning) {
    FIELD(shadows);
    FIELD(highlights);
    FIELD(balance);
}
DESCRIBE(PostOverrides::ChannelMixer) {
    FIELD(redOut);
    FIELD(greenOut);
    FIELD(blueOut);
}
DESCRIBE(PostOverrides) {
    FIELD(bloom);
    FIELD(vignette);
    FIELD(chromaticAberration);
    FIELD(colorAdjustments);
    FIELD(whiteBalance);
    FIELD(splitToning);
    FIELD(channelMixer);
}
DESCRIBE(PostVolume) {
    FIELD(sharedProfile);
    FIELD(priority);
    FIELD(weight);
}

namespace {
// Without a destructor the list outlives the other statics, so a volume that goes late at exit can
// still take itself out.
[[clang::no_destroy]] std::vector<const PostVolume*> activeVolumes;
}

void PostOverrides::ApplyTo(PostSettings& settings, float weight) const {
    const auto blend = [weight](auto& value, const auto& wanted) {
        if (wanted) value = weight >= 1 ? *wanted : Lerp(value, *wanted, weight);
    };
    // The profile holds per cent more, the settings a factor. Contrast 20 means 1.2; at weight 0.5
    // over 1.04 that gives 1.12.
    const auto blendFactor = [weight](float& factor, std::optional<float> perCentMore) {
        if (perCentMore) factor = Lerp(factor, 1 + *perCentMore / 100, weight);
    };

    blend(settings.bloom, bloom.intensity);
    // Filter, counts and switches have no halfway, so they take over in full at any weight. The
    // downscale is held at 2 or more even when the profile leaves it empty.
    settings.bloomFilter = bloom.filter.value_or(settings.bloomFilter);
    settings.bloomDownscale = std::max(bloom.downscale.value_or(settings.bloomDownscale), 2);
    settings.bloomSteps = bloom.maxIterations.value_or(settings.bloomSteps);
    settings.bloomHighQuality = bloom.highQualityFiltering.value_or(settings.bloomHighQuality);
    blend(settings.vignette, vignette.intensity);
    blend(settings.chromaticAberration, chromaticAberration.intensity);

    // Stops count from the usual exposure and not from the scene's: +1 aims at 0.7 * 2 = 1.4,
    // whatever stood there before.
    if (const std::optional<float> stops = colorAdjustments.postExposure)
        settings.exposure = Lerp(settings.exposure, PostSettings::kUsualExposure * std::exp2(*stops), weight);
    blendFactor(settings.contrast, colorAdjustments.contrast);
    blendFactor(settings.saturation, colorAdjustments.saturation);
    blend(settings.hueShift, colorAdjustments.hueShift);
    blend(settings.tint, colorAdjustments.colorFilter);
    blend(settings.temperature, whiteBalance.temperature);
    blend(settings.whiteTint, whiteBalance.tint);
    blend(settings.shadowTone, splitToning.shadows);
    blend(settings.highlightTone, splitToning.highlights);
    blend(settings.toneBalance, splitToning.balance);

    const std::array rows = {channelMixer.redOut, channelMixer.greenOut, channelMixer.blueOut};
    // Each input colour has four numbers in the matrix, so green's share in red (in 1, out 0) is
    // m[4]. An empty row ends the inner loop at once and keeps its shares.
    for (int out = 0; out < 3; ++out)
        for (int in = 0; in < 3 && rows[out]; ++in) {
            float& share = settings.channelMixer.m[in * 4 + out];
            share = Lerp(share, (*rows[out])[in] / 100, weight);
        }
}

bool PostVolume::ApplyAll(PostSettings& settings, uint32_t layers) {
    Scratch<const PostVolume*> volumes;
    // upper_bound puts a volume behind those of equal priority, so among equals the one enabled
    // later lies on top. The mask keeps the shift below 32 bits.
    for (const PostVolume* volume : activeVolumes)
        if (volume->sharedProfile && volume->weight > 0 && layers >> (volume->object->layer & 31) & 1)
            volumes.insert(std::ranges::upper_bound(volumes, volume->priority, {}, &PostVolume::priority), volume);
    for (const PostVolume* volume : volumes) volume->sharedProfile->ApplyTo(settings, std::min(volume->weight, 1.f));
    return !volumes.empty();
}

void PostVolume::OnEnable() { activeVolumes.push_back(this); }
// Erasing a volume that is not listed does nothing, which lets the destructor call this again
// after a disable.
void PostVolume::OnDisable() { std::erase(activeVolumes, this); }
