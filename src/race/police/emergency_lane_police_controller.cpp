/*
 * Brings police into a running race once the player has spent long enough on the hard shoulder.
 * InitAwake settles whether this race has them, OnEnableInit builds the chase and its waiting
 * cars, and OnRaceStarted finds the player and the lanes. From then on UpdateInit is in one of two
 * phases: TickHeat fills and drains the heat until TriggerPolice, after which TickPlacement feeds
 * cars into the race and the chase runs. The prewarm routine may have made, shown and parked the
 * cars beforehand; TriggerPolice makes those that are still lacking. Both use the same police list
 * and spawn point.
 */
#include "race/police/emergency_lane_police_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/addressed_load.h"
#include "foundation/scenes/race_load_steps.h"
#include "presentation/player_reflections/car_realtime_reflection.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_manager.h"
#include "race/objectives/objectives.h"
#include "race/police/late_police.h"
#include "race/police/police_chase.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(EmergencyLanePoliceController) {}

namespace {

// The column in which the cars are shown to the camera
constexpr int WarmPoseFrames = 3;
// Car i stands 14 + 8 * i m ahead, so three cars are at 14, 22 and 30 m.
constexpr float WarmPoseDistance = 14;    // m ahead of the player
constexpr float WarmPoseSpacing = 8;      // m
constexpr float WarmPoseSide = 2.5f;      // m, left and right in turn
constexpr float WarmCameraHeight = 2.5f;  // m

[[clang::no_destroy]] Ref<EmergencyLanePoliceController> activeLanePolice;

// The player's car, or else what looks at the scene.
Ref<Transform> WarmAnchor() {
    if (const Ref<Transform> player = ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform()) return player;
    const Ref<Camera> camera = Camera::Main();
    return camera ? camera->transform : nullptr;
}

}  // namespace

Ref<EmergencyLanePoliceController> EmergencyLanePoliceController::Active() { return activeLanePolice; }

bool EmergencyLanePoliceController::InitAwake(GameMode mode) {
    const RaceConstants_SO& constants = *RaceConstants_SO::Instance();
    settings = &constants.emergencyLanePolice;
    policeTemplate = settings->policeTemplate.As<EscapeFromPoliceObjective>();
    bool runs = constants.IsEmergencyLanePoliceEnabled(mode);
    // Later steps use the car and the template without testing them, so lacking either one
    // switches the feature off here.
    if (runs && (!settings->policeCar || !policeTemplate)) {
        LogError(
            "[EmergencyLanePoliceController] Race Constants SO > Emniyet Şeridi Polisi: polis aracı ya da Escape objective'i "
            "boş; özellik kapalı.");
        runs = false;
    }
    if (runs) HeatRate = settings->GetHeatRate(ActiveRaceVariablesHolder_SO::Instance()->Difficulty04());
    SetEnabled(runs);
    return runs;
}

void EmergencyLanePoliceController::OnEnableInit() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    activeLanePolice = this;
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&EmergencyLanePoliceController::OnRaceStarted>(this));
    subscriptions.Add(InGameHub::OnReleaseRaceWorld, Bind<&EmergencyLanePoliceController::ReleaseSpawnedPolice>(this));

    PoliceChaseSession session([difficulty = settings->policeDifficulty04] { return difficulty; }, false);
    chase = New<PoliceChase>(std::move(session), *transform, Bind<&GameModeManager::FailRaceByPolice>(scene.gameModeManager));
    preloadHandle = AddressedLoadWrapper::LoadAssetAsync<SceneObject>(settings->policeCar->carModelSO->assetReference);

    // Without AI values to copy there are no cars. The chase exists all the same, but its Tick
    // returns at once while no police are registered.
    if (scene.aiActiveCarDravikValuesHolderList.empty()) return;
    List<Ref<Object>> copies;  // they end with the cars that hold them
    for (int i = 0; i < settings->policeCount; ++i)
        police.push_back(New<LatePolice>(i, scene.aiActiveCarDravikValuesHolderList[0]->CreateRuntimeCopy(copies)));
    // Without the prewarm, the cars are first made in TriggerPolice, in the middle of the race.
    if (PrewarmBehindLoading) RaceLoadSteps::Register<&EmergencyLanePoliceController::PrewarmBehindLoadingScreen>(this);
}

void EmergencyLanePoliceController::OnDisableInit() {
    // This comes before the teardown because the end of the routine parks the cars at the spawn
    // point, and so needs both to exist.
    RaceLoadSteps::Unregister<&EmergencyLanePoliceController::PrewarmBehindLoadingScreen>(this);
    warmCamera->End();
    subscriptions.Clear();
    ReleaseSpawnedPolice();
    if (chase) std::exchange(chase, nullptr)->Dispose();
    if (preloadHandle) std::exchange(preloadHandle, nullptr)->Release();
    if (spawnPoint) Destroy(spawnPoint->object);
    // Another controller may have put itself here in its own OnEnableInit, and that entry must
    // stay.
    if (activeLanePolice == this) activeLanePolice = nullptr;
}

