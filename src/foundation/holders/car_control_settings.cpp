#include "foundation/holders/car_control_settings.h"

DESCRIBE(CustomControlButtonData) {
    Field("Enabled", &CustomControlButtonData::Enabled).Saved("e");
    Field("Position", &CustomControlButtonData::Position).Saved("p");
}
DESCRIBE(CustomControlData) {
    Field("CarControlType", &CustomControlData::CarControlType).Saved("cct");
    Field("ButtonDataDict", &CustomControlData::ButtonDataDict).Saved("d");
}
DESCRIBE(CarControlSettings) {
    Field("controlSettingType", &CarControlSettings::controlSettingType).Saved("v");
    Field("customControlData", &CarControlSettings::customControlData).Saved("cc");
    Field("carControllerSettingAndGasControlsDict", &CarControlSettings::carControllerSettingAndGasControlsDict).Saved("gm");
}

CarControlType CarControlSettings::SelectedCarControlType() const {
    if (RequiresAutoGas(controlSettingType)) return CarControlType::AUTO_GAS;
    if (controlSettingType == ::CarControlSettingType::CUSTOM)
        return customControlData ? customControlData->CarControlType : CarControlType::MANUEL;
    return carControllerSettingAndGasControlsDict.At(controlSettingType);
}

void CarControlSettings::SetGasControlForCurrentType(CarControlType gasType) {
    if (RequiresAutoGas(controlSettingType)) return;
    if (controlSettingType != ::CarControlSettingType::CUSTOM)
        carControllerSettingAndGasControlsDict[controlSettingType] = gasType;
    else if (customControlData) customControlData->CarControlType = gasType;
}
