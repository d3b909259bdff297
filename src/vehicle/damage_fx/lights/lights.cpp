#include "vehicle/damage_fx/lights/lights.h"

#include "engine/render/camera.h"
#include "engine/render/lens_flare.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/core/settings.h"

DESCRIBE_ENUM(Torvex_Light::LightType, Headlight_LowBeam, Headlight_HighBeam, Brakelight, Taillight, Reverselight,
              IndicatorLeftLight, IndicatorRightLight);
DESCRIBE(Torvex_EmissiveRenderer) {
    FIELD(emissiveRenderer).MayBeEmpty();
    FIELD(emissiveMaterialIndex);
    FIELD(emissiveMaterial).MayBeEmpty();
    FIELD(emissiveColor);
    FIELD(shaderKeywordEmissionEnable);
    FIELD(shaderKeywordEmissionColor);
}
DESCRIBE(Torvex_Light) {
    FIELD(lightType);
    FIELD(lightRendererMode);
    FIELD(overrideRenderMode);
    FIELD(intensity);
    FIELD(smoothness);
    FIELD(additionalEmissiveRenderers);
    FIELD(useLensFlares);
    FIELD(flareBrightness);
    FIELD(isBreakable);
    FIELD(strength);
    FIELD(breakPoint);
    FIELD(broken);
}
DESCRIBE(Torvex_Lights) {
    Order(-5);
    FIELD(lowBeamHeadlights);
    FIELD(highBeamHeadlights);
    FIELD(highBeamWithLowBeamOnly);
    FIELD(indicatorsLeft);
    FIELD(indicatorsRight);
    FIELD(indicatorsAll);
}
DESCRIBE(Torvex_LightBox) {}

// --- glass ---

void Torvex_EmissiveRenderer::FindMaterial() {
    if (emissiveRenderer && !emissiveMaterial) emissiveMaterial = emissiveRenderer->OwnMaterial(emissiveMaterialIndex);
}

void Torvex_EmissiveRenderer::Glow(float lightIntensity) const {
    if (!emissiveMaterial) return;
    if (!shaderKeywordEmissionEnable.empty()) emissiveMaterial->SetKeyword(shaderKeywordEmissionEnable, true);
    if (!shaderKeywordEmissionColor.empty())
        emissiveMaterial->SetColor(PropertyId(shaderKeywordEmissionColor), emissiveColor * lightIntensity);
    if (emissiveMaterial->Has("_EmissiveExposureWeight")) emissiveMaterial->SetFloat("_EmissiveExposureWeight", 0.5f);
}

// --- a lamp ---

bool Torvex_Light::JoinCar(Torvex_CarController& car) {
    if (car.Lights()) car.Lights()->RegisterLight(this);
    return true;
}

Light& Torvex_Light::LightSource() {
    if (!lightSource) lightSource = Get<Light>();
    if (!lightSource) (lightSource = object->Add<Light>())->type = ::LightType::Spot;
    return *lightSource;
}

void Torvex_Light::Reload() {
    if (const Ref<Light> light = Get<Light>()) light->intensity = 0;
    finalFlareBrightness = 0;
}

void Torvex_Light::Start() {
    if (useLensFlares) lensFlare = Get<LensFlare>();
    orgStrength = strength;
    if (!overrideRenderMode) ChooseRenderMode();
    FindMaterial();
    for (Torvex_EmissiveRenderer& glass : additionalEmissiveRenderers) glass.FindMaterial();
}

void Torvex_Light::ChooseRenderMode() {
    const Torvex_Settings& settings = *TorvexSettings();
    bool isCheap = settings.useIndicatorLightsAsVertexLights;
    switch (lightType) {
        case LightType::Headlight_HighBeam: return;
        case LightType::Headlight_LowBeam: isCheap = settings.useHeadLightsAsVertexLights; break;
        case LightType::Brakelight:
        case LightType::Taillight: isCheap = settings.useBrakeLightsAsVertexLights; break;
        case LightType::Reverselight: isCheap = settings.useReverseLightsAsVertexLights; break;
        default: break;
    }
    lightRendererMode = isCheap ? LightRenderMode::PerVertex : LightRenderMode::PerPixel;
}

