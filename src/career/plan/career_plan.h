// The career in short: which series every chapter has, and what sets each chapter apart. The catalogue is made of it on loading.
#pragma once

#include "career/catalogue/chapter.h"
#include "engine/assets/recipe.h"

class ActiveCarDravikVariablesHolder_SO;
class Currency;
class Driver_SO;
class PoliceBehaviorProfileSO;
class PotentialReward;
class Reward_Base;

enum class RaceKind {
    Duel,
    Lieutenant,
    Leader,
    Street,
    Rivalry,  // a street race in which one of the rivals counts, whose car the results show
    Time,
    Chase,
    Risk,
    Traps,
    Pizza,
    Taxi,
    Cargo,
    Ambulance,
    CarOfTheDay,
    FreeRide
};

// What a sponsor asks for besides the class.
enum class SponsorDemand { None, Customized, CashCarMaker, OtherModel };

struct SeriesPlan {
    std::string key;  // "career" makes the ids ch1_career, ch2_career and so on
    RaceCategory category = RaceCategory::Career;
    List<RaceKind> races;
    RaceStarMode starMode = RaceStarMode::None;  // with stars it is driven in order, and once
    Ref<DynamicDifficulty> difficultyGraph;
    bool givesSubscribers = false;
    Ref<Currency> entryPrice;
    List<SponsorDemand> demands;  // by race
    float commonPartChance = 0;   // percent, at every win
    std::string icon;             // an address
};

// A chapter's class is that of its reference car in the progression model.
class ChapterPlan : public DataAsset {
public:
    ChapterUIDetailData look;
    List<std::string> storyRoads;  // its story races take them in turn
    std::string stretch;           // "Short" or "Long"
    TrafficDensity traffic = TrafficDensity::Medium;
    TrafficDensity riskTraffic = TrafficDensity::MediumHigh;  // near misses need cars
    std::string lieutenant, leader;                           // the ids of their avatars, whose names they have
    Ref<CarDatabase_SO> prize;                                // the leader's car
    Ref<CarDatabase_SO> cashCar;                              // of its class, in the store
    Ref<CarDatabase_SO> patrolCar;
    int patrolCount = 2;
    OrderedMap<std::string, List<Ref<Reward_Base>>> rewards;  // by the series' key and the race's number: "career 4"
};

class CareerPlan : public Recipe {
public:
    std::string SaveKey;
    List<std::string> roads;  // a road's tracks are called GullwashShort0, GullwashShort1, GullwashLong0 and GullwashLong1
    List<SeriesPlan> series;  // the first is the story
    List<Ref<ChapterPlan>> chapters;

    // Of the very first race, which is driven as it is written.
    Ref<Driver_SO> firstRival;
    std::string firstRivalAvatar;  // its id
    Ref<CarDatabase_SO> firstRivalCar;

    Ref<Boss_Driver_SO> patrolDriver;
    List<Ref<PoliceBehaviorProfileSO>> policeProfiles;
    Ref<CarDatabase_SO> van, ambulance;
    Ref<ActiveCarDravikVariablesHolder_SO> playerVariables;  // which the objectives watch
    float timeLimitFactor = 1.3f;                            // of chases and risk races, to the time of a computer driver
    float trapSpeedFactor = 0.9f;                            // of the speed traps' target, to his speed
    float leaderLevel = 3;  // the leader takes on a car as good as the reference car at this level
    float pizzaCoolingPerSec = 0.003f;

protected:
    Ref<Object> Make() override;

private:
    Ref<ChapterHolder_SO> MakeChapter(int chapterIndex) const;
    void MakeTestRaces(const Ref<ChapterHolder_SO>& chapter) const;
    void FillSeries(const Ref<ChapterRaceCategoryListHolder_SO>& made, const SeriesPlan& plan) const;
};
