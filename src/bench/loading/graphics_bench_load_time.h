// Writes how long each change of scene took, stage by stage, how smooth a race begins, and what loads leave in memory.
#pragma once

#include "bench/config.h"
#include "bench/loading/control_window.h"
#include "bench/loading/object_inventories.h"
#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"
#include "foundation/scenes/load_policy.h"
#include "foundation/scenes/load_timeline.h"

class GraphicsBenchLoadTime : public Component {
public:
    static void Configure(const BenchConfig& config);
    static void Install();
    static std::string NextArm();  // how the next change of scene will load; see load_policy_arms.h

    static inline int Completed = 0;  // loads so far
    static inline std::string LastKind;
    static inline bool GarageAfterLast = false;
    static inline bool ControlWindowDone = true;  // false while the first seconds of a race are measured

    static constexpr int MaxLateLines = 8;  // about what still comes after a load

    void Awake();
    void Update();
    void OnDestroy();

private:
    using Stage = LoadTimeline::Stage;
    struct Mark {
        Stage stage;
        float time;  // s since the program began, like all times here
    };
    struct Moment {
        float time;
        std::chrono::steady_clock::time_point clock;
    };
    // One change of scene. The first one is the start of the program, up to the menu.
    struct Load {
        int cycle = 1;
        std::string kind = "boot", from = "-", to, arm = "-";
        float begin = 0;
        List<Mark> marks;
        std::optional<Moment> firstHeard;  // of the marks that were heard as they were made
        float garageAt = -1;
        int peakMB = -1;
        float maxFrame = 0;     // s
        int hitches = 0;        // frames above 0.1 s
        std::string hitchText;  // of the first ones
        // The most that uploads to the graphics memory could take: ms of a frame, MB.
        int maxSlice = LoadPolicy::LoadUploadSliceMs, maxBuffer = LoadPolicy::LoadUploadBufferMB;
        List<std::pair<std::string, float>> readyListeners;  // ms
    };
    struct MemoryInUse {
        int64_t used = 0, heap = 0;  // bytes
        static MemoryInUse Now();
    };
    // A template that is becoming a part of the scene, since its last phase.
    struct PrefabPhase {
        double t = 0;  // s
        int frame = 0;
        float maxDt = 0;  // s
        std::string name = "?", text;
    };

    void OnMark(Stage stage);
    void Consume(Mark mark);
    void OnBegin(float time);
    void OnLateMark(Mark mark);
    void Close(const char* end);
    std::string SpanText() const;
    std::string StageText() const;
    std::string MissingText() const;
    std::string DuplicateText() const;
    void LogReadyListeners();
    static std::string CounterMB(std::string_view name);  // "na": there is no such counter
    void LogMemoryOfStages();
    void MeasureFrame();
    void OnReadyListener(const std::string& name, float ms);
    void OnAnisoWalk(std::string_view reason, float ms, int renderers, int slots, int materials, int textures) const;

    // --- track_build.cpp ---
    void OnSceneLoaded(const Ref<Scene>& scene, SceneMode mode);
    void OnTrackPrefab(SceneNames scene, const Ref<SceneObject>& root);
    void OnLateTrackPrefab(SceneNames scene, const Ref<SceneObject>& root);
    void OnPrefabPhase(const std::string& address, int phase, const Ref<SceneObject>& object);
    void OnIntro() { window.OnIntro(Time::Real()); }
    void OnControl() { window.OnControl(Time::Real()); }
    void MeasureControl();
    void TrackState(const char* at) const;

    static inline std::string loadFix;
    static inline List<std::string> loadArms;
    static inline bool loadInv = false, loadInvMenu = false;

    Load load;
    bool open = true;
    int loadIndex = 0;  // of the arms
    Stage last = Stage::Engine, peakAt = Stage::Engine, maxFrameAt = Stage::Engine;
    std::optional<Moment> lastHeard;
    float lastReadyTime = -1;
    int lateLines = 0;
    double nextSample = 0;
    MemoryInUse memory;  // in the frame before
    List<Stage> memPending;

    ObjectInventories inventories;
    int invAt = -1, menuInvAt = -1, stateAt = -1;  // the frames in which they are due

    ControlWindow window;
    int raceCycle = 0;  // of the load to which the window belongs
    std::string raceArm = "-";
    List<Ref<SceneObject>> trackRoots;
    std::map<std::string, PrefabPhase> prefabPhases;  // by address

    Subscriptions subscriptions{this};
};
