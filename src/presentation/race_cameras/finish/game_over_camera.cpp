#include "presentation/race_cameras/finish/game_over_camera.h"

#include "career/active_race/active_race_variables_holder.h"
#include "engine/assets/content.h"
#include "engine/camera/manager_camera.h"
#include "engine/camera/parts/camera_noise.h"
#include "engine/camera/parts/rotation_composer.h"
#include "engine/camera/parts/tracked_dolly.h"
#include "engine/physics/physics.h"
#include "engine/tween/shorthands.h"
#include "foundation/events/hubs.h"
#include "foundation/time/time_manager.h"
#include "presentation/car_references.h"
#include "presentation/race_cameras/rig/cam_rig_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/car_check_point_controller.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(CamRigGameOverFinishLine) {
    FIELD(camRigStateDrivenCamera);
    FIELD(gameoverCamRigVirtualCamera);
    FIELD(layerMaskForLastCarPositionCam);
    FIELD(gameOverVirtualCameraDrift);
    FIELD(camRigSmoothPath);
    FIELD(minDistanceFromCar);
    FIELD(maxDistanceFromCar);
    FIELD(changingPathPositionDuration);
    FIELD(changingPathPositionEase);
    FIELD(speedAndTimeScaleCurve);
    FIELD(slowMotionStartDuration);
    FIELD(slowMotionStartEase);
    FIELD(photoFinishPatience);
}

DESCRIBE(GameOverBlurCameraSetter) { FIELD(fov); }

namespace {

constexpr float kShotHeight = 5;            // m above the road, from where the camera sinks ...
constexpr float kShotSink = 4;              // ... by so much ...
constexpr float kShotSinkTime = 1;          // ... in so many seconds
constexpr float kShotReach = 40;            // m ahead of a car that has not finished, at most
constexpr float kShotNearest = 12;          // and at least
constexpr float kShotGap = 3;               // m before what is in the way
constexpr float kPhotoFinishMinSpeed = 50;  // km/h

ReferenceManager_RacingSystem& RaceScene() { return *ReferenceManager_RacingSystem::Instance(); }
Ref<Transform> PlayersCar() { return ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform(); }
void TellCameraIsDone() { RaceHub::GameOverCameraIsDone(); }

// From eight checkpoints ahead of the car back to the one behind it.
List<Vector3> RoadTowards(const Transform& car) {
    const int next =
        car.Get<CarReferenceHolderOnCarPrefab>()->checkPointTriggerCollider->Get<CarCheckPointController>()->nextCheckPointIndex;
    const CheckPointColliders& checkpoints = RaceScene().standardCheckPointColliders->CheckPointColliders;
    List<Vector3> points;
    for (int index = next + 8; index >= next - 1; --index)
        points.push_back(checkpoints.GetCheckPointTransformByIndexWithLoop(index)->Position());
    return points;
}

// The checkpoint that is about a shot's reach away; behind the car only where there is none ahead.
Vector3 RoadFurtherOn(const Transform& car) {
    const auto unfitness = [&](const Ref<Transform>& checkpoint) {
        const Vector3 way = checkpoint->Position() - car.Position();
        return std::abs(way.Length() - (kShotReach - kShotGap)) + (Dot(way, checkpoint->Forward()) < 0 ? kShotReach : 0);
    };
    const CheckPointColliders& checkpoints = RaceScene().standardCheckPointColliders->CheckPointColliders;
    return std::ranges::min(checkpoints.colliderTransformList, {}, unfitness)->Position();
}

}  // namespace

// --- life ---

void CamRigGameOverFinishLine::FirstInit() {
    Transform& camera = *gameoverCamRigVirtualCamera->transform;
    if (RayHit road; Physics::Raycast({camera.Position(), -Vector3::Up()}, road, 100, LayerMask({"Road"})))
        camera.SetPosition(road.point + Vector3::Up() * kShotHeight);
    camRigStateDrivenCamera->lookAt = PlayersCar();
    subscriptions.Add(RaceHub::OnPhotoFinishAreaEnter, Bind<&CamRigGameOverFinishLine::OnPhotoFinishAreaEnter>(this));
}

void CamRigGameOverFinishLine::Awake() { EnableSceneObject(false); }

void CamRigGameOverFinishLine::OnDisable() {
    subscriptions.Clear();
    StopPhotoFinishSlowMotion();
    if (std::exchange(isPhotoFinishActive, false)) TimeManager::SetPlaySpeed(1);
}

void CamRigGameOverFinishLine::EnableSceneObject(bool on) {
    camRigStateDrivenCamera->object->SetActive(on);
    if (on) RaceScene().camRigManager->DisableActiveRacingCamRig();
}

// --- a close finish ---

void CamRigGameOverFinishLine::OnPhotoFinishAreaEnter() {
    const float speed = RaceScene().playerActiveCarDravikValuesHolder->speed->Value;
    if (speed < kPhotoFinishMinSpeed || isGameOver) return;
    EnableSceneObject(true);
    isPhotoFinishActive = true;
    camRigStateDrivenCamera->Play("Photo Finish");
    startSlowMotionTween = TweenTo<float>(&TimeManager::PlaySpeed, &TimeManager::SetPlaySpeed, speedAndTimeScaleCurve.At(speed),
                                          slowMotionStartDuration / speed);
    startSlowMotionTween->SetEase(slowMotionStartEase)->SetUnscaled();
    StartRoutine(GiveUpPhotoFinish());
}

