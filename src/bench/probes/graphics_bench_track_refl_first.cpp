#include "bench/camera_motion_blur_bench.h"
#include "bench/probes/graphics_state_probes.h"
#include "bench/ranked.h"
#include "graphics/road_reflections/track_reflection_driver.h"

namespace {
[[clang::no_destroy]] Ref<GraphicsBenchTrackReflFirst> firstReflections;
}

void GraphicsBenchTrackReflFirst::Install() {
    if (firstReflections) return;
    const Ref<SceneObject> object = SceneObject::Make("GraphicsBenchTrackReflFirst");
    Scenes::KeepAcrossScenes(*object);
    firstReflections = object->Add<GraphicsBenchTrackReflFirst>();
}

void GraphicsBenchTrackReflFirst::Update() {
    const float ms = Time::UnscaledDelta() * 1000;
    const Ref<TrackReflectionDriver>& driver = TrackReflectionDriver::Active;
    if (driver && !std::exchange(seen, true))
        BenchLog("TRKFIRST seen t={0:0.0} on={1} updates={2} holding={3}", Time::Real(), TrackReflectionDriver::EffectiveOn(),
                 driver->Updates(), driver->Current());
    if (driver && driver->Updates() > 0 && !std::exchange(warmed, true))
        BenchLog(
            "TRKFIRST warm t={0:0.0} updates={1} holding={2} frameMs={3:0.0} cpuMs={4:0.000} setLevel={5} setLoadMs={6:0.0} "
            "setLoadFrames={7}",
            Time::Real(), driver->Updates(), driver->Current(), ms, driver->CpuMsPerUpdate(), driver->LoadedLevel(),
            driver->LastLoadMs, driver->LastLoadFrames);

    if (driver && driver->Current() == TrackReflectionDriver::Holding::Blend) {
        if (!window) {
            ++windows;
            window = Window{.start = Time::Real(),
                            .updates = driver->Updates(),
                            .preMed = Ranked(List<float>(ring.begin(), ring.end())).Median()};
        }
        ++window->frames;
        window->sumMs += ms;
        window->maxMs = std::max(window->maxMs, ms);
        window->over += ms > HitchMs;
    } else if (window) {
        EndWindow();
        if (windows == Windows) return DestroyNow(object);
    }
    ring.push_back(ms);
    if (ring.size() > Ring) ring.pop_front();
}

void GraphicsBenchTrackReflFirst::EndWindow() {
    const Ref<TrackReflectionDriver>& driver = TrackReflectionDriver::Active;
    BenchLog(
        "TRKFIRST window={0} t={1:0.0} sec={2:0.0} frames={3} maxMs={4:0.0} meanMs={5:0.0} preMedMs={6:0.0} over40={7} "
        "updates={8} seg={9} holding={10}",
        windows, window->start, Time::Real() - window->start, window->frames, window->maxMs,
        window->sumMs / static_cast<float>(window->frames), window->preMed, window->over,
        driver ? driver->Updates() - window->updates : 0, driver ? driver->LastSample().segment : -1,
        driver ? ToText(driver->Current()) : "-");
    window.reset();
}
