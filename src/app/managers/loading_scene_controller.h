#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"

class CanvasGroup;
class IDravikProxy;
class Label;
class Slider;

// Shows how far a scene is loaded, until the player's car stands in it.
class LoadingSceneController : public Component {
public:
    Ref<CanvasGroup> loadingCanvasGroup;
    Ref<Slider> progressBar;
    Ref<Label> loadingText;
    float fadeDuration = 0.4f, closeDelay = 0.5f;  // s

    void Awake();
    void OnEnable();
    Routine Start();
    void OnDisable();

private:
    void HandleProgress(float progress);
    void HandleCarLoaded(Ref<IDravikProxy> car);
    Routine Close();
    Routine Fade(float from, float to, float seconds);

    bool _closing = false;
    Subscriptions subscriptions{this};
};