float Torvex_Light::WantedIntensity() {
    constexpr float kAsTailLight = 0.3f;  // of a brake light on a car without tail lights
    if (broken || !CarController() || !CarController()->Lights()) return 0;
    const Torvex_Lights& switches = *CarController()->Lights();
    const auto when = [&](bool on) { return on ? intensity : 0; };
    const bool isBlinkLit = switches.indicatorTimer < 0.5f;
    switch (lightType) {
        case LightType::Headlight_LowBeam:
        case LightType::Taillight: return when(switches.lowBeamHeadlights);
        case LightType::Headlight_HighBeam:
            return when(switches.highBeamHeadlights && (switches.lowBeamHeadlights || !switches.highBeamWithLowBeamOnly));
        case LightType::Brakelight:
            return switches.brakeLights ? intensity : switches.lowBeamHeadlights && !switches.tailLightFound ? kAsTailLight : 0;
        case LightType::Reverselight: return when(switches.reverseLights);
        case LightType::IndicatorLeftLight: return when(isBlinkLit && (switches.indicatorsLeft || switches.indicatorsAll));
        case LightType::IndicatorRightLight: return when(isBlinkLit && (switches.indicatorsRight || switches.indicatorsAll));
    }
    return 0;
}

void Torvex_Light::Update() {
    Light& light = LightSource();
    light.intensity = Lerp(light.intensity, WantedIntensity(), Time::Delta() * smoothness * 100);
    light.renderMode = lightRendererMode;
    Glow(light.intensity);
    for (const Torvex_EmissiveRenderer& glass : additionalEmissiveRenderers) glass.Glow(light.intensity);
    if (useLensFlares && lensFlare) UpdateFlare();
}

// It fades as the camera leaves the lamp's axis, and is gone at 100 degrees.
void Torvex_Light::UpdateFlare() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const Vector3 toCamera = camera->transform->Position() - transform->Position();
    const float angle = Angle(transform->Forward(), toCamera);
    const float share = Approximately(angle, 0) ? 1 : (1 - angle / 100) * 8 / toCamera.Length() / 3;
    finalFlareBrightness = std::max(flareBrightness * share, 0.f);
    lensFlare->intensity = finalFlareBrightness * LightSource().intensity;
}

void Torvex_Light::OnCollision(float impulse) {
    constexpr float kStrengthPerImpulse = 20;
    if (!IsEnabled() || !isBreakable || broken) return;
    strength = std::max(strength - kStrengthPerImpulse * impulse, 0.f);
    broken = strength <= static_cast<float>(breakPoint);
    if (broken) Torvex_Events::OnTorvexLightBroken(CarController(), this);
}

void Torvex_Light::OnRepair() {
    if (!IsEnabled()) return;
    broken = false;
    strength = orgStrength;
}

// --- the switches ---

bool Torvex_Lights::JoinCar(Torvex_CarController& car) { return car.Lights() = this, true; }

void Torvex_Lights::RegisterLight(const Ref<Torvex_Light>& light) {
    if (!lights.Contains(light)) lights.push_back(light);
    if (light->lightType == Type::Taillight) tailLightFound = true;
    if (light->lightType == Type::Headlight_HighBeam) highBeamLightFound = true;
}

void Torvex_Lights::GetAllLights() { lights = GetAllInChildren<Torvex_Light>(true); }

List<Ref<Torvex_Light>> Torvex_Lights::OfTypes(Type one, Type other) const {
    List<Ref<Torvex_Light>> found;
    for (const Ref<Torvex_Light>& light : lights)
        if (light && (light->lightType == one || light->lightType == other)) found.push_back(light);
    return found;
}

void Torvex_Lights::Update() {
    std::erase_if(lights, [](const Ref<Torvex_Light>& light) { return !light; });
    if (const Ref<Torvex_CarController>& car = CarController()) {
        brakeLights = car->brakeInput_V >= 0.1f;
        reverseLights = car->reversingNow;
    }
    indicatorTimer += Time::Delta();
    if (indicatorTimer >= 1 || !(indicatorsLeft || indicatorsRight || indicatorsAll)) indicatorTimer = 0;
}
