/*
 * Answers what a race pays, what it is called and whether it can be driven, mostly by asking the
 * constants, the progression model and the series, event or chapter it stands in. A race made at
 * run time gets its data from SetInstanceVariables, which also ties it to its series. IsAvailable
 * and the naming methods use that tie, so it must be set before they are called.
 */
#include "career/catalogue/race.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/game_mode_info.h"
#include "career/catalogue/objective_base.h"
#include "career/constants/race_constants.h"
#include "career/constants/traffic_settings.h"
#include "career/progression/progression_model.h"
#include "career/progression/social_rewards.h"
#include "career/track.h"
#include "cars/catalogue/car_database.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/reward.h"
#include "foundation/helpers/localization_helper.h"

DESCRIBE(MasteryTier) {
    FIELD(objective).MayBeEmpty();
    FIELD(rewardCurrency);
    FIELD(rewardAmount);
}
DESCRIBE(GameModeHolder) {
    FIELD(gameMode);
    FIELD(objectiveBases);
}
// Four fields carry a save key: the id, the index, the play count and the star mask. The mode,
// track, rivals and rewards of a made race are given to it again by SetInstanceVariables.
DESCRIBE(Race_SO_Base) {
    Property("ID", &Self::ID).Saved("id");
    FIELD(raceIndex).Saved("i");
    FIELD(RacePlayCount).Saved("pc");
    FIELD(EarnedStarsMask).Saved("es");
    FIELD(gameModeHolder);
    FIELD(overrideTrafficDensity);
    FIELD(trafficDensity);
    FIELD(masteryTiers);
    FIELD(rewards);
    FIELD(givesSubscribers);
    FIELD(showDoubleReward);
    FIELD(entryPrices);
    FIELD(requirements);
    FIELD(aICarHolderList);
    FIELD(raceCategoryListHolder).MayBeEmpty();
    FIELD(goldSkipPrice);
    FIELD(isGoldSkipDisabled);
    FIELD(isStatic);
    ItemType<Race_SO>();
}
DESCRIBE(Race_SO) { FIELD(track); }
DESCRIBE(Race_SO_Career) {
    FIELD(bossDriverSo).MayBeEmpty();
    FIELD(bossCarSo).MayBeEmpty();
}

RaceType Race_SO_Base::RaceType() const { return GameModeInfo::GetInfo(GameMode()).RaceType; }

bool Race_SO_Base::IsAllObjectivesSuccess() const {
    // A race without objectives counts as a success, since all_of is true for an empty list.
    return std::ranges::all_of(Objectives(), [](const auto& objective) { return objective->IsAchieved; });
}

std::optional<TrafficDensity> Race_SO_Base::TrafficDensityOverride() const {
    return overrideTrafficDensity ? std::optional(trafficDensity) : std::nullopt;
}

TrafficDensity Race_SO_Base::ResolveTrafficDensity() const {
    // The race's own density goes first, so even an escape from the police can have another than
    // Medium. The traffic settings are needed only when neither case applies, and only then does
    // their absence throw.
    if (overrideTrafficDensity) return trafficDensity;
    if (GameMode() == ::GameMode::EscapeFromPolice) return TrafficDensity::Medium;
    const auto& traffic = RaceConstants_SO::Instance()->traffic;
    if (!traffic) throw std::logic_error("[Race_SO_Base] Race Constants'ta Traffic Settings SO yok.");
    return traffic->defaultDensity;
}

int Race_SO_Base::GetMasteryRewardAmount(int tierIndex) {
    return ProgressionModel_SO::Instance()->GetMasteryRewardAmount(this, tierIndex);
}

int Race_SO_Base::SubscriberReward() {
    return givesSubscribers ? RaceConstants_SO::Instance()->socialReward->GetSubscriberReward(this) : 0;
}

bool Race_SO_Base::IsPrizeCollected() const {
    // Star 0 is the win, so mastery stars alone do not count. In a series whose star mode is None
    // the prize never counts as collected, however often the race is won.
    return raceCategoryListHolder && raceCategoryListHolder->starMode != RaceStarMode::None && HasStar(0);
}

bool Race_SO_Base::IsSubscriberRewardCollected() const { return givesSubscribers && IsPrizeCollected(); }

