/*
 * Works out which car drives a race from the garage car and the race's objectives, and gathers the
 * cars that races give away as cards. Resolve goes down a fixed ladder: a car forced by an
 * objective, then a car that all restricting objectives accept, then the regular car. Nothing is
 * kept between calls; the objectives and catalogues are asked afresh each time.
 */
#include "career/catalogue/race_cars.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "foundation/currency/reward.h"

namespace {

// The cars that every objective allows; none when no objective restricts them.
std::optional<List<Ref<CarDatabase_SO>>> CommonCarOptions(const Race_SO_Base& race) {
    // No value means that nothing restricts the choice; an empty list means that the objectives
    // agree on no car. Resolve answers the first with the regular car and the second with null.
    std::optional<List<Ref<CarDatabase_SO>>> options;
    for (const auto& objective : race.Objectives()) {
        if (!objective->RestrictsPlayerCarSelection()) continue;
        // The first restricting objective fills the list and later ones only take away: {A, B, C}
        // followed by one that allows B, C and D leaves {B, C}.
        if (!options) options = objective->PlayerCarOptions();
        std::erase_if(*options, [&](const auto& car) { return !objective->AllowsPlayerCar(car); });
    }
    return options;
}

}  // namespace

Ref<CarDatabase_SO> RacePlayerCarResolver::Resolve(const Ref<const Race_SO_Base>& race, const Ref<CarDatabase_SO>& garageCar) {
    const auto regular = GetRegularPlayerCar(garageCar);
    if (!race) return regular;
    // The first objective with a car of its own wins, before any restriction is looked at.
    for (const auto& objective : race->Objectives())
        if (auto forced = objective->PlayerCarOverride()) return forced;

    const auto options = CommonCarOptions(*race);
    if (!options) return regular;
    // The garage car is tried first because it may be allowed here without being a regular car.
    for (const auto& wanted : {garageCar, regular})
        if (options->Contains(wanted)) return wanted;
    // An unlocked car is preferred; failing that, the first option is handed out although it is
    // locked.
    for (const auto& car : *options)
        if (car->IsUnlocked()) return car;
    return options->empty() ? nullptr : options->front();
}

Ref<CarDatabase_SO> RacePlayerCarResolver::GetRegularPlayerCar(const Ref<CarDatabase_SO>& candidate) {
    if (IsRegularPlayerCar(candidate)) return candidate;
    const auto& cars = AllCarsDatabase_SO::Instance();
    if (auto active = cars->ActiveCarDatabase()) return active;
    const auto unlocked = cars->GetUnlockedCars();
    return unlocked.empty() ? nullptr : unlocked[0];
}

bool RacePlayerCarResolver::IsRegularPlayerCar(const Ref<CarDatabase_SO>& car) {
    // Goes by id, so a different object with a known id passes as well.
    return car && AllCarsDatabase_SO::Instance()->GetCarSOByID(car->id);
}

bool RacePlayerCarResolver::IsLent(const Ref<CarDatabase_SO>& car) {
    return car && !AllCarsDatabase_SO::Instance()->GetUnlockedCars().Contains(car);
}

bool RacePlayerCarResolver::ForcesCar(const Ref<Race_SO_Base>& race) {
    return race &&
           std::ranges::any_of(race->Objectives(), [](const auto& objective) { return !!objective->PlayerCarOverride(); });
}

bool RacePlayerCarResolver::IsObjectivePlayerCar(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) {
    return race && car && std::ranges::any_of(race->Objectives(), [&](const auto& objective) {
               // One objective is enough here, and one that neither forces nor restricts does not
               // count.
               return objective->PlayerCarOverride() == car ||
                      (objective->RestrictsPlayerCarSelection() && objective->AllowsPlayerCar(car));
           });
}

bool RacePlayerCarResolver::IsAllowedByObjectiveOptions(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) {
    // Every objective must agree, so a race without objectives allows any car that is not null.
    return race && car &&
           std::ranges::all_of(race->Objectives(), [&](const auto& objective) { return objective->AllowsPlayerCar(car); });
}

List<Ref<CarDatabase_SO>> RaceRewardCars::Collect() {
    List<Ref<CarDatabase_SO>> cars;
    const auto collect = [&](const Reward_Base& reward) {
        // A reward is asked about each car in the catalogue; the Contains check keeps a car given
        // by several races from being listed twice.
        for (const auto& car : AllCarsDatabase_SO::Instance()->items)
            if (reward.CheckCarRewardIsExist(car) && !cars.Contains(car)) cars.push_back(car);
    };
    for (const auto& series : AllRaceListHolders_SO::Instance()->items)
        for (const auto& race : series->raceSOList)
            for (const auto& reward : race->GetRewards())
                if (reward->RewardType() == RewardType::CardReward) collect(*reward);
    return cars;
}
