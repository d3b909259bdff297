/*
 * Tells and changes who holds the throttle in the chosen layout. The answer is fixed for a layout
 * without pedals, kept with the player's own layout, or looked up by the layout's type.
 */
#include "foundation/holders/car_control_settings.h"

DESCRIBE(CustomControlButtonData) {
    FIELD(Enabled).Saved("e");
    FIELD(Position).Saved("p");
}
DESCRIBE(CustomControlData) {
    FIELD(CarControlType).Saved("cct");
    FIELD(ButtonDataDict).Saved("d");
}
DESCRIBE(CarControlSettings) {
    FIELD(controlSettingType).Saved("v");
    FIELD(customControlData).Saved("cc");
    FIELD(carControllerSettingAndGasControlsDict).Saved("gm");
}

CarControlType CarControlSettings::SelectedCarControlType() const {
    if (RequiresAutoGas(controlSettingType)) return CarControlType::AUTO_GAS;
    // The player's own layout is optional; without one MANUEL holds, and
    // SetGasControlForCurrentType changes nothing.
    if (controlSettingType == ::CarControlSettingType::CUSTOM)
        return customControlData ? customControlData->CarControlType : CarControlType::MANUEL;
    return carControllerSettingAndGasControlsDict.At(controlSettingType);
}

void CarControlSettings::SetGasControlForCurrentType(CarControlType gasType) {
    // Leaves the choices stored for other layouts as they are.
    if (RequiresAutoGas(controlSettingType)) return;
    if (controlSettingType != ::CarControlSettingType::CUSTOM)
        carControllerSettingAndGasControlsDict[controlSettingType] = gasType;
    else if (customControlData) customControlData->CarControlType = gasType;
}
