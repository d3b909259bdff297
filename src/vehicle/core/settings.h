#pragma once

#include "engine/assets/asset.h"
#include "vehicle/core/behavior_type.h"

class AudioClip;
class AudioMixerGroup;
class Material;
class PhysicsMaterial;
class SceneObject;

// What new lamps begin with.
struct Torvex_LightSetupData {
    float defaultIntensityForHeadlights = 2.5f, defaultIntensityForBrakeLights = 1;
    float defaultIntensityForReverseLights = 1, defaultIntensityForIndicatorLights = 1;
    Color headlightColor{1, 1, 0.9f, 1}, brakelightColor{1, 0.1f, 0.05f, 1}, taillightColor{1, 0.05f, 0.05f, 1};
    Color reverselightColor{0.9f, 1, 1, 1}, indicatorColor{1, 0.5f, 0, 1};
    bool useLensFlares = true;
    Ref<SceneObject> flare;
};

// The settings of the vehicle simulation: the asset "Torvex_Settings". Components read a copy of it through their getter
// TorvexSettings, so that what changes while the game runs never reaches the asset.
class Torvex_Settings : public DataAsset {
public:
    using BehaviorType = Torvex_BehaviorType;
    enum class MobileController { TouchScreen, Gyro, SteeringWheel, Joystick };

    static const Ref<Torvex_Settings>& Instance();  // empty when there is no such asset

    bool multithreading = true;            // other cores may be asked for help
    bool deformationBudgetEnabled = true;  // bending metal costs a limited time; the player's car always bends
    float deformationBudgetMs = 10;        // of all cars, each physics step
    int deformationBuildBudget = 4;        // pieces that are prepared in one step; 0: no limit
    float deformationMemoryCapMB = 96;     // 0: no limit

    int behaviorSelectedIndex = 0;
    bool overrideFPS = true;            // the frame rate becomes maxFPS
    bool overrideFixedTimeStep = true;  // the length of a physics step becomes fixedTimeStep
    float fixedTimeStep = 0.02f;        // seconds, 0.005 to 0.06
    float maxAngularVelocity = 6;       // rad/s, 0.5 to 20
    bool applyMaxAngularVelocity = false;
    int maxFPS = 120;
    Curve defaultSteeringCurve;
    bool verboseLog = true;        // also messages that all went well
    bool overrideBehavior = true;  // the selected preset holds for every car
    List<Ref<Torvex_BehaviorType>> behaviorTypes;
    bool useFixedWheelColliders = true;  // the wheels' mass follows the car's, and their steps are cut into parts
    bool autoReset = true;
    bool useTelemetry = false;
    bool useInputDebugger = false;  // keys that the car answers to are told on the screen
    bool useMPH = false;
    bool autoSaveLoadInputRebind = true;
    MobileController mobileController = MobileController::TouchScreen;
    bool mobileControllerEnabled = false;
    float gyroSensitivity = 2.5f;

    bool setLayers = true;  // nobody reads it: the layers below are always used
    std::string TorvexLayer = "Torvex_Vehicle";
    std::string TorvexWheelColliderLayer = "Torvex_WheelCollider";
    std::string TorvexDetachablePartLayer = "Torvex_DetachablePart";
    std::string TorvexPropLayer = "Torvex_Prop";
    std::string TorvexObstacleLayer = "Torvex_Obstacle";

    bool useHeadLightsAsVertexLights = false;
    bool useBrakeLightsAsVertexLights = true;
    bool useReverseLightsAsVertexLights = true;
    bool useIndicatorLightsAsVertexLights = true;
    bool useOtherLightsAsVertexLights = true;
    Torvex_LightSetupData lightsSetupData;

    // Templates.
    Ref<SceneObject> lightBox;
    Ref<SceneObject> TorvexMainCamera, TorvexHoodCamera, TorvexWheelCamera, TorvexCinematicCamera, TorvexFixedCamera;
    Ref<SceneObject> TorvexCanvas, TorvexTelemetry;
    Ref<SceneObject> contactParticles, scratchParticles, wheelSparkleParticles, damageSmokeParticles, damageFireParticles;
    Ref<SceneObject> blowoutParticles, detachDebrisParticles, glassShardParticles, exhaustGas;
    Ref<SceneObject> skidmarksManager, wheelBlur, flarePrefab, volumeProfilePrefab;

    // Sounds. One of a list is chosen by chance each time.
    Ref<AudioMixerGroup> audioMixer;
    Ref<AudioClip> engineLowClipOn, engineLowClipOff, engineMedClipOn, engineMedClipOff;
    Ref<AudioClip> engineHighClipOn, engineHighClipOff, engineIdleClipOn, engineIdleClipOff, engineStartClip;
    Ref<AudioClip> reversingClip, windClip, brakeClip, wheelDeflateClip, wheelInflateClip, wheelFlatClip;
    Ref<AudioClip> indicatorClip, bumpClip, NOSClip, turboClip;
    List<Ref<AudioClip>> gearClips, crashClips, blowoutClip, exhaustFlameClips;

    Ref<DataAsset> lensFlareData, flare;
    Ref<Material> defaultDecalMaterial, defaultNeonMaterial;
    Ref<PhysicsMaterial> vehicleColliderMaterial;

    // The preset that holds for all cars; none while overrideBehavior is off.
    Ref<Torvex_BehaviorType> SelectedBehaviorType() const;
};
