/*
 * Ties the player's settings to their short names in a save, and supplies two different sets of
 * starting values. SetToDefaultValues gives the recommended choices, while SetToWhatSavesLeaveOut
 * prepares the object for a save that names only some of them. Many settings are shared variable
 * objects, so both methods write into those objects instead of replacing them. The rest are plain
 * members. The effect costs of each quality level and the volume profiles are described here too,
 * but as authored data without a name in the save.
 */
#include "foundation/holders/settings_variables_holder.h"

#include "engine/core/log.h"
#include "engine/render/post_effects.h"
#include "engine/text/format.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_type.h"

DESCRIBE_ENUM(MaterialQuality, Low, Medium, High);
DESCRIBE(SettingsType_SO) {
    FIELD(smokePreRaceMaxParticles);
    FIELD(smokeRaceMaxParticles);
    FIELD(preRaceEmissionRateOverTimeForPlayer);
    FIELD(preRaceEmissionRateOverTimeDistanceForPlayer);
    FIELD(preRaceEmissionRateOverTimeForAI);
    FIELD(preRaceEmissionRateOverTimeDistanceForAI);
    FIELD(raceEmissionRateOverTimeForPlayer);
    FIELD(raceEmissionRateOverTimeDistanceForPlayer);
    FIELD(raceEmissionRateOverTimeForAI);
    FIELD(raceEmissionRateOverTimeDistanceForAI);
    FIELD(groundMaxParticleCountPercentage);
    FIELD(skidmarksOn);
    FIELD(smokeEmissionRate);
    FIELD(materialQuality);
    FIELD(usePostProcessingVolume);
    FIELD(useFog);
    FIELD(useStoreGroundReflection);
}
DESCRIBE(SettingsTypeHolder_SO) { FIELD(settingsSOdict); }

DESCRIBE(SettingsVariablesHolder_SO) {
    using S = SettingsVariablesHolder_SO;
    // Goes through the getter and setter, so a quality that is read passes the range check in
    // SetQuality. MEDIUM is also the member's initial value and the one in SetToWhatSavesLeaveOut;
    // keep the three equal.
    Property("qualitySettings", &S::Quality, &S::SetQuality).Default(QualitySettings::MEDIUM).Saved("qs");
    // The short names are what existing saves contain. Renaming one cuts players off from the
    // value stored under the old name, and each must stay unique in this list.
    FIELD(masterVolume).Saved("msv");
    FIELD(musicVolume).Saved("mv2");
    FIELD(sfxVolume).Saved("sxv2");
    FIELD(carSfxVolume).Saved("csv");
    FIELD(isKMH).Saved("km");
    FIELD(carControlSettings).Saved("cs");
    FIELD(isTrailEnabled).Saved("tr");
    FIELD(isTiltControlOn).Saved("ti");
    FIELD(isSteeringWheelControlOn).Saved("sw");
    FIELD(friendRequestNotifications).Saved("fr");
    FIELD(autoDeclineFriendRequests).Saved("afr");
    FIELD(autoDeclineMultiplayerRaceInvites).Saved("amr");
    FIELD(friendRequestPushNotifications).Saved("frpn");
    FIELD(multiplayerRaceInvitePushNotifications).Saved("mrpn");
    FIELD(isVibrationOn).Saved("vb");
    FIELD(isLaneAssistOn).Saved("la");
    FIELD(steeringWeight).Saved("stw");
    FIELD(preferredRaceCameraMode).Saved("rcm");
    FIELD(raceCameraTuning).Saved("camt");
    // Has no name in the save: the ranges say what the sliders mean, while the player's own slider
    // positions are in raceCameraTuning.
    FIELD(raceCameraTuningRanges);
    FIELD(graphicsResolution).Saved("gr");
    FIELD(graphicsTextureQuality).Saved("gtq");
    FIELD(graphicsRenderDistance).Saved("grd");
    FIELD(graphicsShadows).Saved("gsh");
    FIELD(graphicsPostProcessing).Saved("gpp");
    FIELD(graphicsRealtimeReflections).Saved("grr");
    FIELD(graphicsReflectionQuality).Saved("grq");
    FIELD(graphicsMotionBlur).Saved("gmb");
    FIELD(graphicsMotionBlurQuality).Saved("gmq");
    FIELD(targetFPS).Saved("fps");
    FIELD(isGraphicsCustom).Saved("gcu");
    FIELD(graphicsSettingsVersion).Saved("gver");
    FIELD(graphicsPostMaster).Saved("gpm");
    FIELD(graphicsColorCorrection).Saved("gcc");
    FIELD(graphicsBloom).Saved("gbl");
    FIELD(graphicsBloomQuality).Saved("gbq");
    FIELD(graphicsVignette).Saved("gvg");
    FIELD(graphicsChromaticAberration).Saved("gca");
    FIELD(graphicsLensFlare).Saved("glf");
    FIELD(graphicsLensFlareQuality).Saved("glq");
    FIELD(graphicsAntiAliasing).Saved("gaa");
    FIELD(graphicsColorVision).Saved("gcv");
    FIELD(graphicsRearMirror).Saved("grm");
    FIELD(graphicsMirrorQuality).Saved("grmq");
    FIELD(graphicsShadowsOn).Saved("gsho");
    FIELD(graphicsUpscaler).Saved("gup");
    FIELD(graphicsBrightness).Saved("gbr");
    FIELD(graphicsThermalAuto).Saved("gta");
    FIELD(qualitySettingsSODict);
    FIELD(sceneVolumes);
}

