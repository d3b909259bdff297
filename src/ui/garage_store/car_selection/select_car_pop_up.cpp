/*
 * Lists cars to choose from, in a general pop-up and in one for a race. Opening it sorts the cars
 * from Data(), clones a button for each and makes a first choice. SetSelectedCarDatabase stores a
 * choice and raises an event, upon which OnActiveCarChanged moves the outline and, for a race,
 * hands the car to the race. Closing destroys the buttons, so no reference to one should be kept
 * beyond an opening. The race pop-up wraps these steps with its race button, requirements, car
 * info and filter.
 */
#include "ui/garage_store/car_selection/select_car_pop_up.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "career/progression/calculate_difficulty.h"
#include "career/progression/dynamic_difficulty.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/scroll_view.h"
#include "foundation/helpers/localization_helper.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/buttons/double_click.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/where_to_get/where_to_get_pop_up.h"
#include "ui/framework/widgets/small_widgets.h"
#include "ui/garage_store/car_selection/car_filter.h"
#include "ui/garage_store/upgrade/car_spec_stats.h"
#include "ui/race/menu/panels/difficulty_ui.h"
#include "ui/race/menu/panels/requirement_ui.h"
#include "ui/race/menu/race_button.h"

DESCRIBE(SelectCarButton) {
    FIELD(carInfoBaseUI);
    FIELD(difficulty).MayBeEmpty();
    FIELD(lockBgImage);
    FIELD(lockIcon);
    FIELD(discountAnimsParent).MayBeEmpty();
}
DESCRIBE(SelectCarPopUp) {
    FIELD(selectCarButtonPrefab);
    FIELD(spawnContent);
    FIELD(scrollRect);
    FIELD(headerText);
    FIELD(noCarGO);
    FIELD(selectedCarOutline);
    FIELD(viewComponentDisabler).MayBeEmpty();
    FIELD(scrollToCarYOffset);
    FIELD(previousRowPeek);
    Operation("SelectActiveCarByNeedUpgrade", &Self::SelectActiveCarByNeedUpgrade);
}
DESCRIBE(RaceSelectCarPopUp) {
    FIELD(startRaceButton);
    FIELD(raceButton).MayBeEmpty();
    FIELD(requirementUI).MayBeEmpty();
    FIELD(needUpgradeButton).MayBeEmpty();
    FIELD(carInfoUI).MayBeEmpty();
    FIELD(carSpecStatsUI).MayBeEmpty();
    FIELD(carFilterController).MayBeEmpty();
    FIELD(recomendedVPHolder).MayBeEmpty();
    FIELD(recommendedVPUIs);
    Operation("SetRecommendedVPUIs", &Self::SetRecommendedVPUIs);
}

namespace {

float VehiclePointsOf(const Ref<CarDatabase_SO>& car) { return car->carUpgradeVariablesHolder->GetVehiclePoint(); }

}  // namespace

// --- a car ---

void SelectCarButton::SetData(const Ref<SelectCarPopUp>& popUp, const Ref<CarDatabase_SO>& car) {
    // Has to run before the other set-up and before OnEnableInit, which use carDatabase without a
    // check.
    selectCarPopUp = popUp;
    carDatabase = car;
    object->name = car->id;
}

void SelectCarButton::SetDifficultyUI(const Ref<Race_SO_Base>& race, const Ref<RaceCategoryListHolder_SO>& series, bool show) {
    if (!difficulty) return;
    difficulty->object->SetActive(show);
    if (!show) return;
    // Without a race the series is not touched, so it may be empty then. With a race it must be
    // there.
    if (!race || series->IsCategoryFinished()) return difficulty->Init(Difficulty::LOCKED);
    difficulty->Init(CalculateDifficulty::Calculate(carDatabase, race, series, RaceConstants_SO::Instance()).Difficulty);
}

void SelectCarButton::SetDiscountAnimations(bool enable) {
    // An owned car shows no discount, whatever is asked for.
    if (discountAnimsParent) discountAnimsParent->SetActive(enable && !carDatabase->IsUnlocked());
}

void SelectCarButton::OnEnableInit() {
    Button_Base::OnEnableInit();
    carInfoBaseUI.Init(carDatabase);
    SetLockVisuals();
}

void SelectCarButton::SetLockVisuals() {
    lockBgImage->object->SetActive(!carDatabase->IsUnlocked());
    lockIcon->object->SetActive(!carDatabase->IsUnlocked());
}

void SelectCarButton::OnDisableInit() {
    Button_Base::OnDisableInit();
    carInfoBaseUI.OnDisableInitInternal();
}

