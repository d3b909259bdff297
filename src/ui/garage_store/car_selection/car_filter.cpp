/*
 * Narrows a list of car buttons by maker and ownership. The controller hands the pop-up a copy of
 * its last filter and a callback; Done sends the state of the toggles back through it. ApplyFilter
 * then shows the matches, chooses a car among them and scrolls to it. SelectCar reads the list
 * that ShowMatches has just built, so their order matters, and Init has to come before both.
 */
#include "ui/garage_store/car_selection/car_filter.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/picture.h"
#include "engine/ui/toggle.h"
#include "foundation/helpers/ui_names.h"
#include "ui/framework/core/ui_events.h"
#include "ui/garage_store/car_selection/select_car_pop_up.h"

DESCRIBE(CarFilterController) {
    FIELD(noResultContainer);
    FIELD(raceButton);
    FIELD(gridLayoutGroup);
    Operation("OpenFilterPopUp", &Self::OpenFilterPopUp);
    Operation("ResetFilter", &Self::ResetFilter);
}
DESCRIBE(AllCarStoreManufacturerHighlightedSetterButton) {
    FIELD(brandIImage);
    FIELD(brandNameText);
    FIELD(toggle);
}
DESCRIBE(CarFilterPopup) {
    FIELD(carManufacturerParent);
    FIELD(ownedToggle);
    FIELD(allCarStoreManufacturerSetterButtonPrefab);
    Operation("OnDoneClicked", &Self::OnDoneClicked);
    Operation("ResetFilter", &Self::ResetFilter);
    Operation("OnBrandToggleValueChanged", &Self::OnBrandToggleValueChanged);
}

// RaceSelectCarPopUp calls this at each enabling, once its buttons have been spawned, so a filter
// does not outlast one opening of the list.
void CarFilterController::Init(List<Ref<SelectCarButton>> buttons, const Ref<RaceSelectCarPopUp>& popUp) {
    carButtons = std::move(buttons);
    selectCarPopUp = popUp;
    lastFilter = {};
    ShowMatches();
}

void CarFilterController::OpenFilterPopUp() {
    const Ref<CarFilterPopUpData> data = New<CarFilterPopUpData>();
    data->lastFilter = lastFilter;
    data->ApplyAction = Bind<&CarFilterController::ApplyFilter>(this);
    Quenbrel::UI::EventManager::OpenPopUp(PopUpNameStrings::CarFilterPopUp, data);
}

void CarFilterController::ApplyFilter(CarFilter filter) {
    lastFilter = std::move(filter);
    ShowMatches();
    SelectCar();
    selectCarPopUp->SnapToSelectedCar();
}

void CarFilterController::ShowMatches() {
    activeCarButtons.clear();
    for (const Ref<SelectCarButton>& button : carButtons) {
        const CarDatabase_SO& car = *button->carDatabase;
        // Both conditions have to hold. With ownedOnly and the makers A and B, only unlocked cars
        // of A or B stay; with no makers and ownedOnly off, everything does.
        const bool matches = (lastFilter.manufacturers.empty() || lastFilter.manufacturers.Contains(car.Manufacturer())) &&
                             (!lastFilter.ownedOnly || car.IsUnlocked());
        button->object->SetActive(matches);
        if (matches) activeCarButtons.push_back(button);
    }
    // A list that had no buttons to begin with does not count as hidden by the filter, and the
    // race button stays.
    const bool hidesAll = activeCarButtons.empty() && !carButtons.empty();
    noResultContainer->SetActive(hidesAll);
    raceButton->SetActive(!hidesAll);
    gridLayoutGroup->childAlignment = activeCarButtons.Count() <= 2 ? Alignment::UpperLeft : Alignment::MiddleCenter;
    // The alignment is written straight to a field, so the layout is marked here to be worked out
    // again.
    gridLayoutGroup->SetDirty();
}

