// The places on a car where the simulation camera can hang.
#pragma once

#include "vehicle/core/component.h"

// With a rigid body and a joint of its own, the view sways.
class Torvex_HoodCamera : public Torvex_Component {
public:
    void CheckJoint();  // ties a loose joint to the car
    void Reset();       // the same while a car is put together, and so that the car doesn't feel it
    void FixShake();    // the body must not be smoothed once more within a car that is

    void Start() { CheckJoint(); }

private:
    Routine FixShakeDelayed();
};

class Torvex_WheelCamera : public Torvex_Component {
public:
    void FixShake();

private:
    Routine FixShakeDelayed();
};

// The add-on below which a car has its mounts.
class Torvex_Exterior_Cameras : public Torvex_Component {
protected:
    bool JoinCar(Torvex_CarController& car) override;
};
