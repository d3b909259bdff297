// How the simulation camera follows its car in each of its views.
#include "engine/assets/content.h"
#include "engine/math/noise.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/cameras/nearest_hit.h"
#include "vehicle/damage_fx/cameras/simulation_camera.h"
#include "vehicle/damage_fx/cameras/trackside_cameras.h"
#include "vehicle/extras/trailer.h"

namespace {

constexpr float kWidestViewAt = 260;  // km/h
constexpr float kCameraRadius = 0.2f;

Vector3 LocalVelocity(Torvex_CarController& car) { return car.transform->DirectionToLocal(car.Rigid()->Velocity()); }

void ShakeWithSpeed(Transform& rig, float speed) {
    const float amount = Clamp01(speed / kWidestViewAt) * 0.1f, at = 3 * static_cast<float>(Time::Now());
    rig.Translate(Vector3{Noise(at, 0) - 0.5f, Noise(0, at) - 0.5f, 0} * amount);
    rig.Rotate({0, 0, 2 * amount * (2 * Noise(at, at) - 1)});
}

}  // namespace

// Runs the current view's own step. A case that changes cameraMode takes effect with the next
// call, since the switch has already chosen.
void Torvex_Camera::Follow(Torvex_CarController& car) {
    const bool chases = cameraMode == CameraMode::TPS || cameraMode == CameraMode::TRUCKTRAILER;
    // Has to come before the views below, which read the orbit. It uses the yawLag they left
    // behind in the frame before.
    if (chases && useOrbitInTPSCameraMode) StepOrbit(car.absoluteSpeed(), yawLag);
    switch (cameraMode) {
        case CameraMode::TPS:
            if (tPSMode == TPSMode::TPS1) FollowAngles(car);
            else FollowCourse(car, Heading(car, true), GetPlayerPosition());
            if (const auto trailer = car.ConnectedTrailer(); trailer && trailer->IsObjectActive())
                cameraMode = CameraMode::TRUCKTRAILER;
            break;
        case CameraMode::FPS: FollowHood(car); break;
        case CameraMode::WHEEL:
            // A wheel view with something between it and the player's position gives way to the
            // one from behind.
            if (IsOccluded()) cameraMode = CameraMode::TPS;
            break;
        case CameraMode::FIXED: FollowFixed(); break;
        case CameraMode::CINEMATIC: FollowCinematic(); break;
        case CameraMode::TOP: FollowTop(car); break;
        case CameraMode::TRUCKTRAILER: FollowTrailer(car); break;
        case CameraMode::CRASH: break;  // the crash camera carries the rig
    }
}

// --- from behind ---

void Torvex_Camera::FollowAngles(Torvex_CarController& car) {
    direction = TPSAutoReverse ? car.direction : 1;
    Vector3 wanted = GetPlayerRotation().EulerAngles();
    // Seen from the other end, the heading turns by half a circle and an uphill slope becomes a
    // downhill one, hence the negated pitch.
    if (lookBackNow || direction < 0) wanted = {-wanted.x, wanted.y + 180, wanted.z};
    // Taken before the orbit is mixed in, because yawLag must count from straight behind.
    const float behind = wanted.y;
    const bool orbits = useOrbitInTPSCameraMode && IsOrbiting();
    if (orbits) wanted = Orbited(wanted);

    const float smoothTime = TPSFreeFall && !car.IsGrounded() ? -10 : 1 - TPSRotationDamping;
    // An orbited yaw is already smoothed by CameraOrbit, so it gets a short time here and follows
    // the hand closely.
    const Vector3 smoothTimes = {smoothTime, orbits && orbitX != 0 ? 0.025f : smoothTime, smoothTime};
    Vector3 angles = TPSLastRotation.EulerAngles();
    // Each axis keeps its own velocity between frames, and SmoothDampAngle takes the short way
    // round past 360 degrees.
    for (int axis = 0; axis < 3; ++axis)
        angles[axis] =
            SmoothDampAngle(angles[axis], wanted[axis], angleVelocity[axis], smoothTimes[axis], INFINITY, Time::Delta());
    TPSLastRotation = Quaternion::Euler(angles);
    yawLag = DeltaAngle(behind, angles.y);

    const float slide = Clamp(LocalVelocity(car).x, -1, 1);
    // Squares the slide but keeps its sign: 0.5 m/s sideways tilts a quarter as much as 1 m/s,
    // beyond which the tilt grows no more.
    TPSTiltAngle = TPSTiltMultiplier * TPSTiltMaximum * slide * std::abs(slide) / 250;
    PlaceBehind(car, GetPlayerPosition() + GetPlayerRotation() * TPSOffset, -10);
}

