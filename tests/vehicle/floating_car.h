// A complete car that floats in space: nothing touches it, so that a test can say how it moves and how its wheels slip.
#pragma once

#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/runtime_settings.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/clutch.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/stability.h"
#include "vehicle/damage_fx/lights/lights.h"

// Tests either call Spawn for a car that is ready at once, or call Make, add or change parts and
// then activate it themselves. In both cases the wheels hang free, so slip has to be set with Slip
// and motion with Move.
class FloatingCarTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // Cleared on both sides of a test, so that changed settings do not leak into the next one.
        // The switches are set before the scene manager is created, so that it finds them as they
        // should be.
        Torvex_RuntimeSettings::Clear();
        settings = Torvex_RuntimeSettings::TorvexSettingsInstance();
        settings->overrideBehavior = false;
        settings->autoSaveLoadInputRebind = false;
        Torvex_SceneManager::Instance();
    }
    void TearDown() override {
        EngineTest::TearDown();
        Torvex_RuntimeSettings::Clear();
    }

    // One that has not woken yet: its parts can still be changed.
    Ref<Torvex_CarController> Make(std::string name = "Car") {
        Ref<SceneObject> root = SceneObject::Make(std::move(name), nullptr, false);
        Ref<RigidBody> body = root->Add<RigidBody>();
        body->SetMass(1500);
        body->SetUsesGravity(false);
        // Power runs from the engine through clutch and gearbox to the differential, which drives
        // the rear axle. The front axle steers, both brake, and the handbrake acts on the rear.
        // The links are wired last, because they need the parts at both ends.
        Ref<Torvex_CarController> made = root->Add<Torvex_CarController>();
        Part<Torvex_Engine>(*root)->autoCalculateDifferentialRatio = false;
        Part<Torvex_Clutch>(*root);
        Part<Torvex_Gearbox>(*root);
        Part<Torvex_Input>(*root);
        Part<Torvex_Stability>(*root);
        Part<Torvex_Lights>(*root);
        Part<Torvex_OtherAddons>(*root);
        Ref<Torvex_Axles> axles = Part<Torvex_Axles>(*root);
        Ref<Torvex_Axle> front = Axle(*axles, "Front", 1.3f), rear = Axle(*axles, "Rear", -1.25f);
        front->isSteer = front->isBrake = true;
        rear->isBrake = rear->isHandbrake = true;
        Part<Torvex_Differential>(*root)->connectedAxle = rear;
        Wire(made->Engine()->outputEvent, made->Clutch());
        Wire(made->Clutch()->outputEvent, made->Gearbox());
        Wire(made->Gearbox()->outputEvent, made->Differentials()[0]);
        return made;
    }
    Torvex_CarController& Spawn() {
        car = Make();
        car->object->SetActive(true);
        return *car;
    }

    template <class T>
    static Ref<T> Part(SceneObject& root) {
        return SceneObject::Make(TypeName(typeid(T)), root.transform)->template Add<T>();
    }
    template <class T>
    static void Wire(Torvex_Event_Output& event, const Ref<T>& to) {
        // The target method is given by name, so renaming ReceiveOutput would break the chain
        // without an error from the compiler here.
        event.stored.push_back({to, "ReceiveOutput", {}});
    }
    static Ref<Torvex_Axle> Axle(Torvex_Axles& axles, const std::string& name, float place) {
        Ref<Torvex_Axle> axle = SceneObject::Make(name, axles.transform)->Add<Torvex_Axle>();
        auto wheel = [&](float side) {
            Ref<SceneObject> object = SceneObject::Make(name + (side < 0 ? " left" : " right"), axle->transform);
            // The axle object itself stays at the origin and the wheels carry the offset: 0.75 to
            // each side, and 1.3 or -1.25 along the car, which makes a wheelbase of 2.55.
            object->transform->SetLocalPosition({side, 0, place});
            object->Add<WheelCollider>()->radius = 0.33f;
            Ref<Torvex_WheelCollider> made = object->Add<Torvex_WheelCollider>();
            made->wheelModel = SceneObject::Make("Model", axle->transform)->transform;
            return made;
        };
        axle->leftWheelCollider = wheel(-0.75f);
        axle->rightWheelCollider = wheel(0.75f);
        return axle;
    }

    // From now on the wheel stands on the ground and slips like this, whatever the physics says.
    static void Slip(const Ref<Torvex_WheelCollider>& wheel, float forward, float sideways) {
        // The component is switched off first, or its own update would replace the values written
        // here.
        wheel->SetEnabled(false);
        wheel->isGrounded = true;
        wheel->wheelHit.forwardSlip = forward;
        wheel->wheelHit.sidewaysSlip = sideways;
        // The two getters are called for the sake of the smoothing, and their results are dropped.
        // Sixty frames pass for the whole scene at each call, not just for this wheel.
        for (int i = 0; i < 60; ++i) RunFrames(), wheel->ForwardSlip(), wheel->SidewaysSlip();  // until it is smoothed
    }
    // Turning defaults to zero, so a call with a velocity alone also ends an earlier spin.
    void Move(Vector3 velocity, Vector3 turning = {}) {
        car->Rigid()->SetVelocity(velocity);
        car->Rigid()->SetAngularVelocity(turning);
    }

    Ref<Torvex_Settings> settings;
    Ref<Torvex_CarController> car;
};
