#pragma once

#include "engine/core/scratch.h"
#include "engine/math/gradient.h"
#include "vehicle/core/component.h"

class ParticleSystem;

// Smoke or dust of one wheel on one kind of ground; on that ground's particle template.
class Torvex_WheelSlipParticles : public Torvex_Component {
public:
    float minEmissionRate = 2.5f, maxEmissionRate = 25;  // particles a second, at volume 0 and 1
    Ref<ParticleSystem> contactPatchParticles;           // a second emitter, where the tyre touches
    float minContactEmissionRate = 5, maxContactEmissionRate = 80;
    float coldSmokeAlphaMultiplier = 0.55f;

    ParticleSystem* WheelParticles();  // the one on this object, or null
    void Emit(bool state, float volume = 0.5f);
    void Emit(bool state, float volume, float temperatureNormalized);
    void SetEmissionRate(float volume);
    void SetSmokeDensity(float temperatureNormalized);
    Color SmokeColor();  // of hot tyres; cold ones smoke thinner
    void SetSmokeColor(Color color);
    static Gradient ScaleAlpha(Gradient source, float multiplier);  // of one or two colours; more stay as they are

protected:
    bool NeedsCar() const override { return false; }

private:
    Ref<ParticleSystem> wheelParticles;
    bool loggedMissingParticles = false;
    bool baseColorsCached = false;
    Gradient baseStartColor{WithRoom<GradientStop>(2)}, baseContactStartColor{WithRoom<GradientStop>(2)};
};
