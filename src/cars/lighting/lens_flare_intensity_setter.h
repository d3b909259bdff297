#pragma once

#include "engine/objects/component.h"

class Renderer;

// Whatever draws a flare.
class ILensFlare {
public:
    virtual ~ILensFlare() = default;
    virtual float Intensity() const = 0;
    virtual void SetIntensity(float intensity) = 0;
};

// Fades a flare out while its lamp is not drawn, and in again.
class LensFlareIntensitySetter : public Component {
public:
    Ref<ILensFlare> lensFlareComponent;
    Ref<Renderer> renderer;  // the lamp
    float baseIntensity = 0;
    float targetIntensity = 0;
    float lerpSpeed = 0;  // per second

    void Update();
};
