/*
 * Estimates the light around a place from the sky and ground colours of the scene and hands its
 * coefficients to shader properties. At makes the probe, and Set spreads it over seven vectors,
 * for a material or a set of values alike.
 */
#include "foundation/helpers/light_probe_utility.h"

#include "engine/render/light.h"
#include "engine/render/material.h"

namespace {

template <class Target>
void Set(const LightProbe& probe, Target& target) {
    static const PropertyId linear[] = {"_SHAr", "_SHAg", "_SHAb"}, quadratic[] = {"_SHBr", "_SHBg", "_SHBb"}, last = "_SHC";
    for (size_t c = 0; c < 3; ++c) {
        const auto& sh = probe.sh[c];
        // sh[1], which At fills with the upward share, goes to the second component, and the
        // constant term stands last.
        target.SetVector(linear[c], {sh[3], sh[1], sh[2], sh[0] - sh[6]});
        target.SetVector(quadratic[c], {sh[4], sh[6], sh[5] * 3, sh[7]});
    }
    target.SetVector(last, {probe.sh[0][8], probe.sh[2][8], probe.sh[1][8], 1});
}

}  // namespace

// Half of the sky, half of the ground, and between them by how far the direction points up.
LightProbe LightProbe::At(Vector3) {
    const Surroundings& around = Environment::Current();
    auto light = [&](Color color) {
        // Colours become linear before they are scaled and blended, as light adds up properly only
        // in linear values.
        const Color linear = ToLinear(color);
        return Vector3{linear.r, linear.g, linear.b} * (around.skyIntensity * around.ambientIntensity);
    };
    const Vector3 sky = Lerp(light(around.skyHorizon), light(around.skyTop), 0.45f), ground = light(around.ground) * 0.3f;
    LightProbe probe;
    for (int c = 0; c < 3; ++c) {
        // Half the sum and half the difference meet both ends: sky 0.8 and ground 0.2 give 0.5 and
        // 0.3, which makes 0.8 upwards, 0.2 downwards and 0.5 sideways.
        probe.sh[static_cast<size_t>(c)][0] = (sky[c] + ground[c]) / 2;
        probe.sh[static_cast<size_t>(c)][1] = (sky[c] - ground[c]) / 2;
    }
    return probe;
}

void LightProbeUtility::SetSHCoefficients(const LightProbe& probe, PropertyValues& values) { Set(probe, values); }
void LightProbeUtility::SetSHCoefficients(Vector3 position, PropertyValues& values) { Set(LightProbe::At(position), values); }
void LightProbeUtility::SetSHCoefficients(Vector3 position, Material& material) { Set(LightProbe::At(position), material); }
