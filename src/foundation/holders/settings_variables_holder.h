#pragma once

#include "foundation/holders/race_camera_tuning.h"
#include "foundation/save/saveable.h"
#include "foundation/save/variables.h"
#include "foundation/types/app.h"

class CarControlSettings;
class SettingsType_SO;
class VolumeProfile;

// What the player has chosen. Who changes it saves the global variables, which hold it, and tells the common hub.
class SettingsVariablesHolder_SO : public DataAsset, public ISetToDefaultValues {
public:
    // Sound, 0 to 1
    Ref<FloatVariable> masterVolume, musicVolume, sfxVolume, carSfxVolume;

    // Driving
    Ref<BoolVariable> isKMH;  // otherwise speeds are in mph
    Ref<CarControlSettings> carControlSettings;
    Ref<BoolVariable> isTiltControlOn = New<BoolVariable>(), isSteeringWheelControlOn = New<BoolVariable>();
    Ref<BoolVariable> isVibrationOn = New<BoolVariable>(), isLaneAssistOn = New<BoolVariable>();
    ::SteeringWeight steeringWeight = ::SteeringWeight::Medium;
    Ref<IntVariable> preferredRaceCameraMode = New<IntVariable>();  // a RaceCameraMode, with which races start
    RaceCameraTuning raceCameraTuning;
    Ref<RaceCameraTuningRanges_SO> raceCameraTuningRanges = New<RaceCameraTuningRanges_SO>();

    // Friends
    Ref<BoolVariable> friendRequestNotifications = New<BoolVariable>(), autoDeclineFriendRequests = New<BoolVariable>();
    Ref<BoolVariable> autoDeclineMultiplayerRaceInvites = New<BoolVariable>();
    Ref<BoolVariable> friendRequestPushNotifications = New<BoolVariable>();
    Ref<BoolVariable> multiplayerRaceInvitePushNotifications = New<BoolVariable>();

    // Picture: a level for all, or single choices. Numbers are steps, from the plainest on.
    QualitySettings qualitySettings = QualitySettings::MEDIUM;
    bool isGraphicsCustom = false;
    int graphicsSettingsVersion = 0;
    Ref<IntVariable> targetFPS = New<IntVariable>();
    Ref<BoolVariable> isTrailEnabled = New<BoolVariable>();
    Ref<IntVariable> graphicsResolution = New<IntVariable>(), graphicsTextureQuality = New<IntVariable>();
    Ref<IntVariable> graphicsRenderDistance = New<IntVariable>(), graphicsShadows = New<IntVariable>();
    Ref<IntVariable> graphicsPostProcessing = New<IntVariable>();
    Ref<BoolVariable> graphicsRealtimeReflections = New<BoolVariable>();
    Ref<IntVariable> graphicsReflectionQuality = New<IntVariable>();
    Ref<BoolVariable> graphicsMotionBlur = New<BoolVariable>();
    Ref<IntVariable> graphicsMotionBlurQuality = New<IntVariable>();
    bool graphicsPostMaster = false;  // all effects after drawing
    bool graphicsColorCorrection = false;
    bool graphicsBloom = false;
    int graphicsBloomQuality = 0;
    bool graphicsVignette = false, graphicsChromaticAberration = false;
    bool graphicsLensFlare = false;
    int graphicsLensFlareQuality = 0;
    bool graphicsAntiAliasing = false;
    int graphicsColorVision = 0;
    bool graphicsRearMirror = false;
    int graphicsMirrorQuality = 0;
    bool graphicsShadowsOn = false;
    bool graphicsUpscaler = false;
    int graphicsBrightness = 0;
    bool graphicsThermalAuto = false;  // plainer when the device gets hot

    OrderedMap<QualitySettings, Ref<SettingsType_SO>> qualitySettingsSODict;
    OrderedMap<SceneNames, OrderedMap<std::string, Ref<VolumeProfile>>> sceneVolumes;  // by the platform's name

    ::SteeringWeight SteeringWeight() const {
        return steeringWeight == ::SteeringWeight::None ? ::SteeringWeight::Medium : steeringWeight;
    }
    int PreferredRaceCameraModeValue() const { return preferredRaceCameraMode->Value; }
    QualitySettings Quality() const { return qualitySettings; }
    void SetQuality(QualitySettings quality);  // refuses one that does not exist
    Ref<VolumeProfile> GetVolumeProfile(SceneNames scene, const std::string& platform) const;  // empty when there is none
    void SetToDefaultValues() override;
    void SetToWhatSavesLeaveOut();  // before a save is read: what is not in it had these values
};
