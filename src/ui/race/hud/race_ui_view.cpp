#include "ui/race/hud/race_ui_view.h"

#include "app/boot/reference_manager_global.h"
#include "app/managers/cursor_manager.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "engine/app/loop.h"
#include "engine/input/device.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/game_event.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/currency/reward.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/types/economy.h"
#include "race/core/race_continue.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/race/hud/played_race.h"
#include "ui/race/hud/race_start.h"
#include "ui/race/pause/pause_ui_view.h"
#include "ui/race/pause/resume_countdown_ui.h"
#include "ui/race/rewards/ui_reward_handler_helper.h"

DESCRIBE(RaceUIView) {
    FIELD(raceTypeAndObjectiveTypeUIElementHolders);
    FIELD(dynamicCanvas);
    FIELD(staticCanvas);
    FIELD(pauseButton);
    FIELD(pauseResumeCountdown).MayBeEmpty();
    FIELD(goAnimation).MayBeEmpty();
}

void RaceUIView::FirstInit() {
    ViewManagerIuPdate::FirstInit();
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&RaceUIView::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&RaceUIView::OnRaceEnd>(this));
    subscriptions.Add(RaceHub::OnGameOverSequenceFinished, Bind<&RaceUIView::EventManagerOnGameOverSequenceFinished>(this));
    subscriptions.Add(InGameHub::OnRaceContinueOffered, Bind<&RaceUIView::OnRaceContinueOffered>(this));
    subscriptions.Add(Quenbrel::UI::EventManager::OnHidePackRewardsPopup, Bind<&RaceUIView::OnHidePackRewardsPopup>(this));
    subscriptions.Add(Loop::OnPause, Bind<&RaceUIView::OnApplicationPause>(this));
    subscriptions.Add(Loop::OnFocus, Bind<&RaceUIView::OnApplicationFocus>(this));
    subscriptions.Add(InputDevices::OnChanged, Bind<&RaceUIView::OnDeviceChanged>(this));

    activeRaceTypeElementBaseHolder = Clone(GetRaceTypeElements(PlayedRace()->GameMode()), transform);
    activeRaceTypeElementBaseHolder->MoveObjectsToRequiredCanvases(*staticCanvas, *dynamicCanvas);
    RaceHub::SetRaceType(PlayedRace()->RaceType());
    ShowDynamicAndStaticCanvases(false);
    pauseButton->OnClick += [] { BackButton::Execute(); };
}

Ref<InGameElementBaseHolder> RaceUIView::GetRaceTypeElements(GameMode mode) const {
    for (const GameModeTypeUIElementHolder& row : raceTypeAndObjectiveTypeUIElementHolders)
        if (row.gameMode == mode) return row.inGameElementBaseHolder;
    throw std::out_of_range("there is no HUD for the game mode " + EnumName(mode));
}

void RaceUIView::OnEnableInit() {
    ViewManagerIuPdate::OnEnableInit();
    activeRaceTypeElementBaseHolder->OnEnableInit();
    HideCursor(isRaceStarted);
    if (PauseExitHold::TryClaim()) StartPauseResumeCountdown();
}

void RaceUIView::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    activeRaceTypeElementBaseHolder->OnDisableInit();
    HideCursor(false);
    StopPauseResumeCountdown();
}

void RaceUIView::OnDestroyInit() {
    ViewManagerIuPdate::OnDestroyInit();
    StopPauseResumeCountdown();
    subscriptions.Clear();
}

void RaceUIView::LateUpdateInit(float deltaTime) {
    if (hasLeftPopUp && PopUps::Visible().empty()) OnApplicationPause(!Loop::IsInFront());
    if (!ActiveRace().isGameOverSequenceStarted->Value) activeRaceTypeElementBaseHolder->UpdateInit(deltaTime);
}

void RaceUIView::ShowDynamicAndStaticCanvases(bool show) {
    dynamicCanvas->SetEnabled(show);
    staticCanvas->SetEnabled(show);
}

void RaceUIView::HideCursor(bool hide) {
    const Ref<ReferenceManager_Global> global = ReferenceManager_Global::Instance();
    if (!global) return;
    if (cursorRequest != 0) global->cursorManager->Release(cursorRequest);
    cursorRequest = hide ? global->cursorManager->Request(false) : 0;
}

