#pragma once

#include "vehicle/damage_fx/damage/damage.h"

// A car's damage as one JSON text in the preferences. What cannot be loaded is told in the log, and leaves the car as it is.
class Torvex_DamageData {
public:
    static void SaveDamageRaw(Torvex_CarController& car, const std::string& saveName);
    static void LoadDamageRaw(Torvex_CarController& car, const std::string& saveName);
    static void SaveDamage(Torvex_CarController& car, const std::string& saveName) { SaveDamageRaw(car, saveName); }
    static void LoadDamage(Torvex_CarController& car, const std::string& saveName) { LoadDamageRaw(car, saveName); }
    static std::string KeyOf(const std::string& saveName) { return saveName + "_DamageData"; }

private:
    static void Apply(Torvex_Damage::DamageData data, Torvex_CarController& car);
};
