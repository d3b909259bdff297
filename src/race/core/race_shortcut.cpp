/*
 * Starts a chosen race directly by filling the shared race variables and loading the race scene.
 * The script step at the end ties the parts together: it waits for a settled scene, finds the race
 * and the car, lets Choose write the selection, swaps the rivals for a ghost if one is named, and
 * loads the scene. Choose must come before RaceAgainstGhost, which clones the selected car and
 * fills the list of opponents anew.
 */
#include "race/core/race_shortcut.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "career/constants/race_constants.h"
#include "career/progression/ai_setter.h"
#include "career/progression/calculate_difficulty.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/scripted_player/script.h"
#include "engine/storage/files.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/scenes/load_timeline.h"

// Each race answers to two names. The number in the first counts from 1, so a raceIndex of 2 is
// found as "/3" after the series id; the mode's name gives the first such race in catalogue order.
Ref<Race_SO_Base> RaceShortcut::FindRace(std::string_view name) {
    for (const Ref<RaceCategoryListHolder_SO>& series : AllRaceListHolders_SO::Instance()->GetAllCategories())
        for (const Ref<Race_SO_Base>& race : series->raceSOList)
            if (name == Format("{0}/{1}", series->id, race->raceIndex + 1) || name == EnumName(race->GameMode())) return race;
    throw std::out_of_range(Format("There is no race \"{0}\"", name));
}

Ref<CarDatabase_SO> RaceShortcut::FindCar(const Race_SO_Base& race, std::string_view id, std::optional<float> level) {
    for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->InGameItems()) {
        if (id.empty() ? car->CarClass() != race.raceCategoryListHolder->carClass : car->id != id) continue;
        // Written into the very car that is returned, not into a copy. Without a level the lines
        // keep what they hold.
        if (level)
            for (const auto& [type, line] : car->carUpgradeVariablesHolder->upgradeVariables) line->level = *level;
        return car;
    }
    throw std::out_of_range(Format("There is no car \"{0}\"", id));
}

void RaceShortcut::Choose(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& garageCar) {
    const Ref<RaceCategoryListHolder_SO>& series = race->raceCategoryListHolder;
    // The race may replace the garage car, so the rivals, the selection and the difficulty are all
    // worked out from the resolved one.
    const Ref<CarDatabase_SO> car = RacePlayerCarResolver::Resolve(race, garageCar);
    const auto rivals = New<AISetterManager>(series, RaceConstants_SO::Instance()->GetCategoryDifficulty(series));
    rivals->SetSelectedCar(car);
    rivals->SetAIs(race);

    ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    variables.SelectRaceCategory(series);
    variables.SelectSinglePlayerRace(race);
    variables.SetSelectedCarDatabase(car);
    variables.DifficultyWithStrengthDifference = CalculateDifficulty::Calculate(car, race);
    variables.FillCarListByAI(rivals->PreparedOpponents);
}

void RaceShortcut::RaceAgainstGhost(std::vector<uint8_t> run) {
    ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    const auto ghost = New<AICarHolder>();
    ghost->carDatabase = variables.SelectedCarDatabase()->CloneForRace();
    ghost->CarPlayerType = CarPlayerType::GHOST;
    ghost->GhostData = std::move(run);
    variables.FillCarListByAI({ghost});
}

namespace {

std::vector<uint8_t> ReadGhostRun(const std::string& name) {
    const std::optional<std::string> run = Files::Read(Files::Inside(Files::PersistentFolder(), name).value());
    if (!run) throw std::runtime_error(Format("There is no ghost run \"{0}\"", name));
    return {run->begin(), run->end()};
}

// No change of scene has begun since the last one was complete.
bool IsSceneReady() {
    // Walks the ring from the newest mark back to the oldest one kept. With a Count of 70 and a
    // Capacity of 64 that is mark 69, in slot 5, down to mark 6. The first Begin or ReadyCallbacks
    // met decides.
    for (int mark = LoadTimeline::Count - 1; mark >= std::max(0, LoadTimeline::Count - LoadTimeline::Capacity); --mark) {
        const LoadTimeline::Stage stage = LoadTimeline::Stages[mark % LoadTimeline::Capacity];
        if (stage == LoadTimeline::Stage::Begin) return false;
        if (stage == LoadTimeline::Stage::ReadyCallbacks) return true;
    }
    // Without either mark, nothing shows that a load was completed.
    return false;
}

Routine GoToRace(ScriptStep& step) {
    const GlobalVariablesHolder_SO& game = *GlobalVariablesHolder_SO::Instance();
    step.obstacle = "the game has not started";
    while (!(game.IsMainMenuScene || game.IsRaceScene) || !IsSceneReady()) co_await NextFrame();
    co_await RealSeconds(1);  // for the loading screen to close

    const Ref<Race_SO_Base> race = RaceShortcut::FindRace(step.Text());
    // A level that is not given becomes nullopt, which differs from 0: FindCar then leaves the
    // upgrades alone.
    const Json &car = step.json["car"], &level = step.json["level"];
    const auto upgrades = level.IsNull() ? std::nullopt : std::optional(static_cast<float>(level.AsNumber()));
    RaceShortcut::Choose(race, RaceShortcut::FindCar(*race, car.IsNull() ? "" : car.AsText(), upgrades));
    if (step.json.Has("ghost")) RaceShortcut::RaceAgainstGhost(ReadGhostRun(step.json["ghost"].AsText()));
    CommonHub::LoadScene(GlobalConstantsHolder_SO::Instance()->sceneNames.At(SceneNames::Racing_Base).SceneName);

    // LoadScene may return before the change has begun. The first loop waits for its Begin mark;
    // without it the second could find the old scene's ReadyCallbacks and end at once.
    step.obstacle = "the race does not load";
    while (IsSceneReady()) co_await NextFrame();
    while (!IsSceneReady()) co_await NextFrame();
}

const ScriptStep::Kind raceStep("race", GoToRace, {"car", "level", "ghost"});

}  // namespace
