#include "foundation/holders/settings_variables_holder.h"

#include "engine/core/log.h"
#include "engine/render/post_effects.h"
#include "engine/text/format.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_type.h"

DESCRIBE_ENUM(MaterialQuality, Low, Medium, High);
DESCRIBE(SettingsType_SO) {
    using S = SettingsType_SO;
    Field("smokePreRaceMaxParticles", &S::smokePreRaceMaxParticles);
    Field("smokeRaceMaxParticles", &S::smokeRaceMaxParticles);
    Field("preRaceEmissionRateOverTimeForPlayer", &S::preRaceEmissionRateOverTimeForPlayer);
    Field("preRaceEmissionRateOverTimeDistanceForPlayer", &S::preRaceEmissionRateOverTimeDistanceForPlayer);
    Field("preRaceEmissionRateOverTimeForAI", &S::preRaceEmissionRateOverTimeForAI);
    Field("preRaceEmissionRateOverTimeDistanceForAI", &S::preRaceEmissionRateOverTimeDistanceForAI);
    Field("raceEmissionRateOverTimeForPlayer", &S::raceEmissionRateOverTimeForPlayer);
    Field("raceEmissionRateOverTimeDistanceForPlayer", &S::raceEmissionRateOverTimeDistanceForPlayer);
    Field("raceEmissionRateOverTimeForAI", &S::raceEmissionRateOverTimeForAI);
    Field("raceEmissionRateOverTimeDistanceForAI", &S::raceEmissionRateOverTimeDistanceForAI);
    Field("groundMaxParticleCountPercentage", &S::groundMaxParticleCountPercentage);
    Field("skidmarksOn", &S::skidmarksOn);
    Field("smokeEmissionRate", &S::smokeEmissionRate);
    Field("materialQuality", &S::materialQuality);
    Field("usePostProcessingVolume", &S::usePostProcessingVolume);
    Field("useFog", &S::useFog);
    Field("useStoreGroundReflection", &S::useStoreGroundReflection);
}
DESCRIBE(SettingsTypeHolder_SO) { Field("settingsSOdict", &SettingsTypeHolder_SO::settingsSOdict); }

DESCRIBE(SettingsVariablesHolder_SO) {
    using S = SettingsVariablesHolder_SO;
    Property("qualitySettings", &S::Quality, &S::SetQuality).Default(QualitySettings::MEDIUM).Saved("qs");
    Field("masterVolume", &S::masterVolume).Saved("msv");
    Field("musicVolume", &S::musicVolume).Saved("mv2");
    Field("sfxVolume", &S::sfxVolume).Saved("sxv2");
    Field("carSfxVolume", &S::carSfxVolume).Saved("csv");
    Field("isKMH", &S::isKMH).Saved("km");
    Field("carControlSettings", &S::carControlSettings).Saved("cs");
    Field("isTrailEnabled", &S::isTrailEnabled).Saved("tr");
    Field("isTiltControlOn", &S::isTiltControlOn).Saved("ti");
    Field("isSteeringWheelControlOn", &S::isSteeringWheelControlOn).Saved("sw");
    Field("friendRequestNotifications", &S::friendRequestNotifications).Saved("fr");
    Field("autoDeclineFriendRequests", &S::autoDeclineFriendRequests).Saved("afr");
    Field("autoDeclineMultiplayerRaceInvites", &S::autoDeclineMultiplayerRaceInvites).Saved("amr");
    Field("friendRequestPushNotifications", &S::friendRequestPushNotifications).Saved("frpn");
    Field("multiplayerRaceInvitePushNotifications", &S::multiplayerRaceInvitePushNotifications).Saved("mrpn");
    Field("isVibrationOn", &S::isVibrationOn).Saved("vb");
    Field("isLaneAssistOn", &S::isLaneAssistOn).Saved("la");
    Field("steeringWeight", &S::steeringWeight).Saved("stw");
    Field("preferredRaceCameraMode", &S::preferredRaceCameraMode).Saved("rcm");
    Field("raceCameraTuning", &S::raceCameraTuning).Saved("camt");
    Field("raceCameraTuningRanges", &S::raceCameraTuningRanges);
    Field("graphicsResolution", &S::graphicsResolution).Saved("gr");
    Field("graphicsTextureQuality", &S::graphicsTextureQuality).Saved("gtq");
    Field("graphicsRenderDistance", &S::graphicsRenderDistance).Saved("grd");
    Field("graphicsShadows", &S::graphicsShadows).Saved("gsh");
    Field("graphicsPostProcessing", &S::graphicsPostProcessing).Saved("gpp");
    Field("graphicsRealtimeReflections", &S::graphicsRealtimeReflections).Saved("grr");
    Field("graphicsReflectionQuality", &S::graphicsReflectionQuality).Saved("grq");
    Field("graphicsMotionBlur", &S::graphicsMotionBlur).Saved("gmb");
    Field("graphicsMotionBlurQuality", &S::graphicsMotionBlurQuality).Saved("gmq");
    Field("targetFPS", &S::targetFPS).Saved("fps");
    Field("isGraphicsCustom", &S::isGraphicsCustom).Saved("gcu");
    Field("graphicsSettingsVersion", &S::graphicsSettingsVersion).Saved("gver");
    Field("graphicsPostMaster", &S::graphicsPostMaster).Saved("gpm");
    Field("graphicsColorCorrection", &S::graphicsColorCorrection).Saved("gcc");
    Field("graphicsBloom", &S::graphicsBloom).Saved("gbl");
    Field("graphicsBloomQuality", &S::graphicsBloomQuality).Saved("gbq");
    Field("graphicsVignette", &S::graphicsVignette).Saved("gvg");
    Field("graphicsChromaticAberration", &S::graphicsChromaticAberration).Saved("gca");
    Field("graphicsLensFlare", &S::graphicsLensFlare).Saved("glf");
    Field("graphicsLensFlareQuality", &S::graphicsLensFlareQuality).Saved("glq");
    Field("graphicsAntiAliasing", &S::graphicsAntiAliasing).Saved("gaa");
    Field("graphicsColorVision", &S::graphicsColorVision).Saved("gcv");
    Field("graphicsRearMirror", &S::graphicsRearMirror).Saved("grm");
    Field("graphicsMirrorQuality", &S::graphicsMirrorQuality).Saved("grmq");
    Field("graphicsShadowsOn", &S::graphicsShadowsOn).Saved("gsho");
    Field("graphicsUpscaler", &S::graphicsUpscaler).Saved("gup");
    Field("graphicsBrightness", &S::graphicsBrightness).Saved("gbr");
    Field("graphicsThermalAuto", &S::graphicsThermalAuto).Saved("gta");
    Field("qualitySettingsSODict", &S::qualitySettingsSODict);
    Field("sceneVolumes", &S::sceneVolumes);
}

