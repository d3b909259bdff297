// How a car's lights look. Many values come twice: bright things need less light of their own where the picture blooms.
#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/races.h"

class CarLightPatternLibrary_SO;
class Material;
class Shader;

enum class LampOverGlassMode { Never, NoBloomTiers, Always };

struct TierBrightness {
    float headlight = 1;
    float tailLight = 0.4f;
    float tailLightBrakeMultiplier = 2.5f;
    Color tailLightBrakeColor{1, 0.22f, 0.12f, 1};
    float brakeLightIdle = 0.05f, brakeLightOn = 1;
    float signalOn = 1, signalIdle = 0;
    float signalHeadIdle = 0.45f;  // of amber signals in the headlights
};

// A lamp is brightest where its mask is white.
struct LampGradientSettings {
    bool enabled = true;
    float edgeBrightness = 0.35f;
    float fullBrightCore = 0.2f;
    float falloffCurve = 1.5f;
    float grazingAngleDimming = 0;
};

// Lengths in m, angles in degrees.
struct HighBeamFlashSettings {
    bool enabled = true;
    Color tint;
    float pulseOnMs = 150, pulseOffMs = 120;
    int pulses = 2;
    float lampBoostBloom = 2.5f;
    float haloBoost = 2.5f, haloBoostBloom = 2;

    float beamIntensity = 0.1f, beamIntensityBloom = 0.2f;
    float beamLength = 12, beamStartWidth = 0.15f, beamEndWidth = 1.2f;
    float beamTilt = 3;  // downwards
    float beamFalloff = 1.2f;

    float groundIntensity = 1.2f, groundIntensityBloom = 1.5f;
    float groundStart = 0.3f, groundLength = 40, groundNearWidth = 1, groundFarWidth = 5;
    float groundFalloff = 1.2f;

    bool lightOtherCars = true;
    float otherCarsRange = 40, otherCarsConeAngle = 60;
    float otherCarsIntensity = 3, otherCarsIntensityBloom = 3;
    float otherCarsFalloff = 1;
    float otherCarsMaskDepth = 0.8f;  // how far the light reaches behind a car's lit face

    Ref<Material> beamMaterial, groundMaterial, otherCarsMaterial, otherCarsMarkMaterial, otherCarsClearMaterial;

    float Duration() const;  // s, without the last gap
    bool IsLit(float sinceStart) const;
};

struct EmergencyLightsSettings {
    bool enabled = false;
    List<GameMode> activeInModes;  // whose races start the siren by themselves
    Ref<Shader> sirenShader;
    Ref<CarLightPatternLibrary_SO> patternLibrary;
    std::string pattern = "Ambulance Alt Double";
    float litLevel = 1, darkLevel = 0.15f;
    float litLevelBloom = 1.5f, darkLevelBloom = 0.04f;

    // On the road
    Ref<Material> groundMaterial, curtainMaterial;
    bool roadReflection = false;    // also without a capture ring
    float roadReflectionReach = 8;  // m, then
    float wedgeAngle = 60;          // degrees
    float wedgeLength = 1;          // radii
    float wedgeFalloff = 1;
    float wedgeIntensity = 2, wedgeIntensityBloom = 1.2f, wedgeDarkLevel = 0;
    Color wedgeLeftColor{0.15f, 0.45f, 1, 1}, wedgeRightColor{1, 0.1f, 0.06f, 1};

    // Around where the car arrests
    Color ringColor{1, 0.08f, 0.05f, 1};
    float ringWidth = 1;  // m
    float ringIntensity = 1, ringIntensityBloom = 0.6f, ringDarkLevel = 0.35f;
    float ringFadeIn = 1.5f;     // radii from the player at which it is whole
    float curtainHeight = 0.8f;  // m; 0: none
    float curtainIntensity = 0.6f, curtainIntensityBloom = 0.4f;
};

class CarLightProfile_SO : public DataAsset {
public:
    Color headlightColor{1, 0.95f, 0.88f, 1};
    Color tailLightColor{1, 0.05f, 0.03f, 1};
    Color brakeLightColor{1, 0.2f, 0.1f, 1};
    bool brakeLightTintsBaseColor = false;
    Color brakeLightBaseColorOn{0.8f, 0.05f, 0.03f, 1};

    Color signalColor{1, 0.45f, 0, 1};
    bool frontSignalIsDrl = false;  // between blinks it shines like the headlight
    bool signalHeadIsAmber = false;
    bool sequentialSignals = false;
    float sequentialStepTime = 0.15f, sequentialHoldTime = 0.15f, sequentialOffTime = 0.33f;  // s

    TierBrightness bloomTiers{5, 1.5f, 2, {1, 0.1f, 0.05f, 1}, 0.08f, 8, 6, 0, 2};
    TierBrightness noBloomTiers;

    Ref<Shader> gradientShader;  // signals need it too
    LampGradientSettings headlightGradient{false, 1, 0.3f, 1, 0};
    LampGradientSettings tailLightGradient, brakeLightGradient;
    LampOverGlassMode drawLampsOverGlass = LampOverGlassMode::NoBloomTiers;
    bool useBaseMapAsEmissionMap = false;
    List<std::string> keywordsToDisable = {"_OCCLUSIONMAP"};

    Ref<CarLightProfile_SO> highBeamFlashSource;  // whose flash is used in place of this one's
    HighBeamFlashSettings highBeamFlash;
    EmergencyLightsSettings emergencyLights;

    float brakeInputOn = 0.1f, brakeInputOff = 0.05f;

    const CarLightProfile_SO& HighBeamProfile() const { return highBeamFlashSource ? *highBeamFlashSource : *this; }
    const HighBeamFlashSettings& HighBeam() const { return HighBeamProfile().highBeamFlash; }
    const TierBrightness& GetTier(bool bloom) const { return bloom ? bloomTiers : noBloomTiers; }
};