void RaceUIView::OnRaceStarted() {
    if (std::exchange(isRaceStarted, true)) return;
    ShowDynamicAndStaticCanvases(true);
    HideCursor(Enabled);
    if (!Loop::IsInFront()) OnApplicationPause(true);  // he has left while it was loading
}

void RaceUIView::OnApplicationPause(bool paused) {
    hasLeftPopUp = paused && !PopUps::Visible().empty();
    if (!paused || !Enabled || hasLeftPopUp) return;
    const Ref<RaceContinueManager>& continues = ReferenceManager_RacingSystem::Instance()->gameModeManager->RaceContinue;
    if (!continues || !continues->IsOfferActive()) BackButton::Execute();
}

void RaceUIView::OnDeviceChanged(InputDevice& device, bool joined) {
    // Whoever drives with the keys or with another pad may put this one away.
    const bool drives = device.IsA("Gamepad") && std::ranges::none_of(std::array{"Keyboard", "Gamepad"}, [&](const char* other) {
        const Ref<InputDevice> rest = InputDevices::Current(other);
        return rest && rest->LastUse() >= device.LastUse();
    });
    if (!joined && drives) OnApplicationPause(true);
}

// --- back from the pause ---

void RaceUIView::StartPauseResumeCountdown() {
    holdsPauseExit = true;
    if (!pauseResumeCountdown || !isRaceStarted || ActiveRace().isGameOverSequenceStarted->Value) return ReleasePauseExit();
    if (goAnimation) goAnimation->Suspend();
    const float step = RaceConstants_SO::Instance()->raceContinue.countdownStepSeconds;
    pauseResumeCountdown->Play(step, Bind<&RaceUIView::OnPauseResumeCountdownFinished>(this));
}

void RaceUIView::OnPauseResumeCountdownFinished() {
    ReleasePauseExit();
    if (goAnimation) goAnimation->ReplayIfSuspended();
}

void RaceUIView::StopPauseResumeCountdown() {
    if (holdsPauseExit && pauseResumeCountdown) pauseResumeCountdown->object->SetActive(false);
    ReleasePauseExit();
}

void RaceUIView::ReleasePauseExit() {
    if (std::exchange(holdsPauseExit, false)) PauseExitHold::Release();
}

// --- the end of the race ---

void RaceUIView::OnRaceContinueOffered(Ref<RaceContinueRequest> request) {
    try {
        if (Quenbrel::UI::EventManager::OpenPopUp(PopUpNameStrings::RaceContinuePopUp, request)) return;
    } catch (const std::exception& error) {
        LogError(error.what());
    }
    request->Close();
}

void RaceUIView::OnRaceEnd() {
    pauseButton->SetEnabled(false);
    GameEvents::Send(GameEventNameStrings::OnGameOver);
}

void RaceUIView::EventManagerOnGameOverSequenceFinished() {
    if (std::exchange(rewardsAreGiven, true)) return;
    waitsForRewardsPopUp = GiveRewards();
    if (!waitsForRewardsPopUp) GameEvents::Send(GameEventNameStrings::OnShowGameOverView);
}

void RaceUIView::OnHidePackRewardsPopup() {
    if (std::exchange(waitsForRewardsPopUp, false)) GameEvents::Send(GameEventNameStrings::OnShowGameOverView);
}

bool RaceUIView::GiveRewards() {
    if (!PlayedRace()->IsAllObjectivesSuccess()) return false;
    List<Ref<Reward_Base>> won;
    for (const Ref<PotentialReward>& reward : PlayedRace()->rewards)
        if (reward->IsRewardReady()) won.push_back(reward->Reward());
    const Ref<RaceCategoryListHolder_SO>& series = ActiveRace().selectedRaceCategoryListHolder.Value();
    const AnalyticItemSource source(AnalyticItemSourceCategory::race_end, series ? series->id : "");
    Ref<PopUpReference> popUp;
    return UIRewardHandlerHelper::GiveAndShowReward(won, source, popUp, {.showDoubleRewards = PlayedRace()->showDoubleReward});
}
