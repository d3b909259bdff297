#pragma once

#include "vehicle/core/component.h"

class Torvex_Damage : public Torvex_Component {
public:
    bool repairNow = false;  // asks for a repair

    virtual void OnCollision(const Collision& collision) = 0;
    virtual void MarkDamaged() = 0;  // since the last repair

protected:
    bool JoinCar(Torvex_CarController& car) override;
};

// What damage does to the drivetrain.
class Torvex_DamageMechanics : public Torvex_Component {
protected:
    Torvex_DamageMechanics() = default;
    bool JoinCar(Torvex_CarController& car) override;
};

class Torvex_DeformationSolver : public Torvex_Component {
protected:
    Torvex_DeformationSolver() = default;
    bool JoinCar(Torvex_CarController& car) override;
};

// A part of the body that can break off.
class Torvex_DetachablePart : public Torvex_Component {
protected:
    Torvex_DetachablePart() = default;
};
