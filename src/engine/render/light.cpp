#include "engine/render/light.h"

#include "engine/render/cube_texture.h"

DESCRIBE_ENUM(LightType, Sun, Point, Spot);
DESCRIBE_ENUM(LightShadows, Off, Hard, Soft);
DESCRIBE_ENUM(LightRenderMode, Auto, PerPixel, PerVertex);
DESCRIBE_ENUM(FogKind, Off, Linear, Exponential, ExponentialSquared);
DESCRIBE(Light) {
    FIELD(type);
    FIELD(color);
    FIELD(intensity);
    FIELD(range);
    FIELD(angle);
    FIELD(innerAngle);
    FIELD(shadows);
    FIELD(renderMode);
    FIELD(isWash);
}
DESCRIBE(Environment) {
    FIELD(skyTop);
    FIELD(skyHorizon);
    FIELD(ground);
    FIELD(skyIntensity);
    FIELD(clouds);
    FIELD(ambientIntensity);
    FIELD(reflectionIntensity);
    FIELD(reflection).MayBeEmpty();
    FIELD(lightBoxes);
    FIELD(darkness);
    FIELD(sky).MayBeEmpty();
    FIELD(fog);
    FIELD(fogColor);
    FIELD(fogDensity);
    FIELD(fogStart);
    FIELD(fogEnd);
}

namespace {
auto& Lights() {
    static auto& lights = *new std::vector<Light*>;
    return lights;
}
auto& Environments() {
    static auto& environments = *new std::vector<Environment*>;
    return environments;
}
}  // namespace

const std::vector<Light*>& Light::All() { return Lights(); }
void Light::OnEnable() { Lights().push_back(this); }
void Light::OnDisable() { std::erase(Lights(), this); }

Light* Light::Sun() {
    Light* sun = nullptr;
    for (Light* light : Lights())
        if (light->type == LightType::Sun && (!sun || light->intensity > sun->intensity)) sun = light;
    return sun;
}

const Surroundings& Environment::Current() {
    static const auto& byDefault = *new Surroundings;
    return Holding() ? *Holding() : byDefault;
}
Environment* Environment::Holding() { return Environments().empty() ? nullptr : Environments().back(); }
void Environment::OnEnable() { Environments().push_back(this); }
void Environment::OnDisable() { std::erase(Environments(), this); }
