#include "app/managers/loading_scene_controller.h"

#include "app/managers/scene_load_manager.h"
#include "engine/core/log.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "foundation/events/car_system.h"

namespace CarSystem = Quenbrel::CarSystem::EventManager;
using Controller = LoadingSceneController;

DESCRIBE(LoadingSceneController) {
    Field("loadingCanvasGroup", &Controller::loadingCanvasGroup);
    Field("progressBar", &Controller::progressBar);
    Field("loadingText", &Controller::loadingText);
    Field("fadeDuration", &Controller::fadeDuration);
    Field("closeDelay", &Controller::closeDelay);
}

void Controller::Awake() {
    if (!loadingCanvasGroup) return;
    loadingCanvasGroup->object->SetActive(true);
    loadingCanvasGroup->SetAlpha(0);
}

void Controller::OnEnable() {
    CarSystem::OnPlayerCarSpawned += Bind<&Controller::HandleCarLoaded>(this);
    if (auto manager = SceneLoadManager::Instance()) manager->OnLoadProgress += Bind<&Controller::HandleProgress>(this);
    else LogError("[LoadingSceneController] SceneLoadManager.Instance bulunamadı!");
}
void Controller::OnDisable() {
    CarSystem::OnPlayerCarSpawned -= Bind<&Controller::HandleCarLoaded>(this);
    if (auto manager = SceneLoadManager::Instance()) manager->OnLoadProgress -= Bind<&Controller::HandleProgress>(this);
}

Routine Controller::Start() { return Fade(0, 1, fadeDuration); }

void Controller::HandleProgress(float progress) {
    if (progressBar) progressBar->Set(progress);
    if (loadingText) loadingText->SetText(Format("Yükleniyor... {0}%", std::nearbyint(progress * 100)));
}

void Controller::HandleCarLoaded(Ref<IDravikProxy>) {
    if (!std::exchange(_closing, true)) StartRoutine(Close());
}

Routine Controller::Close() {
    co_await Seconds(closeDelay);
    co_await Fade(1, 0, fadeDuration);
    _closing = false;
    if (auto manager = SceneLoadManager::Instance()) manager->NotifyFadeOutComplete();
    if (loadingCanvasGroup) loadingCanvasGroup->object->SetActive(false);
}

Routine Controller::Fade(float from, float to, float seconds) {
    if (!loadingCanvasGroup) co_return;
    loadingCanvasGroup->SetAlpha(from);
    for (float elapsed = 0; elapsed < seconds;) {
        co_await NextFrame();
        elapsed += Time::UnscaledDelta();
        loadingCanvasGroup->SetAlpha(Lerp(from, to, Clamp01(elapsed / seconds)));
    }
    loadingCanvasGroup->SetAlpha(to);
}
