#include "foundation/helpers/unit_helper.h"

#include "engine/math/numbers.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/save/variables.h"

bool UnitHelper::isKMH() {
    [[clang::no_destroy]] static const Ref<BoolVariable> setting = Assets::Load<BoolVariable>("IsKMH");
    return setting->Value;
}

int UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(float kmh) { return ToInt(isKMH() ? kmh : kmh * 0.621f); }
int UnitHelper::GetLengthUnitBasedOnMeasurementSettings(float metres) { return ToInt(isKMH() ? metres : metres * 3.28f); }
std::string UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings() {
    return LocalizationHelper::GetTranslation(isKMH() ? "KMH" : "MPH");
}
std::string UnitHelper::GetShortLengthLocalizationBasedOnMeasurementSettings() {
    return LocalizationHelper::GetTranslation(isKMH() ? "ABBREVIATIONS/meters_short" : "ABBREVIATIONS/feet_short");
}
