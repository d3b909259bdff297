#pragma once

#include "bench/scenes/measured_frame.h"

class Camera;
class Material;

// What a flight over a road measures. Each list holds a value for each of the states that take turns: its name below says what
// the state changes. The file "flyover.cfg" can change most of it.
struct FlyoverSettings {
    std::string runTag;  // for the report
    std::string staticBatchRoots;
    int forceLod = -1;              // of all that toggleTargets hold; -1: as far away as they are
    Ref<Transform> lanePath;        // its children are the path
    Ref<Camera> targetCamera;       // none: the scene's
    float heightAboveLane = 1.75f;  // m
    float pitchDown = 8;            // degrees
    float tangentLookahead = 25;    // m ahead on the path, where the camera looks
    float fieldOfView = 50;         // degrees
    float farClipOverride = 0;      // m; 0: the camera's
    float speed = 40;               // m/s
    int bins = 200;                 // of the lap, each with figures of its own
    int warmupFrames = 180;
    int uncapFrameRate = 1000;
    float screenResolutionScale = -1;  // between 0 and 1: the picture gets so much of the screen's pixels, to each side
    std::string forceQualityLevel = "Android - High";  // empty: as it is
    float overrideRenderScale = 0;                     // 0: the quality level's
    List<Ref<SceneObject>> disableAtStart;

    // Whole things that are seen or not
    Ref<SceneObject> materialTargetRoot;  // its surfaces get each of the variants
    List<Ref<Material>> materialVariants;
    bool includeOffState = true;           // and are hidden once
    List<Ref<SceneObject>> toggleTargets;  // each is shown alone
    Ref<Transform> categoryParent;
    List<std::string> categorySpecs;  // "Trees:Firs|~Oak": children of the parent, and all whose name holds "Oak"
    int categoryBaseLayer = 25;       // the first of the layers that they are moved to

    int residentDrawer = -1, gpuOcclusionCulling = -1;  // this renderer has neither

    List<float> shadowDistanceStates;  // m
    List<int> shadowResStates;         // pixels
    List<int> softShadowStates;        // 0: hard
    List<int> msaaStates;              // samples
    List<float> lodBiasStates;
    List<float> cutoffStates;  // of the alpha, on the materials below
    float spikeThresholdMs = 8.33f;
    List<std::string> cutoffMaterialNames;
    List<float> renderScaleStates;
    std::string cullLayerRoot;
    List<float> cullDistances;  // m; of what the root holds
    std::string lodForceRoot;
    List<int> lodForceStates;   // of what the root holds; -1: as far away as it is
    List<int> upscalingStates;  // 1: plain, 3: sharp
    List<int> cascadeStates;
    List<float> farClipStates;                       // m
    float fogStartOverride = 0, fogEndOverride = 0;  // m; an end of 0: the scene's fog
    float fogDensityOverride = 0;                    // 0: the scene's
    float dpiFactor = 0;                             // of the screen's pixels; 0: as it is
    List<int> anisoStates, anisoCapStates;           // -1: as the textures are
    std::string anisoScopeRoot;                      // below categoryParent
    List<int> anisoScopeStates;                      // 0: all textures, 1: those of the root, 2: the others
    List<int> anisoModeStates;                       // 0: off, 1: as the textures are, 2: everywhere
    List<int> skyboxStates;                          // 0: a plain colour
    List<std::string> bloomStates;                   // off, ship, dualHalf, gaussHalf, kawaseHalf, dualQuarter, gaussQuarter
    List<std::string> fogModeStates;                 // linear, exp, exp2, ship

    int abBlockFrames = 12, abSettleFrames = 4;  // of a state's turn; of them so many are not measured
    bool oneStatePerLap = false;
    int lapChangeSettleFrames = 90;

    void LoadConfigOverrides();
    bool Override(const std::string& key, const std::string& value);  // false: there is no such key
    std::string Problem() const;                                      // why nothing can be measured; mostly empty

private:
    void FindToggleTargets(const std::string& names);
};
