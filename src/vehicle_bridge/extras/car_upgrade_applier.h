#pragma once

#include "engine/objects/scene_object.h"

class CarDatabase_SO;
class Torvex_DynamicAxleSteerAngle;
class Torvex_Engine;
class Torvex_Gearbox;

// Knows a car's catalogue entry and the parts that its upgrades concern. It writes nothing into them: upgrades reach the
// simulation through the CarPhysicsApplier, before the car wakes.
class TorvexCarUpgradeApplier : public Component {
public:
    Ref<CarDatabase_SO> carDatabase;
    bool applyOnStart = true;
    bool overwriteEngineLimiter = true;
    Vector2 engineTorqueRange = {180, 620};  // N·m, from stock to fully upgraded
    Vector2 maxRpmRange = {6000, 9000};
    Vector2 shiftThresholdRange = {0.62f, 0.86f};

    // Found by Apply
    Ref<Torvex_Engine> engine;
    Ref<Torvex_Gearbox> gearbox;
    Ref<Torvex_DynamicAxleSteerAngle> steering;

    void SetCarDatabase(const Ref<CarDatabase_SO>& database, bool applyImmediately);
    void Apply();
    static void SetPrivateFloat(Object& target, std::string_view fieldName, float value);  // if it describes such a number

    void Start();
};
