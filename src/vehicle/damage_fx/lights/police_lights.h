#pragma once

#include "vehicle/core/component.h"

class Light;

// Flashes red lights in even seconds and blue ones in odd seconds.
class Torvex_PoliceLights : public Torvex_Component {
public:
    enum class SirenMode { Off, On };
    SirenMode sirenMode = SirenMode::Off;
    List<Ref<Light>> redLights, blueLights;

    void SetSiren(SirenMode mode) { sirenMode = mode; }
    void Update();
};
