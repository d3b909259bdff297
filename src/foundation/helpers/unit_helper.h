#pragma once

#include "engine/standard.h"

// Speeds and lengths as the player wants to read them: in km/h and metres, or in mph and feet.
class UnitHelper {
public:
    static bool isKMH();
    static float InSpeedUnit(float kmh);
    static float InLengthUnit(float metres);
    static int GetSpeedUnitBasedOnMeasurementSettings(float kmh);
    static int GetLengthUnitBasedOnMeasurementSettings(float metres);
    static std::string GetSpeedUnitLocalizationBasedOnMeasurementSettings();    // "km/h"
    static std::string GetShortLengthLocalizationBasedOnMeasurementSettings();  // "m"
};
