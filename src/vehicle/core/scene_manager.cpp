#include "vehicle/core/scene_manager.h"

#include "engine/core/log.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/routines/jobs.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/cameras/simulation_camera.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/rebinding.h"
#include "vehicle/effects/dashboard.h"
#include "vehicle/extras/trailer.h"

DESCRIBE(Torvex_SceneManager) {
    Order(-50);
    FIELD(registerLastVehicleAsPlayer);
    FIELD(disableUIWhenNoPlayerVehicle);
}

namespace {

// Nothing between the old place and the new one may be shown, and nothing may remain of the old motion.
void PutAtRest(RigidBody& body, Vector3 position, Quaternion rotation) {
    const Interpolation interpolation = body.GetInterpolation();
    body.SetInterpolation(Interpolation::None);
    body.SetVelocity({});
    body.SetAngularVelocity({});
    body.SetPosition(position);
    body.SetRotation(rotation);
    body.SetVelocity({});
    body.SetAngularVelocity({});
    body.SetInterpolation(interpolation);
}

void PutAtRest(Torvex_CarController& car, Vector3 position, Quaternion rotation) {
    PutAtRest(*car.Rigid(), position, rotation);
    for (const Ref<Torvex_WheelCollider>& wheel : car.AllWheelColliders()) {
        if (!wheel || !wheel->WheelCollider()) continue;
        wheel->WheelCollider()->motorTorque = 0;
        wheel->WheelCollider()->SetRotationSpeed(0);  // or the car would leap away
    }
}

}  // namespace

// --- the player's car ---

void Torvex_SceneManager::RegisterPlayer(const Ref<Torvex_CarController>& car) {
    activePlayerVehicle = car;
    if (activePlayerCamera) activePlayerCamera->SetTarget(car);
}
void Torvex_SceneManager::RegisterPlayer(const Ref<Torvex_CarController>& car, bool isControllable) {
    RegisterPlayer(car);
    if (car) car->SetCanControl(isControllable);
}
void Torvex_SceneManager::RegisterPlayer(const Ref<Torvex_CarController>& car, bool isControllable, bool engineState) {
    RegisterPlayer(car, isControllable);
    if (car) car->SetEngine(engineState);
}

void Torvex_SceneManager::DeRegisterPlayer() {
    if (activePlayerVehicle) activePlayerVehicle->SetCanControl(false);
    activePlayerVehicle = nullptr;
    if (std::exchange(lastActivePlayerVehicle, nullptr)) {
        Torvex_Events::OnVehicleChanged();
        Torvex_Events::OnVehicleChangedToVehicle(nullptr);
    }
    if (activePlayerCamera) activePlayerCamera->RemoveTarget();
}

void Torvex_SceneManager::Update() {
    if (activePlayerVehicle && activePlayerVehicle != lastActivePlayerVehicle) {
        Torvex_Events::OnVehicleChanged();
        Torvex_Events::OnVehicleChangedToVehicle(activePlayerVehicle);
    }
    if (activePlayerVehicle) lastActivePlayerVehicle = activePlayerVehicle;
    if (disableUIWhenNoPlayerVehicle && activePlayerCanvas) CheckCanvas();
    if (const Ref<Camera> main = Camera::Main()) activeMainCamera = main;
}

// --- who is there ---

void Torvex_SceneManager::Torvex_Events_OnTorvexSpawned(const Ref<Torvex_CarController>& car) {
    Torvex_Events_OnTorvexAISpawned(car);
    if (registerLastVehicleAsPlayer && !car->neverAutoRegister) RegisterPlayer(car);
}
void Torvex_SceneManager::Torvex_Events_OnTorvexAISpawned(const Ref<Torvex_CarController>& car) {
    if (!allVehicles.Contains(car)) allVehicles.push_back(car);
}
void Torvex_SceneManager::Torvex_Events_OnTorvexPlayerDestroyed(const Ref<Torvex_CarController>& car) { allVehicles.Remove(car); }
void Torvex_SceneManager::Torvex_Events_OnTorvexAIDestroyed(const Ref<Torvex_CarController>& car) { allVehicles.Remove(car); }

