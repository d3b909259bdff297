#include "vehicle/effects/wheel_slip_particles.h"

#include "engine/particles/particle_system.h"

DESCRIBE(Torvex_WheelSlipParticles) {
    FIELD(minEmissionRate);
    FIELD(maxEmissionRate);
    FIELD(contactPatchParticles).MayBeEmpty();
    FIELD(minContactEmissionRate);
    FIELD(maxContactEmissionRate);
    FIELD(coldSmokeAlphaMultiplier);
}

ParticleSystem* Torvex_WheelSlipParticles::WheelParticles() {
    if (!wheelParticles) wheelParticles = Get<ParticleSystem>();
    if (!wheelParticles && !std::exchange(loggedMissingParticles, true))
        LogError(object->name + " shows no wheel slip: its template needs a particle system.");
    return wheelParticles.Get();
}

void Torvex_WheelSlipParticles::Emit(bool state, float volume) {
    if (WheelParticles()) wheelParticles->emits = state;
    if (contactPatchParticles) contactPatchParticles->emits = state;
    SetEmissionRate(volume);
}

void Torvex_WheelSlipParticles::Emit(bool state, float volume, float temperatureNormalized) {
    Emit(state, volume);
    SetSmokeDensity(temperatureNormalized);
}

void Torvex_WheelSlipParticles::SetEmissionRate(float volume) {
    if (WheelParticles()) wheelParticles->rate = Lerp(minEmissionRate, maxEmissionRate, volume);
    if (contactPatchParticles) contactPatchParticles->rate = Lerp(minContactEmissionRate, maxContactEmissionRate, volume);
}

void Torvex_WheelSlipParticles::SetSmokeDensity(float temperatureNormalized) {
    if (!WheelParticles()) return;
    if (!std::exchange(baseColorsCached, true)) {
        baseStartColor = wheelParticles->startColor;
        if (contactPatchParticles) baseContactStartColor = contactPatchParticles->startColor;
    }
    const float multiplier = Lerp(coldSmokeAlphaMultiplier, 1, temperatureNormalized);
    const auto thin = [multiplier](ParticleSystem& smoke, const Gradient& base) {
        Gradient color = std::move(smoke.startColor);  // whose memory serves again
        color = base;
        smoke.startColor = ScaleAlpha(std::move(color), multiplier);
    };
    thin(*wheelParticles, baseStartColor);
    if (contactPatchParticles) thin(*contactPatchParticles, baseContactStartColor);
}

Color Torvex_WheelSlipParticles::SmokeColor() {
    return (baseColorsCached || !WheelParticles() ? baseStartColor : wheelParticles->startColor).At(0);
}

void Torvex_WheelSlipParticles::SetSmokeColor(Color color) {
    if (!WheelParticles()) return;
    wheelParticles->SetStartColor(color);
    baseStartColor = wheelParticles->startColor;
    if (!contactPatchParticles) return;
    const float density = (baseColorsCached ? baseContactStartColor : contactPatchParticles->startColor).At(0).a;
    contactPatchParticles->SetStartColor(color.WithAlpha(density));
    baseContactStartColor = contactPatchParticles->startColor;
}

Gradient Torvex_WheelSlipParticles::ScaleAlpha(Gradient source, float multiplier) {
    if (source.stops.Count() <= 2)
        for (GradientStop& stop : source.stops) stop.color.a *= multiplier;
    return source;
}