void Race_SO_Base::SetRaceCategory(Ref<RaceCategoryListHolder_SO> series, int index) {
    raceCategoryListHolder = std::move(series);
    raceIndex = index;
}

void Race_SO_Base::SetGoldSkip(bool disabled, int price) {
    isGoldSkipDisabled = disabled;
    goldSkipPrice = price;
}

std::string Race_SO_Base::GetLocalizedCategoryName() const {
    // The name is sought in three steps: the event's, the translated category name, then the
    // enum's own name. An empty text at one step leads on to the next.
    if (const auto event = AllRaceListHolders_SO::Instance()->GetEvent(raceCategoryListHolder))
        if (std::string text = event->EventName(); !text.empty()) return text;
    const RaceCategory category = raceCategoryListHolder->raceCategory;
    if (const CategoryDetail* detail = RaceConstants_SO::Instance()->categoryDetailDict.Find(category))
        if (std::string text = LocalizationHelper::GetTranslation(detail->categoryNameKey); !text.empty()) return text;
    return EnumName(category);
}

std::string Race_SO_Base::GetResourceName() const {
    // The index counts from 0 and the shown number from 1, so raceIndex 4 reads as race 5.
    const std::string number = std::to_string(raceIndex + 1), category = GetLocalizedCategoryName();
    const auto chapter = AllRaceListHolders_SO::Instance()->allChaptersHolder->GetChapterHolderByCategory(raceCategoryListHolder);
    // The lookup also finds the chapter of an event, so an event tied to a chapter gets the longer
    // form below. Both forms have an English fallback for a missing translation, such as CHAPTER 2
    // - NAME - RACE 5.
    if (!chapter) {
        const std::string text = LocalizationHelper::GetTranslation("X_CATEGORY_Y_RACE", {{"X", category}, {"Y", number}});
        return text.empty() ? Format("{0} - RACE {1}", category, number) : text;
    }
    const std::string chapterNumber = std::to_string(chapter->chapterUIDetailData.number);
    const std::string text =
        LocalizationHelper::GetTranslation("X_CHAPTER_Y_CATEGORY_Z_RACE", {{"X", chapterNumber}, {"Y", category}, {"Z", number}});
    return text.empty() ? Format("CHAPTER {0} - {1} - RACE {2}", chapterNumber, category, number) : text;
}

List<Ref<Reward_Base>> Race_SO_Base::GetRewards() const {
    List<Ref<Reward_Base>> all;
    // Entries that are empty or hold no reward are left out, so the result may be shorter than the
    // authored list and its positions need not match.
    for (const auto& potential : rewards)
        if (potential && potential->reward) all.push_back(potential->reward);
    return all;
}

bool Race_SO_Base::IsAvailable() const {
    const auto& series = raceCategoryListHolder;
    // A finished series closes all its races. In a progressable one a completed race is closed by
    // itself, while the others stay open. What is left depends on the event: it must have started
    // and not run out, and a series without an event has no such limit.
    if (series->IsCategoryFinished()) return false;
    if (series->isProgressable && series->IsRaceCompletedForUI(raceIndex)) return false;
    const auto event = AllRaceListHolders_SO::Instance()->GetEvent(series);
    return !event || (event->IsStarted() && !event->IsTimeFinished());
}

Ref<Race_SO> Race_SO::CreateInstance(const Variables& variables) {
    auto race = New<Race_SO>();
    race->SetInstanceVariables(variables);
    return race;
}

// A name already there is kept, and the other values are overwritten. A series with id A and
// raceIndex 0 gives the name A_R1.
void Race_SO::SetInstanceVariables(const Variables& variables) {
    // Also for one that a save has brought back: the name decides on its rivals.
    if (name.empty()) name = Format("{0}_R{1}", variables.series->id, variables.raceIndex + 1);
    SetRaceCategory(variables.series, variables.raceIndex);
    gameModeHolder = variables.gameModeHolder;
    // The list is replaced by this single price, so calling the method again does not pile prices
    // up.
    entryPrices = {variables.entryPrice};
    requirements = variables.requirements;
    track = variables.track;
    aICarHolderList = variables.aICarHolders;
    rewards = variables.rewards;
}
