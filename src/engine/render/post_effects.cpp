#include "engine/render/post_effects.h"

DESCRIBE(PostEffects) {
    Field("exposure", &PostEffects::exposure);
    Field("bloom", &PostEffects::bloom);
    Field("bloomThreshold", &PostEffects::bloomThreshold);
    Field("contrast", &PostEffects::contrast);
    Field("saturation", &PostEffects::saturation);
    Field("tint", &PostEffects::tint);
    Field("vignette", &PostEffects::vignette);
}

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
