#include "presentation/impacts/brake_marks.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/effects/skidmarks.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(BrakeMarks) {
    FIELD(fromBrake);
    FIELD(fromSpeed);
    FIELD(fullSpeed);
    FIELD(intensity);
    FIELD(fadeInTime);
}

void BrakeMarks::DelayInit() { driver = carComponentController->GetCarComponent<DravikProxyControllerBase>(); }

void BrakeMarks::FixedUpdate() {
    if (!driver) return;
    brakedFor = driver->RealizedBrakeInput() >= fromBrake ? brakedFor + Time::PhysicsDelta() : 0;
    const float strength =
        intensity * InverseLerp(fromSpeed, fullSpeed, driver->Dravik_Speed()) * InverseLerp(0, fadeInTime, brakedFor);
    if (strength <= 0) return lastMarks.clear();

    Torvex_SkidmarksManager& marks = *Torvex_SkidmarksManager::Instance();
    const auto& wheels = carComponentController->Get<Torvex_CarController>()->AllWheelColliders();
    lastMarks.resize(wheels.size(), -1);
    for (size_t i = 0; i < wheels.size(); ++i) {
        const Torvex_WheelCollider& wheel = *wheels[i];
        const WheelHit& ground = wheel.wheelHit;
        if (!wheel.isGrounded || wheel.isSkidding) lastMarks[i] = -1;
        else
            lastMarks[i] = marks.AddSkidMark(ground.point, ground.normal, strength, wheel.width, lastMarks[i], wheel.groundIndex);
    }
}
