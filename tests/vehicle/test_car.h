// A car on flat asphalt without end, with a driver that the test tells what to do.
#pragma once

#include "engine/assets/asset.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/runtime_settings.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/inputs.h"

class DriveTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        ground = SceneObject::Make("Ground");
        ground->Add<GroundCollider>()->material = Assets::Load<PhysicsMaterial>("AsphaltGround");
    }
    void TearDown() override {
        EngineTest::TearDown();
        Torvex_RuntimeSettings::Clear();
    }

    Torvex_CarController& Spawn(const char* name, Vector3 position = {}) {
        Ref<SceneObject> object = CloneInactive(Assets::Load<SceneObject>(name));
        object->transform->SetPosition(position);
        car = object->Get<Torvex_CarController>();
        object->SetActive(true);
        driver = New<Torvex_Inputs>();
        RunFrames(5);  // until the handling preset holds
        return *car;
    }
    void Hold(float throttle, float brake = 0, float steer = 0) {
        driver->throttleInput = throttle;
        driver->brakeInput = brake;
        driver->steerInput = steer;
        car->Inputs()->OverrideInputs(driver);
    }
    // Runs until it is so, and answers the seconds that it took; infinite when it never was.
    template <class Condition>
    double Until(Condition isSo, double atMost = 60) {
        double begin = Time::Now();
        while (!isSo()) {
            if (Time::Now() - begin > atMost) return INFINITY;
            RunFrames(1);
        }
        return Time::Now() - begin;
    }

    Ref<SceneObject> ground;
    Ref<Torvex_CarController> car;
    Ref<Torvex_Inputs> driver;
};
