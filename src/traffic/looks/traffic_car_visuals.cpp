/*
 * Turns the front pivots by the car's steering value and the wheels by the distance covered, in
 * every Update. Steering and spin go to separate transforms, since each sets a whole local
 * rotation and would undo the other on a shared one. Without a car nothing turns, and a part that
 * is not set is passed over.
 */
#include "traffic/looks/traffic_car_visuals.h"

#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "traffic/car/traffic_car.h"

DESCRIBE(TrafficCarVisuals) {
    FIELD(trafficCar).MayBeEmpty();
    FIELD(frontLeftPivot);
    FIELD(frontRightPivot);
    FIELD(frontLeftWheel);
    FIELD(frontRightWheel);
    FIELD(rearLeftWheel);
    FIELD(rearRightWheel);
    FIELD(wheelRadius);
    FIELD(maxSteerAngle);
}

void TrafficCarVisuals::Awake() {
    if (!trafficCar) trafficCar = GetInParents<TrafficCar>();
}

void TrafficCarVisuals::Update() {
    if (!trafficCar) return;
    UpdateSteering();
    UpdateWheelSpin();
}

void TrafficCarVisuals::UpdateSteering() {
    const Quaternion steered = Quaternion::AngleAxis(trafficCar->CurrentSteerValue * maxSteerAngle, Vector3::Up());
    for (Transform* pivot : {frontLeftPivot.Get(), frontRightPivot.Get()})
        if (pivot) pivot->SetLocalRotation(steered);
}

void TrafficCarVisuals::UpdateWheelSpin() {
    const float circumference = 2 * kPi * wheelRadius;
    if (circumference <= 0.001f) return;
    const float bodySpeed = trafficCar->Body() ? trafficCar->Body()->Velocity().Length() : 0;
    const float speed = bodySpeed > 0.1f ? bodySpeed : trafficCar->CurrentSpeed();
    // A wheel of 0.35 m measures 2.2 m around, so 11 m/s turns it five times a second. Wrapping at
    // 360 keeps the angle from growing until small steps are lost.
    wheelSpinAngle = Repeat(wheelSpinAngle + speed / circumference * 360 * Time::Delta(), 360);
    const Quaternion spun = Quaternion::AngleAxis(wheelSpinAngle, Vector3::Right());
    for (Transform* wheel : {frontLeftWheel.Get(), frontRightWheel.Get(), rearLeftWheel.Get(), rearRightWheel.Get()})
        if (wheel) wheel->SetLocalRotation(spun);
}
