#pragma once

#include "engine/objects/component.h"

class AdSurface;
class AnzuClickable;
class Renderer;

// A place for an advert in the scene. It shows a picture of the game's own until one plays.
class AnzuPlacementsController : public Component {
public:
    Ref<AdSurface> anzuAd;
    Ref<Renderer> fallbackRenderer;  // that picture; may be empty
    Ref<Renderer> anzuRenderer;      // on which the service paints
    Ref<AnzuClickable> clickable;    // may be empty

    void Awake();
    void OnEnable();
    void OnDisable();

private:
    void OnPlaybackStarted();
};
