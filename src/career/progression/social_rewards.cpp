/*
 * Works out what a race pays in subscribers and followers. Both rewards look the race up through
 * Find, which has EnsureTable build one table from the chapter lists on first use and then reuses
 * it. Subscribers are settled while that table is built; followers are computed on each call, from
 * the chapter's rate or from a separate one for races outside the chapters.
 */
#include "career/progression/social_rewards.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/progression/progression_model.h"
#include "engine/math/random.h"

DESCRIBE(SocialChapterReward) {
    FIELD(subscriberTotal);
    FIELD(lastToFirstRatio);
    FIELD(followersPerPoint);
}
DESCRIBE(SocialRewardSettings_SO) {
    FIELD(chapters);
    FIELD(subscriberRounding);
    FIELD(nonChapterFollowersPerPoint);
    FIELD(offlineFollowerMultiplier);
    FIELD(viewersPerFollowerMin);
    FIELD(viewersPerFollowerMax);
}

int SocialRewardSettings_SO::GetSubscriberReward(const Ref<Race_SO_Base>& race) {
    const Entry* entry = Find(race);
    return entry ? entry->subscribers : 0;
}

float SocialRewardSettings_SO::GetFollowersPerPoint(const Ref<Race_SO_Base>& race, bool isLive) {
    const Entry* entry = Find(race);
    const float perPoint = entry ? chapters[entry->chapter].followersPerPoint : nonChapterFollowersPerPoint;
    return isLive ? perPoint : perPoint * offlineFollowerMultiplier;
}

// Rounds down: 99 bonus points at 0.03 make 2.97, so 2 followers live, and 1 offline with a
// multiplier of 0.5.
int SocialRewardSettings_SO::GetFollowerReward(const Ref<Race_SO_Base>& race, float bonusPoints, bool isLive) {
    return FloorToInt(GetFollowersPerPoint(race, isLive) * bonusPoints);
}

float SocialRewardSettings_SO::RollViewersPerFollower() const {
    // If the minimum is set above the maximum, the range shrinks to the minimum instead of being
    // reversed.
    return Random::Range(viewersPerFollowerMin, ViewersPerFollowerMax());
}

const SocialRewardSettings_SO::Entry* SocialRewardSettings_SO::Find(const Ref<Race_SO_Base>& race) {
    EnsureTable();
    const auto found = table->find(race);
    return found == table->end() ? nullptr : &found->second;
}

// A chapter's subscribers are spread over its races so that they rise by equal factors within each series.
void SocialRewardSettings_SO::EnsureTable() {
    if (table) return;
    const auto& holders = AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos;
    // Checked before the table is created, so after a throw the next call checks again instead of
    // using an empty table.
    if (chapters.Count() != holders.Count())
        throw std::logic_error(Format("[{0}] {1} chapter girilmiş, oyunda {2} chapter var.", "SocialRewardSettings_SO",
                                      chapters.Count(), holders.Count()));
    table.emplace();
    for (int c = 0; c < holders.Count(); ++c) {
        List<std::pair<Ref<Race_SO_Base>, float>> weights;
        float sum = 0;
        for (const auto& series : holders[c]->GetAllRaceCategoryListHolders())
            for (int i = 0; i < series->RaceCount(); ++i) {
                const auto& race = series->raceSOList[i];
                (*table)[race] = {.chapter = c};
                // The entry already stands at this point, so a race without subscribers still gets
                // its chapter's followersPerPoint.
                if (!race->givesSubscribers) continue;
                weights.emplace_back(
                    race, std::pow(chapters[c].lastToFirstRatio, ProgressionModel_SO::Progress(i, series->RaceCount())));
                sum += weights.back().second;
            }
        for (const auto& [race, weight] : weights) {
            // The shares add up to subscriberTotal, the rounded rewards not necessarily. With a
            // rounding of 5, a share of 12.4 becomes 2 units, so 10, and a share of 1 is lifted to
            // one unit, so 5.
            const float share = weight * static_cast<float>(chapters[c].subscriberTotal) / sum;
            (*table)[race].subscribers =
                subscriberRounding * std::max(RoundToInt(share / static_cast<float>(subscriberRounding)), 1);
        }
    }
}
