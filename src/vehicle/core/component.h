// The parts of a simulated car. Each is a component on an object below the car's root, where the Torvex_CarController
// stands. A part finds its car by itself, becomes known to it, and begins afresh whenever it is switched on or off.
//
// The parts call each other in no fixed place: their physics hooks run in the order of their classes' numbers, so that
// torque flows from the engine to the wheels within one step:
//
//     -50  Torvex_SceneManager, Torvex_InputManager, Torvex_SkidmarksManager
//     -11  Torvex_AI, Torvex_Recorder
//     -10  Torvex_CarController
//      -8  Torvex_DamageMechanics, Torvex_Limiter
//      -7  Torvex_Engine
//      -6  Torvex_Clutch
//      -5  Torvex_Gearbox, Torvex_Axles, Torvex_OtherAddons, Torvex_Exhausts, Torvex_Lights
//      -4  Torvex_Differential
//      -3  Torvex_AeroDynamics
//      -2  Torvex_Axle
//      -1  Torvex_Stability
//       0  Torvex_WheelCollider, and all others
//       5  Torvex_Camera
//      10  Torvex_BodyTilt, Torvex_Customizer, Torvex_DeformationSolver, Torvex_Lod
#pragma once

#include "engine/objects/scene_object.h"
#include "vehicle/core/shared.h"

class Torvex_CarController;

// What a car hands itself to when it is created.
class ITorvex_Component {
public:
    virtual void Initialize(const Ref<Torvex_CarController>& car) = 0;

protected:
    ~ITorvex_Component() = default;
};

// The same for upgrades and looks, which come after all other parts.
class ITorvex_UpgradeComponent {
public:
    virtual void Initialize(const Ref<Torvex_CarController>& car) = 0;

protected:
    ~ITorvex_UpgradeComponent() = default;
};

class Torvex_Component : public Component, public ITorvex_Component, public Torvex_Shared {
public:
    // The nearest one on this object or above it. Empty when there is none.
    const Ref<Torvex_CarController>& CarController() {
        if (!carController) FindCar();
        return carController;
    }
    void SetCarController(const Ref<Torvex_CarController>& car);  // without becoming known to it

    void Initialize(const Ref<Torvex_CarController>& car) override;

    // Who overrides one of these calls the base's as well.
    virtual void Awake();
    virtual void OnEnable();
    virtual void OnDisable();

    // Puts the run-time state back to its beginning; called whenever the part is switched on or off.
    virtual void Reload() {}

protected:
    // Makes the part known to its car, in the place for its kind. False: the car has no room for it, and it is disabled.
    virtual bool JoinCar(Torvex_CarController& car) { return true; }
    // Whether it is an error when no car is above it.
    virtual bool NeedsCar() const { return true; }

private:
    void FindCar();
    void Register(const Ref<Torvex_CarController>& car);

    Ref<Torvex_CarController> carController;
};
