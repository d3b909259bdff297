#pragma once

#include "vehicle/core/component.h"

class Torvex_Customizer : public Torvex_Component {
protected:
    Torvex_Customizer() = default;
    bool JoinCar(Torvex_CarController& car) override;
};

class Torvex_Exterior_Cameras : public Torvex_Component {
protected:
    Torvex_Exterior_Cameras() = default;
    bool JoinCar(Torvex_CarController& car) override;
};

// Raises a car's top speed by its upgrade level.
class Torvex_VehicleUpgrade_Speed : public Component, public ITorvex_UpgradeComponent {
public:
    float defMaxSpeed = 0;  // km/h without an upgrade; 0 or less: not known yet
};
