// Changes the scene behind a small loading scene of its own, apart from the game's usual way.
//
//     SceneLoadManager::Instance()->LoadScene("CarShowRoom");
#pragma once

#include "engine/events/event.h"
#include "engine/objects/component.h"

class SceneLoadManager : public Component {
public:
    static Ref<SceneLoadManager> Instance();
    std::string loadingSceneName = "LoadingScene";

    void LoadScene(std::string name);
    void NotifyFadeOutComplete() { _fadeOutComplete = true; }  // the loading scene can go
    Event<float> OnLoadProgress;                               // 0 to 1

    void Awake();

private:
    Routine Transition();

    std::string _pendingScene;
    bool _isLoading = false, _fadeOutComplete = false;
};
