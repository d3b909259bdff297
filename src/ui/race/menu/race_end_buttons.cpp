#include "ui/race/menu/race_end_buttons.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/progression/ai_setter.h"
#include "career/track.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/ui/focus.h"
#include "foundation/events/car_system.h"
#include "foundation/events/race_flow.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "services/analytics/analytics_manager.h"
#include "ui/race/menu/panels/difficulty_ui.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(NextRaceButton) { FIELD(difficulty).MayBeEmpty(); }
DESCRIBE(RestartRaceButton) { FIELD(difficulty).MayBeEmpty(); }
DESCRIBE(QuitRaceButton) { Operation("OnQuitRaceButtonClick", &Self::OnQuitRaceButtonClick); }

namespace {

const Ref<Race_SO_Base>& PlayedRace() { return ActiveRaceVariablesHolder_SO::Instance()->PlayedRace; }

void LogAbandonedRun(AnalyticsManager& analytics, const Race_SO_Base& race) {
    const ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    const GlobalVariablesHolder_SO& player = *GlobalVariablesHolder_SO::Instance();
    const RaceCategoryListHolder_SO& series = *RaceSelection::Series();
    const CarDatabase_SO& car = *active.SelectedCarDatabase();
    const CarUpgradeVariablesHolder& upgrades = *car.carUpgradeVariablesHolder;
    const GameMode mode = race.GameMode();
    const int number = race.raceIndex + 1;
    const float seconds = active.raceTimeAsSeconds->Value;
    analytics.LogRaceRetry(mode, series.id, number, active.trackSo->name, active.Difficulty(), seconds);
    analytics.LogRaceStateDifficulty(series.id, number, static_cast<Difficulty>(race.RaceDifficulty), AnalyticsRaceState::retry);
    analytics.LogRaceEnd(
        car.id, series.carClass, car.CarClass(), mode, active.trackSo->name, series.id, number, active.Difficulty(),
        "restart_race", AnalyticsRaceState::retry, player.settingsVariablesHolder_SO->carControlSettings->controlSettingType,
        active.carControlTypeVariable->carControlType, active.DifficultyWithStrengthDifference.StrengthDifference,
        player.PlayedRaceCount, player.GetGameModeRacePlayCount(mode), race.RacePlayCount, seconds,
        player.GetGameModePersonalSkill(mode), upgrades.GetVehiclePoint(), upgrades.GetFinalTotalUpgradeLevel() / 4,
        EnumName(series.raceCategory), active.IsMultiPlayer, 0);
}

}  // namespace

Ref<Race_SO_Base> NextRaceButton::NextRace() {
    const Ref<RaceCategoryListHolder_SO> series = RaceSelection::Series();
    return series ? series->ResolveNextRaceAfter(PlayedRace()) : nullptr;
}

void NextRaceButton::OnEnableInit() {
    RaceEntryButton::OnEnableInit();
    const Ref<Race_SO_Base> next = NextRace();
    raceWon = PlayedRace()->IsAllObjectivesSuccess();
    ShowNextRace();
    if (next) {
        ShowEntryPrice(next, "next_race_button");
        aISetterManager = RaceLauncher::NewRivalSetter();
    }
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnActiveCarChanged, Bind<&NextRaceButton::OnActiveCarChanged>(this));
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnEventFinished, Bind<&NextRaceButton::OnEventFinished>(this));
    HideWithoutUse();
}

void NextRaceButton::HideWithoutUse() {
    if (!CanStartRace() || !NextRace() || !RaceSelection::Series()->isProgressable) object->SetActive(false);
    if (difficulty) difficulty->object->SetActive(object->IsActiveSelf());
}

void NextRaceButton::OnEventFinished(Ref<RaceEvent>) {
    HideWithoutUse();
    Focus::Renew();
}

void NextRaceButton::OnDisableInit() {
    RaceEntryButton::OnDisableInit();
    subscriptions.Clear();
}

void NextRaceButton::OnActiveCarChanged(Ref<CarDatabase_SO>) { ShowNextRace(); }

void NextRaceButton::ShowNextRace() {
    const Ref<Race_SO_Base> next = NextRace();
    const Ref<CarDatabase_SO> car = next ? RaceSelection::CarFor(next) : nullptr;
    diffValue = next ? RaceSelection::DifficultyOf(next, car) : Difficulty::LOCKED;
    if (difficulty) difficulty->Init(diffValue);
    if (next) next->RaceDifficulty = static_cast<int>(diffValue);
    SetInteractable(raceWon && RaceSelection::Allows(next, car));
}

bool NextRaceButton::CanStartRace() const { return raceWon && !RaceSelection::IsEventOver(); }

void NextRaceButton::OnClick() {
    RaceEntryButton::OnClick();
    if (CanStartRace()) currencyButtonController->SpendOrShowCurrencyPopUp(Bind<&NextRaceButton::StartRace>(this));
}

void NextRaceButton::StartRace() {
    RaceSelection::Series()->IncreaseRacePlayCount();
    AllRaceListHolders_SO::Instance()->SaveAtEndOfTheFrame();
    const Ref<Race_SO_Base> next = NextRace();
    RaceLauncher::SetRaceData(next, RaceSelection::CarFor(next), *aISetterManager, "next_race");
    BeforeRaceStart();
    LoadRaceScene();
}

void NextRaceButton::BeforeRaceStart() {
    ActiveRaceVariablesHolder_SO::Instance()->FillCarListByAI(aISetterManager->PreparedOpponents);
}

void NextRaceButton::LoadRaceScene() { RaceLauncher::LoadScene(); }

void RestartRaceButton::OnEnableInit() {
    RaceEntryButton::OnEnableInit();
    if (difficulty) difficulty->Init(ActiveRaceVariablesHolder_SO::Instance()->Difficulty());
    ShowEntryPrice(PlayedRace(), "restart_race_button");
}

void RestartRaceButton::OnClick() {
    RaceEntryButton::OnClick();
    currencyButtonController->SpendOrShowCurrencyPopUp(Bind<&RestartRaceButton::ReloadCurrentScene>(this));
}

void RestartRaceButton::ReloadCurrentScene() {
    const Ref<Race_SO_Base> race = PlayedRace();
    ActiveRaceVariablesHolder_SO::Instance()->SelectSinglePlayerRace(race);
    RaceSelection::Series()->IncreaseRacePlayCount();
    if (const auto analytics = AnalyticsManager::Instance()) LogAbandonedRun(*analytics, *race);
    RaceLauncher::LoadScene();
    RaceLauncher::LogStart(*race, "restart_race");
}

void QuitRaceButton::OnQuitRaceButtonClick() { Quenbrel::InGameSystem::Events::EventManager::QuitRace(); }
