#include "vehicle/core/settings.h"

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_mixer.h"
#include "engine/objects/scene_object.h"
#include "engine/physics/physics_material.h"
#include "engine/render/material.h"
#include "vehicle/core/asset_instance.h"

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
    FIELD(flare).MayBeEmpty();
}
DESCRIBE(Torvex_Settings) {
    Field("multithreading", &Torvex_Settings::multithreading);
    Field("deformationBudgetEnabled", &Torvex_Settings::deformationBudgetEnabled);
    Field("deformationBudgetMs", &Torvex_Settings::deformationBudgetMs);
    Field("deformationBuildBudget", &Torvex_Settings::deformationBuildBudget);
    Field("deformationMemoryCapMB", &Torvex_Settings::deformationMemoryCapMB);
    Field("behaviorSelectedIndex", &Torvex_Settings::behaviorSelectedIndex);
    Field("overrideFPS", &Torvex_Settings::overrideFPS);
    Field("overrideFixedTimeStep", &Torvex_Settings::overrideFixedTimeStep);
    Field("fixedTimeStep", &Torvex_Settings::fixedTimeStep);
    Field("maxAngularVelocity", &Torvex_Settings::maxAngularVelocity);
    Field("applyMaxAngularVelocity", &Torvex_Settings::applyMaxAngularVelocity);
    Field("maxFPS", &Torvex_Settings::maxFPS);
    Field("defaultSteeringCurve", &Torvex_Settings::defaultSteeringCurve);
    Field("verboseLog", &Torvex_Settings::verboseLog);
    Field("overrideBehavior", &Torvex_Settings::overrideBehavior);
    Field("behaviorTypes", &Torvex_Settings::behaviorTypes);
    Field("useFixedWheelColliders", &Torvex_Settings::useFixedWheelColliders);
    Field("autoReset", &Torvex_Settings::autoReset);
    Field("useTelemetry", &Torvex_Settings::useTelemetry);
    Field("useInputDebugger", &Torvex_Settings::useInputDebugger);
    Field("useMPH", &Torvex_Settings::useMPH);
    Field("autoSaveLoadInputRebind", &Torvex_Settings::autoSaveLoadInputRebind);
    Field("mobileController", &Torvex_Settings::mobileController);
    Field("mobileControllerEnabled", &Torvex_Settings::mobileControllerEnabled);
    Field("gyroSensitivity", &Torvex_Settings::gyroSensitivity);
    Field("setLayers", &Torvex_Settings::setLayers);
    Field("TorvexLayer", &Torvex_Settings::TorvexLayer);
    Field("TorvexWheelColliderLayer", &Torvex_Settings::TorvexWheelColliderLayer);
    Field("TorvexDetachablePartLayer", &Torvex_Settings::TorvexDetachablePartLayer);
    Field("TorvexPropLayer", &Torvex_Settings::TorvexPropLayer);
    Field("TorvexObstacleLayer", &Torvex_Settings::TorvexObstacleLayer);
    Field("useHeadLightsAsVertexLights", &Torvex_Settings::useHeadLightsAsVertexLights);
    Field("useBrakeLightsAsVertexLights", &Torvex_Settings::useBrakeLightsAsVertexLights);
    Field("useReverseLightsAsVertexLights", &Torvex_Settings::useReverseLightsAsVertexLights);
    Field("useIndicatorLightsAsVertexLights", &Torvex_Settings::useIndicatorLightsAsVertexLights);
    Field("useOtherLightsAsVertexLights", &Torvex_Settings::useOtherLightsAsVertexLights);
    FIELD(lightsSetupData);
    Field("lightBox", &Torvex_Settings::lightBox);
    Field("TorvexMainCamera", &Torvex_Settings::TorvexMainCamera);
    Field("TorvexHoodCamera", &Torvex_Settings::TorvexHoodCamera);
    Field("TorvexWheelCamera", &Torvex_Settings::TorvexWheelCamera);
    Field("TorvexCinematicCamera", &Torvex_Settings::TorvexCinematicCamera);
    Field("TorvexFixedCamera", &Torvex_Settings::TorvexFixedCamera);
    Field("TorvexCanvas", &Torvex_Settings::TorvexCanvas);
    Field("TorvexTelemetry", &Torvex_Settings::TorvexTelemetry);
    Field("contactParticles", &Torvex_Settings::contactParticles);
    Field("scratchParticles", &Torvex_Settings::scratchParticles);
    Field("wheelSparkleParticles", &Torvex_Settings::wheelSparkleParticles);
    Field("damageSmokeParticles", &Torvex_Settings::damageSmokeParticles);
    Field("damageFireParticles", &Torvex_Settings::damageFireParticles);
    Field("blowoutParticles", &Torvex_Settings::blowoutParticles);
    Field("detachDebrisParticles", &Torvex_Settings::detachDebrisParticles);
    Field("glassShardParticles", &Torvex_Settings::glassShardParticles);
    Field("exhaustGas", &Torvex_Settings::exhaustGas);
    Field("skidmarksManager", &Torvex_Settings::skidmarksManager);
    Field("wheelBlur", &Torvex_Settings::wheelBlur);
    Field("flarePrefab", &Torvex_Settings::flarePrefab);
    Field("volumeProfilePrefab", &Torvex_Settings::volumeProfilePrefab);
    Field("audioMixer", &Torvex_Settings::audioMixer);
    Field("engineLowClipOn", &Torvex_Settings::engineLowClipOn);
    Field("engineLowClipOff", &Torvex_Settings::engineLowClipOff);
    Field("engineMedClipOn", &Torvex_Settings::engineMedClipOn);
    Field("engineMedClipOff", &Torvex_Settings::engineMedClipOff);
    Field("engineHighClipOn", &Torvex_Settings::engineHighClipOn);
    Field("engineHighClipOff", &Torvex_Settings::engineHighClipOff);
    Field("engineIdleClipOn", &Torvex_Settings::engineIdleClipOn);
    Field("engineIdleClipOff", &Torvex_Settings::engineIdleClipOff);
    Field("engineStartClip", &Torvex_Settings::engineStartClip);
    Field("reversingClip", &Torvex_Settings::reversingClip);
    Field("windClip", &Torvex_Settings::windClip);
    Field("brakeClip", &Torvex_Settings::brakeClip);
    Field("wheelDeflateClip", &Torvex_Settings::wheelDeflateClip);
    Field("wheelInflateClip", &Torvex_Settings::wheelInflateClip);
    Field("wheelFlatClip", &Torvex_Settings::wheelFlatClip);
    Field("indicatorClip", &Torvex_Settings::indicatorClip);
    Field("bumpClip", &Torvex_Settings::bumpClip);
    Field("NOSClip", &Torvex_Settings::NOSClip);
    Field("turboClip", &Torvex_Settings::turboClip);
    Field("gearClips", &Torvex_Settings::gearClips);
    Field("crashClips", &Torvex_Settings::crashClips);
    Field("blowoutClip", &Torvex_Settings::blowoutClip);
    Field("exhaustFlameClips", &Torvex_Settings::exhaustFlameClips);
    Field("lensFlareData", &Torvex_Settings::lensFlareData);
    Field("flare", &Torvex_Settings::flare);
    Field("defaultDecalMaterial", &Torvex_Settings::defaultDecalMaterial);
    Field("defaultNeonMaterial", &Torvex_Settings::defaultNeonMaterial);
    Field("vehicleColliderMaterial", &Torvex_Settings::vehicleColliderMaterial);
}

const Ref<Torvex_Settings>& Torvex_Settings::Instance() { return AssetInstance<Torvex_Settings>("Torvex_Settings"); }

Ref<Torvex_BehaviorType> Torvex_Settings::SelectedBehaviorType() const {
    if (!overrideBehavior || behaviorSelectedIndex < 0 || behaviorSelectedIndex >= behaviorTypes.Count()) return {};
    return behaviorTypes[static_cast<size_t>(behaviorSelectedIndex)];
}
