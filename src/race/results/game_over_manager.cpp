#include "race/results/game_over_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "engine/app/loop.h"
#include "foundation/events/hubs.h"
#include "foundation/sounds/audio_player_ui.h"
#include "race/core/race_continue.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_manager.h"
#include "race/results/race_settlement.h"

DESCRIBE(GameOverManager) {}

void GameOverManager::OnEnableInit() {
    subscriptions.Add(RaceHub::OnRaceIsOverForCar, Bind<&GameOverManager::OnRaceIsOverForCar>(this));
}

// Who leaves before the verdict has left the race: it is not settled behind the loading screen.
void GameOverManager::OnDisableInit() {
    subscriptions.Clear();
    StopAllRoutines();
}

void GameOverManager::OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable>) {
    if (ActiveRaceVariablesHolder_SO::Instance()->IsPlayer(car)) StartRoutine(StartRaceEndSequence());
}

Routine GameOverManager::StartRaceEndSequence() {
    std::optional<Loop::Hold> unpaid(std::in_place);  // who sees that he has won and closes the window has won
    const Ref<ReferenceManager_RacingSystem> scene = ReferenceManager_RacingSystem::Instance();
    subscriptions.Add(RaceHub::OnGameOverCameraIsDone, Bind<&GameOverManager::OnGameOverCameraIsDone>(this));
    co_await NextFrame();

    RaceHub::RaceEnd();
    RaceHub::StartGameOverCam();
    const bool wouldWin = scene->gameModeManager->WouldPlayerWin();  // most objectives have no state before the verdict
    PlayRaceOverSound(wouldWin);
    co_await NextFrame();

    RaceSettlement(wouldWin).GrantExperience();
    co_await WaitForCamera();
    if (scene->activeRaceVariablesHolder->IsMultiPlayer) co_await RealSeconds(kMultiplayerWait);

    InGameHub::FinalizeObjectiveStates();
    RaceHub::RaceResultSet();
    RaceSettlement(scene->activeRaceVariablesHolder->PlayedRace->IsAllObjectivesSuccess()).DealWithRaceCategory();
    co_await NextFrame();

    if (scene->gameModeManager->RaceContinue->IsOfferActive()) unpaid.reset();
    while (scene->gameModeManager->RaceContinue->IsOfferActive()) co_await NextFrame();
    RaceHub::GameOverSequenceFinished();
}

// In real time, as the camera may slow the game down.
Routine GameOverManager::WaitForCamera() {
    for (float waited = 0; !isGameOverCameraIsDone && waited < kLongestCameraWait;) {
        if (Time::Delta() != 0) waited += Time::UnscaledDelta();
        co_await NextFrame();
    }
}

void GameOverManager::PlayRaceOverSound(bool wouldWin) {
    const bool cheers = wouldWin || ActiveRaceVariablesHolder_SO::Instance()->IsMultiPlayer;
    AudioPlayerUI_SO::Instance()->Play(cheers ? UiSound::RaceOverWin : UiSound::RaceOverLose);
}
