/*
 * Prepares the opponents for a race that is about to start, on new holders with cloned cars, so
 * that the race's authored list stays as it is. SetAIs either takes cars and levels from the
 * matchmaker's plan or copies the authored holders and fills their gaps. Looks and drivers follow
 * for both, and the result lands in PreparedOpponents. The player's car must be set before, as the
 * choice of cars and levels depends on it. The steps share one random generator, which they seed
 * and SetAIs reverts at the end.
 */
#include "career/progression/ai_setter.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/progression/driver_constants.h"
#include "career/progression/dynamic_difficulty.h"
#include "career/progression/opponent_matchmaker.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/looks/random_looks.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/helpers/random_helper.h"

namespace {

// The driver is shared with the source, while the car is cloned and loses its customizations.
// Without a car the holder's carDatabase stays empty for a later step.
Ref<AICarHolder> NewOpponent(const Ref<Driver_SO>& driver, const Ref<CarDatabase_SO>& original) {
    auto opponent = New<AICarHolder>();
    opponent->driver = driver;
    if (original) {
        opponent->carDatabase = original->CloneForRace();
        // The original may be one of the player's own.
        for (auto& [type, group] : opponent->carDatabase->customizationGroupDict) group->SetToDefaultValues();
    }
    opponent->CarPlayerType = CarPlayerType::AI;
    return opponent;
}

// plan.Car must not be empty, because its clone is used at once.
Ref<AICarHolder> CreateOpponentCopy(const Ref<Driver_SO>& driver, const OpponentSlotPlan& plan) {
    auto opponent = NewOpponent(driver, plan.Car);
    if (plan.Car != plan.AuthoredCar) opponent->carDatabase->SetToDefaultValues();  // it may be one of the player's own
    // Planned levels count from 0 and stage levels from 1, so a planned level of 0 sets stage 1.
    for (CarUpgradeType type : kCarUpgradeTypes)
        opponent->carDatabase->carUpgradeVariablesHolder->GetUpgradeVariableByType(type)->SetStageLevel(plan.Level + 1);
    opponent->MatchPlan = plan;
    return opponent;
}

}  // namespace

AISetterManager::AISetterManager(Ref<RaceCategoryListHolder_SO> series, Ref<DynamicDifficulty> difficulty)
    : raceCategoryList(std::move(series)), dynamicDifficulty(std::move(difficulty)) {}

// A matched race skips the steps for cars and upgrades, since its plan has settled both. Otherwise
// cars must come before upgrades, which need a car in each slot.
void AISetterManager::SetAIs(const Ref<Race_SO_Base>& race) {
    using Property = AIDynamicCreatedProperties;
    const bool isMatched = OpponentMatchmaker::AppliesTo(race);
    const Opponents opponents = isMatched ? CreateMatchedCopies(race) : CreateRaceCopies(race);
    if (!isMatched && raceCategoryList->MakesUp(Property::CarDatabase_SO)) FillAICarDatabaseList(race, opponents);
    if (!isMatched && raceCategoryList->MakesUp(Property::Upgrade)) FillAIsUpgrades(race, opponents);
    if (raceCategoryList->MakesUp(Property::Customization)) FillAIsCustomizations(race, opponents);
    // Drivers come after looks, because FillAIsCustomizations takes a driver who is already there
    // as the sign of an authored rival. In the other order no car would get random looks.
    if (raceCategoryList->MakesUp(Property::Driver)) FillAIsDriver(race, opponents);
    RandomHelper::RevertRandom();
    PreparedOpponents = opponents;
}

// Plan i belongs to authored slot i, so there may not be more plans than holders.
AISetterManager::Opponents AISetterManager::CreateMatchedCopies(const Ref<Race_SO_Base>& race) const {
    const List<OpponentSlotPlan> plans = OpponentMatchmaker::PlanRace(selectedCar, race);
    Opponents opponents;
    for (int i = 0; i < plans.Count(); ++i) opponents.push_back(CreateOpponentCopy(race->aICarHolderList[i]->driver, plans[i]));
    return opponents;
}

