/*
 * Puts a 1500 kg body on four WheelColliders and checks its stance, slip, steering and free spin
 * against simple formulas. SetUp builds the car while it is inactive and switches it on when the
 * wheels are in place. Wheels 0 and 1 are in front, 2 and 3 behind, and the even ones are on the
 * left. The tests set torques, angles or velocities, let time pass and read the contact of a wheel
 * through Hit, which expects that wheel to touch the ground.
 */
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/physics/wheel_collider.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

namespace {

// A car of nothing but a body and four wheels.
class WheelTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        ground = SceneObject::Make("Ground");
        ground->Add<GroundCollider>();
        car = SceneObject::Make("Car", nullptr, false);
        car->transform->SetPosition({0, 0.6f, 0});
        body = car->Add<RigidBody>();
        body->SetMass(1500);
        Ref<BoxCollider> box = car->Add<BoxCollider>();
        box->SetSize({1.7f, 1, 4.2f});
        box->SetCenter({0, 0.3f, 0});
        body->SetCenterOfMass({0, 0, 0.1f});
        for (int i = 0; i < 4; ++i) {
            Ref<SceneObject> object = SceneObject::Make("Wheel", car->transform);
            // The axles are at 1.3 and -1.25, which makes the wheelbase of 2.55 that the steering
            // test divides by.
            object->transform->SetLocalPosition({i % 2 ? 0.75f : -0.75f, 0, i < 2 ? 1.3f : -1.25f});
            Ref<WheelCollider> wheel = object->Add<WheelCollider>();
            wheel->radius = 0.33f;
            wheel->mass = 60;
            wheel->suspensionDistance = 0.2f;
            // The last value places the wheel in its travel: 0.4 of 0.2 m is the 0.08 m that the
            // height test expects.
            wheel->suspensionSpring = {50000, 3500, 0.4f};
            wheel->forceAppPointDistance = 0.1f;
            wheels.push_back(wheel);
        }
        car->SetActive(true);
    }
    float Speed() const { return Dot(body->Velocity(), car->transform->Forward()); }
    WheelHit Hit(int wheel) const {
        WheelHit hit;
        EXPECT_TRUE(wheels[wheel]->GetGroundHit(hit));
        return hit;
    }

    Ref<SceneObject> ground, car;
    Ref<RigidBody> body;
    List<Ref<WheelCollider>> wheels;
};

TEST_F(WheelTest, TheCarStandsStillAtItsTargetHeight) {
    for (float slope : {0.f, 8.f}) {
        SCOPED_TRACE(slope);
        ground->transform->SetRotation(Quaternion::Euler(slope, 0, 0));
        car->transform->SetPose({0, 0.6f, 0}, Quaternion::Euler(slope, 0, 0));
        body->SetVelocity({});
        for (auto& wheel : wheels) wheel->brakeTorque = 3000;
        RunSeconds(3);
        // The wheel's middle hangs 0.08 m below where it is fixed.
        EXPECT_NEAR(car->transform->ToLocal(Hit(0).point).y, -0.33 - 0.08, 0.012);
        // The forces add up to the part of the weight that presses into the slope. At 8 degrees
        // that is 14572 N instead of 14715 N, a difference the tolerance of 50 does not hide.
        EXPECT_NEAR(Hit(0).force + Hit(1).force + Hit(2).force + Hit(3).force, 1500 * 9.81 * std::cos(slope * kToRadians), 50);
        Vector3 before = car->transform->Position();
        RunSeconds(10);
        EXPECT_LT(Distance(before, car->transform->Position()), 0.002);
        EXPECT_TRUE(body->IsSleeping());
        for (auto& wheel : wheels) wheel->brakeTorque = 0;
        RunSeconds(1);
        // Letting go of the brakes must wake the sleeping body. On the slope it gains up to 9.81 *
        // sin(8°) = 1.37 m/s in the second, and on the flat it has to stay where it is.
        EXPECT_EQ(std::abs(Speed()) > 0.5f, slope > 0);
    }
}

TEST_F(WheelTest, SlipsHaveTheirSigns) {
    RunSeconds(1);
    wheels[2]->motorTorque = wheels[3]->motorTorque = 4000;
    RunSeconds(0.5);
    // Driven wheels turn faster than the road passes, which counts as positive slip. Locked ones,
    // further down, give -1.
    EXPECT_GT(Hit(2).forwardSlip, 0.3);
    EXPECT_LE(Hit(2).forwardSlip, 1);
    EXPECT_GT(Speed(), 1);
    wheels[2]->motorTorque = wheels[3]->motorTorque = 0;
    body->SetVelocity({0, 0, 20});
    // The spin is set to match the new speed, 20 / 0.33 = 60.6 radians a second, given in degrees.
    // Otherwise the wheels would slip until the road had brought them up to speed.
    for (auto& wheel : wheels) wheel->SetRotationSpeed(20 / 0.33f * kToDegrees);
    RunSeconds(0.2);
    EXPECT_NEAR(Hit(0).forwardSlip, 0, 0.02);
    EXPECT_NEAR(wheels[0]->Rpm(), 20 / 0.33 * 30 / kPi, 10);
    for (auto& wheel : wheels) wheel->brakeTorque = 8000;
    RunSeconds(0.4);
    EXPECT_NEAR(Hit(0).forwardSlip, -1, 0.05);
    for (auto& wheel : wheels) wheel->brakeTorque = 0;

    // It drifts to its own right by a tenth of its speed.
    body->SetVelocity({2, 0, 20});
    for (auto& wheel : wheels) wheel->SetRotationSpeed(20 / 0.33f * kToDegrees);
    RunFrames(3);
    // 2 m/s to the side over 20 m/s ahead is 0.1. The grip works against the drift, so the
    // sideways velocity has to shrink as well.
    EXPECT_NEAR(Hit(0).sidewaysSlip, 0.1, 0.04);
    EXPECT_LT(body->Velocity().x, 2);
}

