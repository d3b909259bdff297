/*
 * Finds the picture settings in force: those of the PostEffects enabled last, or defaults when
 * there are none. Drawn works on a copy, which volumes may change; only if ApplyAll returns false
 * do the quality settings switch effects off.
 */
#include "engine/render/post_effects.h"

#include "engine/render/post_volume.h"
#include "engine/render/quality.h"

DESCRIBE_ENUM(BloomFilter, Box, Bell);
DESCRIBE(PostSettings) {
    FIELD(exposure);
    FIELD(bloom);
    FIELD(bloomThreshold);
    FIELD(contrast);
    FIELD(saturation);
    FIELD(tint);
    FIELD(vignette);
    FIELD(chromaticAberration);
    FIELD(temperature);
    FIELD(whiteTint);
    FIELD(hueShift);
    FIELD(shadowTone);
    FIELD(highlightTone);
    FIELD(toneBalance);
}
DESCRIBE(PostEffects) {}
DESCRIBE(VolumeProfile) {}

namespace {
auto& ActiveEffects() {
    // Never destroyed, so that a PostEffects destroyed at program end can still take itself out.
    static auto& active = *new std::vector<PostEffects*>;
    return active;
}

// A gain for each channel that leaves white as bright as it was.
Matrix WhiteBalanceGains(float temperature, float tint) {
    constexpr float kStopsAtTheEnds = 0.6f;
    constexpr Vector3 kBrightness = {0.2126f, 0.7152f, 0.0722f};
    const auto gain = [](float amount) { return std::exp2(amount / 100 * kStopsAtTheEnds); };
    // A temperature of 100 gives red 2^0.6, about 1.52, and blue about 0.66, before the division
    // evens out the brightness.
    const Vector3 gains = {gain(temperature), gain(-tint), gain(-temperature)};
    return Matrix::Place({}, {}, gains / Dot(gains, kBrightness));
}

// Hues lie around the line of greys.
Matrix HueTurn(float degrees) {
    return Matrix::Place({}, Quaternion::AngleAxis(degrees, Vector3::One().Normalized()), Vector3::One());
}
}  // namespace

void PostSettings::WithoutGrading() {
    contrast = saturation = 1;
    temperature = whiteTint = hueShift = toneBalance = 0;
    tint = Color::White();
    shadowTone = highlightTone = kNoTone;
}

Matrix PostSettings::LightMixer() const {
    // Returning the mixer untouched avoids rounding, which would upset the exact comparison in
    // OnlyExposes.
    if (temperature == 0 && whiteTint == 0 && hueShift == 0) return channelMixer;
    return channelMixer * HueTurn(hueShift) * WhiteBalanceGains(temperature, whiteTint);
}

bool PostSettings::OnlyExposes() const {
    // Bloom is not asked about here; callers must look at it themselves.
    return contrast == 1 && saturation == 1 && tint == Color::White() && vignette == 0 && chromaticAberration == 0 &&
           !HasSplitToning() && LightMixer() == Matrix();
}

Event<> PostEffects::OnCurrentChanged;

const PostSettings& PostEffects::Current() {
    static const PostSettings byDefault;
    return ActiveEffects().empty() ? byDefault : *ActiveEffects().back();
}
PostSettings PostEffects::Drawn(uint32_t volumeLayers) {
    PostSettings settings = Current();
    if (PostVolume::ApplyAll(settings, volumeLayers)) return settings;
    if (!Quality::Current().bloom) settings.bloom = 0;
    if (!Quality::Current().grading) {
        settings.WithoutGrading();
        settings.vignette = settings.chromaticAberration = 0;
    }
    return settings;
}

void PostEffects::OnEnable() {
    ActiveEffects().push_back(this);
    OnCurrentChanged();
}

void PostEffects::OnDisable() {
    // Disabling one that is not the last leaves Current() the same, yet the event is still raised.
    std::erase(ActiveEffects(), this);
    OnCurrentChanged();
}

// Does nothing after OnDisable; otherwise it keeps a dangling pointer out of the list, without
// raising the event.
PostEffects::~PostEffects() { std::erase(ActiveEffects(), this); }
