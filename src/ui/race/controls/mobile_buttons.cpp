#include "ui/race/controls/mobile_buttons.h"

#include "cars/spawning/dravik_proxy.h"
#include "engine/ui/rect_transform.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "ui/framework/core/element_base.h"
#include "ui/race/controls/before_race_buttons.h"

DESCRIBE(RaceButtonsElement::ButtonData) {
    FIELD(visibleInControlSetting);
    FIELD(positionPlaceHolderTransform).MayBeEmpty();
}
DESCRIBE(RaceButtonsElement) {
    FIELD(controlButtonType);
    FIELD(actualButtonTransform);
    FIELD(showBeforeRaceStart);
    FIELD(hideAfterRaceStart);
    FIELD(setOnlyPositionButNotVisibility);
    FIELD(buttonDatas);
}
DESCRIBE(Dravik_MobileButtons) {
    FIELD(beforeRaceTempButtonsController);
    FIELD(standardRaceButtonElements);
    FIELD(elementBases);
    Operation("CheckController", &Self::CheckController);
    Operation("HideAllElements", &Self::HideAllElements);
}

const RaceButtonsElement::ButtonData* RaceButtonsElement::DataFor(CarControlSettingType setting) const {
    const auto found = std::ranges::find(buttonDatas, setting, &ButtonData::visibleInControlSetting);
    return found == buttonDatas.end() ? nullptr : &*found;
}

void RaceButtonsElement::DealWithButtonPositionAndVisibility(bool value, CarControlSettingType setting,
                                                             bool isRaceStarted) const {
    const ButtonData* data = value ? DataFor(setting) : nullptr;
    const RectTransform* place = data ? data->positionPlaceHolderTransform.Get() : nullptr;
    const bool isInSetup = data && (!place || place->object->IsActiveSelf());
    RectTransform& button = *actualButtonTransform;
    if (isInSetup && place) {
        button.SetLocalScale(place->LocalScale());
        button.SetAnchors(place->AnchorMin(), place->AnchorMax());
        button.SetPivot(place->Pivot());
        button.SetSizeDelta(place->SizeDelta());
        button.SetAnchoredPosition(place->AnchoredPosition());
    }
    const bool isItsTime = setOnlyPositionButNotVisibility || (isRaceStarted ? !hideAfterRaceStart : showBeforeRaceStart);
    button.object->SetActive(isInSetup && isItsTime);
}

void Dravik_MobileButtons::OnEnable() {
    subscriptions.Add(RaceHub::OnSetRaceType, Bind<&Dravik_MobileButtons::OnSetRaceType>(this));
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&Dravik_MobileButtons::OnRaceStarted>(this));
    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&Dravik_MobileButtons::OnPlayerCarSpawned>(this));
    subscriptions.Add(CarHub::OnCarControlSettingsChanged, Bind<&Dravik_MobileButtons::OnCarControlSettingsChanged>(this));
    for (const Ref<ElementBase>& element : elementBases) element->OnEnableInit();
}

void Dravik_MobileButtons::OnDisable() {
    subscriptions.Clear();
    for (const Ref<ElementBase>& element : elementBases)
        if (element) element->OnDisableInit();
}

void Dravik_MobileButtons::OnSetRaceType(RaceType) {
    if (!std::exchange(isRaceTypeSet, true) && !settings) HideAllElements();
}

void Dravik_MobileButtons::OnPlayerCarSpawned(Ref<IDravikProxy>) {
    OnCarControlSettingsChanged(GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->carControlSettings);
}

void Dravik_MobileButtons::OnCarControlSettingsChanged(Ref<CarControlSettings> changed) {
    settings = std::move(changed);
    beforeRaceTempButtonsController->MoveItemsToTheirOriginalPlaces();  // a slide that ended later would undo the new places
    EnableButtons();
    if (!isRaceStarted) beforeRaceTempButtonsController->Init(standardRaceButtonElements, settings->controlSettingType);
}

void Dravik_MobileButtons::OnRaceStarted() {
    isRaceStarted = true;
    EnableButtons();
}

void Dravik_MobileButtons::EnableButtons() {
    if (!isRaceTypeSet) LogError("Race Type is not set!!! This can be because of the script run order");
    if (settings) SetRaceTypeElementsActive(true);
}

void Dravik_MobileButtons::SetRaceTypeElementsActive(bool value) {
    const CarControlSettingType setting = value ? settings->controlSettingType : CarControlSettingType{};
    for (const RaceButtonsElement& element : standardRaceButtonElements)
        element.DealWithButtonPositionAndVisibility(value, setting, isRaceStarted);
    if (!value) return;
    if (setting == CarControlSettingType::CUSTOM) TrySetCustomControlLayoutPositions();
    else if (setting != CarControlSettingType::ONLY_STEERING_BUTTONS) ApplyAutoGasLayout();
}

const RaceButtonsElement* Dravik_MobileButtons::Find(CarControlButtonType type) const {
    const auto found = std::find_if(standardRaceButtonElements.rbegin(), standardRaceButtonElements.rend(),
                                    [type](const RaceButtonsElement& element) { return element.controlButtonType == type; });
    return found == standardRaceButtonElements.rend() ? nullptr : &*found;
}

// The brake takes the place of the pedal that is not needed.
void Dravik_MobileButtons::ApplyAutoGasLayout() {
    const RaceButtonsElement* gas = Find(CarControlButtonType::Gas);
    if (!gas || settings->SelectedCarControlType() != CarControlType::AUTO_GAS) return;
    gas->actualButtonTransform->object->SetActive(false);
    const RaceButtonsElement::ButtonData* data = gas->DataFor(settings->controlSettingType);
    const RaceButtonsElement* brake = Find(CarControlButtonType::Brake);
    if (!brake || !data || !data->positionPlaceHolderTransform) return;
    RectTransform& pedal = *brake->actualButtonTransform;
    pedal.SetAnchoredPosition({data->positionPlaceHolderTransform->AnchoredPosition().x, pedal.AnchoredPosition().y});
}

void Dravik_MobileButtons::TrySetCustomControlLayoutPositions() {
    if (!settings->customControlData) return;
    for (const auto& [type, own] : settings->customControlData->ButtonDataDict) {
        const RaceButtonsElement* element = Find(type);
        if (!element) continue;
        element->actualButtonTransform->object->SetActive(own.Enabled && (isRaceStarted || element->showBeforeRaceStart));
        element->actualButtonTransform->SetLocalPosition(own.Position);
    }
}