void SelectCarButton::OnClick() {
    Button_Base::OnClick();
    // Only an owned car can be chosen. A locked one leaves the choice alone and leads to the
    // window that tells where to get it.
    if (carDatabase->IsUnlocked()) return selectCarPopUp->SetSelectedCarDatabase(carDatabase);
    DoubleClick::NoteFirstHalf();  // that window may sell the car
    WhereToGetPopUp::QueueFor(carDatabase);
}

// --- the list ---

void SelectCarPopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    // Before SetValues, which already makes the first choice: its event has to find this listener,
    // or the outline would not follow.
    subscriptions.Add(OnSelectedCarDatabaseChanged, Bind<&SelectCarPopUp::OnActiveCarChanged>(this));
    SetValues();
    for (const auto& button : selectCarButtons) button->OnEnableInit();
    SnapToSelectedCar();
}

void SelectCarPopUp::OnEnableInitAfterShow() {
    PopUpBase::OnEnableInitAfterShow();
    // Snaps again, with the layout as it is after the show.
    SnapToSelectedCar();
    if (viewComponentDisabler) viewComponentDisabler->OnEnableInit();
    if (selectedCarButton && Focus::IsShown()) Focus::Set(selectedCarButton->button);
}

void SelectCarPopUp::OnDisableInit() {
    PopUpBase::OnDisableInit();
    for (const auto& button : std::exchange(selectCarButtons, {}))
        ElementBaseInstantiationHelper::DestroyElementBase(button, true);
    // The outline is not one of the destroyed buttons and would stay on screen without its car.
    selectedCarOutline->object->SetActive(false);
    if (viewComponentDisabler) viewComponentDisabler->OnDisableInit();
    subscriptions.Clear();
}

void SelectCarPopUp::SetValues() {
    List<Ref<CarDatabase_SO>> cars;
    for (const Ref<CarDatabase_SO>& car : Data()->carList)
        if (car && !cars.Contains(car)) cars.push_back(car);
    // Asked before the locked cars are taken out. If two cars qualify and both are locked and
    // hidden, the list is empty, yet the notice stays off and the header still asks to select a
    // car.
    const bool anyQualifies = !cars.empty();
    if (Data()->hideLockedCars) std::erase_if(cars, [](const auto& car) { return !car->IsUnlocked(); });
    // Owned cars first, then by vehicle points, both descending: a locked car with 900 and owned
    // ones with 500 and 700 come out as 700, 500, 900. Being stable, the sort leaves equal cars in
    // the order of the data.
    std::ranges::stable_sort(cars, std::greater(),
                             [](const auto& car) { return std::pair(car->IsUnlocked(), VehiclePointsOf(car)); });
    SpawnButtons(cars);
    noCarGO->object->SetActive(!anyQualifies);
    // A negative target means that no number of points is asked for, so the text without a number
    // is used.
    noCarGO->SetTerm(Data()->targetVp < 0 ? "CARS/NEEDS_OTHER" : "CARS/NEEDS_X");
    if (!Data()->listAllAvailableCars) noCarGO->SetValue("X", std::to_string(Data()->targetVp));
    headerText->SetText(LocalizationHelper::GetTranslation(anyQualifies ? "SELECT CAR" : "NOT_ENOUGH_PR"));
}

void SelectCarPopUp::SpawnButtons(const List<Ref<CarDatabase_SO>>& cars) {
    for (const Ref<CarDatabase_SO>& car : cars) {
        const Ref<SelectCarButton> button = Clone(selectCarButtonPrefab, spawnContent.Get());
        button->SetData(this, car);
        button->SetDifficultyUI(Data()->race, Data()->raceCategoryListHolder, !Data()->listAllAvailableCars);
        button->SetDiscountAnimations(false);
        selectCarButtons.push_back(button);
    }
    // The choice comes after the loop, because both InitialCar and the outline look cars up among
    // the finished buttons.
    selectedCarButton = nullptr;
    SetSelectedCarDatabase(InitialCar());
}

// Cars to try ahead of the list, best first. Entries may be null or missing from the list, since
// InitialCar checks each of them.
List<Ref<CarDatabase_SO>> SelectCarPopUp::GetPreferredCars() const {
    return {AllCarsDatabase_SO::Instance()->ActiveCarDatabase()};
}

bool SelectCarPopUp::IsSelectableInList(const Ref<CarDatabase_SO>& car) const {
    return car && car->IsUnlocked() && ButtonOf(car);
}

// Takes the first car that is owned and has a button, from the preferred ones and then from the
// list. If the active car is not listed and the buttons are A, owned, and B, locked, the result is
// A. With locked cars only it is null.
Ref<CarDatabase_SO> SelectCarPopUp::InitialCar() const {
    List<Ref<CarDatabase_SO>> choices = GetPreferredCars();
    for (const auto& button : selectCarButtons) choices.push_back(button->carDatabase);
    const auto found = std::ranges::find_if(choices, [this](const auto& car) { return IsSelectableInList(car); });
    return found == choices.end() ? nullptr : *found;
}

