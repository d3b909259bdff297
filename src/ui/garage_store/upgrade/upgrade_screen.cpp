#include "ui/garage_store/upgrade/upgrade_screen.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race_cars.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "cars/upgrades/upgrade_value_helper.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/views/game_event.h"
#include "foundation/events/car_system.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/widgets/value_helper.h"
#include "ui/garage_store/upgrade/car_spec_stats.h"
#include "ui/garage_store/upgrade/car_stat_sliders.h"
#include "ui/garage_store/upgrade/performance_parts_ui.h"
#include "ui/garage_store/upgrade/upgrade_buttons.h"

DESCRIBE(UpgradeViewManager) {
    FIELD(carUIs);
    FIELD(upgradeButton);
    FIELD(nextVPText).MayBeEmpty();
    FIELD(nextLevelText).MayBeEmpty();
    FIELD(upgradeAvailableText).MayBeEmpty();
    FIELD(maxedButton).MayBeEmpty();
    FIELD(carSpecStatsUI).MayBeEmpty();
    FIELD(upgradeToTerm);
    FIELD(upgradingToTerm);
    Operation("BackFromUpgrade", &Self::BackFromUpgrade);
}
DESCRIBE(UpgradeSubUIViewManager) {
    FIELD(carUpgradeType);
    FIELD(upgradeCarButton);
    FIELD(carStatSlidersUI).MayBeEmpty();
    FIELD(upgradeTypeButton);
    FIELD(performancePartsManagerUI);
    FIELD(upgradeViewManager);
}
DESCRIBE(UpgradeRaceCarButton) {}
DESCRIBE(RecommendedVpBox) {}
DESCRIBE(EnableLowestUpgradeTypeOnUpgrade) {}

namespace CarHub = Quenbrel::CarSystem::EventManager;

namespace {

const CarUpgradeVariablesHolder& ActiveUpgrades() {
    return *AllCarsDatabase_SO::Instance()->ActiveCarDatabase()->carUpgradeVariablesHolder;
}
bool CanRise(CarUpgradeState state) { return state == CarUpgradeState::Available || state == CarUpgradeState::InProgress; }

}  // namespace

void UpgradeViewManager::OnEnableInit() {
    for (const Ref<CarUI_ElementBase>& element : carUIs)
        element->SetActiveCar(AllCarsDatabase_SO::Instance()->ActiveCarDatabase(), false);
    ViewManagerIuPdate::OnEnableInit();
    const auto drawAll = [this](auto&&...) {
        DrawButtonArea();
        DrawGain();
    };
    const auto drawGain = [this](auto&&...) { DrawGain(); };
    subscriptions.Add(CarHub::OnCarUpgraded, {this, drawAll});
    subscriptions.Add(CarHub::OnCarUpgradeTimerStarted, {this, drawAll});
    subscriptions.Add(CarHub::OnCarStarEarned, {this, drawAll});
    subscriptions.Add(CarHub::OnPerformancePartInstalled, {this, drawGain});
    subscriptions.Add(CarHub::OnPerformancePartRemoved, {this, drawGain});
    GameEvents::Send("OpenUPG_0");
    CarHub::IgnoreDistanceForHeadLight(true);
}

void UpgradeViewManager::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    subscriptions.Clear();
    CarHub::IgnoreDistanceForHeadLight(false);
    BackFromUpgrade();
}

void UpgradeViewManager::BackFromUpgrade() { CarHub::UpgradeBackButtonClicked(); }

void UpgradeViewManager::SetActiveUpgradeType(CarUpgradeType type) {
    _activeCarUpgradeType = type;
    DrawButtonArea();
    DrawGain();
    if (carSpecStatsUI) carSpecStatsUI->SetActiveUpgradeType(type);
}

void UpgradeViewManager::DrawButtonArea() {
    const UpgradeVariable& line = *ActiveUpgrades().GetUpgradeVariableByType(_activeCarUpgradeType);
    const CarUpgradeState state = line.GetCarUpgradeState();
    upgradeButton->SetActive(CanRise(state));
    if (upgradeAvailableText) upgradeAvailableText->SetActive(state == CarUpgradeState::Available);
    if (maxedButton) maxedButton->SetActive(state == CarUpgradeState::MaxOut);
    Focus::Renew();
    if (!nextLevelText) return;
    nextLevelText->object->SetActive(CanRise(state));
    const std::string& term = state == CarUpgradeState::InProgress ? upgradingToTerm : upgradeToTerm;
    nextLevelText->SetText(
        LocalizationHelper::GetTranslation(term, {{"X", std::to_string(ToInt(line.StarUpIncludedLevel()) + 1)}}));
}

void UpgradeViewManager::DrawGain() {
    if (!nextVPText) return;
    const CarUpgradeVariablesHolder& upgrades = ActiveUpgrades();
    if (!CanRise(upgrades.GetUpgradeVariableByType(_activeCarUpgradeType)->GetCarUpgradeState())) return nextVPText->SetText("");
    const float gain = CarUpgradeValueHelper::GetEffectValueOnVP(upgrades, _activeCarUpgradeType);
    nextVPText->SetText(Format("+{0}", ValueHelper::GetEffectValueWithFloatCalculations(upgrades.GetVehiclePoint(), gain)));
}

void UpgradeSubUIViewManager::OnEnableInit() {
    CarHub::SetCamRigCamWhenUpgradeButtonClicked();
    ViewManagerBase::OnEnableInit();
    ShowLine();
}

void UpgradeSubUIViewManager::ShowAnew() {
    ViewManagerBase::ShowAnew();
    ShowLine();
}

void UpgradeSubUIViewManager::ShowLine() {
    upgradeCarButton->SetActiveUpgradeType(carUpgradeType);
    if (carStatSlidersUI) carStatSlidersUI->SetActiveUpgradeType(carUpgradeType);
    upgradeViewManager->SetActiveUpgradeType(carUpgradeType);
    upgradeTypeButton->SetColors(true);
    performancePartsManagerUI->Init(carUpgradeType);
}

void UpgradeSubUIViewManager::OnDisableInit() {
    ViewManagerBase::OnDisableInit();
    upgradeTypeButton->SetColors(false);
}

void UpgradeRaceCarButton::OnEnableInit() {
    Button_Base::OnEnableInit();
    object->SetActive(!RacePlayerCarResolver::IsLent(ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase()));
}

void UpgradeRaceCarButton::OnClick() {
    Button_Base::OnClick();
    AllCarsDatabase_SO& cars = *AllCarsDatabase_SO::Instance();
    const Ref<CarDatabase_SO> chosen = ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase();
    if (chosen != cars.ActiveCarDatabase() && cars.GetUnlockedCars().Contains(chosen)) cars.SetActiveCar(chosen);
}

void RecommendedVpBox::OnEnableInit() {
    ElementBase::OnEnableInit();
    object->SetActive(false);
}
