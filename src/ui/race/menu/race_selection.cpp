#include "ui/race/menu/race_selection.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "career/catalogue/race_event.h"
#include "career/constants/race_constants.h"
#include "career/progression/ai_setter.h"
#include "career/progression/calculate_difficulty.h"
#include "career/track.h"
#include "cars/catalogue/all_cars_database.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/sounds/audio_player_ui.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/garage_store/garage/main_menu_general_manager.h"

Ref<RaceCategoryListHolder_SO> RaceSelection::Series() {
    return ActiveRaceVariablesHolder_SO::Instance()->selectedRaceCategoryListHolder.Value();
}

Ref<Race_SO_Base> RaceSelection::Race() { return ActiveRaceVariablesHolder_SO::Instance()->ResolveSelectedRace(Series()); }

Ref<CarDatabase_SO> RaceSelection::CarFor(const Ref<Race_SO_Base>& race) {
    return RacePlayerCarResolver::Resolve(race, ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase());
}

ObservableValue<Ref<ChapterHolder_SO>>& RaceSelection::Chapter() {
    return ReferenceManager_MainMenu::Instance()->ActiveChapterHolderSo;
}

void RaceSelection::Select(const Ref<RaceCategoryListHolder_SO>& series) {
    ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    active.SelectRaceCategory(series);
    active.SelectSinglePlayerRace(series->ResolveSelectedRace(active.raceSO));
}

bool RaceSelection::Allows(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) {
    if (!race || !car || !RacePlayerCarResolver::IsAllowedByObjectiveOptions(race, car)) return false;
    return RacePlayerCarResolver::IsObjectivePlayerCar(race, car) ||
           (RacePlayerCarResolver::IsRegularPlayerCar(car) && race->requirements.isRequirementMeets(car));
}

bool RaceSelection::IsEventOver() {
    const Ref<RaceEvent>& event = ActiveRaceVariablesHolder_SO::Instance()->RaceEvent;
    return event && event->IsTimeFinished();
}

Difficulty RaceSelection::DifficultyOf(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) {
    return CalculateDifficulty::Calculate(car, race).Difficulty;
}

AnalyticItemRecord RaceLauncher::EntryRecord(std::string source) {
    return {AnalyticItem{AnalyticItemType::race_start, std::move(source)}, {}};
}

Ref<AISetterManager> RaceLauncher::NewRivalSetter() {
    const Ref<RaceCategoryListHolder_SO> series = RaceSelection::Series();
    return New<AISetterManager>(series, RaceConstants_SO::Instance()->GetCategoryDifficulty(series));
}

void RaceLauncher::SetRaceData(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car, AISetterManager& rivals,
                            const std::string& source) {
    ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    const Ref<RaceCategoryListHolder_SO> series = RaceSelection::Series();
    race->MarkStarted();
    rivals.SetSelectedCar(car);
    rivals.SetAIs(race);
    active.SelectSinglePlayerRace(race);
    active.SetSelectedCarDatabase(car);
    AllCarsDatabase_SO::Instance()->RememberRaceCarAsActive(car);
    active.DifficultyWithStrengthDifference = CalculateDifficulty::Calculate(car, race);
    series->lastPlayedIndex = race->raceIndex;

    const auto analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    analytics->LogRaceStart(series->id, race->raceIndex + 1);
    analytics->LogRaceStateDifficulty(series->id, race->raceIndex + 1, static_cast<Difficulty>(race->RaceDifficulty),
                                      AnalyticsRaceState::start_first_time);
    LogStart(*race, source);
}

void RaceLauncher::LogStart(const Race_SO_Base& race, const std::string& source) {
    const auto analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    const ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    const GlobalVariablesHolder_SO& player = *GlobalVariablesHolder_SO::Instance();
    const RaceCategoryListHolder_SO& series = *RaceSelection::Series();
    const CarDatabase_SO& car = *active.SelectedCarDatabase();
    const GameMode mode = race.GameMode();
    analytics->LogRaceStart(car.id, series.carClass, car.CarClass(), mode, active.trackSo->name, series.id, race.raceIndex + 1,
                            active.Difficulty(), source, active.DifficultyWithStrengthDifference.StrengthDifference,
                            player.PlayedRaceCount, player.GetGameModeRacePlayCount(mode), race.RacePlayCount,
                            player.GetGameModePersonalSkill(mode));
}

void RaceLauncher::LoadScene() {
    AudioPlayerUI_SO::Instance()->Play(UiSound::StartRace);
    Quenbrel::UI::EventManager::LoadScene(kScene, false, false);
}