void Torvex_SceneManager::Torvex_Events_OnTorvexCameraSpawned(const Ref<Torvex_Camera>& camera) {
    activePlayerCamera = camera;
    if (activePlayerVehicle) camera->SetTarget(activePlayerVehicle);
}
void Torvex_SceneManager::Torvex_Events_OnTorvexUISpawned(const Ref<Torvex_UIManager>& canvas) { activePlayerCanvas = canvas; }
void Torvex_SceneManager::Torvex_Events_OnTorvexUIDestroyed(const Ref<Torvex_UIManager>& canvas) {
    if (activePlayerCanvas == canvas) activePlayerCanvas = nullptr;
}

// --- for all cars ---

void Torvex_SceneManager::SetBehavior(int behaviorIndex) {
    TorvexSettings()->overrideBehavior = true;
    TorvexSettings()->behaviorSelectedIndex = behaviorIndex;
    Torvex_Events::OnBehaviorChanged();
}
void Torvex_SceneManager::ClearBehavior() {
    TorvexSettings()->overrideBehavior = false;
    Torvex_Events::OnBehaviorChanged();
}
void Torvex_SceneManager::SetMobileController(Torvex_Settings::MobileController mode) {
    TorvexSettings()->mobileController = mode;
}
void Torvex_SceneManager::ChangeCamera() {
    if (activePlayerCamera) activePlayerCamera->ChangeCamera();
}

// --- transport ---

void Torvex_SceneManager::Transport(Vector3 position, Quaternion rotation) { Transport(activePlayerVehicle, position, rotation); }

void Torvex_SceneManager::Transport(const Ref<Torvex_CarController>& car, Vector3 position, Quaternion rotation) {
    if (!car) return;
    const Vector3 oldPosition = car->transform->Position();
    const Quaternion back = car->transform->Rotation().Inverse();
    PutAtRest(*car, position, rotation);

    const Ref<Torvex_TrailerController> trailer = car->ConnectedTrailer();
    if (trailer && trailer->Rigid()) {
        const Vector3 offset = back * (trailer->transform->Position() - oldPosition);
        const Quaternion turned = back * trailer->transform->Rotation();
        PutAtRest(*trailer->Rigid(), position + rotation * offset, rotation * turned);
    }
    Physics::SyncTransforms();
}

void Torvex_SceneManager::Transport(const Ref<Torvex_CarController>& car, Vector3 position, Quaternion rotation,
                                    bool resetVelocity) {
    if (!car) return;
    if (resetVelocity) {
        PutAtRest(*car, position, rotation);
    } else {
        car->Rigid()->SetPosition(position);
        car->Rigid()->SetRotation(rotation);
    }
    Physics::SyncTransforms();
}

// --- life ---

void Torvex_SceneManager::Awake() {
    using Self = Torvex_SceneManager;
    Torvex_Events::OnTorvexSpawned += Bind<&Self::Torvex_Events_OnTorvexSpawned>(this);
    Torvex_Events::OnTorvexDestroyed += Bind<&Self::Torvex_Events_OnTorvexPlayerDestroyed>(this);
    Torvex_Events::OnTorvexAISpawned += Bind<&Self::Torvex_Events_OnTorvexAISpawned>(this);
    Torvex_Events::OnTorvexAIDestroyed += Bind<&Self::Torvex_Events_OnTorvexAIDestroyed>(this);
    Torvex_Events::OnTorvexCameraSpawned += Bind<&Self::Torvex_Events_OnTorvexCameraSpawned>(this);
    Torvex_Events::OnTorvexUISpawned += Bind<&Self::Torvex_Events_OnTorvexUISpawned>(this);
    Torvex_Events::OnTorvexUIDestroyed += Bind<&Self::Torvex_Events_OnTorvexUIDestroyed>(this);

    const Torvex_Settings& settings = *TorvexSettings();
    if (settings.useTelemetry && settings.TorvexTelemetry) Clone(settings.TorvexTelemetry, Vector3(), Quaternion());
    if (settings.overrideFixedTimeStep) Time::SetPhysicsDelta(settings.fixedTimeStep);
    if (settings.overrideFPS) Time::SetTargetFrameRate(settings.maxFPS);
    if (settings.autoSaveLoadInputRebind) Torvex_RebindSaveLoad::Load();
}

