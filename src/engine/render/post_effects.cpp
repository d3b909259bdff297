#include "engine/render/post_effects.h"

#include "engine/render/quality.h"

DESCRIBE_ENUM(BloomFilter, Box, Bell);
DESCRIBE(PostSettings) {
    Field("exposure", &PostSettings::exposure);
    Field("bloom", &PostSettings::bloom);
    Field("bloomThreshold", &PostSettings::bloomThreshold);
    Field("contrast", &PostSettings::contrast);
    Field("saturation", &PostSettings::saturation);
    Field("tint", &PostSettings::tint);
    Field("vignette", &PostSettings::vignette);
    FIELD(chromaticAberration);
}
DESCRIBE(PostEffects) {}
DESCRIBE(VolumeProfile) {}

namespace {
auto& ActiveEffects() {
    static auto& active = *new std::vector<PostEffects*>;
    return active;
}
}  // namespace

const PostSettings& PostEffects::Current() {
    static const PostSettings byDefault;
    return ActiveEffects().empty() ? byDefault : *ActiveEffects().back();
}
PostSettings PostEffects::Drawn() {
    PostSettings settings = Current();
    if (Override) {
        Override->ApplyTo(settings);
        return settings;
    }
    if (!Quality::Current().bloom) settings.bloom = 0;
    if (!Quality::Current().grading) {
        settings.WithoutGrading();
        settings.vignette = settings.chromaticAberration = 0;
    }
    return settings;
}

void PostEffects::OnEnable() { ActiveEffects().push_back(this); }
void PostEffects::OnDisable() { std::erase(ActiveEffects(), this); }
