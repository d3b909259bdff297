// Which driving controls are on the screen, and where: by the player's setup, and by whether the race has started.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "foundation/types/settings.h"

class BeforeRaceTempButtonsController;
class CarControlSettings;
class ElementBase;
class IDravikProxy;
class RectTransform;

struct RaceButtonsElement {
    struct ButtonData {
        CarControlSettingType visibleInControlSetting = CarControlSettingType::ONLY_STEERING_BUTTONS;
        Ref<RectTransform> positionPlaceHolderTransform;  // whose place it takes; none: it stays; inactive: it is hidden
    };
    CarControlButtonType controlButtonType = CarControlButtonType::Unknown;
    Ref<RectTransform> actualButtonTransform;
    bool showBeforeRaceStart = false, hideAfterRaceStart = false;
    bool setOnlyPositionButNotVisibility = false;  // the two above do not count
    List<ButtonData> buttonDatas;                  // in any other setup it is hidden

    const ButtonData* DataFor(CarControlSettingType setting) const;  // null when there is none
    void DealWithButtonPositionAndVisibility(bool value, CarControlSettingType setting, bool isRaceStarted) const;
};

class Dravik_MobileButtons : public Component {
public:
    Ref<BeforeRaceTempButtonsController> beforeRaceTempButtonsController;
    List<RaceButtonsElement> standardRaceButtonElements;
    List<Ref<ElementBase>> elementBases;  // on the controls: they follow this component

    void CheckController() { EnableButtons(); }
    void HideAllElements() { SetRaceTypeElementsActive(false); }

    void OnEnable();
    void OnDisable();

private:
    void OnSetRaceType(RaceType);
    void OnPlayerCarSpawned(Ref<IDravikProxy>);
    void OnCarControlSettingsChanged(Ref<CarControlSettings> changed);
    void OnRaceStarted();
    void EnableButtons();
    void SetRaceTypeElementsActive(bool value);
    void ApplyAutoGasLayout();
    void TrySetCustomControlLayoutPositions();
    const RaceButtonsElement* Find(CarControlButtonType type) const;  // the last of them; or null

    Ref<CarControlSettings> settings;  // once the player's car is there
    bool isRaceTypeSet = false, isRaceStarted = false;
    Subscriptions subscriptions{this};
};