// He may have crashed on the last metres.
Routine CamRigGameOverFinishLine::GiveUpPhotoFinish() {
    co_await Seconds(photoFinishPatience);
    if (isGameOver) co_return;
    isPhotoFinishActive = false;
    TimeManager::SetPlaySpeed(1);
    EnableSceneObject(false);
    RaceScene().camRigManager->EnableActiveRacingCamRig();
}

void CamRigGameOverFinishLine::StopPhotoFinishSlowMotion() {
    if (startSlowMotionTween) startSlowMotionTween->Kill();
}

// --- the last shot ---

void CamRigGameOverFinishLine::StartGameOverCam() {
    isGameOver = true;
    StopPhotoFinishSlowMotion();
    EnableSceneObject(true);
    switch (ActiveRaceVariablesHolder_SO::Instance()->GameOverCameraType) {
        case GameOverCamType::FINISH_LINE: return StartFinishLineShot();
        case GameOverCamType::DOLLY: return StartDollyShot();
        case GameOverCamType::LAST_CAR_POSITION: PlaceAheadOf(*PlayersCar()); return MoveGameOverCamera();
    }
    throw std::out_of_range("GameOverCameraType");
}

void CamRigGameOverFinishLine::StartFinishLineShot() {
    if (const Ref<RotationComposer> aim = gameoverCamRigVirtualCamera->Get<RotationComposer>(); aim && isPhotoFinishActive) {
        aim->lookaheadTime = aim->lookaheadSmoothing = 0;
        aim->damping = {};
    }
    MoveGameOverCamera();
}

void CamRigGameOverFinishLine::PlaceAheadOf(const Transform& car) {
    const Vector3 place = RoadBeforeNoseOf(car).value_or(RoadFurtherOn(car));
    gameoverCamRigVirtualCamera->transform->SetPosition(place + Vector3::Up() * kShotHeight);
    gameoverCamRigVirtualCamera->transform->LookAt(car.Position());
}

// None for a car that stands with its nose at a barrier, or points over one.
std::optional<Vector3> CamRigGameOverFinishLine::RoadBeforeNoseOf(const Transform& car) const {
    constexpr float kEyeHeight = 0.5f;  // m: the car's origin lies on the road itself
    constexpr float kRoom = 0.4f;       // m around the camera
    const Ray ahead{car.Position() + Vector3::Up() * kEyeHeight, car.Forward()};
    RayHit hit;
    const float free = Physics::Raycast(ahead, hit, kShotReach, layerMaskForLastCarPositionCam) ? hit.distance : kShotReach;
    const Ray down{ahead.At(free - kShotGap), -Vector3::Up()};
    if (free - kShotGap < kShotNearest || !Physics::Raycast(down, hit, kShotReach, layerMaskForLastCarPositionCam)) return {};

    const Vector3 road = hit.point, eye = road + Vector3::Up() * (kShotHeight - kShotSink), back = ahead.origin - eye;
    std::array<Ref<Collider>, 1> touched;
    const bool isHidden = Physics::OverlapSphere(eye, kRoom, touched, layerMaskForLastCarPositionCam) > 0 ||
                          Physics::Raycast({eye, back.Normalized()}, hit, back.Length(), layerMaskForLastCarPositionCam);
    return isHidden ? std::nullopt : std::optional(road);
}

void CamRigGameOverFinishLine::MoveGameOverCamera() {
    camRigStateDrivenCamera->Play("Game Over");
    Transform* camera = gameoverCamRigVirtualCamera->transform;
    TweenPosition(camera, camera->Position() - Vector3::Up() * kShotSink, kShotSinkTime)->SetLate()->Then(&TellCameraIsDone);
}

void CamRigGameOverFinishLine::StartDollyShot() {
    constexpr float kCalmTime = 1.5f;  // s until it no longer shakes
    const Ref<Transform> car = PlayersCar();
    camRigStateDrivenCamera->lookAt = car;
    camRigSmoothPath->transform->SetPose({}, {});
    camRigSmoothPath->waypoints = RoadTowards(*car);
    const auto [start, end] = EvaluatePathPositionsByCar(*camRigSmoothPath, car->Position());
    camRigStateDrivenCamera->Play("Game Over Drift");

    const Ref<TrackedDolly> dolly = gameOverVirtualCameraDrift->Get<TrackedDolly>();
    const Ref<CameraNoise> noise = gameOverVirtualCameraDrift->Get<CameraNoise>();
    dolly->pathPosition = start;
    Tween* glide = TweenValue(start, end, changingPathPositionDuration, [dolly](float at) { dolly->pathPosition = at; })
                       ->SetEase(changingPathPositionEase)
                       ->BindTo(dolly);
    Tween* calm = TweenValue(noise->frequencyGain, 0.f, kCalmTime, [noise](float gain) { noise->frequencyGain = gain; })
                      ->SetEase(Ease::InOutQuad)
                      ->BindTo(noise);
    (changingPathPositionDuration > kCalmTime ? glide : calm)->Then(&TellCameraIsDone);
}

std::pair<float, float> CamRigGameOverFinishLine::EvaluatePathPositionsByCar(const SmoothPath& path, Vector3 car) const {
    constexpr int kStepsPerPoint = 5;
    const auto firstWithin = [&](float distance) {
        for (int step = 0; step < path.waypoints.Count() * kStepsPerPoint; ++step)
            if (const float place = static_cast<float>(step) / kStepsPerPoint; Distance(path.PositionAt(place), car) <= distance)
                return place;
        return -1.f;
    };
    return {firstWithin(maxDistanceFromCar), firstWithin(minDistanceFromCar)};
}
