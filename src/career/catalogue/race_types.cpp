/*
 * Gives the enums of the header their names and answers which rules belong to a game mode. GetInfo
 * keeps one table for the whole program, with the race type, the objective types and a number for
 * each mode, and hands out references into it, so callers share the entries and copy nothing.
 */
#include "career/catalogue/race_types.h"

#include "career/catalogue/game_mode_info.h"

DESCRIBE_ENUM(RaceCategory, FastBuck, Career, DareYou, ClickBait, SkillMoves, Daily_Car_Delivery, Sponsored_Race, Daily_Event,
              Pooled_Event, Weekly_Event, MultiplayerRacePrivate, NewCar_Event, MultiplayerRaceQuickMatch, MultiplayerRaceRanked,
              CustomWeekly_Event, CustomStandard_Event, NightMap_Event, LoanCar_Event, FreeRide);
// These numbers are not those of RaceCategory, though many names are the same: Daily_Event is 0
// here and 7 there. Convert by name, not by a cast.
DESCRIBE_ENUM(RaceEventType, Daily_Event, Pooled_Event, Weekly_Event, NewCar_Event, CustomWeekly_Event, CustomStandad_Event,
              NightMap_Event, LoanCar_Event, DareYou_Event);
DESCRIBE_ENUM(ObjectiveType, BeatOpponentObjective, TimeTrialObjective, FinishFirstObjective, EscapeFromPoliceObjective,
              RiskScoreObjective, DeliveryObjective, MasteryObjective, SpeedTrapObjective);
DESCRIBE_ENUM(DeliverySubType, Pizza, Cargo, Taxi, Ambulance, CarDelivery);
DESCRIBE_ENUM(RaceContinueReason, TimeUp, Busted, ConditionFailed);
DESCRIBE_ENUM(RaceStarMode, None, Single, Mastery);
DESCRIBE_ENUM(CategoryShowState, NotSeen, Shown, Clicked);
// These are bits that can be joined: All is 1 + 2 + 4 + 8 = 15.
DESCRIBE_ENUM(AIDynamicCreatedProperties, None, CarDatabase_SO, Upgrade, Customization, Driver, All);

const GameModeInfo& GameModeInfo::GetInfo(GameMode gameMode) {
    using Type = ObjectiveType;
    constexpr auto kStreet = RaceType::STREET;
    // Built on the first call and kept from then on, which is what keeps the returned references
    // valid. A new game mode needs a row here, or GetInfo throws for it.
    static const OrderedMap<GameMode, GameModeInfo> infos{
        {GameMode::StandardStreetRace, {kStreet, {Type::BeatOpponentObjective, Type::FinishFirstObjective}, 4}},
        {GameMode::Delivery, {kStreet, {Type::DeliveryObjective, Type::TimeTrialObjective}, 0}},
        {GameMode::TimeTrial, {kStreet, {Type::TimeTrialObjective}, 0}},
        {GameMode::EscapeFromPolice, {kStreet, {Type::EscapeFromPoliceObjective}, 4}},
        {GameMode::RiskScore, {kStreet, {Type::RiskScoreObjective, Type::TimeTrialObjective}, 0}},
        {GameMode::HeadToHead, {kStreet, {Type::BeatOpponentObjective}, 1}},
        {GameMode::Ambulance, {kStreet, {Type::DeliveryObjective, Type::TimeTrialObjective}, 0}},
        {GameMode::FreeRide, {kStreet, {}, 0}},
        {GameMode::SpeedTrap, {kStreet, {Type::SpeedTrapObjective}, 0}},
    };
    if (const GameModeInfo* info = infos.Find(gameMode)) return *info;
    throw std::out_of_range(Format("gameMode: {0} is no game mode", gameMode));
}
