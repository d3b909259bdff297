/*
 * Holds the choice of race and cars, and answers questions about the cars in it. The selected car
 * links most of it: it fills the player's entry, its class goes into the difficulty, and its
 * transform is the player's. It must therefore be selected before FillCarListByAI or Difficulty04
 * is called. The rival is looked up through raceSO, but the difficulty through PlayedRace.
 */
#include "career/active_race/active_race_variables_holder.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/track.h"
#include "cars/catalogue/car_database.h"
#include "foundation/events/hubs.h"

DESCRIBE(ActiveRaceVariablesHolder_SO) {
    FIELD(IsMultiPlayer);
    FIELD(isRaceStarted);
    FIELD(isRaceEnded);
    FIELD(isGameOverSequenceStarted);
    FIELD(raceTimeAsSeconds);
    FIELD(automaticGear);
    FIELD(carControlTypeVariable);
}

const Ref<ActiveRaceVariablesHolder_SO>& ActiveRaceVariablesHolder_SO::Instance() {
    return OnlyAsset<ActiveRaceVariablesHolder_SO>("_Active Race Variables Holder");
}

void ActiveRaceVariablesHolder_SO::SelectSinglePlayerRace(const Ref<Race_SO_Base>& race) {
    if (!race) return;
    raceSO = race;
    trackSo = race->Track();
    IsMultiPlayer = false;
}

void ActiveRaceVariablesHolder_SO::SelectRaceCategory(const Ref<RaceCategoryListHolder_SO>& series) {
    // Set before the series, so that whoever reacts to the new series finds its event already
    // here. No series clears both.
    RaceEvent = series ? AllRaceListHolders_SO::Instance()->GetEvent(series) : nullptr;
    selectedRaceCategoryListHolder.SetValue(series);
}

Ref<Race_SO_Base> ActiveRaceVariablesHolder_SO::ResolveSelectedRace(const Ref<RaceCategoryListHolder_SO>& series) const {
    return series ? series->ResolveSelectedRace(raceSO) : nullptr;
}

void ActiveRaceVariablesHolder_SO::SetSelectedCarDatabase(Ref<CarDatabase_SO> car) {
    _SelectedCarDatabase = car;
    CarHub::ActiveCarChangedForRace(car);
}

void ActiveRaceVariablesHolder_SO::FillCarListByAI(List<Ref<AICarHolder>> opponents) {
    const Ref<AICarHolder> player = New<AICarHolder>();
    player->carDatabase = _SelectedCarDatabase;
    player->CarPlayerType = CarPlayerType::PLAYER;
    CarList = {player};
    for (const Ref<AICarHolder>& opponent : opponents) {
        // The count before the push is the slot: the player has 0, so three opponents get 1, 2 and
        // 3. This writes into the caller's holders, which both lists share.
        opponent->SpawnIndex = CarList.Count();
        CarList.push_back(opponent);
    }
    OpponentCars = std::move(opponents);
}

void ActiveRaceVariablesHolder_SO::FillCarListByAllCars(List<Ref<AICarHolder>> cars) {
    // The cars move into CarList first and are copied from there, so both lists point to the same
    // holders. Only OpponentCars then loses the player, and the spawn indices stay as they came.
    OpponentCars = CarList = std::move(cars);
    std::erase_if(OpponentCars, [](const Ref<AICarHolder>& car) { return car->CarPlayerType == CarPlayerType::PLAYER; });
}

float ActiveRaceVariablesHolder_SO::Difficulty04() const {
    // PlayedRace and the selected car must both be set by now.
    return RaceConstants_SO::Instance()->GetDifficulty04(PlayedRace->GameMode(), _SelectedCarDatabase->CarClass(),
                                                         DifficultyWithStrengthDifference);
}

Ref<Transform> ActiveRaceVariablesHolder_SO::PlayerTransform() const {
    return _SelectedCarDatabase ? _SelectedCarDatabase->RuntimeTransform : nullptr;
}

int ActiveRaceVariablesHolder_SO::GetAIOpponentIndex() const {
    const Ref<IOpponentObjective> objective = raceSO ? raceSO->GetObjectiveByType<IOpponentObjective>() : nullptr;
    return objective ? objective->OpponentIndex() : -1;
}

Ref<Transform> ActiveRaceVariablesHolder_SO::GetOpponentAITransform() const {
    const int index = GetAIOpponentIndex();
    // The index counts opponents only, so 0 is the first rival, who stands at 1 in CarList after
    // FillCarListByAI. With two opponents, -1 and 2 both give an empty result.
    if (index < 0 || index >= OpponentCars.Count()) return {};
    return OpponentCars[index]->carDatabase->RuntimeTransform;
}
