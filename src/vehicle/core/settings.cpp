/*
 * Lists for the engine which fields the settings have, and gives access to the settings asset. The
 * two tables name the members of the lamp defaults and of the settings proper, and the second
 * holds the first through lightsSetupData. Instance hands out the asset, and SelectedBehaviorType
 * works out from the override switch, the index and the preset list which handling preset holds
 * for the cars.
 */
#include "vehicle/core/settings.h"

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_mixer.h"
#include "engine/objects/scene_object.h"
#include "engine/physics/physics_material.h"
#include "engine/render/material.h"
#include "vehicle/core/asset_instance.h"

// A new enumerator has to be added here as well as in settings.h.
DESCRIBE_ENUM(Torvex_Settings::MobileController, TouchScreen, Gyro, SteeringWheel, Joystick);

DESCRIBE(Torvex_LightSetupData) {
    FIELD(defaultIntensityForHeadlights);
    FIELD(defaultIntensityForBrakeLights);
    FIELD(defaultIntensityForReverseLights);
    FIELD(defaultIntensityForIndicatorLights);
    FIELD(headlightColor);
    FIELD(brakelightColor);
    FIELD(taillightColor);
    FIELD(reverselightColor);
    FIELD(indicatorColor);
    FIELD(useLensFlares);
    // The one field in both tables that is marked this way: lamps can be set up without a flare
    // object.
    FIELD(flare).MayBeEmpty();
}
DESCRIBE(Torvex_Settings) {
    FIELD(multithreading);
    FIELD(deformationBudgetEnabled);
    FIELD(deformationBudgetMs);
    FIELD(deformationBuildBudget);
    FIELD(deformationMemoryCapMB);
    FIELD(behaviorSelectedIndex);
    FIELD(overrideFPS);
    FIELD(overrideFixedTimeStep);
    FIELD(fixedTimeStep);
    FIELD(maxAngularVelocity);
    FIELD(applyMaxAngularVelocity);
    FIELD(maxFPS);
    FIELD(defaultSteeringCurve);
    FIELD(verboseLog);
    FIELD(overrideBehavior);
    // The order of this list matters: behaviorSelectedIndex and Torvex::SetBehavior address a
    // preset by its place in it.
    FIELD(behaviorTypes);
    FIELD(useFixedWheelColliders);
    FIELD(autoReset);
    FIELD(useTelemetry);
    FIELD(useInputDebugger);
    FIELD(useMPH);
    FIELD(autoSaveLoadInputRebind);
    FIELD(mobileController);
    FIELD(mobileControllerEnabled);
    FIELD(gyroSensitivity);
    FIELD(setLayers);
    FIELD(TorvexLayer);
    FIELD(TorvexWheelColliderLayer);
    FIELD(TorvexDetachablePartLayer);
    FIELD(TorvexPropLayer);
    FIELD(TorvexObstacleLayer);
    FIELD(useHeadLightsAsVertexLights);
    FIELD(useBrakeLightsAsVertexLights);
    FIELD(useReverseLightsAsVertexLights);
    FIELD(useIndicatorLightsAsVertexLights);
    FIELD(useOtherLightsAsVertexLights);
    FIELD(lightsSetupData);
    FIELD(lightBox);
    FIELD(TorvexMainCamera);
    FIELD(TorvexHoodCamera);
    FIELD(TorvexWheelCamera);
    FIELD(TorvexCinematicCamera);
    FIELD(TorvexFixedCamera);
    FIELD(TorvexCanvas);
    FIELD(TorvexTelemetry);
    FIELD(contactParticles);
    FIELD(scratchParticles);
    FIELD(wheelSparkleParticles);
    FIELD(damageSmokeParticles);
    FIELD(damageFireParticles);
    FIELD(blowoutParticles);
    FIELD(detachDebrisParticles);
    FIELD(glassShardParticles);
    FIELD(exhaustGas);
    FIELD(skidmarksManager);
    FIELD(wheelBlur);
    FIELD(flarePrefab);
    FIELD(volumeProfilePrefab);
    FIELD(audioMixer);
    FIELD(engineLowClipOn);
    FIELD(engineLowClipOff);
    FIELD(engineMedClipOn);
    FIELD(engineMedClipOff);
    FIELD(engineHighClipOn);
    FIELD(engineHighClipOff);
    FIELD(engineIdleClipOn);
    FIELD(engineIdleClipOff);
    FIELD(engineStartClip);
    FIELD(reversingClip);
    FIELD(windClip);
    FIELD(brakeClip);
    FIELD(wheelDeflateClip);
    FIELD(wheelInflateClip);
    FIELD(wheelFlatClip);
    FIELD(indicatorClip);
    FIELD(bumpClip);
    FIELD(NOSClip);
    FIELD(turboClip);
    FIELD(gearClips);
    FIELD(crashClips);
    FIELD(blowoutClip);
    FIELD(exhaustFlameClips);
    FIELD(lensFlareData);
    // A DataAsset, unlike the field of the same name in Torvex_LightSetupData, which is a
    // SceneObject.
    FIELD(flare);
    FIELD(defaultDecalMaterial);
    FIELD(defaultNeonMaterial);
    FIELD(vehicleColliderMaterial);
}

// This is the asset, not the copy for the running game; it can be empty, so callers test it first.
const Ref<Torvex_Settings>& Torvex_Settings::Instance() { return AssetInstance<Torvex_Settings>("Torvex_Settings"); }

// With three presets, index 2 picks the last one and 3 gives none; with an empty list even the
// default index 0 gives none. The bounds are tested before the cast, which would turn -1 into a
// huge place.
Ref<Torvex_BehaviorType> Torvex_Settings::SelectedBehaviorType() const {
    if (!overrideBehavior || behaviorSelectedIndex < 0 || behaviorSelectedIndex >= behaviorTypes.Count()) return {};
    return behaviorTypes[static_cast<size_t>(behaviorSelectedIndex)];
}
