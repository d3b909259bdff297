#pragma once

#include "engine/objects/component.h"

class LensFlare;
class Renderer;

// Fades a flare out while its lamp is not drawn, and in again.
class LensFlareIntensitySetter : public Component {
public:
    Ref<LensFlare> lensFlareComponent;
    Ref<Renderer> renderer;  // the lamp
    float baseIntensity = 0;
    float targetIntensity = 0;
    float lerpSpeed = 0;  // per second

    void Update();
};
