#pragma once

#include "engine/core/list.h"
#include "engine/text/date_time.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class Reward_Base;
class SeasonPassData;
class SeasonPassHolder_SO;
class UnbiasedTimerObject;

// Chooses the season when the game starts, and the next one when that ends. What was reached in a season and not claimed is
// given when it is left.
class SeasonPassManager : public SubManager {
public:
    Ref<SeasonPassHolder_SO> seasonPassHolder;
    Ref<SeasonPassData> currentSeasonPassData;  // may be empty

    const Ref<SeasonPassData>& GetSeasonPassData() const { return currentSeasonPassData; }
    List<Ref<Reward_Base>> TryClaim();   // marks all that is due as claimed; the caller grants it
    bool HasRewardsToClaim() const;
    double GetLevelUnlockPrice() const;  // gold, for the rest of the current level
    void UnlockLevel();                  // once that is paid

    void FollowCalendar();  // after the trusted time was put right

    void InitAwake() override { LoadCurrentSeason(); }
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void LoadCurrentSeason();
    void ScheduleNextSeasonCheck();
    void CheckSeasonAt(DateTime moment);
    void OnNextSeasonDue(Ref<UnbiasedTimerObject> timer);
    void OnSceneReadyToPlay();
    void GiveWhatWasLeft();
    void OnSeasonPassBuy();

    Ref<UnbiasedTimerObject> nextSeasonCheck;
    Subscriptions subscriptions{this};
};
