#include "engine/render/post_effects.h"

DESCRIBE(PostSettings) {
    Field("exposure", &PostSettings::exposure);
    Field("bloom", &PostSettings::bloom);
    Field("bloomThreshold", &PostSettings::bloomThreshold);
    Field("contrast", &PostSettings::contrast);
    Field("saturation", &PostSettings::saturation);
    Field("tint", &PostSettings::tint);
    Field("vignette", &PostSettings::vignette);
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
void PostEffects::OnEnable() { ActiveEffects().push_back(this); }
void PostEffects::OnDisable() { std::erase(ActiveEffects(), this); }
