// The version line, what only some platforms show, and a pattern that slides in.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class RectTransform;
class Tween;

// Beside a label.
class AppVersionText : public Component {
public:
    static constexpr const char* Term = "SETTINGS/VERSION";

    void OnEnable();
    void OnDisable();

private:
    void Refresh();

    Subscriptions subscriptions{this};
};

struct PlatformSceneObjectActivateData {
    List<Ref<SceneObject>> SceneObjectsToActivate, SceneObjectsToDeActivate;
};

class PlatformUIObjectHandler : public Component {
public:
    bool isManualInit = false;                            // it waits for Handle
    PlatformSceneObjectActivateData AndroidSceneObjects;  // the game takes itself for this one everywhere
    PlatformSceneObjectActivateData iOSSceneObjects, StandaloneSceneObjects;

    void Awake();
    void Init() { Handle(); }
    void Handle();
};

class PlatformUICanvasHandler : public Component {};

class PurpleCheckerboardAnimation : public ElementBase {
public:
    bool animateXAxis = false;
    Ref<RectTransform> rectTransform;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDestroyInit() override;
    void DoAnimation();

private:
    Ref<Tween> tween;
};
