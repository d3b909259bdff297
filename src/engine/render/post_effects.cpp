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
auto& Active() {
    static auto& active = *new std::vector<PostEffects*>;
    return active;
}
}  // namespace

const PostSettings& PostEffects::Current() {
    static const PostSettings byDefault;
    return Active().empty() ? byDefault : *Active().back();
}
void PostEffects::OnEnable() { Active().push_back(this); }
void PostEffects::OnDisable() { std::erase(Active(), this); }
