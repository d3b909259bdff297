/*
 * Turns metric values into what the player reads, by a setting that is looked up anew at each
 * call. Number and label agree as long as the setting does not change between the two calls.
 */
#include "foundation/helpers/unit_helper.h"

#include "engine/math/numbers.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"

bool UnitHelper::isKMH() { return GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->isKMH->Value; }

// 100 km/h stay 100 or become 62.1.
float UnitHelper::InSpeedUnit(float kmh) { return isKMH() ? kmh : kmh * 0.621f; }
float UnitHelper::InLengthUnit(float metres) { return isKMH() ? metres : metres * 3.28f; }
// Converted first and made whole afterwards, so the factor works on the full value.
int UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(float kmh) { return ToInt(InSpeedUnit(kmh)); }
int UnitHelper::GetLengthUnitBasedOnMeasurementSettings(float metres) { return ToInt(InLengthUnit(metres)); }
std::string UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings() {
    return LocalizationHelper::GetTranslation(isKMH() ? "KMH" : "MPH");
}
std::string UnitHelper::GetShortLengthLocalizationBasedOnMeasurementSettings() {
    return LocalizationHelper::GetTranslation(isKMH() ? "ABBREVIATIONS/meters_short" : "ABBREVIATIONS/feet_short");
}
