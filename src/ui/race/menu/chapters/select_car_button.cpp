#include "ui/race/menu/chapters/select_car_button.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "cars/catalogue/all_cars_database.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/garage_store/car_selection/select_car_pop_up_data.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(SelectCarButtonFromCategoryView) {
    FIELD(openMultiplayerSelectionPopup);
    FIELD(listAllAvailableCars);
    FIELD(hideLockedCars);
    FIELD(hidePopupOnDisable);
}
DESCRIBE(FilterCarButton) {}

// An objective that names cars stands before the requirements.
List<Ref<CarDatabase_SO>> SelectCarButtonFromCategoryView::GetAvailableCars(const Race_SO_Base& race) {
    std::optional<List<Ref<CarDatabase_SO>>> named;
    for (const Ref<ObjectiveBase>& objective : race.Objectives()) {
        if (!objective->RestrictsPlayerCarSelection()) continue;
        const List<Ref<CarDatabase_SO>> allowed = objective->PlayerCarOptions();
        if (named) std::erase_if(*named, [&](const auto& car) { return !allowed.Contains(car); });
        else named = allowed;
    }
    return named ? *named : race.requirements.GetAvailableCars();
}

const char* SelectCarButtonFromCategoryView::PopUpName() const {
    if (openMultiplayerSelectionPopup) return PopUpNameStrings::SelectCarPopUpMultiplayer;
    return listAllAvailableCars ? PopUpNameStrings::SelectCarPopUpAllCars : PopUpNameStrings::SelectCarPopUp;
}

void SelectCarButtonFromCategoryView::OnEnableInit() {
    Button_Base::OnEnableInit();
    if (listAllAvailableCars) return;
    object->SetActive(!RacePlayerCarResolver::IsLent(ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase()));
}

void SelectCarButtonFromCategoryView::OnClick() {
    Button_Base::OnClick();
    const Ref<SelectCarPopUpData> data = New<SelectCarPopUpData>();
    data->race = RaceSelection::Race();
    data->listAllAvailableCars = listAllAvailableCars;
    data->hideLockedCars = hideLockedCars;
    if (listAllAvailableCars) {
        data->carList = AllCarsDatabase_SO::Instance()->InGameItems();
    } else {
        if (!data->race) return;
        data->carList = GetAvailableCars(*data->race);
        data->raceCategoryListHolder = RaceSelection::Series();
        if (const auto least = data->race->requirements.GetRequirementByType<VPRequirement>()) data->targetVp = least->vP;
    }
    popupReference = Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpName(), data);
}

void SelectCarButtonFromCategoryView::OnDisableInit() {
    Button_Base::OnDisableInit();
    if (hidePopupOnDisable && popupReference)
        Quenbrel::UI::EventManager::HideOrRemoveFromQueue(std::exchange(popupReference, nullptr));
}
