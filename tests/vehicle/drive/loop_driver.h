// Drives a car along a road as fast as a sideways acceleration allows.
#pragma once

#include "roads/test_track/test_road.h"
#include "vehicle/test_car.h"

class LoopDriver {
public:
    LoopDriver(Torvex_CarController& car, const TestRoad& road)
        : car(car), road(road), place(road.Nearest(car.transform->Position())) {}

    float sideways = 0.8f * 9.81f;  // m/s²
    float braking = 6;              // m/s²
    float foresight = 0;            // s: it steers for where the car will be then
    float driven = 0;               // m along the road
    float offLine = 0;              // m beside its middle

    void Drive(Torvex_Inputs& inputs) {
        const Vector3 position = car.transform->Position();
        const float next = road.Nearest(position, place);
        driven += next - place;
        place = next;
        offLine = Dot(position - road.At(place), Cross(Vector3::Up(), road.DirectionAt(place)));
        const float speed = std::max(car.speed / 3.6f, 0.f);

        float wanted = 70;
        for (float ahead = 0; ahead < 15 + speed * speed / (2 * braking); ahead += 4) {
            const float bend = std::sqrt(sideways / std::max(std::abs(road.CurvatureAt(place + ahead)), 1e-4f));
            wanted = std::min(wanted, std::sqrt(bend * bend + 2 * braking * std::max(ahead - 6, 0.f)));
        }
        inputs.throttleInput = Clamp01((wanted - speed) * 0.5f + 0.1f);
        inputs.brakeInput = speed > wanted + 0.7f ? Clamp01((speed - wanted) * 0.25f) : 0;

        // The front wheels point so that the car's circle meets the road again further on.
        const float reach = 5 + speed * (0.35f + foresight);
        const Vector3 then = position + car.Rigid()->Velocity() * foresight;
        const Quaternion turned =
            Quaternion::AngleAxis(car.Rigid()->AngularVelocity().y * foresight * kToDegrees, Vector3::Up()) *
            car.transform->Rotation();
        const Vector3 aim = turned.Inverse() * (road.At(place + reach) - then);
        const float angle =
            std::atan(2 * 2.55f * aim.x / std::max(aim.LengthSquared(), 1.f)) * kToDegrees * (1 + speed * speed * 0.0015f);
        const float factor =
            car.FrontAxle()->maxSteerAngle * std::max(car.Inputs()->steeringCurve.At(car.absoluteSpeed()), 0.01f);
        inputs.steerInput = Clamp(angle / factor, -1, 1);
    }

private:
    Torvex_CarController& car;
    const TestRoad& road;
    float place;
};

// The test track without its cars, for one that is driven round its loop.
class LoopTest : public DriveTest {
protected:
    // Lets somebody drive a whole round, and expects the car to stay on the road.
    template <class Drive>
    void DriveRound(const char* name, Drive drive) {
        DestroyNow(ground);
        scene = Scenes::LoadNow("TestTrack");
        for (const Ref<Torvex_CarController>& other : Scenes::FindAll<Torvex_CarController>()) DestroyNow(other->object);
        const Ref<TestRoad> road = Scenes::FindFirst<TestRoad>();
        Spawn(name, road->At(20) + Vector3::Up() * 0.05f);
        LoopDriver plan(*car, *road);
        float offLine = 0, sliding = 0;
        const double seconds = Until(
            [&] {
                drive(plan, *driver);
                car->Inputs()->OverrideInputs(driver);
                offLine = std::max(offLine, std::abs(plan.offLine));
                if (car->speed > 20) sliding = std::max(sliding, Angle(car->Rigid()->Velocity(), car->transform->Forward()));
                return plan.driven >= road->Length();
            },
            150);
        EXPECT_LT(seconds, 120);
        EXPECT_LT(offLine, road->width / 2 - 0.9f);  // with all wheels
        EXPECT_LT(sliding, 15);
    }
};
