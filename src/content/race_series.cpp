#include "content/race_series.h"

#include "foundation/currency/reward.h"

DESCRIBE_ENUM(RaceCategory, FastBuck, Career, DareYou, ClickBait, SkillMoves, Daily_Car_Delivery, Sponsored_Race, Daily_Event,
              Pooled_Event, Weekly_Event, MultiplayerRacePrivate, NewCar_Event, MultiplayerRaceQuickMatch, MultiplayerRaceRanked,
              CustomWeekly_Event, CustomStandard_Event, NightMap_Event, LoanCar_Event, FreeRide);

DESCRIBE(Race_SO_Base) {
    Property("ID", &Race_SO_Base::ID).Saved("id");
    Field("raceIndex", &Race_SO_Base::raceIndex).Saved("i");
    Field("isStatic", &Race_SO_Base::isStatic);
    Field("RacePlayCount", &Race_SO_Base::RacePlayCount).Saved("pc");
    Field("EarnedStarsMask", &Race_SO_Base::EarnedStarsMask).Saved("es");
    Field("rewards", &Race_SO_Base::rewards);
    ItemType<Race_SO>();
}
DESCRIBE(Race_SO) {}

DESCRIBE(RaceCategoryListHolder_SO) {
    Field("raceCategory", &RaceCategoryListHolder_SO::raceCategory).Saved("rc");
    Field("IsUnlocked", &RaceCategoryListHolder_SO::IsUnlocked).Saved("ul");
    Field("raceSOList", &RaceCategoryListHolder_SO::raceSOList).Saved("rsl");
    Field("activeRaceIndex", &RaceCategoryListHolder_SO::activeRaceIndex).Saved("ari");
    Field("raceFinishCount", &RaceCategoryListHolder_SO::raceFinishCount).Saved("rfc");
    Field("racePlayCount", &RaceCategoryListHolder_SO::racePlayCount).Saved("rpc");
    Field("lastPlayedIndex", &RaceCategoryListHolder_SO::lastPlayedIndex).Saved("lpi").AlwaysSaved();
}

void RaceCategoryListHolder_SO::SetToDefaultValues() {
    IsUnlocked = false;
    activeRaceIndex = raceFinishCount = racePlayCount = 0;
    lastPlayedIndex = -1;
    for (const auto& race : raceSOList) race->SetToDefaultValues();
}
