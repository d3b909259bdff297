#pragma once

#include "vehicle/core/component.h"

class Torvex_Damage : public Torvex_Component {
public:
    bool repairNow = false;  // asks for a repair

    virtual void OnCollision(const Collision& collision) = 0;
    virtual void MarkDamaged() = 0;  // since the last repair
    virtual float GetZoneHealth(int zone) const = 0;  // 0 to 1

protected:
    bool JoinCar(Torvex_CarController& car) override;
};

// What damage does to the drivetrain.
class Torvex_DamageMechanics : public Torvex_Component {
public:
    int engineZone = 0;

    virtual float EngineHeat01() const = 0;
    virtual bool IsOnFire() const = 0;

protected:
    Torvex_DamageMechanics() = default;
    bool JoinCar(Torvex_CarController& car) override;
};

class Torvex_DeformationSolver : public Torvex_Component {
public:
    virtual bool IslandsBuilt() const = 0;
    virtual bool IsFullySettled() const = 0;

protected:
    Torvex_DeformationSolver() = default;
    bool JoinCar(Torvex_CarController& car) override;
};

// A part of the body that can break off.
class Torvex_DetachablePart : public Torvex_Component {
protected:
    Torvex_DetachablePart() = default;
};
