#include "race/results/game_over_world_releaser.h"

#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/track_load_scene_manager.h"

void GameOverWorldReleaser::OnEnableInit() {
    subscriptions.Add(InGameHub::OnGameOverSnapshotPhaseEnded, Bind<&GameOverWorldReleaser::OnGameOverSnapshotPhaseEnded>(this));
    subscriptions.Add(InGameHub::OnGameOverViewCovered, Bind<&GameOverWorldReleaser::OnGameOverViewCovered>(this));
}

void GameOverWorldReleaser::OnDisableInit() {
    subscriptions.Clear();
    pendingCallbacks.clear();
}

void GameOverWorldReleaser::OnGameOverSnapshotPhaseEnded() {
    snapshotPhaseEnded = true;
    TryRelease();
}

void GameOverWorldReleaser::OnGameOverViewCovered() {
    viewCovered = true;
    TryRelease();
}

void GameOverWorldReleaser::Request(Handler<> onReleased) {
    if (onReleased != Handler<>()) {
        if (isReleased) return onReleased();
        pendingCallbacks.push_back(std::move(onReleased));
    }
    requested = true;
    TryRelease();
}

void GameOverWorldReleaser::TryRelease() {
    if (releaseStarted || !snapshotPhaseEnded || !(viewCovered || requested)) return;
    releaseStarted = true;
    coroutineHost->StartRoutine(Release());
}

Routine GameOverWorldReleaser::Release() {
    const auto report = [](std::string_view step) {
        if (Probe) Probe(step);
    };
    report("releaseCars");
    InGameHub::ReleaseRaceWorld();
    co_await NextFrame();

    report("trackUnload");
    ReferenceManager_RacingSystem::Instance()->trackManager->UnloadAdditiveScenes({this, [this] { trackUnloaded = true; }});
    do co_await NextFrame();
    while (!trackUnloaded);

    if (UnloadUnusedAssetsOnRelease) {
        report("unloadUnused");
        Assets::ReleaseUnused();
    }
    isReleased = true;
    InGameHub::RaceWorldReleased();
    for (const Handler<>& callback : std::exchange(pendingCallbacks, {})) callback();
}
