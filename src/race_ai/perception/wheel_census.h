#pragma once

#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/wheel_collider.h"

namespace RaceAI {

// Which wheels of a car are on the ground.
struct WheelCensus {
    struct Group {
        int wheels = 0, grounded = 0;
        bool IsInTheAir() const { return wheels > 0 && grounded == 0; }
    };
    Group all, left, right, front, rear;

    static WheelCensus Of(Torvex_CarController& car) {
        WheelCensus census;
        const Matrix toCar = car.transform->World().Inverse();
        for (const Ref<Torvex_WheelCollider>& wheel : car.AllWheelColliders()) {
            const Vector3 place = toCar.Point(wheel->transform->Position());
            for (Group* group :
                 {&census.all, place.x < 0 ? &census.left : &census.right, place.z > 0 ? &census.front : &census.rear}) {
                ++group->wheels;
                group->grounded += wheel->isGrounded;
            }
        }
        return census;
    }
};

}  // namespace RaceAI
