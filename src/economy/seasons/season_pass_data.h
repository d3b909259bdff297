#pragma once

#include "engine/assets/asset.h"
#include "foundation/currency/card_resource.h"
#include "foundation/time/serializable_date_time.h"

// One season: its dates, and a reward for each level. A reward may be empty.
class SeasonPassData : public Object, public ICardResource {
public:
    static constexpr int weekDayCount = 7, maxWeek = 4;

    std::string id;  // with another one the player begins anew
    int seasonNumber = 0;
    std::string seasonName;
    int seed = 0;
    SerializableDateTime startTime, endTime;
    SerializableDateTime promotionStartTime, rewardClaimEndTime;  // between them it is the current one
    List<Ref<Reward_Base>> initialExtraRewards;                   // once, with the premium pass
    List<Ref<Reward_Base>> standartRewards;
    List<Ref<Reward_Base>> extraRewards;  // with the premium pass
    List<std::string> benefitLocalizationKeys;
    std::string subHeaderKey;

    DateTime StartTime() const { return startTime; }
    DateTime EndTime() const { return endTime; }
    bool IsStarted() const;
    bool IsEnded() const;
    int DaysSinceStart() const;  // whole ones
    int CurrentWeek() const;     // from 0 on
    DateTime NextWeekStartTime() const;
    TimeSpan seasonPassLong() const { return EndTime() - StartTime(); }
    int WeekCount() const;

    std::string LocalizedName() const;
    std::string NumberText() const;  // "Season 3"
    std::string GetResourceName() const override;
    List<Ref<Reward_Base>> GetRewards() const override;  // of the levels
    bool IsAvailable() const override { return IsStarted(); }
};

class SeasonPassHolder_SO : public DataAsset {
public:
    List<Ref<SeasonPassData>> seasonPassDataList;

    // The first that fits; empty when none does.
    Ref<SeasonPassData> GetCurrentSeasonPassData() const;
    Ref<SeasonPassData> GetNextSeasonPassData() const;
    Ref<SeasonPassData> Find(std::string_view id) const;
    void FromJSON(const std::string& text);  // a text that cannot be read throws, and changes nothing
};
