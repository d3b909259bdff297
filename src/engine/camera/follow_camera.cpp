/*
 * Trails a target with separately smoothed turn, slope and height, and derives distance,
 * look-ahead and field of view from its smoothed speed. LateUpdate measures the motion since the
 * last frame, lets each value lag after it and ends in Place, which makes a pose of them. A first
 * frame, a Snap or a jump takes over the target's values without lag.
 */
#include "engine/camera/follow_camera.h"

#include "engine/camera/damping.h"
#include "engine/render/camera.h"
#include "engine/time/clock.h"

DESCRIBE(FollowCamera) {
    Order(1000);  // when everything has moved
    FIELD(target).MayBeEmpty();
    FIELD(distance);
    FIELD(height);
    FIELD(lookHeight);
    FIELD(lookAhead);
    FIELD(turnTime);
    FIELD(slopeTime);
    FIELD(bumpTime);
    FIELD(driftShare);
    FIELD(fullSpeed);
    FIELD(fallBack);
    FIELD(fieldOfView);
    FIELD(fastFieldOfView);
}

namespace {

constexpr float kJump = 15;         // m further than it can have driven
constexpr float kSpeedTime = 0.25f, kSlowSpeedTime = 0.7f;

}  // namespace

FollowCamera::Aim FollowCamera::FindAim(Vector3 motion) const {
    Vector3 forward = target->Forward();
    Aim aim{target->Position(), YawOf(forward), std::asin(Clamp(forward.y, -1.f, 1.f)) * kToDegrees};
    // A car that slides is shown from where it comes, not while it stands or rolls backwards.
    float along = Dot(motion, forward);
    // Drift counts from 3 m/s forward and fully from 13: a slide of 40 degrees at 8 m/s, with a
    // share of 0.5, gives 10.
    float drift = DeltaAngle(aim.yaw, YawOf(motion)) * driftShare * Clamp01((along - 3) / 10);
    aim.yaw += Clamp(drift, -30.f, 30.f);
    return aim;
}

void FollowCamera::Snap() { placed = false; }

void FollowCamera::LateUpdate() {
    if (!target) return;
    float seconds = Time::Delta();
    Vector3 moved = target->Position() - last.position;
    // At 50 m/s and a frame of 0.02 s, a move beyond 17 m counts as a jump, so that it is not read
    // as a huge speed.
    if (!placed || moved.Length() > kJump + velocity.Length() * seconds * 2) {
        velocity = {};
        speed = slowSpeed = 0;
        last = FindAim({});
        yaw = last.yaw, slope = last.slope, altitude = last.position.y;
        placed = true;
        return Place();
    }
    // A frame without time would divide by zero; last is kept, so its motion counts in the next
    // one.
    if (seconds > 0) {
        Vector3 measured = moved / seconds;
        float before = speed;
        velocity = Follow(velocity, measured, measured, kSpeedTime, seconds);
        speed = velocity.Length();
        slowSpeed = Follow(slowSpeed, before, speed, kSlowSpeedTime, seconds);
        Aim now = FindAim(velocity);
        now.yaw = last.yaw + DeltaAngle(last.yaw, now.yaw);  // without a jump from 180 to -180
        yaw = Follow(yaw, last.yaw, now.yaw, turnTime, seconds);
        slope = Follow(slope, last.slope, now.slope, slopeTime, seconds);
        altitude = Follow(altitude, last.position.y, now.position.y, bumpTime, seconds);
        last = now;
    }
    Place();
}

void FollowCamera::Place() {
    float fast = Clamp01(speed / fullSpeed);
    Vector3 at{last.position.x, altitude, last.position.z};
    Quaternion behind = Quaternion::Euler(-slope, yaw, 0);
    // While the target gains speed slowSpeed trails behind: a gap of 5 m/s adds 0.3 m, and braking
    // brings the camera closer likewise.
    float back = distance + fallBack * fast + Clamp((speed - slowSpeed) * 0.06f, -0.6f, 0.6f);
    Vector3 eye = at + behind * Vector3{0, 0, -back} + Vector3::Up() * height;
    // The focus uses the newest yaw, not the lagging one, so the view turns into a bend before the
    // camera has swung round.
    Vector3 focus = at + Vector3::Up() * lookHeight + Quaternion::Euler(-slope, last.yaw, 0) * Vector3{0, 0, 1 + (lookAhead - 1) * fast};
    transform->SetPose(eye, Quaternion::LookRotation(focus - eye));
    if (Ref<Camera> camera = Get<Camera>()) camera->fieldOfView = Lerp(fieldOfView, fastFieldOfView, fast);
}
