#pragma once

#include "vehicle/core/component.h"

// Sparks and scratches where a car touches something.
class Torvex_Particles : public Torvex_Component {
public:
    virtual void OnCollision(const Collision& collision) = 0;
    virtual void OnCollisionStay(const Collision& collision) = 0;
    virtual void OnCollisionExit(const Collision& collision) = 0;

protected:
    bool JoinCar(Torvex_CarController& car) override;
};

// Smoke and dust of a wheel; on every particle template of a kind of ground.
class Torvex_WheelSlipParticles : public Torvex_Component {
protected:
    bool NeedsCar() const override { return false; }
};
