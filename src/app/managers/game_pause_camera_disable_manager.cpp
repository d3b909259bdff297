/*
 * Turns the main camera off when the program pauses and on again when it resumes. During a scene
 * load, Rest holds this back until the scene is ready to play.
 */
#include "app/managers/game_pause_camera_disable_manager.h"

#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "foundation/events/common.h"

DESCRIBE(GamePauseCameraDisableManager) {}

void GamePauseCameraDisableManager::OnEnable() {
    namespace Common = Quenbrel::Common::EventManager;
    subscriptions.Add(Loop::OnPause, Bind<&GamePauseCameraDisableManager::OnApplicationPause>(this));
    subscriptions.Add(Common::OnWillStartLoadingScene, {this, [this](const std::string&) { isLoading = true; }});
    subscriptions.Add(Common::OnSceneReadyToPlay, {this, [this] { isLoading = false; }}, kWhenReady);
}
void GamePauseCameraDisableManager::OnDisable() { subscriptions.Clear(); }

void GamePauseCameraDisableManager::OnApplicationPause(bool paused) {
    // Without this, a wait left over from an earlier pause could end after the game has resumed
    // and turn the camera off in front of the player.
    resting.Stop();
    if (paused) resting = StartRoutine(Rest());
    else if (lastCamera) lastCamera->SetEnabled(true);
}

Routine GamePauseCameraDisableManager::Rest() {
    co_await Until([this] { return !isLoading; });  // a scene that comes sets up its camera first
    if (const Ref<Camera> camera = Camera::Main()) {
        camera->SetEnabled(false);
        lastCamera = camera;
    }
}
