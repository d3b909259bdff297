// The pause. What stops the game is the PauseGameEvent among the view's components.
#pragma once

#include "ui/framework/core/view_manager_base.h"

class BeforeRaceObjectivesUI;

// Keeps the game paused from the moment in which the pause screen goes, until the race screen has counted down.
class PauseExitHold {
public:
    static void Begin();     // it ends with the next step of the tweens, unless somebody claims it
    static bool TryClaim();  // who does, releases it
    static void Release();

private:
    static void ReleaseIfUnclaimed();
    static inline bool isPending = false;
};

class PauseUIView : public ViewManagerIuPdate {
public:
    Ref<SceneObject> restartButton;
    List<Ref<BeforeRaceObjectivesUI>> objectiveUIs;

    void FirstInit() override;
    void OnBeforeComponentOnEnable() override;
    void OnDisableInit() override;

private:
    bool isMultiplayer = false;  // such a race goes on
};
