/*
 * Lists the fields of the light profile and its nested settings for DESCRIBE, and works out the
 * rhythm of the high beam flash. Duration and IsLit keep no state: the caller supplies the time
 * since the start, and both derive the rhythm from the same pulse settings, so they agree on when
 * the last pulse ends.
 */
#include "presentation/lights/car_light_profile.h"

#include "engine/render/material.h"
#include "presentation/lights/siren/siren_patterns.h"

DESCRIBE_ENUM(LampOverGlassMode, Never, NoBloomTiers, Always);
// The header fills bloomTiers by position: 5 is headlight, 1.5 tailLight, 2 the brake multiplier.
// Reordering the struct would shift those numbers into other fields.
DESCRIBE(TierBrightness) {
    FIELD(headlight);
    FIELD(tailLight);
    FIELD(tailLightBrakeMultiplier);
    FIELD(tailLightBrakeColor);
    FIELD(brakeLightIdle);
    FIELD(brakeLightOn);
    FIELD(signalOn);
    FIELD(signalIdle);
    FIELD(signalHeadIdle);
}
DESCRIBE(LampGradientSettings) {
    FIELD(enabled);
    FIELD(edgeBrightness);
    FIELD(fullBrightCore);
    FIELD(falloffCurve);
    FIELD(grazingAngleDimming);
}
DESCRIBE(HighBeamFlashSettings) {
    FIELD(enabled);
    FIELD(tint);
    FIELD(pulseOnMs);
    FIELD(pulseOffMs);
    FIELD(pulses);
    FIELD(lampBoostBloom);
    FIELD(haloBoost);
    FIELD(haloBoostBloom);
    FIELD(beamIntensity);
    FIELD(beamIntensityBloom);
    FIELD(beamLength);
    FIELD(beamStartWidth);
    FIELD(beamEndWidth);
    FIELD(beamTilt);
    FIELD(beamFalloff);
    FIELD(groundIntensity);
    FIELD(groundIntensityBloom);
    FIELD(groundStart);
    FIELD(groundLength);
    FIELD(groundNearWidth);
    FIELD(groundFarWidth);
    FIELD(groundFalloff);
    FIELD(lightOtherCars);
    FIELD(otherCarsRange);
    FIELD(otherCarsConeAngle);
    FIELD(otherCarsIntensity);
    FIELD(otherCarsIntensityBloom);
    FIELD(otherCarsFalloff);
    FIELD(otherCarsMaskDepth);
    FIELD(beamMaterial).MayBeEmpty();
    FIELD(groundMaterial).MayBeEmpty();
    FIELD(otherCarsMaterial).MayBeEmpty();
    FIELD(otherCarsMarkMaterial).MayBeEmpty();
    FIELD(otherCarsClearMaterial).MayBeEmpty();
}
DESCRIBE(EmergencyLightsSettings) {
    FIELD(enabled);
    FIELD(activeInModes);
    FIELD(sirenShader).MayBeEmpty();
    FIELD(patternLibrary).MayBeEmpty();
    FIELD(pattern);
    FIELD(litLevel);
    FIELD(darkLevel);
    FIELD(litLevelBloom);
    FIELD(darkLevelBloom);
    FIELD(groundMaterial).MayBeEmpty();
    FIELD(curtainMaterial).MayBeEmpty();
    FIELD(roadReflection);
    FIELD(roadReflectionReach);
    FIELD(wedgeAngle);
    FIELD(wedgeLength);
    FIELD(wedgeFalloff);
    FIELD(wedgeIntensity);
    FIELD(wedgeIntensityBloom);
    FIELD(wedgeDarkLevel);
    FIELD(wedgeLeftColor);
    FIELD(wedgeRightColor);
    FIELD(ringColor);
    FIELD(ringWidth);
    FIELD(ringIntensity);
    FIELD(ringIntensityBloom);
    FIELD(ringDarkLevel);
    FIELD(ringFadeIn);
    FIELD(curtainHeight);
    FIELD(curtainIntensity);
    FIELD(curtainIntensityBloom);
}
DESCRIBE(CarLightProfile_SO) {
    FIELD(headlightColor);
    FIELD(tailLightColor);
    FIELD(brakeLightColor);
    FIELD(brakeLightTintsBaseColor);
    FIELD(brakeLightBaseColorOn);
    FIELD(signalColor);
    FIELD(frontSignalIsDrl);
    FIELD(signalHeadIsAmber);
    FIELD(sequentialSignals);
    FIELD(sequentialStepTime);
    FIELD(sequentialHoldTime);
    FIELD(sequentialOffTime);
    FIELD(bloomTiers);
    FIELD(noBloomTiers);
    FIELD(gradientShader).MayBeEmpty();
    FIELD(headlightGradient);
    FIELD(tailLightGradient);
    FIELD(brakeLightGradient);
    FIELD(drawLampsOverGlass);
    FIELD(useBaseMapAsEmissionMap);
    FIELD(keywordsToDisable);
    // Followed for one step only: HighBeamProfile does not look at the source's own source.
    FIELD(highBeamFlashSource).MayBeEmpty();
    FIELD(highBeamFlash);
    FIELD(emergencyLights);
    // Keep this above brakeInputOff. The other way round, an input between the two would switch
    // the brake light on and off on alternate updates.
    FIELD(brakeInputOn);
    FIELD(brakeInputOff);
}

float HighBeamFlashSettings::Duration() const {
    // With the defaults, (150 + 120) * 2 - 120 = 420 ms, so 0.42 s. Zero or negative pulses count
    // as one.
    return ((pulseOnMs + pulseOffMs) * static_cast<float>(std::max(pulses, 1)) - pulseOffMs) / 1000;
}

bool HighBeamFlashSettings::IsLit(float sinceStart) const {
    const float period = (pulseOnMs + pulseOffMs) / 1000;
    // A period of zero has to leave here, as fmod cannot divide by it. With the defaults the
    // period is 0.27 s and all is dark from 0.54 s on.
    if (sinceStart < 0 || period <= 0 || sinceStart >= period * static_cast<float>(std::max(pulses, 1))) return false;
    // At 0.3 s the remainder is 0.03, below 0.15, so the second pulse is lit; at 0.2 s it is 0.2,
    // in the gap.
    return std::fmod(sinceStart, period) < pulseOnMs / 1000;
}