void Torvex_SceneManager::Start() {
    StartRoutine(ScanTerrains());
    StartRoutine(ProbeWorkers());
    StartRoutine(CheckCamera());
}

void Torvex_SceneManager::OnDisable() {
    if (TorvexSettings()->autoSaveLoadInputRebind) Torvex_RebindSaveLoad::Save();
}

void Torvex_SceneManager::OnDestroy() {
    using Self = Torvex_SceneManager;
    Torvex_Events::OnTorvexSpawned -= Bind<&Self::Torvex_Events_OnTorvexSpawned>(this);
    Torvex_Events::OnTorvexDestroyed -= Bind<&Self::Torvex_Events_OnTorvexPlayerDestroyed>(this);
    Torvex_Events::OnTorvexAISpawned -= Bind<&Self::Torvex_Events_OnTorvexAISpawned>(this);
    Torvex_Events::OnTorvexAIDestroyed -= Bind<&Self::Torvex_Events_OnTorvexAIDestroyed>(this);
    Torvex_Events::OnTorvexCameraSpawned -= Bind<&Self::Torvex_Events_OnTorvexCameraSpawned>(this);
    Torvex_Events::OnTorvexUISpawned -= Bind<&Self::Torvex_Events_OnTorvexUISpawned>(this);
    Torvex_Events::OnTorvexUIDestroyed -= Bind<&Self::Torvex_Events_OnTorvexUIDestroyed>(this);
}

Routine Torvex_SceneManager::ScanTerrains() {
    co_await PhysicsStep();
    allTerrains = Scenes::FindAll<Terrain>();
    co_await PhysicsStep();
    if (allTerrains.empty()) co_return;

    terrains.clear();
    for (size_t i = 0; i < allTerrains.size(); ++i) {
        const Ref<Terrain> terrain = allTerrains[i];
        if (!terrain) continue;
        const Ref<TerrainData> data = terrain->terrainData;
        if (!data) {
            LogError("Terrain data of the " + terrain->object->name + " is missing! Check the terrain data...");
            co_await NextFrame();
            continue;
        }
        const Ref<Collider> collider = terrain->Get<Collider>();
        const int cells = std::max(0, data->alphamapWidth) * std::max(0, data->alphamapHeight);
        terrains.push_back({terrain, data, collider ? collider->material : nullptr, data->alphamapWidth, data->alphamapHeight,
                            cells > 0 ? data->alphamap.Count() / cells : 0, data->alphamap});
    }
    terrainsInitialized = true;
}

// Some devices have no other cores to work on.
Routine Torvex_SceneManager::ProbeWorkers() {
    multithreadingSupported = asyncReceived = false;
    if (!TorvexSettings()->multithreading) co_return;
    InBackground([] {}).Then([self = Ref(this)](const Task<>& job) {
        if (self) self->asyncReceived = !job.HasFailed();
    });
    co_await Seconds(1);
    multithreadingSupported = asyncReceived;
    if (!multithreadingSupported)
        LogWarning("Multithreading is disabled on this platform, async can't be used with it. Regular methods will be used.");
}

Routine Torvex_SceneManager::CheckCamera() {
    co_await Seconds(0.5);
    if (activeMainCamera) activeMainCamera->postEffects = true;
}
