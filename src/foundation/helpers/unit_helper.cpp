#include "foundation/helpers/unit_helper.h"

#include "engine/math/numbers.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"

bool UnitHelper::isKMH() { return GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->isKMH->Value; }

int UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(float kmh) { return ToInt(isKMH() ? kmh : kmh * 0.621f); }
int UnitHelper::GetLengthUnitBasedOnMeasurementSettings(float metres) { return ToInt(isKMH() ? metres : metres * 3.28f); }
std::string UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings() {
    return LocalizationHelper::GetTranslation(isKMH() ? "KMH" : "MPH");
}
std::string UnitHelper::GetShortLengthLocalizationBasedOnMeasurementSettings() {
    return LocalizationHelper::GetTranslation(isKMH() ? "ABBREVIATIONS/meters_short" : "ABBREVIATIONS/feet_short");
}