TEST_F(WheelTest, ItSteersWhereItIsTold) {
    RunSeconds(1);
    body->SetVelocity({0, 0, 10});
    for (auto& wheel : wheels) wheel->SetRotationSpeed(10 / 0.33f * kToDegrees);
    // At 10 m/s and 5 degrees the car should turn by 10 * 0.0875 / 2.55, about 0.34 radians a
    // second.
    wheels[0]->steerAngle = wheels[1]->steerAngle = 5;
    RunSeconds(1);
    // The circle of a car that rolls without sliding has the radius wheelbase / tan(angle).
    EXPECT_NEAR(body->AngularVelocity().y, Speed() * std::tan(5 * kToRadians) / 2.55, 0.06);
    EXPECT_GT(car->transform->Position().x, 0.5);
}

TEST_F(WheelTest, WheelsThatHangSpinFreeAndSwitchedOffOnesDoNothing) {
    RunSeconds(1);
    body->SetKinematic(true);
    body->SetPosition({0, 5, 0});
    body->SetKinematic(false);
    wheels[2]->motorTorque = 100;
    RunFrames(6);
    WheelHit hit;
    EXPECT_FALSE(wheels[2]->GetGroundHit(hit));
    // A solid disc has the inertia m * r² / 2 = 3.27. A torque of 100 over 6 frames, or 0.1 s,
    // brings it to 3.06 radians a second if nothing holds it back.
    EXPECT_NEAR(wheels[2]->RotationSpeed() * kToRadians, 100 * 0.1 / (60 * 0.33 * 0.33 / 2), 1);
    for (auto& wheel : wheels) wheel->SetEnabled(false);
    RunSeconds(2);
    // The box's underside is 0.2 below the car's origin, so that is the height at which it lies
    // without wheels. On working wheels it would stand at about 0.41.
    EXPECT_LT(car->transform->Position().y, 0.25);  // on its belly
}

TEST_F(WheelTest, NoContentMakesNumbersThatAreNone) {
    struct Case {
        const char* name;
        std::function<void(WheelCollider&)> spoil;
    };
    for (const Case& one : std::vector<Case>{
             {"no radius", [](auto& wheel) { wheel.radius = 0; }},
             {"no mass", [](auto& wheel) { wheel.mass = 0; }},
             {"no travel", [](auto& wheel) { wheel.suspensionDistance = 0; }},
             {"no grip", [](auto& wheel) { wheel.forwardFriction.stiffness = wheel.sidewaysFriction.stiffness = 0; }},
             {"an empty curve",
              [](auto& wheel) {
                  wheel.forwardFriction = wheel.sidewaysFriction = {0, 0, 0, 0, 1};
              }},
             {"torque that is none", [](auto& wheel) { wheel.motorTorque = NAN, wheel.brakeTorque = NAN; }},
             {"a hard spring",
              [](auto& wheel) {
                  // The first value is a hundred times that of the usual spring. The limit on the
                  // height further down catches a car that such a spring throws into the air.
                  wheel.suspensionSpring = {5e6f, 1e6f, 0.5f};
              }},
         }) {
        SCOPED_TRACE(one.name);
        for (auto& wheel : wheels) {
            // The usual values are restored before one of them is spoiled, so no case inherits the
            // damage of the one before it.
            wheel->radius = 0.33f, wheel->mass = 60, wheel->suspensionDistance = 0.2f;
            wheel->forwardFriction = FrictionCurve(), wheel->sidewaysFriction = FrictionCurve();
            wheel->motorTorque = 500, wheel->brakeTorque = 0;
            wheel->suspensionSpring = {50000, 3500, 0.4f};
            one.spoil(*wheel);
        }
        body->SetPosition({0, 0.7f, 0});
        body->SetVelocity({1, 0, 5});
        RunSeconds(2);
        // The squared length takes in all three coordinates, so one that is not finite is enough
        // to make the check fail.
        EXPECT_TRUE(std::isfinite(car->transform->Position().LengthSquared()));
        EXPECT_LT(std::abs(car->transform->Position().y), 3);
        EXPECT_TRUE(std::isfinite(wheels[0]->Rpm()));
    }
}

}  // namespace
