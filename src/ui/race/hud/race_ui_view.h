#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_manager_base.h"
#include "ui/race/hud/in_game_element_base_holder.h"

class Button;
class Canvas;
class InputDevice;
class RaceContinueRequest;
class RaceStartGoAnimationUI;
class ResumeCountdownUI;

// The screen while the player drives. It hosts the HUD of the race's mode, and leads on to the pause, the offer to go on, and
// the results.
class RaceUIView : public ViewManagerIuPdate, public ILateUpdateInit {
public:
    List<GameModeTypeUIElementHolder> raceTypeAndObjectiveTypeUIElementHolders;
    Ref<Canvas> dynamicCanvas, staticCanvas;  // what changes in every frame, and the rest; both unseen until the start
    Ref<Button> pauseButton;
    Ref<ResumeCountdownUI> pauseResumeCountdown;
    Ref<RaceStartGoAnimationUI> goAnimation;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;
    void LateUpdateInit(float deltaTime) override;

private:
    Ref<InGameElementBaseHolder> GetRaceTypeElements(GameMode mode) const;
    void ShowDynamicAndStaticCanvases(bool show);
    void HideCursor(bool hide);

    void OnRaceStarted();
    void OnRaceEnd();
    void OnApplicationPause(bool paused);
    void OnApplicationFocus(bool focused) { OnApplicationPause(!focused); }
    void OnDeviceChanged(InputDevice& device, bool joined);
    void OnRaceContinueOffered(Ref<RaceContinueRequest> request);
    void EventManagerOnGameOverSequenceFinished();
    void OnHidePackRewardsPopup();
    static bool GiveRewards();  // whether their pop-up is queued

    void StartPauseResumeCountdown();
    void OnPauseResumeCountdownFinished();
    void StopPauseResumeCountdown();
    void ReleasePauseExit();

    Ref<InGameElementBaseHolder> activeRaceTypeElementBaseHolder;
    int cursorRequest = 0;
    bool isRaceStarted = false;
    bool holdsPauseExit = false;
    bool hasLeftPopUp = false;  // the player went elsewhere while one was shown: the race waits for him when that has gone
    bool rewardsAreGiven = false, waitsForRewardsPopUp = false;
    Subscriptions subscriptions{this};
};
