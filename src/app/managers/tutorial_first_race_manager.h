#pragma once

#include "engine/ui/ui_name.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

// A new player's first race is a lesson: the game begins in it, and what it does not need cannot be pressed.
class TutorialFirstRaceManager : public SubManager {
public:
    struct LockedButton {
        UiName view, button;
    };
    static constexpr const char* RacingSceneName = "Racing";

    bool skipTutorial = false;
    List<LockedButton> lockedButtons;

    void OnEnableInit() override;
    void OnDisableInit() override;

    bool TryPrepare();  // false: the game begins in the main menu
    static bool IsSkippedByDevice();  // "skipTutorial" in the device file: the whole tutorial
    static bool IsPlaying();
    static void Lock(SceneObject& object);

private:
    void OnSceneReadyToPlay();

    Subscriptions subscriptions{this};
};
