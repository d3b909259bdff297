// Seasons back to back, all built alike.
#include "economy/seasons/season_pass_data.h"
#include "engine/assets/recipe.h"
#include "foundation/currency/reward.h"

// A recipe from which Make builds a holder with seasonCount seasons. Each is worked out from its
// index alone, so a change of days moves all later seasons while their ids stay the same.
class SeasonPlan : public Recipe {
public:
    DateTime firstDay;
    int days = 28;
    int seasonCount = 0;
    int levels = 30;
    // Each of these lists goes round.
    List<std::string> names;                               // by season
    List<Ref<Reward_Base>> standartRewards, extraRewards;  // by level
    List<Ref<Reward_Base>> lastRewards;                    // by season, in place of the last level's standard one
    List<List<Ref<Reward_Base>>> initialExtraRewards;      // by season
    List<std::string> benefitLocalizationKeys;
    std::string subHeaderKey;

protected:
    Ref<Object> Make() override;

private:
    Ref<SeasonPassData> MakeSeason(int index) const;

    template <class T>
    static const T& Round(const List<T>& list, int turn) {
        // Turn 7 in a list of 3 gives entry 1. The max keeps an empty list from a division by
        // zero.
        return list[turn % std::max(list.Count(), 1)];
    }
};

DESCRIBE(SeasonPlan) {
    FIELD(firstDay);
    FIELD(days);
    FIELD(seasonCount);
    FIELD(levels);
    FIELD(names);
    FIELD(standartRewards);
    FIELD(extraRewards);
    FIELD(lastRewards);
    FIELD(initialExtraRewards);
    FIELD(benefitLocalizationKeys);
    FIELD(subHeaderKey);
}

Ref<Object> SeasonPlan::Make() {
    auto holder = New<SeasonPassHolder_SO>();
    holder->name = name;
    for (int i = 0; i < seasonCount; ++i) holder->seasonPassDataList.push_back(MakeSeason(i));
    return holder;
}

Ref<SeasonPassData> SeasonPlan::MakeSeason(int index) const {
    auto season = New<SeasonPassData>();
    season->seed = season->seasonNumber = index + 1;
    // SeasonPassManager finds the season of stored progress by this id, so it has to keep its form
    // and its number.
    season->id = Format("season_{0}", season->seasonNumber);
    season->seasonName = Round(names, index);
    season->startTime = firstDay.AddDays(index * days);
    // With 28 days, index 1 runs from day 28 to day 56 after firstDay, where index 2 begins.
    // Claiming ends with the season, with no days added.
    season->endTime = season->rewardClaimEndTime = firstDay.AddDays((index + 1) * days);
    season->promotionStartTime = SerializableDateTime(season->startTime.t - 1);  // no moment lies between two seasons
    for (int level = 0; level < levels; ++level) {
        // With 30 levels, indices 0 to 28 go round the standard list and index 29 takes the
        // season's own last reward.
        season->standartRewards.push_back(level + 1 < levels ? Round(standartRewards, level) : Round(lastRewards, index));
        season->extraRewards.push_back(Round(extraRewards, level));
    }
    season->initialExtraRewards = Round(initialExtraRewards, index);
    season->benefitLocalizationKeys = benefitLocalizationKeys;
    season->subHeaderKey = subHeaderKey;
    return season;
}
