/*
 * Fits a car's wheels and body to the ground by rays. LateUpdate gathers time, decides whether the
 * car is due, and asks for ground under all four corners. If it is there, each wheel is set first
 * and the body then follows from the wheels' contacts; if it stays away too long, everything eases
 * back to the places that Awake noted. All easing goes through GetDampedT, which needs
 * tickDeltaTime to be set before it.
 */
#include "traffic/looks/traffic_car_visual_grounder.h"

#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "traffic/car/traffic_car.h"
#include "traffic/car/turning.h"

DESCRIBE(TrafficCarVisualGrounder::Corner) {
    FIELD(probe);
    FIELD(wheel);
    FIELD(contact);
}

DESCRIBE(TrafficCarVisualGrounder) {
    FIELD(bodyRoot);
    FIELD(frontLeft);
    FIELD(frontRight);
    FIELD(rearLeft);
    FIELD(rearRight);
    FIELD(groundMask);
    FIELD(rayUpOffset);
    FIELD(rayDistance);
    FIELD(wheelPenetration);
    FIELD(bodyHeightOffset);
    FIELD(bodyPositionSmooth);
    FIELD(bodyRotationSmooth);
    FIELD(maxPitchAngle);
    FIELD(maxRollAngle);
    FIELD(wheelPositionSmooth);
    FIELD(maxWheelVerticalSpeed);
    FIELD(missingGroundGraceTime);
    FIELD(skipWhenInvisible);
    FIELD(fullRateDistance);
    FIELD(farUpdateInterval);
}

bool TrafficCarVisualGrounder::HasAllReferences() const {
    return bodyRoot && std::ranges::all_of(Corners(), [](const Corner* at) { return at->probe && at->wheel && at->contact; });
}

void TrafficCarVisualGrounder::Awake() {
    // Counts on with each car, so that at an interval of 3, cars that wake one after the other
    // fall due in different frames.
    static uint16_t lastFrameOffset = 0;
    frameOffset = ++lastFrameOffset;
    ownerCar = GetInParents<TrafficCar>();
    if (!HasAllReferences()) return;
    defaultBodyPosition = bodyRoot->LocalPosition();
    groundLocalRotation = defaultBodyRotation = bodyRoot->LocalRotation();
    for (int i = 0; i < 4; ++i) defaultWheelPositions[i] = Corners()[i]->wheel->LocalPosition();
}

void TrafficCarVisualGrounder::LateUpdate() {
    pendingDeltaTime += Time::Delta();
    if (!ShouldUpdateThisFrame() || !HasAllReferences()) return;
    // Takes all the time since the last fit, skipped frames included, so that far cars ease as
    // fast as near ones. The cap keeps a car long out of sight from jumping: at 4 m/s a wheel
    // moves 1 m at most.
    tickDeltaTime = std::min(std::exchange(pendingDeltaTime, 0), 0.25f);

    std::array<Vector3, 4> ground;
    if (FindGround(ground)) {
        lastAllGroundedTime = Time::Now();
        for (int i = 0; i < 4; ++i) SetWheelByContactPoint(i, ground[i]);
        UpdateBodyFromContacts();
    } else if (Time::Now() - lastAllGroundedTime > missingGroundGraceTime) {
        // Within the grace time nothing moves; after it, this runs at each fit until ground is
        // found.
        ResetVisuals();
    }
}

bool TrafficCarVisualGrounder::ShouldUpdateThisFrame() const {
    if (!ownerCar) return true;
    const bool near = ownerCar->PlayerDistanceSqr() <= fullRateDistance * fullRateDistance;
    const bool due = near || farUpdateInterval <= 1 || (Time::Frame() + frameOffset) % farUpdateInterval == 0;
    return due && (!skipWhenInvisible || ownerCar->IsVisibleToCamera());
}

bool TrafficCarVisualGrounder::FindGround(std::array<Vector3, 4>& points) const {
    const Transform& vehicle = ownerCar ? *ownerCar->transform : *transform;
    RayHit hit;
    for (int i = 0; i < 4; ++i) {
        const Vector3 from = Corners()[i]->probe->Position() + Vector3::Up() * rayUpOffset;
        if (!FindGroundBelow(from, rayDistance, groundMask, vehicle, hit)) return false;
        points[i] = hit.point;
    }
    return true;
}

