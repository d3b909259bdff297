// What races, series and events are told apart by. The numbers stand in saves and content.
#pragma once

#include "career/constants/traffic_density.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"

enum class RaceCategory {
    FastBuck,
    Career,
    DareYou,
    ClickBait,
    SkillMoves,
    Daily_Car_Delivery,
    Sponsored_Race,
    Daily_Event,
    Pooled_Event,
    Weekly_Event,
    MultiplayerRacePrivate,
    NewCar_Event,
    MultiplayerRaceQuickMatch,
    MultiplayerRaceRanked,
    CustomWeekly_Event,
    CustomStandard_Event,
    NightMap_Event,
    LoanCar_Event,
    FreeRide
};
enum class RaceEventType {
    Daily_Event,
    Pooled_Event,
    Weekly_Event,
    NewCar_Event,
    CustomWeekly_Event,
    CustomStandad_Event,
    NightMap_Event,
    LoanCar_Event,
    DareYou_Event
};
enum class ObjectiveType {
    BeatOpponentObjective,
    TimeTrialObjective,
    FinishFirstObjective,
    EscapeFromPoliceObjective,
    RiskScoreObjective,
    DeliveryObjective,
    MasteryObjective,
    SpeedTrapObjective
};
enum class DeliverySubType { Pizza, Cargo, Taxi, Ambulance, CarDelivery };
enum class RaceContinueReason { TimeUp, Busted, ConditionFailed };
enum class RaceStarMode { None, Single, Mastery };
enum class CategoryShowState : uint8_t { NotSeen, Shown, Clicked };

// What of its rivals a series leaves to be made up before each race.
enum class AIDynamicCreatedProperties { None = 0, CarDatabase_SO = 1, Upgrade = 2, Customization = 4, Driver = 8, All = 15 };

constexpr int MaxStarCount(RaceStarMode mode) { return mode == RaceStarMode::Mastery ? 3 : mode == RaceStarMode::Single ? 1 : 0; }

// Series that are driven over and over: their rivals change from one race to the next.
constexpr bool IsRepeatedCategory(RaceCategory category) {
    using enum RaceCategory;
    return category == FastBuck || category == Daily_Car_Delivery || category == Sponsored_Race;
}