// Looks up the scene first and then the platform within it. A miss at either step ends in the same
// log entry and an empty result, so callers must be ready for none.
Ref<VolumeProfile> SettingsVariablesHolder_SO::GetVolumeProfile(SceneNames scene, const std::string& platform) const {
    const auto* platforms = sceneVolumes.Find(scene);
    const auto* profile = platforms ? platforms->Find(platform) : nullptr;
    // Tests whether there is an entry, not whether it holds a profile: an entry with an empty
    // reference is returned without a log entry.
    if (profile) return *profile;
    LogError(Format("VolumeProfile not found for Scene: {0}, Platform: {1}", scene, platform));
    return {};
}

// A later version may know more of them.
void SettingsVariablesHolder_SO::SetQuality(QualitySettings quality) {
    // Relies on VERY_LOW being the lowest and ULTRA the highest value of the enum; a new level
    // outside them needs a change here. The check comes before the assignment, so a refused value
    // leaves the old one.
    if (quality < QualitySettings::VERY_LOW || quality > QualitySettings::ULTRA)
        throw std::out_of_range("there is no quality " + EnumName(quality));
    qualitySettings = quality;
}

// The sound variables, isKMH and carControlSettings are not created by the class itself, so they
// must have been filled in before this is called.
void SettingsVariablesHolder_SO::SetToDefaultValues() {
    qualitySettings = QualitySettings::HIGH;
    masterVolume->Value = 1;
    musicVolume->Value = sfxVolume->Value = 0.9f;
    carSfxVolume->Value = 0.5f;
    // The one default that is not fixed in the code: it takes what the remote value holds at this
    // moment. A value that arrives later does not change the setting by itself.
    isTrailEnabled->Value = GlobalVariablesHolder_SO::Instance()->GetRemoteValue<bool>("IsTrailEnabled");
    isKMH->Value = true;
    carControlSettings->controlSettingType = CarControlSettingType::KEYBOARD;  // which serves pads too

    friendRequestNotifications->Value = true;
    autoDeclineFriendRequests->Value = autoDeclineMultiplayerRaceInvites->Value = false;
    friendRequestPushNotifications->Value = multiplayerRaceInvitePushNotifications->Value = true;

    isVibrationOn->Value = isLaneAssistOn->Value = true;
    steeringWeight = ::SteeringWeight::Medium;
    // Kept as a plain number, which is also what is saved, so renumbering RaceCameraMode would
    // change the meaning of existing saves.
    preferredRaceCameraMode->Value = static_cast<int>(RaceCameraMode::ChaseFar);
    // Clearing is enough, because a slider without an entry counts as neutral.
    raceCameraTuning.ResetAll();

    // The list copies the references, not the variables, so the loop still writes to the player's
    // own settings.
    for (const auto& level : {graphicsResolution, graphicsTextureQuality, graphicsRenderDistance, graphicsShadows,
                              graphicsReflectionQuality, graphicsMotionBlurQuality})
        level->Value = 2;
    graphicsPostProcessing->Value = 0;
    graphicsRealtimeReflections->Value = graphicsMotionBlur->Value = true;
    targetFPS->Value = 60;
    isGraphicsCustom = graphicsThermalAuto = false;
    graphicsBrightness = graphicsColorVision = graphicsSettingsVersion = 0;
}

// Must run before the save is read, since afterwards it would overwrite what was just loaded. The
// values differ from the defaults on purpose of meaning: quality is MEDIUM here but HIGH there,
// and the controls are ONLY_STEERING_BUTTONS instead of KEYBOARD. Changing one of them changes
// what a save without that entry means.
void SettingsVariablesHolder_SO::SetToWhatSavesLeaveOut() {
    qualitySettings = QualitySettings::MEDIUM;
    carControlSettings->controlSettingType = CarControlSettingType::ONLY_STEERING_BUTTONS;
    // These are plain members, so the list holds their addresses; a list of the values would only
    // clear copies. It matters for an object already in use, as a new one starts with the same
    // values.
    for (bool* flag :
         {&graphicsPostMaster, &graphicsColorCorrection, &graphicsBloom, &graphicsVignette, &graphicsChromaticAberration,
          &graphicsLensFlare, &graphicsAntiAliasing, &graphicsRearMirror, &graphicsShadowsOn, &graphicsUpscaler})
        *flag = false;
    graphicsBloomQuality = graphicsLensFlareQuality = graphicsMirrorQuality = 0;
}
