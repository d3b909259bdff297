/*
 * Turns pause requests into the scale of the game's time. Requests are counted, and time runs on
 * at playSpeed once the last one has ended. OnEnableInit and OnDisableInit decide whether requests
 * are heard.
 */
#include "foundation/time/time_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"

using namespace Quenbrel::Common;

DESCRIBE(TimeManager) { FIELD(activeRaceVariablesHolderSo); }

void TimeManager::InitAwake() {
    isPaused = false;
    Time::SetScale(playSpeed = 1);
}

void TimeManager::OnEnableInit() { subscriptions.Add(EventManager::OnGamePauseRequest, Bind<&TimeManager::PauseGame>(this)); }
void TimeManager::OnDisableInit() { subscriptions.Clear(); }

void TimeManager::PauseGame(bool pause) {
    if (pause) {
        ++pauseGameCounter;
        isPaused = true;
        SetTimeScale(0);
        EventManager::GamePaused(true);
    } else if (pauseGameCounter > 0 && --pauseGameCounter == 0) {  // nobody can end a pause that never began
        isPaused = false;
        SetTimeScale(playSpeed);
        EventManager::GamePaused(false);
    }
}

void TimeManager::SetTimeScale(float scale) {
    // In such a race only the scale is left alone: PauseGame still counts and raises GamePaused.
    if (GlobalVariablesHolder_SO::Instance()->IsRaceScene && activeRaceVariablesHolderSo->IsMultiPlayer) return;
    Time::SetScale(scale);
}

void TimeManager::SetPlaySpeed(float speed) {
    // Tells a standstill caused by speed 0 from one caused by a pause; during a pause the speed is
    // only stored.
    const bool stoodByIt = std::exchange(playSpeed, speed) == 0 && !isPaused;
    if (Time::Scale() > 0 || stoodByIt) Time::SetScale(speed);
}
