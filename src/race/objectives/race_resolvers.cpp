#include "race/objectives/race_resolvers.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "career/progression/driver_constants.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/math/random.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/delivery_objective.h"

namespace {

// Whatever happens meanwhile, the game's chances go on as if nobody had drawn.
struct RandomStateKeeper {
    const Random::State state = Random::GetState();
    ~RandomStateKeeper() { Random::SetState(state); }
};

int FirstSlot(const Race_SO_Base& race, const std::function<bool(const AICarHolder&)>& fits) {
    for (int i = 0; i < race.aICarHolderList.Count(); ++i)
        if (race.aICarHolderList[i] && fits(*race.aICarHolderList[i])) return i;
    return -1;
}

RaceOpponentResolver::Opponent OpponentInSlot(const Race_SO_Base& race, int index) {
    if (index < 0 || index >= race.aICarHolderList.Count() || !race.aICarHolderList[index]) return {};
    return {race.aICarHolderList[index]->driver, race.aICarHolderList[index]->carDatabase, index};
}

}  // namespace

RaceOpponentResolver::Opponent RaceOpponentResolver::TryResolve(const Ref<Race_SO_Base>& race) {
    if (!race) return {};
    Opponent opponent;
    if (const auto duel = race->GetObjectiveByType<BeatOpponentObjective>())
        opponent = OpponentInSlot(*race, duel->opponentIndex);

    if (const auto career = race.As<Race_SO_Career>()) {
        const Ref<Driver_SO> boss = career->bossDriverSo;
        if (!opponent.driver) opponent.driver = boss;
        if (!opponent.car) opponent.car = career->bossCarSo;
        if (opponent.index < 0 && boss)
            opponent.index = FirstSlot(*race, [&](const AICarHolder& slot) { return slot.driver == boss; });
    }
    if (!opponent.driver && race->GetObjectiveByType<EscapeFromPoliceObjective>()) {
        const int patrol = FirstSlot(*race, [](const AICarHolder& slot) { return slot.driver && slot.carDatabase; });
        if (patrol >= 0) opponent = OpponentInSlot(*race, patrol);
    }
    return opponent;
}

std::string RaceOpponentResolver::ResolveDriverName(const Ref<Race_SO_Base>& race) {
    const Opponent opponent = TryResolve(race);
    if (opponent.driver && !opponent.driver->DriverName().empty()) return opponent.driver->DriverName();
    if (opponent.index < 0) return {};
    const Ref<RaceCategoryListHolder_SO>& series = race->raceCategoryListHolder;
    if (!series || !series->MakesUp(AIDynamicCreatedProperties::Driver)) return {};

    // On the road he has his name. Another would be drawn on the results, since the race has been counted by then.
    const ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    if (ReferenceManager_RacingSystem::Instance() && active.PlayedRace == race && opponent.index < active.OpponentCars.Count())
        if (const Ref<Driver_SO>& met = active.OpponentCars[opponent.index]->driver) return met->DriverName();

    const RandomStateKeeper keeper;
    return CarSystemConstantsHolder_SO::Instance()
        ->driverConstantsHolder->GetRandomDriverNameWithSeed(race, opponent.index)
        .driverName;
}

const RaceModeIdentity* RaceModeIdentityResolver::Resolve(const Ref<Race_SO_Base>& race) {
    if (!race) return nullptr;
    if (const auto delivery = race->GetObjectiveByType<DeliveryObjective>())
        if (const auto* identity = RaceConstants_SO::Instance()->deliveryIdentityDict.Find(delivery->subType)) return identity;
    return Resolve(race->GameMode());
}

const RaceModeIdentity* RaceModeIdentityResolver::Resolve(GameMode mode) {
    return RaceConstants_SO::Instance()->gameModeDetailDict.Find(mode);
}
