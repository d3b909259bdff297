#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"

// Takes cars and track away once nobody looks at them any more: the pictures of the car are taken, and the results cover the
// scene or somebody wants to leave.
class GameOverWorldReleaser : public Object {
public:
    // Hears each step: "releaseCars", "trackUnload", "unloadUnused".
    [[clang::no_destroy]] static inline std::function<void(std::string_view)> Probe;
    static inline bool UnloadUnusedAssetsOnRelease = false;

    explicit GameOverWorldReleaser(Ref<Component> host) : coroutineHost(std::move(host)) {}

    bool IsReleased() const { return isReleased; }
    void Request(Handler<> onReleased = {});  // calls at once when the world is gone already

    void OnEnableInit();
    void OnDisableInit();

private:
    void OnGameOverSnapshotPhaseEnded();
    void OnGameOverViewCovered();
    void TryRelease();
    Routine Release();

    Ref<Component> coroutineHost;
    List<Handler<>> pendingCallbacks;
    bool snapshotPhaseEnded = false, viewCovered = false, requested = false;
    bool releaseStarted = false, trackUnloaded = false, isReleased = false;
    Subscriptions subscriptions{this};
};
