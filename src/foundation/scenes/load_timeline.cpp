/*
 * Records when each stage of starting and scene loading is reached, in a ring of Capacity slots.
 * Mark is the one place that writes it, called directly, through Begin, or by the handlers that
 * ResetStatics puts on events. ResolveLaunch stands apart: it compares a saved stamp with the
 * running build to set Cold.
 */
#include "foundation/scenes/load_timeline.h"

#include "engine/app/loop.h"
#include "engine/members/describe.h"
#include "engine/services/device.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"

using Stage = LoadTimeline::Stage;
DESCRIBE_ENUM(Stage, Engine, Splash, FirstLoaded, Singletons, Prefabs, Init, FirstActive, Begin, Shown, Unloaded, UnloadUnused,
              LoadStart, SceneLoaded, Activated, Additive, Cars, CloseStart, CloseUnused, Ready, ReadyCallbacks, Garage, Warmup,
              TimeFetched, SaveLoaded, GlobalInit, TrackScene, TrackPrefab, DrawWarm, PreReady, ConsentHeld);

namespace {

const AtStart reset(StartMoment::ResetStatics, &LoadTimeline::ResetStatics);

template <Stage stage>
void MarkAt(Event<>& event) {
    // The plus sign makes the lambda a plain function pointer, the same for a stage each time, so
    // the removal below finds the handler of an earlier reset and no event is marked twice.
    Handler<> mark = +[] { LoadTimeline::Mark(stage); };
    event -= mark;
    event += mark;
}

}  // namespace

void LoadTimeline::Mark(Stage stage) {
    // Mark number 64 lands in slot 0 again and replaces the oldest.
    const auto slot = static_cast<size_t>(Count % Capacity);
    Stages[slot] = stage;
    Times[slot] = static_cast<float>(Time::Real());
    ++Count;
    if (Sink) Sink(stage);
}

void LoadTimeline::Begin(std::string target) {
    Target = std::move(target);
    Mark(Stage::Begin);
}

void LoadTimeline::ResolveLaunch() {
    if (std::exchange(LaunchResolved, true)) return;
    const std::string stamp = Device::Get().ApplicationVersion() + "|" + Device::Get().BuildId();
    Cold = Preferences::GetText(LaunchStampKey) != stamp;
    if (!Cold) return;
    Preferences::SetText(LaunchStampKey, stamp);
    Preferences::Flush();
}

void LoadTimeline::ResetStatics() {
    Count = 0;
    Target.clear();
    Sink = nullptr;
    LaunchResolved = false;
    // Comes after Count is cleared, so Engine stands in slot 0 with the fresh ring.
    Mark(Stage::Engine);
    MarkAt<Stage::Additive>(Quenbrel::Common::EventManager::OnAdditiveScenesLoaded);
    MarkAt<Stage::Cars>(Quenbrel::CarSystem::EventManager::OnAllCarsInRaceAreSpawned);
    MarkAt<Stage::Garage>(Quenbrel::CarSystem::EventManager::OnAllCarsInGarageAreInstantiated);
}
