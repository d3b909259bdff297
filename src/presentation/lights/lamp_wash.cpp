/*
 * Sets the brightness of a car's real lights each frame from how dark it is and what the light
 * controller reports. DelayInit must have found the siren lamp before it can shine.
 */
#include "presentation/lights/lamp_wash.h"

#include "engine/render/light.h"
#include "engine/render/roof.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_profile.h"
#include "presentation/lights/siren/siren_patterns.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(LampWash) {
    FIELD(lights);
    FIELD(headlights);
    FIELD(headlightIntensity);
    FIELD(sirenIntensity);
    FIELD(sirenShareByDay);
}

// Where only a few lamps are drawn, the player's come first.
void LampWash::DelayInit() {
    const auto driver = carComponentController->GetCarComponent<DravikProxyControllerBase>();
    if (driver && driver->isPlayer()) headlights->renderMode = LightRenderMode::PerPixel;
    for (const Ref<Light>& lamp : GetAllInChildren<Light>())
        if (lamp != headlights) siren = lamp;
}

void LampWash::LateUpdate() {
    // The darker of the two counts, so a tunnel at noon works like night.
    const float darkness = std::max(Environment::Current().darkness, Roof::CoverAt(transform->Position()));
    // At darkness 0.25 the headlights give nothing; at 0.625 they give half, 0.65 of the default
    // 1.3.
    headlights->intensity = lights->AreLightsOff() ? 0 : headlightIntensity * InverseLerp(0.25f, 1, darkness);
    if (siren) ShineSiren(darkness);
}

// It is never quite dark between two flashes: other lamps would take its place for that moment, and flicker.
void LampWash::ShineSiren(float darkness) {
    constexpr float kBetweenFlashes = 0.15f;
    siren->intensity = 0;
    if (!lights->sirenOn) return;
    const bool left = lights->IsSirenLit(SirenGroup::Left), right = lights->IsSirenLit(SirenGroup::Right);
    const EmergencyLightsSettings& look = lights->profile->emergencyLights;
    // Left wins when both are lit, and between flashes the last colour stays.
    if (left || right) siren->color = left ? look.wedgeLeftColor : look.wedgeRightColor;
    // With the defaults, full daylight gives 4.5 * 0.25 = 1.125 in a flash and about 0.17 between
    // two.
    siren->intensity = sirenIntensity * Lerp(sirenShareByDay, 1, darkness) * (left || right ? 1 : kBetweenFlashes);
}