// Reached from the hub event and from OnDisableInit. The list is emptied before the cars are
// released, so a second call finds nothing to do.
void EmergencyLanePoliceController::ReleaseSpawnedPolice() {
    for (const Ref<LatePolice>& one : std::exchange(police, {})) one->Release();
}

// --- what the screen shows ---

float EmergencyLanePoliceController::SecondsToTrigger() const { return settings ? settings->secondsToTrigger : 0; }
float EmergencyLanePoliceController::HeatNormalized() const {
    return SecondsToTrigger() > 0 ? Clamp01(Heat / SecondsToTrigger()) : 0;
}
float EmergencyLanePoliceController::CaptureNormalized() const { return chase ? chase->session.CaptureNormalized() : 0; }

// Assumes the player stays in the lane: with 10 s to trigger, Heat 4 and HeatRate 1.5 it gives 6 /
// 1.5 = 4 s. A rate of zero or less never gets there, hence infinity.
float EmergencyLanePoliceController::SecondsUntilTrigger() const {
    return HeatRate > 0 ? std::max(0.f, SecondsToTrigger() - Heat) / HeatRate : std::numeric_limits<float>::infinity();
}

int EmergencyLanePoliceController::SpawnedPoliceCount() const {
    return static_cast<int>(std::ranges::count_if(police, [](const Ref<LatePolice>& one) { return static_cast<bool>(one->car); }));
}

int EmergencyLanePoliceController::PlacedPoliceCount() const {
    return static_cast<int>(std::ranges::count_if(police, [](const Ref<LatePolice>& one) { return one->placed; }));
}

// --- the race ---

void EmergencyLanePoliceController::OnRaceStarted() {
    player = ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform();
    playerBody = player ? player->GetInParents<RigidBody>() : nullptr;
    detector = EmergencyLaneDetector::CreateFromScene(settings->laneEdgeOffset, settings->maxEdgeOffset);
    // Without a detector TickHeat returns at once, so heat stays as it is and cannot call the
    // police.
    if (!detector)
        LogWarning(
            "[EmergencyLanePoliceController] LaneRoot bulunamadı ya da şerit okunamadı; emniyet şeridi tespit edilemiyor.");
}

// Does nothing until OnRaceStarted has found a player. The frame that triggers ends with TickHeat,
// so placement begins on the next one.
void EmergencyLanePoliceController::UpdateInit(float deltaTime) {
    if (!player || ReferenceManager_RacingSystem::Instance()->IsPlayerRaceOver()) return;
    if (!IsTriggered) return TickHeat(deltaTime);
    TickPlacement(deltaTime);
    chase->Tick(deltaTime);
}

void EmergencyLanePoliceController::TickHeat(float deltaTime) {
    if (!detector) return;
    detectionTimer -= deltaTime;
    // The lanes are tested once per interval, the first time at once since the timer starts at 0.
    // In between, the last answer stands and the heat still changes every frame.
    if (detectionTimer <= 0) {
        detectionTimer = settings->detectionInterval;
        IsInEmergencyLane = detector->IsInEmergencyLane(player->Position(), Heading());
    }
    if (IsInEmergencyLane) LastInEmergencyLaneTime = Time::Now();
    // With HeatRate 1.5 and a drain of 0.5, 4 s in the lane give 6, and 2 s off it bring that down
    // to 5. It never falls below 0.
    Heat = std::max(0.f, Heat + (IsInEmergencyLane ? HeatRate : -settings->drainPerSecond) * deltaTime);
    if (Heat >= settings->secondsToTrigger) TriggerPolice();
}

// To reverse along the shoulder is to be on it all the same.
Vector3 EmergencyLanePoliceController::Heading() const {
    const Vector3 velocity = playerBody ? playerBody->Velocity() : Vector3();
    if (velocity.Length() <= MinHeadingSpeed) return player->Forward();
    // The sign turns the velocity of a reversing car round: facing +z and rolling at -5 along z,
    // the dot product is negative and the heading becomes +5.
    return velocity * Sign(Dot(velocity, player->Forward()));
}

void EmergencyLanePoliceController::TriggerPolice() {
    // Detection ends for good here, which is why the flag for the lane is cleared below: nothing
    // would update it any more.
    detector.reset();
    IsTriggered = true;
    IsInEmergencyLane = false;
    chase->stinger.EnsureSource();
    if (!spawnPoint) EnsureSpawnPoint(player);
    // Cars that the prewarm has made ignore this call. The others load now, and TickPlacement
    // passes over them until they are there.
    for (const Ref<LatePolice>& one : police) one->Instantiate(settings->policeCar, *spawnPoint);
}

