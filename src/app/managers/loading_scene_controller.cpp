/*
 * Fades the loading screen in, shows the progress that SceneLoadManager reports, and fades out
 * after the player's car has spawned. Awake makes the group transparent before Start begins the
 * fade. Close waits, fades out, tells SceneLoadManager and only then switches the group off.
 */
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

DESCRIBE(LoadingSceneController) {
    FIELD(loadingCanvasGroup);
    FIELD(progressBar);
    FIELD(loadingText);
    FIELD(fadeDuration);
    FIELD(closeDelay);
}

void LoadingSceneController::Awake() {
    if (!loadingCanvasGroup) return;
    loadingCanvasGroup->object->SetActive(true);
    loadingCanvasGroup->SetAlpha(0);
}

void LoadingSceneController::OnEnable() {
    subscriptions.Add(CarSystem::OnPlayerCarSpawned, Bind<&LoadingSceneController::HandleCarLoaded>(this));
    if (auto manager = SceneLoadManager::Instance()) manager->OnLoadProgress += Bind<&LoadingSceneController::HandleProgress>(this);
    else LogError("[LoadingSceneController] SceneLoadManager.Instance bulunamadı!");
}
void LoadingSceneController::OnDisable() {
    subscriptions.Clear();
    if (auto manager = SceneLoadManager::Instance()) manager->OnLoadProgress -= Bind<&LoadingSceneController::HandleProgress>(this);
}

Routine LoadingSceneController::Start() { return Fade(0, 1, fadeDuration); }

void LoadingSceneController::HandleProgress(float progress) {
    if (progressBar) progressBar->Set(progress);
    // Rounded to whole percents: a progress of 0.426 gives 42.6 and becomes 43.
    if (loadingText) loadingText->SetText(Format("Yükleniyor... {0}%", std::nearbyint(progress * 100)));
}

void LoadingSceneController::HandleCarLoaded(Ref<IDravikProxy>) {
    // The first car sets _closing, so another one that spawns during the close does not start a
    // second fade.
    if (!std::exchange(_closing, true)) StartRoutine(Close());
}

Routine LoadingSceneController::Close() {
    co_await Seconds(closeDelay);
    co_await Fade(1, 0, fadeDuration);
    _closing = false;
    if (auto manager = SceneLoadManager::Instance()) manager->NotifyFadeOutComplete();
    if (loadingCanvasGroup) loadingCanvasGroup->object->SetActive(false);
}

Routine LoadingSceneController::Fade(float from, float to, float seconds) {
    // Without a group the fade ends at once, and Close still gets to its notice to
    // SceneLoadManager.
    if (!loadingCanvasGroup) co_return;
    loadingCanvasGroup->SetAlpha(from);
    // A duration of zero skips the loop, and with it the division, so the end value is set
    // straight away. With 0.5 seconds, a fade from 0 to 1 stands at 0.2 after 0.1 seconds.
    for (float elapsed = 0; elapsed < seconds;) {
        co_await NextFrame();
        // Unscaled time lets the fade go on while game time is slowed or stopped.
        elapsed += Time::UnscaledDelta();
        loadingCanvasGroup->SetAlpha(Lerp(from, to, Clamp01(elapsed / seconds)));
    }
    loadingCanvasGroup->SetAlpha(to);
}