Ref<VolumeProfile> SettingsVariablesHolder_SO::GetVolumeProfile(SceneNames scene, const std::string& platform) const {
    const auto* platforms = sceneVolumes.Find(scene);
    const auto* profile = platforms ? platforms->Find(platform) : nullptr;
    if (profile) return *profile;
    LogError(Format("VolumeProfile not found for Scene: {0}, Platform: {1}", scene, platform));
    return {};
}

// A later version may know more of them.
void SettingsVariablesHolder_SO::SetQuality(QualitySettings quality) {
    if (quality < QualitySettings::VERY_LOW || quality > QualitySettings::ULTRA)
        throw std::out_of_range("there is no quality " + EnumName(quality));
    qualitySettings = quality;
}

void SettingsVariablesHolder_SO::SetToDefaultValues() {
    qualitySettings = QualitySettings::HIGH;
    masterVolume->Value = 1;
    musicVolume->Value = sfxVolume->Value = 0.9f;
    carSfxVolume->Value = 0.5f;
    isTrailEnabled->Value = GlobalVariablesHolder_SO::Instance()->GetRemoteValue<bool>("IsTrailEnabled");
    isKMH->Value = true;
    carControlSettings->controlSettingType = CarControlSettingType::KEYBOARD;  // which serves pads too

    friendRequestNotifications->Value = true;
    autoDeclineFriendRequests->Value = autoDeclineMultiplayerRaceInvites->Value = false;
    friendRequestPushNotifications->Value = multiplayerRaceInvitePushNotifications->Value = true;

    isVibrationOn->Value = isLaneAssistOn->Value = true;
    steeringWeight = ::SteeringWeight::Medium;
    preferredRaceCameraMode->Value = static_cast<int>(RaceCameraMode::ChaseFar);
    raceCameraTuning.ResetAll();

    for (const auto& level : {graphicsResolution, graphicsTextureQuality, graphicsRenderDistance, graphicsShadows,
                              graphicsReflectionQuality, graphicsMotionBlurQuality})
        level->Value = 2;
    graphicsPostProcessing->Value = 0;
    graphicsRealtimeReflections->Value = graphicsMotionBlur->Value = true;
    targetFPS->Value = 60;
    isGraphicsCustom = graphicsThermalAuto = false;
    graphicsBrightness = graphicsColorVision = graphicsSettingsVersion = 0;
}

void SettingsVariablesHolder_SO::SetToWhatSavesLeaveOut() {
    qualitySettings = QualitySettings::MEDIUM;
    carControlSettings->controlSettingType = CarControlSettingType::ONLY_STEERING_BUTTONS;
    for (bool* flag :
         {&graphicsPostMaster, &graphicsColorCorrection, &graphicsBloom, &graphicsVignette, &graphicsChromaticAberration,
          &graphicsLensFlare, &graphicsAntiAliasing, &graphicsRearMirror, &graphicsShadowsOn, &graphicsUpscaler})
        *flag = false;
    graphicsBloomQuality = graphicsLensFlareQuality = graphicsMirrorQuality = 0;
}
