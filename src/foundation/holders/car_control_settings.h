#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/settings.h"

struct CustomControlButtonData {
    bool Enabled = false;
    Vector3 Position;
};

// The player's own layout of the buttons.
struct CustomControlData {
    ::CarControlType CarControlType = ::CarControlType::AUTO_GAS;
    OrderedMap<CarControlButtonType, CustomControlButtonData> ButtonDataDict;
};

// How the player drives: which controls the screen shows, and who holds the throttle.
class CarControlSettings : public DataAsset {
public:
    ::CarControlSettingType controlSettingType = ::CarControlSettingType::ONLY_STEERING_BUTTONS;
    std::optional<CustomControlData> customControlData;
    OrderedMap<CarControlSettingType, CarControlType> carControllerSettingAndGasControlsDict;  // of the other layouts

    ::CarControlSettingType CarControlSettingType() const { return controlSettingType; }
    void SetCarControlSettingType(::CarControlSettingType type) { controlSettingType = type; }
    CarControlType SelectedCarControlType() const;
    static bool RequiresAutoGas(::CarControlSettingType type) {  // it has no pedals
        return type == ::CarControlSettingType::ONLY_STEERING_BUTTONS;
    }
    void SetGasControlForCurrentType(CarControlType gasType);  // nothing where the layout decides it
};
