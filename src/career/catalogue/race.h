// A race: what is driven, against whom, for what; and how the player has done in it.
#pragma once

#include "career/catalogue/mastery.h"
#include "career/catalogue/race_types.h"
#include "career/catalogue/requirements.h"
#include "foundation/currency/card_resource.h"
#include "foundation/save/saveable.h"

class AICarHolder;
class Boss_Driver_SO;
class Currency;
class PotentialReward;
class RaceCategoryListHolder_SO;
class Track_SO;

struct GameModeHolder {
    GameMode gameMode = GameMode::StandardStreetRace;
    List<Ref<ObjectiveBase>> objectiveBases;
};

class Race_SO_Base : public DataAsset,
                     public ICardResource,
                     public ISaveable,
                     public IDefaultValueCheckForSave,
                     public ISetToDefaultValues {
public:
    GameModeHolder gameModeHolder;
    bool overrideTrafficDensity = false;
    TrafficDensity trafficDensity = TrafficDensity::High;  // counts only when it overrides
    List<MasteryTier> masteryTiers;
    List<Ref<PotentialReward>> rewards;  // drawn at every win
    bool givesSubscribers = false;       // at the first win
    List<Ref<Currency>> entryPrices;
    RequirementAndLogicalOperator requirements;
    List<Ref<AICarHolder>> aICarHolderList;
    Ref<RaceCategoryListHolder_SO> raceCategoryListHolder;  // its series
    int raceIndex = 0;                                      // in its series
    int goldSkipPrice = 0;
    bool isGoldSkipDisabled = false;
    bool isStatic = false;  // authored, not made for an event

    // Saved
    int RacePlayCount = 0;    // finished runs
    int EarnedStarsMask = 0;  // see mastery.h

    // For this run of the program
    int RaceDifficulty = 0;
    bool showDoubleReward = false;

    ::GameMode GameMode() const { return gameModeHolder.gameMode; }
    ::RaceType RaceType() const;
    const List<Ref<ObjectiveBase>>& Objectives() const { return gameModeHolder.objectiveBases; }
    template <class T>
    Ref<T> GetObjectiveByType() const {
        return FirstOfKind<T>(Objectives());
    }
    bool IsAllObjectivesSuccess() const;

    virtual Ref<Track_SO> Track() const = 0;
    virtual List<Ref<Track_SO>> PossibleTracks() const { return {Track()}; }
    virtual void RerollTrack() {}
    virtual void MarkStarted() {}
    std::optional<TrafficDensity> TrafficDensityOverride() const;
    TrafficDensity ResolveTrafficDensity() const;

    bool HasStar(int starIndex) const { return (EarnedStarsMask & MasteryStars::StarBit(starIndex)) != 0; }
    int EarnedStarCount() const { return MasteryStars::CountBits(EarnedStarsMask); }
    int GetMasteryRewardAmount(int tierIndex);
    int SubscriberReward();
    bool IsPrizeCollected() const;  // with a star, cash and subscribers are paid once
    bool IsSubscriberRewardCollected() const;

    void SetRaceCategory(Ref<RaceCategoryListHolder_SO> series, int index);
    void SetGoldSkip(bool disabled, int price);
    std::string GetLocalizedCategoryName() const;

    // As a source of cards
    std::string GetResourceName() const override;
    List<Ref<Reward_Base>> GetRewards() const override;
    bool IsAvailable() const override;

    std::string ID() const override { return std::to_string(raceIndex); }
    bool IsDynamic() const override { return !isStatic; }
    bool IsDefault() const override { return RacePlayCount == 0 && EarnedStarsMask == 0; }
    void SetToDefaultValues() override { RacePlayCount = EarnedStarsMask = 0; }
};

// On one track.
class Race_SO : public Race_SO_Base {
public:
    // What makes up a race of an event.
    struct Variables {
        Ref<RaceCategoryListHolder_SO> series;
        int raceIndex = 0;
        GameModeHolder gameModeHolder;
        Ref<Currency> entryPrice;
        RequirementAndLogicalOperator requirements;
        Ref<Track_SO> track;
        List<Ref<AICarHolder>> aICarHolders;
        List<Ref<PotentialReward>> rewards;
    };
    static Ref<Race_SO> CreateInstance(const Variables& variables);
    void SetInstanceVariables(const Variables& variables);

    Ref<Track_SO> track;

    Ref<Track_SO> Track() const override { return track; }
    void ChangeTrack(Ref<Track_SO> other) { track = std::move(other); }
};

// With a boss driver it is one of its chapter's boss races.
class Race_SO_Career : public Race_SO {
public:
    Ref<Boss_Driver_SO> bossDriverSo;
    Ref<CarDatabase_SO> bossCarSo;
};