// A null car finds no button, as SetValues lets no null into the list. OnActiveCarChanged relies
// on this to drop the outline.
Ref<SelectCarButton> SelectCarPopUp::ButtonOf(const Ref<CarDatabase_SO>& car) const {
    const auto found = std::ranges::find(selectCarButtons, car, [](const auto& button) { return button->carDatabase; });
    return found == selectCarButtons.end() ? nullptr : *found;
}

void SelectCarPopUp::SetSelectedCarDatabase(Ref<CarDatabase_SO> car) {
    // Stored before the event, so that listeners asking for the selected car get the new one.
    _selectedCarDatabase = car;
    OnSelectedCarDatabaseChanged(car);
}

void SelectCarPopUp::OnActiveCarChanged(Ref<CarDatabase_SO> car) {
    selectedCarButton = ButtonOf(car);
    selectedCarOutline->object->SetActive(static_cast<bool>(selectedCarButton));
    UpdateOutline();
}

void SelectCarPopUp::UpdateOutline() {
    if (!selectedCarButton) return;
    const RectTransform& place = selectedCarButton->Get<Button>()->Place();
    // Anchors and pivot go first, because the anchored position is measured from them.
    selectedCarOutline->SetAnchors(place.AnchorMin(), place.AnchorMax());
    selectedCarOutline->SetPivot(place.Pivot());
    selectedCarOutline->SetAnchoredPosition(place.AnchoredPosition());
    selectedCarOutline->SetLocalScale(Vector3::One());
    selectedCarOutline->SetAsLastSibling();
}

void SelectCarPopUp::SnapToSelectedCar() {
    // Buttons just spawned or filtered have no valid places until the layout has run, and both
    // calls below read those places.
    Layout::RebuildNow(*spawnContent);
    UpdateOutline();
    ScrollToSelectedCar();
}

void SelectCarPopUp::ScrollToSelectedCar() {
    if (!selectedCarButton) return;
    const RectTransform &place = *selectedCarButton->Get<RectTransform>(), &first = *selectCarButtons[0]->Get<RectTransform>();
    // Positions fall as rows go down, so the sign is turned to get the distance of the button's
    // upper edge from the top. With a centred pivot, y at -300, a height of 200 and no offset,
    // that is 200.
    float down = -(place.AnchoredPosition().y + place.Size().y / 2 + scrollToCarYOffset);
    // Keeps the top padding in view: a padding of 20 turns 200 into 180.
    if (const auto layout = spawnContent->Get<LayoutGroup>()) down -= layout->padding.top;
    // Below the first row, a strip of the row above stays visible: a peek of 40 turns 180 into
    // 140. The 1 is a margin, so that small differences within the first row do not count as a
    // lower row.
    if (place.AnchoredPosition().y < first.AnchoredPosition().y - 1) down -= previousRowPeek;
    // The furthest that the content can scroll. Content of 500 in a viewport of 400 limits 140 to
    // 100; content that fits gives 0 and stays at the top.
    const float hidden = std::max(0.f, spawnContent->Size().y - scrollRect->Viewport().Size().y);
    spawnContent->SetAnchoredPosition({spawnContent->AnchoredPosition().x, Clamp(down, 0.f, hidden)});
}

void SelectCarPopUp::SelectActiveCarByNeedUpgrade() {
    // A copy, so that taking out demands below does not change the race itself. Data() must hold a
    // race here.
    RequirementAndLogicalOperator others = Data()->race->requirements;
    // The demand for vehicle points is left out, as upgrades can make up for it. Of the owned cars
    // that meet the rest, the one with the most points becomes active: 350 wins over 300.
    std::erase_if(others.requirementList,
                  [](const Ref<Requirement_Base>& demand) { return static_cast<bool>(demand.As<VPRequirement>()); });
    List<Ref<CarDatabase_SO>> cars = others.GetAvailableCars();
    std::erase_if(cars, [](const auto& car) { return !car->IsUnlocked(); });
    if (!cars.empty()) AllCarsDatabase_SO::Instance()->SetActiveCar(*std::ranges::max_element(cars, {}, VehiclePointsOf));
}

// --- for a race ---

void RaceSelectCarPopUp::FirstInit() {
    SelectCarPopUp::FirstInit();
    // The button only closes the pop-up: the choice has already reached the race through
    // OnActiveCarChanged.
    startRaceButton->OnClick += Bind<&RaceSelectCarPopUp::HideWithEvent>(this);
}

List<Ref<ElementBase>> RaceSelectCarPopUp::Parts() const {
    List<Ref<ElementBase>> parts{raceButton, carInfoUI, carSpecStatsUI};
    // Optional elements that are not set drop out, so CallEach gets no null.
    std::erase(parts, nullptr);
    return parts;
}