void TrafficCarVisualGrounder::SetWheelByContactPoint(int corner, Vector3 ground) {
    Transform& wheel = *Corners()[corner]->wheel;
    if (!wheel.Parent()) return;
    // Shifts the wheel by what its contact lacks to a point just under the ground.
    const Vector3 target = wheel.Position() + ground - Vector3::Up() * wheelPenetration - Corners()[corner]->contact->Position();
    const float height = wheel.LocalPosition().y;
    float wanted = wheel.Parent()->ToLocal(target).y;
    // At 4 m/s and a step of 0.05 s the goal lies 0.2 m away at most, and the easing below covers
    // only a part of that. A top speed of 0 lifts the limit.
    if (const float most = tickDeltaTime * maxWheelVerticalSpeed; most > 0) wanted = MoveTowards(height, wanted, most);
    const Vector3 rest = defaultWheelPositions[corner];
    wheel.SetLocalPosition({rest.x, Lerp(height, wanted, GetDampedT(wheelPositionSmooth)), rest.z});
}

void TrafficCarVisualGrounder::UpdateBodyFromContacts() {
    const Vector3 fl = frontLeft.contact->Position(), fr = frontRight.contact->Position();
    const Vector3 rl = rearLeft.contact->Position(), rr = rearRight.contact->Position();
    const Vector3 forward = (fl + fr - rl - rr) / 2, right = (fr + rr - fl - rl) / 2;
    if (forward.LengthSquared() <= 0.001f || right.LengthSquared() <= 0.001f || !bodyRoot->Parent()) return;
    Vector3 normal = Cross(right, forward).Normalized();
    // On level ground right (1, 0, 0) and forward (0, 0, 1) give (0, -1, 0); the sign turns it
    // upwards.
    normal *= Sign(normal.y);
    UpdateBodyRotation(normal);

    const float height = bodyRoot->Parent()->ToLocal((fl + fr + rl + rr) / 4 + normal * bodyHeightOffset).y;
    const Vector3 wanted{defaultBodyPosition.x, height, defaultBodyPosition.z};
    bodyRoot->SetLocalPosition(Lerp(bodyRoot->LocalPosition(), wanted, GetDampedT(bodyPositionSmooth)));
}

void TrafficCarVisualGrounder::UpdateBodyRotation(Vector3 normal) {
    const Quaternion onGround = Quaternion::LookRotation(AlongGround(transform->Forward(), normal, transform->Forward()), normal);
    const Vector3 angles = (bodyRoot->Parent()->Rotation().Inverse() * onGround).EulerAngles();
    // DeltaAngle makes 335 degrees into -25, which the limit cuts to -18; left as it was, 335
    // would be cut to +18.
    TiltTowards(Quaternion::Euler(Clamp(DeltaAngle(0, angles.x), -maxPitchAngle, maxPitchAngle),
                                  defaultBodyRotation.EulerAngles().y,
                                  Clamp(DeltaAngle(0, angles.z), -maxRollAngle, maxRollAngle)));
}

void TrafficCarVisualGrounder::TiltTowards(Quaternion rotation) {
    // groundLocalRotation is kept without the car's own pitch. Eased from the body's rotation
    // instead, the pitch would be added again at each fit.
    groundLocalRotation = Slerp(groundLocalRotation, rotation, GetDampedT(bodyRotationSmooth));
    const float pitch = ownerCar ? ownerCar->BodyPitchAngle() : 0;
    bodyRoot->SetLocalRotation(groundLocalRotation * Quaternion::AngleAxis(pitch, Vector3::Right()));
}

void TrafficCarVisualGrounder::ResetVisuals() {
    for (int i = 0; i < 4; ++i) {
        Transform& wheel = *Corners()[i]->wheel;
        wheel.SetLocalPosition(Lerp(wheel.LocalPosition(), defaultWheelPositions[i], GetDampedT(wheelPositionSmooth)));
    }
    bodyRoot->SetLocalPosition(Lerp(bodyRoot->LocalPosition(), defaultBodyPosition, GetDampedT(bodyPositionSmooth)));
    TiltTowards(defaultBodyRotation);
}

// The share of the way to go in this step, the same in sum for many short steps as for one long
// one: at 20/s, 0.05 s gives 1 - e^-1, or 0.63. A rate of 0 stands still.
float TrafficCarVisualGrounder::GetDampedT(float rate) const { return 1 - std::exp(-std::max(rate, 0.f) * tickDeltaTime); }