// Where the camera is to look. The faster a car slides, the more it looks where the car goes.
Vector3 Torvex_Camera::Heading(Torvex_CarController& car, bool alongVelocity) {
    direction = TPSAutoReverse ? car.direction : 1;
    Vector3 heading = car.transform->Forward() * static_cast<float>(direction);
    if (alongVelocity && car.IsGrounded())
        heading += car.transform->DirectionToWorld(LocalVelocity(car).Flat()) * Clamp01(car.absoluteSpeed() / 100);
    return lookBackNow ? -heading : heading;
}

// Eases the view towards a heading, and places it behind a point that need not be the car:
// FollowTrailer passes one between car and trailer.
void Torvex_Camera::FollowCourse(Torvex_CarController& car, Vector3 heading, Vector3 followed) {
    const float seconds = Time::Delta();
    const Vector3 now = TPSLastRotation.EulerAngles(), ahead = Quaternion::LookRotation(heading).EulerAngles();
    // An unlocked pitch or yaw stays as it is, while an unlocked roll goes back to level.
    const Vector3 wanted = {TPSLockX ? ahead.x : now.x, TPSLockY ? ahead.y : now.y,
                            TPSLockZ ? GetPlayerRotation().EulerAngles().z : 0};
    // In the first second a car that has not yet touched the ground does not count as falling.
    const bool falls = TPSFreeFall && Time::Now() >= 1 && !car.IsGrounded();
    if (useOrbitInTPSCameraMode && IsOrbiting()) {
        // The orbit counts from the car also where the yaw is left free, or it would be added again in every frame.
        TPSLastRotation = Quaternion::Euler(Orbited({wanted.x, ahead.y, wanted.z}));
    } else if (!falls) {
        // Skipped in a fall, so the view keeps its direction while the car tumbles.
        TPSLastRotation = Slerp(TPSLastRotation, Quaternion::Euler(wanted), TPSRotationDamping * 5 * seconds);
    }
    yawLag = DeltaAngle(ahead.y, TPSLastRotation.EulerAngles().y);

    _TPSOffset = Lerp(_TPSOffset, TPSOffset, seconds * 5);
    // In a fall the offset shrinks, since it is turned with the car and would swing the camera
    // about.
    if (falls) _TPSOffset = Lerp(_TPSOffset, {}, seconds * 10);
    TPSTiltAngle = TPSTiltMultiplier * TPSTiltMaximum * Clamp(LocalVelocity(car).x, -10, 10) * 0.04f;
    PlaceBehind(car, followed + GetPlayerRotation() * _TPSOffset, -6);
}

// Position, occlusion, rotation and shake build on one another in this order: IsOccluded measures
// from the position just set, and the shake must come last or it would be overwritten.
void Torvex_Camera::PlaceBehind(Torvex_CarController& car, Vector3 followed, float swayPitch) {
    const Vector3 sway = TPSDynamic ? acceleration_Smoothed : Vector3();
    // zoomScroll is 0 or less, so it shortens the distance: 6 m with a zoom of -2 leaves 4 m.
    const Vector3 back = TPSLastRotation * Vector3::Forward() * (TPSDistance + zoomScroll);
    transform->SetPosition(followed - back + Vector3::Up() * TPSHeight - GetPlayerRotation() * (sway * 2));
    if (IsOccluded()) transform->SetPosition(occluded);
    transform->SetRotation(TPSLastRotation * Quaternion::Euler(TPSPitch + sway.z * swayPitch, 0, TPSYaw + TPSTiltAngle));
    if (TPSShake) ShakeWithSpeed(*transform, car.absoluteSpeed());
    // Half the widening is reached at 130 km/h.
    targetFieldOfView = Lerp(TPSMinimumFOV, TPSMaximumFOV, car.absoluteSpeed() / kWidestViewAt);
}