AISetterManager::Opponents AISetterManager::CreateRaceCopies(const Ref<Race_SO_Base>& race) const {
    Opponents opponents;
    for (const auto& authored : race->aICarHolderList) opponents.push_back(NewOpponent(authored->driver, authored->carDatabase));
    return opponents;
}

// Outside the repeated categories the seed is fixed, so a retry meets the same rivals: race index
// 3, race type 2, category 4 and class 1 give 3 + 200 + 4000 + 10000 = 14203. Repeated categories
// add 0 to 16780 from the clock.
void AISetterManager::InitRandomState(const Ref<Race_SO_Base>& race) const {
    const bool changes = IsRepeatedCategory(race->raceCategoryListHolder->raceCategory);
    const int moment = changes ? static_cast<int>(DateTime::Now().Ticks() % 16781) : 0;
    RandomHelper::SetRandomSeed(moment + race->raceIndex + 100 * static_cast<int>(race->RaceType()) +
                                1000 * static_cast<int>(raceCategoryList->raceCategory) +
                                10000 * static_cast<int>(raceCategoryList->carClass));
}

void AISetterManager::FillAICarDatabaseList(const Ref<Race_SO_Base>& race, const Opponents& opponents) const {
    InitRandomState(race);
    const auto candidates =
        CarDatabaseListHelper::FilterByClass(AllCarsDatabase_SO::Instance()->InGameItems(), selectedCar->CarClass());
    for (const auto& opponent : opponents) {
        if (opponent->carDatabase) continue;
        // The candidate stays in the list, so two rivals may get the same model. There must be at
        // least one car in the player's class.
        opponent->carDatabase = candidates[Random::Range(0, candidates.Count())]->CloneForRace();
        opponent->carDatabase->SetToDefaultValues();
        std::ranges::fill(opponent->carDatabase->carUpgradeVariablesHolder->statClassRatios, 0.f);
    }
}

void AISetterManager::FillAIsUpgrades(const Ref<Race_SO_Base>& race, const Opponents& opponents) const {
    const int mainRival = OpponentMatchmaker::GetOpponentIndex(race);
    for (int i = 0; i < opponents.Count(); ++i) {
        // Reset first, because the strategies add to the levels they find.
        opponents[i]->carDatabase->carUpgradeVariablesHolder->SetToDefaultValues();
        // The offset counts from the main rival: if he is at index 1 of three, the slots get -1, 0
        // and 1.
        dynamicDifficulty->FillUpgradeVariables(race, selectedCar, opponents[i]->carDatabase, i - mainRival);
    }
}

void AISetterManager::FillAIsCustomizations(const Ref<Race_SO_Base>& race, const Opponents& opponents) const {
    InitRandomState(race);
    AISelectedCustomizationItems_SO::Instance()->ResetSelectedBodyColors();
    for (const auto& opponent : opponents) {
        const bool isShownBefore = static_cast<bool>(opponent->driver);  // with his car's picture, which it must look like
        if (!isShownBefore) RandomCustomizationHelper::RandomizeCustomization(opponent->carDatabase);
    }
}

void AISetterManager::FillAIsDriver(const Ref<Race_SO_Base>& race, const Opponents& opponents) const {
    const auto& drivers = CarSystemConstantsHolder_SO::Instance()->driverConstantsHolder;
    for (int i = 0; i < opponents.Count(); ++i) {
        if (opponents[i]->driver) continue;
        // The slot number is passed even if earlier slots had drivers, so a name depends on the
        // slot and not on how many were empty.
        const DriverConstantData data = drivers->GetRandomDriverNameWithSeed(race, i);
        opponents[i]->driver = New<Driver_SO>();
        opponents[i]->driver->SetData(data.driverName, data.UserProfileAvatar, data.UserProfileAvatarFrame);
    }
}
