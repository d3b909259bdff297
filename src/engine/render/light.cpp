#include "engine/render/light.h"

#include "engine/render/cube_texture.h"

DESCRIBE_ENUM(LightType, Sun, Point, Spot);
DESCRIBE_ENUM(LightShadows, Off, Hard, Soft);
DESCRIBE_ENUM(LightRenderMode, Auto, PerPixel, PerVertex);
DESCRIBE_ENUM(FogKind, Off, Linear, Exponential, ExponentialSquared);
DESCRIBE(Light) {
    Field("type", &Light::type);
    Field("color", &Light::color);
    Field("intensity", &Light::intensity);
    Field("range", &Light::range);
    Field("angle", &Light::angle);
    Field("innerAngle", &Light::innerAngle);
    Field("shadows", &Light::shadows);
    FIELD(renderMode);
    FIELD(isWash);
}
DESCRIBE(Environment) {
    Field("skyTop", &Environment::skyTop);
    Field("skyHorizon", &Environment::skyHorizon);
    Field("ground", &Environment::ground);
    Field("skyIntensity", &Environment::skyIntensity);
    Field("clouds", &Environment::clouds);
    Field("ambientIntensity", &Environment::ambientIntensity);
    Field("reflectionIntensity", &Environment::reflectionIntensity);
    FIELD(reflection).MayBeEmpty();
    Field("lightBoxes", &Environment::lightBoxes);
    Field("darkness", &Environment::darkness);
    Field("sky", &Environment::sky).MayBeEmpty();
    Field("fog", &Environment::fog);
    Field("fogColor", &Environment::fogColor);
    Field("fogDensity", &Environment::fogDensity);
    Field("fogStart", &Environment::fogStart);
    Field("fogEnd", &Environment::fogEnd);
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