// One car a frame, for as long as they find room.
void EmergencyLanePoliceController::TickPlacement(float deltaTime) {
    placementTimer -= deltaTime;
    if (placementTimer > 0) return;
    // A pass that places nobody is repeated after 0.1 s. A success sets the timer back to 0, so
    // the next car gets its try on the following frame.
    placementTimer = PlacementRetryInterval;
    for (const Ref<LatePolice>& one : police) {
        if (one->placed || !one->car || !one->agent || !one->TryPlace(settings->GetSpawnDistance(one->index))) continue;
        // A car is registered only after it has been placed, so waiting cars count neither for the
        // capture nor for PoliceCount.
        chase->session.RegisterPolice(one->agent, one->car->transform, policeTemplate->GetPoliceBehaviorProfile(one->index));
        placementTimer = 0;
        return;
    }
}

// --- behind the loading screen ---

void EmergencyLanePoliceController::EnsureSpawnPoint(const Ref<Transform>& above) {
    if (!spawnPoint) spawnPoint = SceneObject::Make("Emergency Lane Police Spawn")->transform;
    spawnPoint->SetPose((above ? above->Position() : Vector3()) - Vector3::Up() * SpawnDepthBelowPlayer,
                        above ? above->Rotation() : Quaternion());
}

Routine EmergencyLanePoliceController::PrewarmBehindLoadingScreen() {
    // An existing spawn point means that TriggerPolice or an earlier run has already dealt with
    // the cars.
    if (spawnPoint || police.empty()) co_return;
    // Its destructor also runs when the coroutine is destroyed while waiting, so the camera is
    // given back and the cars are parked however the routine ends.
    struct AtAnyEnd {  // the loading screen may cut it short
        Ref<EmergencyLanePoliceController> controller;
        ~AtAnyEnd() {
            if (controller) controller->EndPrewarm();
        }
    } atAnyEnd{this};

    EnsureSpawnPoint(WarmAnchor());
    // Iterates over a copy, because ReleaseSpawnedPolice can empty the list while this waits for a
    // car to load.
    for (const Ref<LatePolice>& one : List<Ref<LatePolice>>(police)) {
        chase->session.PrepareProfile(policeTemplate->GetPoliceBehaviorProfile(one->index));
        one->Instantiate(settings->policeCar, *spawnPoint);
        while (!one->car) co_await NextFrame();
    }
    co_await NextFrame();

    const Ref<Transform> anchor = WarmAnchor();
    // Nothing to pose in front of; the cars are still parked by the guard above.
    if (!anchor) co_return;
    PoseForWarm(*anchor);
    for (int frame = 0; frame < WarmPoseFrames; ++frame) co_await NextFrame();
}

void EmergencyLanePoliceController::PoseForWarm(const Transform& anchor) {
    const Vector3 level = anchor.Forward().Flat().Normalized();
    // An anchor that looks straight up or down has no level direction, so the world's forward
    // takes its place.
    const Vector3 ahead = level == Vector3::Zero() ? Vector3::Forward() : level;
    const Vector3 right = Cross(Vector3::Up(), ahead);
    const auto inColumn = [&](float place) { return anchor.Position() + ahead * (WarmPoseDistance + WarmPoseSpacing * place); };

    // Even indices stand 2.5 m to the left and odd ones 2.5 m to the right, so that the cars in
    // front do not hide those behind.
    for (const Ref<LatePolice>& one : police)
        one->PoseForWarm(inColumn(static_cast<float>(one->index)) + right * (one->index % 2 == 1 ? WarmPoseSide : -WarmPoseSide),
                         Quaternion::LookRotation(ahead), chase->session.PerimeterDistance(),
                         chase->session.ShowPerimeterIndicator());
    if (const Ref<Camera> camera = Camera::Main()) {
        const Vector3 eye = anchor.Position() + Vector3::Up() * WarmCameraHeight;
        // The middle may fall between two cars: two of them give place 0.5, which is 18 m ahead,
        // and three give place 1, at 22 m.
        const Vector3 middle = inColumn(static_cast<float>(police.Count() - 1) / 2);
        warmCamera->Begin(camera, eye, Quaternion::LookRotation(middle - eye), WarmPoseFrames);
    }
    if (const auto reflection = anchor.GetInChildren<CarRealtimeReflection>()) reflection->RenderFullCube();
}

void EmergencyLanePoliceController::EndPrewarm() {
    warmCamera->End();
    // Park itself passes over cars that have not loaded or are already in the race, so this is fit
    // for a routine cut short at any point.
    for (const Ref<LatePolice>& one : police) one->Park(*spawnPoint);
}
