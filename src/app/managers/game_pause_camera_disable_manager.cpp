#include "app/managers/game_pause_camera_disable_manager.h"

#include "engine/app/loop.h"
#include "engine/render/camera.h"

DESCRIBE(GamePauseCameraDisableManager) {}

void GamePauseCameraDisableManager::OnEnable() {
    subscriptions.Add(Loop::OnPause, Bind<&GamePauseCameraDisableManager::OnApplicationPause>(this));
}
void GamePauseCameraDisableManager::OnDisable() { subscriptions.Clear(); }

void GamePauseCameraDisableManager::OnApplicationPause(bool paused) {
    if (!paused) {
        if (lastCamera) lastCamera->SetEnabled(true);
    } else if (Ref<Camera> camera = Camera::Main()) {
        camera->SetEnabled(false);
        lastCamera = camera;
    }
}
