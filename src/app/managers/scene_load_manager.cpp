#include "app/managers/scene_load_manager.h"

#include "engine/core/log.h"
#include "engine/objects/scene.h"

DESCRIBE(SceneLoadManager) {
    FIELD(loadingSceneName);
    Operation("LoadScene", &SceneLoadManager::LoadScene);
}

namespace {
[[clang::no_destroy]] Ref<SceneLoadManager> instance;
}

Ref<SceneLoadManager> SceneLoadManager::Instance() { return instance; }

void SceneLoadManager::Awake() {
    if (instance) return Destroy(object);
    instance = this;
    Scenes::KeepAcrossScenes(*object);
}

void SceneLoadManager::LoadScene(std::string name) {
    if (_isLoading) return LogWarning("[SceneLoadManager] Yükleme devam ediyor, '" + name + "' yoksayıldı.");
    // Looked for before the old scene goes: without a new one the player would be left with nothing.
    if (!Scenes::Exists(name))
        return LogError("[SceneLoadManager] '" + name +
                        "' yüklenemedi. Build Settings'e ekli mi kontrol et (File > Build Settings > Scenes In Build).");
    _pendingScene = std::move(name);
    StartRoutine(Transition());
}

Routine SceneLoadManager::Transition() {
    _isLoading = true;
    _fadeOutComplete = false;
    const Ref<Scene> previous = Scenes::Active();
    const Ref<SceneLoad> loading = Scenes::Load(loadingSceneName, SceneMode::Additive);
    co_await *loading;
    if (loading->HasFailed()) _fadeOutComplete = true;  // nothing covers the change
    if (previous && previous->name != loadingSceneName) Scenes::Unload(previous);

    const Ref<SceneLoad> pending = Scenes::Load(_pendingScene, SceneMode::Additive);
    pending->allowActivation = false;
    for (; pending->progress < 0.9f && !pending->HasFailed(); co_await NextFrame()) OnLoadProgress(pending->progress / 0.9f);
    OnLoadProgress(1);
    pending->allowActivation = true;
    co_await *pending;
    if (pending->scene) Scenes::SetActive(pending->scene);

    co_await Until([this] { return _fadeOutComplete; });
    Scenes::Unload(loading->scene);
    _isLoading = false;
}