// Looks along the car without regard to its velocity, and follows the middle between the player's
// position and the trailer's centre. Once the trailer is gone the target is set anew and the
// normal view returns.
void Torvex_Camera::FollowTrailer(Torvex_CarController& car) {
    if (const Ref<Torvex_TrailerController> trailer = car.ConnectedTrailer())
        return FollowCourse(car, Heading(car, false), (GetPlayerPosition() + trailer->CenterPosition()) / 2);
    SetTarget(&car);
    cameraMode = CameraMode::TPS;
}

// --- the other views ---

void Torvex_Camera::FollowHood(Torvex_CarController& car) {
    // The hood view is turned straight from the car's rotation and does not trail it, so there is
    // no lag to begin from.
    if (useOrbitInHoodCameraMode) StepOrbit(car.absoluteSpeed(), 0);
    const Quaternion turned = useOrbitInHoodCameraMode ? Quaternion::Euler(orbitY_Smoothed, orbitX_Smoothed, 0) : Quaternion();
    transform->SetRotation(GetPlayerRotation() * turned);
}

void Torvex_Camera::FollowFixed() {
    Transform& fixed = *FixedCamera()->transform;
    // Let go of its parent, the fixed camera no longer moves along with it.
    fixed.SetParent(nullptr);
    // While the mode has just changed, the rig may not be in place yet, and a ray to it would say
    // nothing about this view.
    if (cameraMode == lastCameraMode && IsOccluded()) fixed.SetPosition(occluded);
}

void Torvex_Camera::FollowCinematic() {
    CinematicCamera()->transform->SetParent(nullptr);
    targetFieldOfView = CinematicCamera()->targetFOV;
    if (IsOccluded()) cameraMode = CameraMode::TPS;
}

void Torvex_Camera::FollowTop(Torvex_CarController& car) {
    const float seconds = Time::Delta(), pace = Clamp01(car.absoluteSpeed() / 100);
    topCameraDistanceOffset = maximumZDistanceOffset * pace;
    targetFieldOfView = Lerp(minimumOrtSize, maximumOrtSize, pace);
    actualCamera->orthographic = useOrthoForTopCamera;
    // The field of view worked out above serves as the orthographic size too, approached
    // gradually.
    actualCamera->orthographicSize = Lerp(actualCamera->orthographicSize, targetFieldOfView, seconds * 3);
    targetPosition = GetPlayerPosition() + car.transform->Forward() * topCameraDistanceOffset;
    transform->SetPose(Lerp(transform->Position(), targetPosition, seconds * 15),
                       Slerp(transform->Rotation(), Quaternion::Euler(topCameraAngle), seconds * 15));
    // The rig itself sits at the target point. The height comes from the pivot, drawn back along
    // the rig's tilted axis, and MovePivot adds its swings to this rest position.
    pivotBaseLocalPosition = {0, 0, -topCameraDistance};
}

// --- things in the way ---

bool Torvex_Camera::IsOccluded() {
    if (useOcclusion) occluded = OccludeRay(GetPlayerPosition());
    // The zero vector stands for a free view, as OccludeRay returns it when nothing is hit.
    return occluded != Vector3();
}

Vector3 Torvex_Camera::OccludeRay(Vector3 from) {
    const Vector3 way = transform->Position() - from;
    // So short a way has no usable direction to cast along.
    if (way.Length() < 0.01f) return {};
    const Torvex_Settings& settings = *TorvexSettings();
    // Built at the first use and then kept, so later changes to the layers in the settings are not
    // seen here.
    if (!passedLayers)
        passedLayers = LayerMask({settings.TorvexLayer, settings.TorvexPropLayer, settings.TorvexDetachablePartLayer});

    std::array<RayHit, 16> hits;
    const int count =
        Physics::SphereCastAll({from, way.Normalized()}, kCameraRadius, hits, way.Length(), occlusionLayerMask & ~*passedLayers);
    const RayHit* nearest =
        NearestHitBesides(*cameraTarget.playerVehicle->transform, std::span(hits).first(static_cast<size_t>(count)));
    // The hit point is moved off the surface by the sphere's radius, which keeps the camera from
    // sitting in the wall.
    return nearest ? nearest->point + nearest->normal * kCameraRadius : Vector3();
}
