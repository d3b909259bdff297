// From the menu into the race and back, again and again.
#include "bench/loading/graphics_bench_load_time.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/run/graphics_bench_auto_run.h"
#include "bench/run/scene_leg.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/track.h"
#include "engine/platform/counter.h"
#include "engine/render/quality.h"
#include "engine/text/words.h"
#include "foundation/events/hubs.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/scenes/load_policy.h"
#include "foundation/scenes/load_timeline.h"
#include "ui/framework/core/ui_events.h"

namespace {

using LoadTime = GraphicsBenchLoadTime;

int64_t UsedMB() { return Counter::Read("Total Used Memory").value_or(0) >> 20; }

}  // namespace

SceneLeg::SceneLeg(const std::string& scene) { Quenbrel::UI::EventManager::LoadScene(scene, false, false); }

double SceneLeg::Ms() const { return (Time::Real() - begin) * 1000; }

bool SceneLeg::IsComplete() const { return LoadTime::Completed != loadsBefore; }

Routine SceneLeg::Wait() const {
    while (!IsComplete() && Time::Real() < begin + GraphicsBenchAutoRun::LoadLegTimeout) co_await NextFrame();
}

Routine GraphicsBenchAutoRun::LoadCycles() {
    const std::string menuScene = GlobalConstantsHolder_SO::Instance()->sceneNames.At(SceneNames::Main_Menu).SceneName;
    BenchLog("LOADCYCLE begin n={0} cold={1} menu={2} q={3}", config.LoadCycles, LoadTimeline::Cold ? 1 : 0, AsOneWord(menuScene),
             AsOneWord(Quality::Current().name));
    co_await WaitGarage("start");

    for (int i = 1; i <= config.LoadCycles; ++i) {
        std::string text;
        if (const std::string problem = SelectFreeRide(text); !problem.empty()) co_return Abort(problem);
        raceStarted = false;
        if (Split(LoadTime::NextArm(), "+").Contains("pre")) co_await PreloadTrack(i);

        BenchLog("LOADCYCLE i={0} leg=race request {1} {2}", i, text, GraphicsBenchMemory::Fields());
        const SceneLeg toRace("Racing");
        co_await toRace.Wait();
        if (!toRace.IsComplete()) co_return Abort(Format("load cycle {0} race leg timeout", i));
        const double ready = toRace.Ms();
        for (const double end = Time::Real() + 60; !raceStarted && Time::Real() < end;) co_await NextFrame();
        BenchLog("LOADCYCLE i={0} leg=race ready={1:0} kind={2} raceStarted={3} startMs={4:0} {5}", i, ready, LoadTime::LastKind,
                 raceStarted, toRace.Ms(), GraphicsBenchMemory::Fields());
        for (const double end = Time::Real() + 10 + 5; !LoadTime::ControlWindowDone && Time::Real() < end;) co_await NextFrame();
        ReleasePreload();
        co_await RealSeconds(5);

        BenchLog("LOADCYCLE i={0} leg=menu request {1}", i, GraphicsBenchMemory::Fields());
        RaceHub::QuitRace();
        const SceneLeg toMenu(menuScene);
        co_await toMenu.Wait();
        if (!toMenu.IsComplete()) co_return Abort(Format("load cycle {0} menu leg timeout", i));
        BenchLog("LOADCYCLE i={0} leg=menu ready={1:0} kind={2} {3}", i, toMenu.Ms(), LoadTime::LastKind,
                 GraphicsBenchMemory::Fields());
        co_await WaitGarage(Format("cycle{0}", i));
    }

    RestoreSettings();
    BenchLog("LOADCYCLE end n={0} lowMem={1}", config.LoadCycles, GraphicsBenchMemory::LowMemoryCount);
    BenchLog("DONE");
    OnBenchDone();
}

// The road and its scenery are in memory before the race asks for them.
Routine GraphicsBenchAutoRun::PreloadTrack(int cycle) {
    std::string text;
    if (!SelectFreeRide(text).empty()) co_return;
    const Track_SO& track = *ActiveRaceVariablesHolder_SO::Instance()->trackSo;
    const SceneInfo& scene = GlobalConstantsHolder_SO::Instance()->sceneNames.At(track.sceneName);
    const bool runtime = LoadPolicy::RuntimeTrackPrefab && !scene.RuntimePrefabScene.empty();

    const std::string before = Format("usedMB={0} {1}", UsedMB(), GraphicsBenchMemory::Fields());
    const double begin = Time::Real();
    for (const std::string& address : {runtime ? scene.RuntimePrefabScene : scene.PrefabScene, track.additiveScene})
        if (Assets::Exists(address)) preloads.push_back(AddressedLoadWrapper::LoadAssetAsync<SceneObject>(address));
    float longestFrame = 0;
    while (!std::ranges::all_of(preloads, [](const Ref<AssetLoad>& load) { return load->IsDone(); })) {
        co_await NextFrame();
        longestFrame = std::max(longestFrame, Time::UnscaledDelta());
    }
    const double ms = (Time::Real() - begin) * 1000;
    co_await RealSeconds(1);
    const bool good = std::ranges::all_of(
        preloads, [](const Ref<AssetLoad>& load) { return load->GetStatus() == AssetLoad::Status::Succeeded; });
    BenchLog("PRELOAD i={0} n={1} ms={2:0} maxFrameMs={3:0} ok={4} before[{5}] after[usedMB={6} {7}]", cycle, preloads.Count(),
             ms, longestFrame * 1000, good, before, UsedMB(), GraphicsBenchMemory::Fields());
}

void GraphicsBenchAutoRun::ReleasePreload() {
    for (const Ref<AssetLoad>& load : std::exchange(preloads, {})) load->Release();
}
