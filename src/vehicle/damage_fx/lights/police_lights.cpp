#include "vehicle/damage_fx/lights/police_lights.h"

#include "engine/render/light.h"

DESCRIBE_ENUM(Torvex_PoliceLights::SirenMode, Off, On);
DESCRIBE(Torvex_PoliceLights) {
    FIELD(sirenMode);
    FIELD(redLights);
    FIELD(blueLights);
}

void Torvex_PoliceLights::Update() {
    const auto fade = [](const List<Ref<Light>>& lights, bool on) {
        for (const Ref<Light>& light : lights)
            if (light) light->intensity = Lerp(light->intensity, on ? 1 : 0, Time::Delta() * 50);
    };
    const bool flashes = sirenMode == SirenMode::On && ToInt64(Time::Now() * 20) % 3 == 0;
    const bool isRed = flashes && ToInt64(Time::Now()) % 2 == 0;
    fade(redLights, isRed);
    if (!isRed) fade(blueLights, flashes);
}
