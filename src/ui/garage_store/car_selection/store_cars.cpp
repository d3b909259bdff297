#include "ui/garage_store/car_selection/store_cars.h"

#include "cars/catalogue/all_cars_database.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "foundation/events/car_system.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/main_menu_variables.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "foundation/save/variables.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/where_to_get/where_to_get_pop_up.h"
#include "ui/garage_store/store/car_buy_button.h"

DESCRIBE_ENUM(ClassToggleEnum, ClassToggle, AllToggle, OwnedToggle, LockedToggle);
DESCRIBE(MyCarsCarClassSelectToggle) {
    FIELD(classToggleEnum);
    FIELD(toggle);
    FIELD(classText).MayBeEmpty();
    FIELD(classImage).MayBeEmpty();
    FIELD(captionText).MayBeEmpty();
    FIELD(captionTerm);
}
DESCRIBE(MyCarsCarSelectToggle) {
    FIELD(toggle);
    FIELD(carInfoBaseUI);
    FIELD(lockIcon).MayBeEmpty();
}
DESCRIBE(StoreCarsViewManager) {
    FIELD(mainMenuVariables_SO);
    FIELD(myCarsCarSelectToggle);
    FIELD(toggleParentTransform);
    FIELD(toggleGroup);
    FIELD(carClassToggleGroup);
    FIELD(myCarsCarClassSelectToggles);
    FIELD(carInfoUI);
    FIELD(carSpecStatsUI);
    FIELD(carBuyButton);
    FIELD(carWhereToGetButton);
    FIELD(noResultContainer).MayBeEmpty();
    FIELD(storeBackground).MayBeEmpty();
}

// --- a filter ---

void MyCarsCarClassSelectToggle::Init(const Ref<ToggleGroup>& group, Selected selected, CarClass ofClass) {
    OnCarClassSelected = std::move(selected);
    toggle->SetGroup(group);
    toggle->OnChanged += Bind<&MyCarsCarClassSelectToggle::OnToggleClicked>(this);
    if (classToggleEnum != ClassToggleEnum::ClassToggle) return;
    carClass = ofClass;
    classText->SetText(EnumName(carClass));
    classImage->SetColor(UIElementsConstantsHolder_SO::Instance()->carClassColorsDict.At(carClass));
}

void MyCarsCarClassSelectToggle::SetSelected(bool on) {
    toggle->SetOnSilently(on);
    SetCaptionVisible(on);
}

void MyCarsCarClassSelectToggle::SetCaptionVisible(bool visible) {
    if (!captionText) return;
    captionText->object->SetActive(visible);
    if (visible && !captionTerm.empty())
        captionText->SetText(LocalizationHelper::GetTranslation(captionTerm, {{"X", EnumName(carClass)}}));
}

void MyCarsCarClassSelectToggle::OnToggleClicked(bool on) {
    SetCaptionVisible(on);
    if (on) OnCarClassSelected(carClass, classToggleEnum);
}

// --- a car ---

void MyCarsCarSelectToggle::Init(const Ref<CarDatabase_SO>& car, const Ref<ToggleGroup>& group, Selected selected) {
    carDatabaseSo = car;
    OnCarSelected = std::move(selected);
    object->name = car->id;
    carInfoBaseUI.Init(car);
    toggle->SetGroup(group);
    SetLockIcon();
}

void MyCarsCarSelectToggle::FirstInit() {
    ElementBase::FirstInit();
    toggle->OnChanged += Bind<&MyCarsCarSelectToggle::OnToggleClicked>(this);
}

void MyCarsCarSelectToggle::OnEnableInit() {
    ElementBase::OnEnableInit();
    SetSelected(carDatabaseSo == AllCarsDatabase_SO::Instance()->ActiveCarDatabase());
}

void MyCarsCarSelectToggle::OnDisableInit() {
    ElementBase::OnDisableInit();
    toggle->SetGroup(nullptr);
    SetSelected(false);
}

void MyCarsCarSelectToggle::SetLockIcon() {
    if (lockIcon) lockIcon->SetActive(!carDatabaseSo->IsUnlocked());
}

void MyCarsCarSelectToggle::SetSelected(bool on) {
    toggle->SetOnSilently(on);
    toggle->focusFirst = on;
}

void MyCarsCarSelectToggle::OnToggleClicked(bool on) {
    if (!on) return;
    if (OnCarSelected) OnCarSelected(carDatabaseSo);
    else AllCarsDatabase_SO::Instance()->SetActiveCar(carDatabaseSo);
}

// --- the screen ---

