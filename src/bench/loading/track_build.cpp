// How a race's road comes into being, and how much there is of it.
#include "bench/camera_motion_blur_bench.h"
#include "bench/loading/graphics_bench_load_time.h"
#include "bench/loading/graphics_bench_memory.h"
#include "engine/physics/collider.h"
#include "engine/platform/counter.h"
#include "engine/render/lod_group.h"
#include "engine/render/renderer.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/check_points.h"
#include "traffic/spawning/traffic_controller.h"

namespace {

template <class T>
int CountEnabled(const SceneObject& root) {
    return static_cast<int>(std::ranges::count_if(root.GetAllInChildren<T>(), &T::IsEnabled));
}

}  // namespace

void GraphicsBenchLoadTime::OnSceneLoaded(const Ref<Scene>&, SceneMode mode) {
    if (open && load.kind == "race" && mode == SceneMode::Additive) LoadTimeline::Mark(Stage::TrackScene);
}

void GraphicsBenchLoadTime::OnTrackPrefab(SceneNames, const Ref<SceneObject>& root) {
    if (!open || load.kind != "race") return;
    trackRoots.push_back(root);
    LoadTimeline::Mark(Stage::TrackPrefab);
}

void GraphicsBenchLoadTime::OnLateTrackPrefab(SceneNames, const Ref<SceneObject>& root) {
    trackRoots.push_back(root);
    BenchLog("TRACKLATE cycle={0} arm={1} prefab={2} inLoad={3} go={4}", load.cycle, load.arm, root->name, open ? 1 : 0,
             root->GetAllInChildren<Transform>(true).Count());
}

void GraphicsBenchLoadTime::OnPrefabPhase(const std::string& address, int phase, const Ref<SceneObject>& object) {
    static constexpr const char* PhaseNames[] = {"load", "integrate", "slices"};
    const double now = Time::Real();
    if (phase < 0) {
        prefabPhases[address] = {.t = now, .frame = Time::Frame()};
        return;
    }
    const auto known = prefabPhases.find(address);
    if (known == prefabPhases.end()) return;
    PrefabPhase& at = known->second;
    if (phase == 0 && object) at.name = object->name;
    at.text +=
        Format(" {0}={1:0}ms/{2}f/max{3:0}", PhaseNames[phase], (now - at.t) * 1000, Time::Frame() - at.frame, at.maxDt * 1000);
    at.t = now;
    at.frame = Time::Frame();
    at.maxDt = 0;
    if (phase < 2) return;
    BenchLog("TRACKPHASE cycle={0} kind={1} arm={2} prefab={3}{4} t={5:0.000}", load.cycle, load.kind, load.arm, at.name, at.text,
             now);
    prefabPhases.erase(known);
}

void GraphicsBenchLoadTime::MeasureControl() {
    window.Frame(Time::Real(), Time::UnscaledDelta() * 1000);
    if (window.IsOpen()) return;
    ControlWindowDone = true;
    TrackState("window");
    BenchLog("LOADCTRL cycle={0} arm={1} {2} usedMB={3} texMB={4} footMB={5} objects={6} {7}", raceCycle, raceArm,
             window.FrameText(), CounterMB("Total Used Memory"), CounterMB("Texture Memory"), GraphicsBenchMemory::FootprintMB(),
             Counter::Read("Object Count").value_or(-1), window.HitchText());
}

void GraphicsBenchLoadTime::TrackState(const char* at) const {
    int objects = 0, renderers = 0, colliders = 0, lods = 0;
    for (const Ref<SceneObject>& root : trackRoots) {
        if (!root) continue;
        objects += root->GetAllInChildren<Transform>().Count();
        renderers += CountEnabled<Renderer>(*root);
        colliders += CountEnabled<Collider>(*root);
        lods += root->GetAllInChildren<LodGroup>().Count();
    }
    const Ref<ReferenceManager_RacingSystem> race = ReferenceManager_RacingSystem::Instance();
    const Ref<CheckPoints> checkPoints = race ? race->standardCheckPointColliders : nullptr;
    const auto traffic = Scenes::FindFirst<TrafficController>();
    BenchLog(
        "TRACKSTATE cycle={0} arm={1} at={2} roots={3} activeGO={4} renderers={5} colliders={6} lods={7} checkpoints={8} "
        "hideOnLow={9} lanes={10} pool={11}",
        raceCycle, raceArm, at, trackRoots.Count(), objects, renderers, colliders, lods,
        checkPoints ? ToText(checkPoints->CheckPointColliders.colliderList.Count()) : "-",
        race ? race->hideOnLowComponents.Count() : -1, traffic ? traffic->Lanes().Count() : -1,
        traffic ? traffic->Pool().Items().Count() : -1);
}