void RaceSelectCarPopUp::OnEnableInit() {
    if (raceButton && Data()->onClickRace) raceButton->OnRaceStart += Bind<&RaceSelectCarPopUp::OnClickStartRaceButton>(this);
    // Before the base, whose first choice already sends a car to the info parts.
    CallEach(Parts(), &ElementBase::OnEnableInit);
    SelectCarPopUp::OnEnableInit();
    if (requirementUI) {
        requirementUI->Init(Data()->race);
        // The base has made its choice by now. The panel shows only if there is a race and no car
        // could be chosen.
        requirementUI->ShowPanel(Data()->race && !SelectedCarDatabase());
    }
    // A target of 0 still counts as one; only a negative value means none.
    if (needUpgradeButton) needUpgradeButton->SetActive(Data()->targetVp >= 0 && !SelectedCarDatabase());
    // Last, since the filter needs the spawned buttons.
    if (carFilterController) carFilterController->Init(selectCarButtons, this);
}

void RaceSelectCarPopUp::OnDisableInit() {
    if (raceButton) raceButton->OnRaceStart -= Bind<&RaceSelectCarPopUp::OnClickStartRaceButton>(this);
    SelectCarPopUp::OnDisableInit();
    CallEach(Parts(), &ElementBase::OnDisableInit);
}

List<Ref<CarDatabase_SO>> RaceSelectCarPopUp::GetPreferredCars() const {
    // The car already set for the race goes ahead of the garage's active one.
    return {ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase(), AllCarsDatabase_SO::Instance()->ActiveCarDatabase()};
}

// Where there is no car to choose, the race keeps the one that it has: the screen beneath goes on showing it.
void RaceSelectCarPopUp::OnActiveCarChanged(Ref<CarDatabase_SO> car) {
    SelectCarPopUp::OnActiveCarChanged(car);
    ActiveRaceVariablesHolder_SO& race = *ActiveRaceVariablesHolder_SO::Instance();
    // Reads the stored choice and not the argument. When the filter leaves no owned match, car is
    // null while the last choice stands: the race keeps that car, and the start button and car
    // info, which follow the argument, go off.
    if (const Ref<CarDatabase_SO>& chosen = SelectedCarDatabase()) {
        const auto analytics = AnalyticsManager::Instance();
        // Compared before the race gets the new car, as afterwards the two would be equal. A first
        // choice, with no car before it, is not marked.
        if (analytics && race.SelectedCarDatabase() && race.SelectedCarDatabase() != chosen) analytics->MarkRaceCardCarChanged();
        race.SetSelectedCarDatabase(chosen);
    }
    startRaceButton->SetInteractable(static_cast<bool>(car));
    SetCarInfo(car);
}

void RaceSelectCarPopUp::SetCarInfo(const Ref<CarDatabase_SO>& car) {
    for (const Ref<CarUI_ElementBase>& part : List<Ref<CarUI_ElementBase>>{carInfoUI, carSpecStatsUI}) {
        if (!part) continue;
        part->object->SetActive(static_cast<bool>(car));
        if (car) part->SetActiveCar(car, true);
    }
}

void RaceSelectCarPopUp::OnClickStartRaceButton() {
    // Copied first, so that the call does not depend on Data() after the pop-up has been hidden.
    const std::function<void()> race = Data()->onClickRace;
    HideWithEvent();
    race();
}

void RaceSelectCarPopUp::SetRecommendedVPUIs() {
    // A holder that is switched off stays off: this method can hide it but does not bring it back.
    if (!recomendedVPHolder || !recomendedVPHolder->IsActiveSelf()) return;
    const Ref<RaceCategoryListHolder_SO>& series = Data()->raceCategoryListHolder;
    const Ref<DynamicDifficulty> difficulty = RaceConstants_SO::Instance()->GetCategoryDifficulty(series);
    recomendedVPHolder->SetActive(difficulty->DynamicDifficultyType() == DynamicDifficultyType::BasedOnPreDefinedDifficulty);
    if (!recomendedVPHolder->IsActiveSelf()) return;
    for (int i = 0; i < recommendedVPUIs.Count(); ++i) {
        // The index is taken as the class, so recommendedVPUIs has to follow the order of
        // CarClass.
        const auto carClass = static_cast<CarClass>(i);
        // Looks at all spawned buttons, including those that the filter hides, so it has to run
        // after SpawnButtons.
        const bool listed = std::ranges::any_of(selectCarButtons,
                                                [&](const auto& button) { return button->carDatabase->CarClass() == carClass; });
        recommendedVPUIs[i]->object->SetActive(listed);
        if (listed) recommendedVPUIs[i]->Init(difficulty, series, carClass, Data()->race);
    }
}