void StoreCarsViewManager::FirstInit() {
    constexpr int kBeforeClasses = 3;
    ViewManagerBase::FirstInit();
    for (int i = 0; i < myCarsCarClassSelectToggles.Count(); ++i) {
        MyCarsCarClassSelectToggle& filter = *myCarsCarClassSelectToggles[i];
        const auto carClass = static_cast<CarClass>(std::max(0, i - kBeforeClasses));
        filter.Init(carClassToggleGroup, Bind<&StoreCarsViewManager::OnCarClassSelected>(this), carClass);
        filter.SetSelected(filter.classToggleEnum == activeFilter);
    }
    carBuyButton->RegisterOnCarBuyCallback([this] { OnCarBought(); });
    uiElements.insert(uiElements.end(), {carInfoUI, carSpecStatsUI, carBuyButton, carWhereToGetButton});
}

void StoreCarsViewManager::OnEnableInit() {
    selectedCar = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    carBuyButton->SetCarDatabase(selectedCar);
    ViewManagerBase::OnEnableInit();
    mainMenuVariables_SO->isRotateCameraAllowed->Value = true;
    mainMenuVariables_SO->isCinematicAllowed->Value = true;
    if (storeBackground) storeBackground->SetActive(false);
    if (!RebuildCarList()) RefreshSelectedCarViews();
}

void StoreCarsViewManager::OnDisableInit() {
    ViewManagerBase::OnDisableInit();
    Quenbrel::CarSystem::EventManager::PreviewCarChanged(nullptr);
    if (storeBackground) storeBackground->SetActive(true);
}

void StoreCarsViewManager::OnCarClassSelected(CarClass carClass, ClassToggleEnum kind) {
    activeCarClass = carClass;
    activeFilter = kind;
    RebuildCarList();
}

bool StoreCarsViewManager::IsInActiveFilter(const Ref<CarDatabase_SO>& car) const {
    if (!car) return false;
    switch (activeFilter) {
        case ClassToggleEnum::ClassToggle: return car->CarClass() == activeCarClass;
        case ClassToggleEnum::OwnedToggle: return car->IsUnlocked();
        case ClassToggleEnum::LockedToggle: return !car->IsUnlocked();
        default: return true;
    }
}

bool StoreCarsViewManager::RebuildCarList() {
    using Rows = ElementBaseInstantiationHelper;
    isRebuildingList = true;
    for (const auto& row : std::exchange(spawnedToggles, {})) Rows::DeSpawnElementBaseOnPool(row, true);
    for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->InGameItems()) {
        if (!IsInActiveFilter(car)) continue;
        const auto fill = [&](MyCarsCarSelectToggle& row) {
            row.Init(car, toggleGroup, [this](auto chosen) { OnCarSelected(chosen); });
        };
        spawnedToggles.push_back(
            Rows::InstantiateElementBaseOnPool(myCarsCarSelectToggle, fill, toggleParentTransform.Get(), true));
    }
    isRebuildingList = false;
    if (noResultContainer) noResultContainer->SetActive(spawnedToggles.empty());
    toggleParentTransform->GetInParents<ScrollView>()->SetPosition(Axis::Vertical, 1);

    const bool choosesAnew = !spawnedToggles.empty() && !IsInActiveFilter(selectedCar);
    if (choosesAnew) OnCarSelected(spawnedToggles[0]->carDatabaseSo);
    else RefreshSelectedToggle();
    return choosesAnew;
}

void StoreCarsViewManager::OnCarSelected(Ref<CarDatabase_SO> car) {
    if (isRebuildingList) return;
    selectedCar = car;
    if (car->IsUnlocked()) AllCarsDatabase_SO::Instance()->SetActiveCar(car);
    else Quenbrel::CarSystem::EventManager::PreviewCarChanged(car);
    RefreshSelectedCarViews();
}

void StoreCarsViewManager::RefreshSelectedToggle() {
    for (const Ref<MyCarsCarSelectToggle>& row : spawnedToggles) {
        row->SetSelected(row->carDatabaseSo == selectedCar);
        if (row->carDatabaseSo == selectedCar) row->GetInParents<ScrollView>()->Reveal(row->toggle->Place());
    }
}

void StoreCarsViewManager::RefreshSelectedCarViews() {
    RefreshSelectedToggle();
    carInfoUI->SetActiveCar(selectedCar, true);
    carSpecStatsUI->SetActiveCar(selectedCar, true);
    const bool isLocked = !selectedCar->IsUnlocked();
    carBuyButton->object->SetActive(isLocked && selectedCar->Price());
    carWhereToGetButton->object->SetActive(isLocked && !selectedCar->Price());
    carBuyButton->SetCarDatabase(selectedCar);
    carWhereToGetButton->SetCarDatabase(selectedCar);
}

void StoreCarsViewManager::OnCarBought() {
    for (const auto& row : spawnedToggles) row->SetLockIcon();
    OnCarSelected(selectedCar);
    Focus::Renew();
}
