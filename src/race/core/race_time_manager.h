#pragma once

#include "engine/text/date_time.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class FloatVariable;
class ReferenceManager_RacingSystem;

// The race's clock. It runs on game time, so a pause stops it. Where it counts down, running out ends the race for everybody,
// unless the player buys more time.
class RaceTimeManager : public SubManager, public IUpdateInit {
public:
    double raceStartTime = 0;  // s of game time
    DateTime raceStartOnlineTime;
    bool IsTimeEnded = false;  // the race was ended because time ran out
    float BonusSeconds = 0;    // that continues have added

    float CurrentTime() const;  // s left while it counts down, else s gone
    bool IsCountingDown() const { return countBackwards; }
    void SetAsBackwardsTimer(float targetSeconds);
    void AddTime(float seconds) { endTimer += seconds; }

    void EndRaceOnTimeEnd();
    void ContinueAfterTimeUp();
    void ResetRaceFinishTimersOfAllCars();

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override { subscriptions.Clear(); }
    void UpdateInit(float deltaTime) override;

private:
    void OnRaceStarted();
    void OnFinalizeObjectiveStates() { isObjectiveStatesFinalized = true; }
    void OnTimeUp();

    Ref<ReferenceManager_RacingSystem> referenceManagerRacingSystem;
    Ref<FloatVariable> raceTimeAsSeconds;
    float endTimer = 0;  // s of race time
    bool isRaceStarted = false, isRaceOverEventSent = false, countBackwards = false;
    bool isMultiplayer = false, isObjectiveStatesFinalized = false;
    Subscriptions subscriptions{this};
};
