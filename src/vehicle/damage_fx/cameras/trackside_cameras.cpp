/*
 * Moves two camera mounts around the car that the scene's simulation camera follows; without such
 * a car they stay where they are. The fixed mount also writes its zoom straight into that camera's
 * targetFieldOfView, and looks for a new place once the car is beyond maxDistance. The cinematic
 * mount moves only itself, and takes its field of view from a component below it.
 */
#include "vehicle/damage_fx/cameras/trackside_cameras.h"

#include "engine/math/random.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/damage_fx/cameras/nearest_hit.h"
#include "vehicle/damage_fx/cameras/simulation_camera.h"

DESCRIBE(Torvex_FixedCamera) {
    FIELD(maxDistance);
    FIELD(minimumFOV);
    FIELD(maximumFOV);
}
DESCRIBE(Torvex_CinematicCamera) {
    FIELD(pivot).MayBeEmpty();
    FIELD(targetFOV);
}
DESCRIBE(Torvex_FOVForCinematicCamera) { FIELD(FOV); }

namespace {

// The scene's simulation camera while it has a car; otherwise null.
Torvex_Camera* CameraWithCar() {
    const Ref<Torvex_Camera>& camera = Torvex_SceneManager::Instance()->activePlayerCamera;
    return camera && camera->cameraTarget.playerVehicle ? camera.Get() : nullptr;
}

}  // namespace

void Torvex_FixedCamera::LateUpdate() {
    Torvex_Camera* camera = canTrackNow ? CameraWithCar() : nullptr;
    if (!camera) return;
    const Torvex_CarController& car = *camera->cameraTarget.playerVehicle;
    distance = Distance(transform->Position(), camera->GetPlayerPosition());
    const float widest = distance <= maxDistance / 10 ? 70 : maximumFOV;
    // Narrows as the car gets farther: with the defaults, 20 m gives 20 * 1.5 / 50 = 0.6, and so
    // 36 degrees. The narrow end is reached at two thirds of maxDistance.
    camera->targetFieldOfView = Lerp(widest, minimumFOV, distance * 1.5f / maxDistance);

    targetPosition = camera->GetPlayerPosition() + car.transform->Forward() * (car.speed * 0.025f);
    transform->Translate(car.transform->Forward() * (-car.speed / 50 * Time::Delta()));
    transform->LookAt(targetPosition);
    if (distance > maxDistance) ChangePosition();
}

void Torvex_FixedCamera::ChangePosition() {
    const Torvex_Camera* camera = CameraWithCar();
    if (!camera) return;
    const Transform& car = *camera->cameraTarget.playerVehicle->transform;
    const Ray ahead = {camera->GetPlayerPosition(), Quaternion::AngleAxis(Random::Range(-15.f, 15.f), car.Up()) * car.Forward()};
    std::array<RayHit, 16> hits;
    // Only the entries that the cast filled are searched; at most 16 fit.
    const auto count = static_cast<size_t>(Physics::RaycastAll(ahead, hits, maxDistance));
    const RayHit* wall = NearestHitBesides(car, std::span(hits).first(count));
    // With nothing in the way it stands at nine tenths of maxDistance, 45 m by default, and 2.5 to
    // 7.5 m higher.
    transform->SetPosition(wall ? wall->point : ahead.At(0.9f * maxDistance) + Vector3::Up() * Random::Range(2.5f, 7.5f));
    transform->LookAt(ahead.origin);
    if (wall) transform->Translate({0, 0, 3});
}

Transform& Torvex_CinematicCamera::Pivot() {
    if (!pivot) pivot = SceneObject::Make("Pivot", transform)->transform;
    return *pivot;
}

void Torvex_CinematicCamera::Update() {
    const Torvex_Camera* camera = CameraWithCar();
    if (!camera) return;
    Vector3 angles = transform->Rotation().EulerAngles();
    // Only the yaw follows the car. For a car with yaw 0 the mount settles at 180, looks along -z
    // and so stands 10 m away on the +z side, in front of the car.
    angles.y = camera->GetPlayerRotation().EulerAngles().y + 180;
    transform->SetRotation(Slerp(transform->Rotation(), Quaternion::Euler(angles), Time::Delta() * 3));
    targetPosition = camera->GetPlayerPosition();
    transform->SetPosition(targetPosition - transform->Forward() * 10);
}

void Torvex_FOVForCinematicCamera::Update() {
    if (cinematicCamera) cinematicCamera->targetFOV = FOV;
}