// Without a match the race keeps its car, but cannot be started from here.
void CarFilterController::SelectCar() {
    const AllCarsDatabase_SO& catalogue = *AllCarsDatabase_SO::Instance();
    List<Ref<CarDatabase_SO>> owned;
    for (const Ref<SelectCarButton>& button : activeCarButtons)
        if (button->carDatabase->IsUnlocked()) owned.push_back(button->carDatabase);
    // The garage's active car wins if it is an owned match, otherwise the first owned match does.
    // That is the one with the most vehicle points, as the list was sorted that way. With owned
    // matches A and B in this order, an active B is kept, while an active C gives A.
    if (owned.Contains(catalogue.ActiveCarDatabase()))
        return selectCarPopUp->SetSelectedCarDatabase(catalogue.ActiveCarDatabase());
    if (!owned.empty()) return selectCarPopUp->SetSelectedCarDatabase(owned[0]);
    // Called directly instead of through SetSelectedCarDatabase: the stored choice stays as it
    // was, while the outline goes and the start button is disabled.
    selectCarPopUp->OnActiveCarChanged(nullptr);
}

void AllCarStoreManufacturerHighlightedSetterButton::Init(CarManufacturer maker) {
    carManufacturer = maker;
    brandIImage->SetSprite(CarSystemConstantsHolder_SO::Instance()->GetManufacturerLargeLogo(maker));
    brandNameText->SetText(CarSystemConstantsHolder_SO::Instance()->GetManufacturerName(maker));
    object->name = brandNameText->Text();
    toggle->OnChanged += Bind<&AllCarStoreManufacturerHighlightedSetterButton::OnValueChanged>(this);
}

bool AllCarStoreManufacturerHighlightedSetterButton::isToggleOn() const { return toggle->IsOn(); }
void AllCarStoreManufacturerHighlightedSetterButton::SetToggleExternally(bool on) { toggle->SetOn(on); }

void AllCarStoreManufacturerHighlightedSetterButton::OnDisableInit() {
    ElementBase::OnDisableInit();
    OnValueChangedEvent.Clear();
}

void CarFilterPopup::FirstInit() {
    PopUpBase::FirstInit();
    List<CarManufacturer> makers;
    for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->InGameItems()) {
        // One toggle for each maker, in the order of the catalogue: cars of A, B and A give A and
        // B.
        if (makers.Contains(car->Manufacturer())) continue;
        makers.push_back(car->Manufacturer());
        brandToggles.push_back(Clone(allCarStoreManufacturerSetterButtonPrefab, carManufacturerParent.Get()));
        brandToggles.back()->Init(car->Manufacturer());
    }
}

void CarFilterPopup::OnEnableInit() {
    PopUpBase::OnEnableInit();
    for (const auto& brand : brandToggles) brand->OnEnableInit();
    // Loaded from the data at each opening, so changes that were not confirmed with Done are gone.
    LoadLastFilter(Data()->lastFilter);
}

void CarFilterPopup::OnDisableInit() {
    PopUpBase::OnDisableInit();
    for (const auto& brand : brandToggles) brand->OnDisableInit();
}

void CarFilterPopup::LoadLastFilter(const CarFilter& filter) {
    for (const auto& brand : brandToggles) brand->SetToggleExternally(filter.manufacturers.Contains(brand->carManufacturer));
    ownedToggle->SetOn(filter.ownedOnly);
}

void CarFilterPopup::OnBrandToggleValueChanged(bool on) {
    // The owned toggle is read and handed back, so that only the makers are cleared.
    if (!on) LoadLastFilter({ownedToggle->IsOn(), {}});
}

List<CarManufacturer> CarFilterPopup::GetSelectedBrandTogglesIntoCollection() const {
    // With no brand on, the list stays empty, which the filter takes as all makers.
    List<CarManufacturer> chosen;
    for (const auto& brand : brandToggles)
        if (brand->isToggleOn()) chosen.push_back(brand->carManufacturer);
    return chosen;
}

void CarFilterPopup::OnDoneClicked() {
    // A press after the pop-up has been disabled must not apply the filter again.
    if (!Enabled) return;
    Data()->ApplyAction({ownedToggle->IsOn(), GetSelectedBrandTogglesIntoCollection()});
    HideWithEvent();
}
