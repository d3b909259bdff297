#include "bench/autopilot/graphics_bench_auto_drive.h"

#include "bench/camera_motion_blur_bench.h"
#include "race/track/car_check_point_controller.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/spawning/traffic_controller.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/core/torvex.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/driving/input.h"
#include "vehicle_bridge/assists/lane_assist.h"
#include "vehicle_bridge/proxy/auto_gas_and_brake.h"

namespace {

constexpr double ResetSettleSeconds = 4;
constexpr float kStartCross = 4;       // m from the lane up to which the car may start where it stands
constexpr float BackJumpMeters = 500;  // further back: the player has restarted
constexpr float kForesight = 0.4f;     // s: it corrects for where the car drifts to, or it would swing from side to side
constexpr float kDrop = 0.5f;          // m above the road at which the car is put down

}  // namespace

Ref<GraphicsBenchAutoDrive> GraphicsBenchAutoDrive::Install(bool drive, float targetKmh, float meters, int passes,
                                                            const std::string& lane, float start, bool hold) {
    if (Instance) return Instance;
    const Ref<SceneObject> object = SceneObject::Make("GraphicsBenchAutoDrive");
    Scenes::KeepAcrossScenes(*object);
    Instance = object->Add<GraphicsBenchAutoDrive>();
    Instance->drive = drive;
    Instance->hold = hold && !drive;
    Instance->targetKmh = targetKmh;
    Instance->meters = meters;
    Instance->passes = std::max(passes, 1);
    Instance->laneName = lane;
    Instance->startD = start;
    Instance->inputs = New<Torvex_Inputs>();
    return Instance;
}

void GraphicsBenchAutoDrive::Uninstall() {
    if (Instance) DestroyNow(Instance->object);
}

void GraphicsBenchAutoDrive::SetOffset(float meters, float from, float to) {
    offset = {meters, from, to};
    BenchLog("AUTO offset m={0:0.00} from={1:0} to={2:0} ramp={3:0}", meters, from, to, LateralOffset::OffsetRampMeters);
}

float GraphicsBenchAutoDrive::StartDistance() const { return startD < 0 || PathLength() <= 0 ? -1 : path.Wrap(startD); }
std::string GraphicsBenchAutoDrive::Role() const { return !drive ? "manual" : Pass > 0 ? "auto" : "reset"; }

Vector3 GraphicsBenchAutoDrive::OffsetPoint(float distance) const {
    const Vector3 point = path.SamplePath(distance);
    const float beside = PathLength() > 0 ? offset.At(path.Wrap(distance)) : 0;
    return beside == 0 ? point : point + RightOf(path.Direction(distance - 2, distance + 2)) * beside;
}

void GraphicsBenchAutoDrive::Update() {
    if (Done) return;
    if (!car && !Bind()) {
        Status = "waiting car";
        return;
    }
    if (path.Points().empty()) return;
    FollowProgress();
    if (!found) return;
    if (Time::Now() >= settleUntil) ghost.StepBack();
    car->Inputs()->OverrideInputs(inputs);  // the car forgets it whenever control over it changes
    if (hold) return HoldInputs();
    if (autoGas) autoGas->isAutoGas = false;
    ghost.LookForNewTraffic();
    if (Pass == 0) Settle();
    else if (passTravelled >= meters) EndPass();
    else if (!Recover()) Drive();
}

// --- the car ---

bool GraphicsBenchAutoDrive::Bind() {
    const Ref<Torvex_SceneManager> manager = Scenes::FindFirst<Torvex_SceneManager>();
    if (!manager || !manager->activePlayerVehicle) return false;
    car = manager->activePlayerVehicle;
    autoGas = Scenes::FindFirst<PlayerVehicleAutoGasAndBrake>();
    laneAssist = car->GetInChildren<Torvex_RoadPathLaneAssist>(true);
    if (!laneAssist) laneAssist = car->GetInParents<Torvex_RoadPathLaneAssist>(true);
    ReadMaxSteer();

    const Ref<TrafficController> traffic = Scenes::FindFirst<TrafficController>();
    LanePick pick = PickLane(laneName, traffic ? std::optional(traffic->PlayerSideDirection()) : std::nullopt, *car->transform);
    path = std::move(pick.path);
    if (path.Points().empty()) {
        BenchLog("AUTO abort {0}", pick.info);
        return false;
    }

    const Vector3 position = car->transform->Position();
    index = path.Closest(position);
    const float spawnD = path.DistanceAt(position, index), spawnCross = FlatDistance(position, path.SamplePath(spawnD));
    const bool fixed = (drive || hold) && startD >= 0;
    Distance = fixed ? StartDistance() : spawnD;
    passTravelled = 0;
    startPosition = path.SamplePath(Distance) + Vector3::Up() * kDrop;
    startRotation = Quaternion::LookRotation(path.Direction(Distance, Distance + 10));
    Pass = 1;
    hitCounter = car->object->Add<CollisionCounter>();
    const float spawnKmh = car->speed;
    if (drive) ghost.Begin(*car->object);
    if (drive || hold) TakeInputs();
    if (hold) HoldInputs();
    if (hold || (drive && (fixed || spawnCross > kStartCross || pick.againstFlow)))
        Teleport(startPosition, startRotation, hold ? 0 : 1, true);

    const std::string start =
        Format("AUTO start drive={0} hold={1} kmh={2:0.0} meters={3:0.0} passes={4} {5} d0={6:0.0} start={7}", drive, hold,
               targetKmh, meters, passes, pick.info, Distance, fixed ? "fixed" : "spawn");
    const std::string carText =
        Format("spawnD={0:0.0} spawnCross={1:0.0} spawnKmh={2:0.0} car={3} maxSteer={4:0.0} laneAssist={5} autoGas={6}", spawnD,
               spawnCross, spawnKmh, car->object->name, maxSteer, bool(laneAssist), bool(autoGas));
    BenchLog("{0} {1} ghost={2} ghostedTraffic={3} defaultColliders={4}", start, carText, ghost.IsOn() ? "on" : "off",
             ghost.GhostedTraffic(), ghost.DefaultLayerColliders());
    return true;
}

void GraphicsBenchAutoDrive::ReadMaxSteer() {
    for (const Ref<Torvex_Axle>& axle : car->GetAllInChildren<Torvex_Axle>(true))
        if (axle->isSteer) {
            maxSteer = std::max(axle->maxSteerAngle, 1.f);
            return;
        }
}

void GraphicsBenchAutoDrive::TakeInputs() {
    Torvex_Input& input = *car->Inputs();
    found = {input.overrideExternalInputs, laneAssist && laneAssist->laneFollowEnabled};
    input.OverrideInputs(inputs);
    input.overrideExternalInputs = true;
    if (laneAssist) laneAssist->laneFollowEnabled = false;
}

void GraphicsBenchAutoDrive::HoldInputs() {
    if (autoGas) autoGas->isAutoGas = false;
    inputs->nosInput = inputs->steerInput = inputs->throttleInput = inputs->brakeInput = 0;
    inputs->handbrakeInput = 1;
}

void GraphicsBenchAutoDrive::ReleaseCar() {
    if (hitCounter) Destroy(hitCounter);
    ghost.End();
    if (car && found) {
        inputs->nosInput = inputs->steerInput = inputs->throttleInput = 0;
        inputs->handbrakeInput = 1;
        car->Inputs()->DisableOverrideInputs();
        car->Inputs()->overrideExternalInputs = found->overrideExternalInputs;
        if (laneAssist) laneAssist->laneFollowEnabled = found->laneFollowEnabled;
    }
    found.reset();
}

// --- passes ---

void GraphicsBenchAutoDrive::FollowProgress() {
    const Vector3 position = car->transform->Position();
    index = path.Closest(position, index);
    const float d = path.DistanceAt(position, index);
    const float step = path.Wrap(d - Distance + PathLength() / 2) - PathLength() / 2;
    if (!drive && step < -BackJumpMeters) {
        BenchLog("AUTO pass={0} (manual restart) d={1:0.0}", ++Pass, d);
    } else if (Pass > 0) {
        passTravelled += std::max(step, 0.f);
    }
    Distance = d;
    Status = Format("pass={0} d={1:0} run={2:0} kmh={3:0}", Pass, d, passTravelled, car->speed);
}

void GraphicsBenchAutoDrive::Teleport(Vector3 position, Quaternion rotation, int nextPass, bool fresh) {
    resumePass = nextPass;
    resumeFresh = fresh;
    Pass = 0;
    slowSince = -1;
    settleUntil = Time::Now() + ResetSettleSeconds;
    ghost.StepAside(*car->object);
    Torvex::Transport(car, position, rotation);
    // Or the game would take it for a car that has turned back.
    if (const auto progress = car->GetInChildren<CarCheckPointController>(true)) progress->FindFirstCheckPoint();
    index = path.Closest(position);
    Distance = path.DistanceAt(position, index);
}

void GraphicsBenchAutoDrive::Settle() {
    Steer(0);
    inputs->throttleInput = inputs->brakeInput = 0;
    inputs->handbrakeInput = 1;
    if (Time::Now() < settleUntil) return;
    Pass = resumePass;
    if (resumeFresh) {
        ReadMaxSteer();
        passTravelled = 0;
        troubles = {};
        if (hitCounter) hitCounter->Traffic = hitCounter->Other = 0;
    }
    BenchLog("AUTO pass={0} {1} d={2:0.0} maxSteer={3:0.0} kmh={4:0.0}", Pass, resumeFresh ? "start" : "resume", Distance,
             maxSteer, car->speed);
}

void GraphicsBenchAutoDrive::EndPass() {
    BenchLog("AUTO pass={0} end d={1:0.0} unstuck={2} jams={3} offPath={4} ghostPass={5} followFrames={6} {7}", Pass, Distance,
             troubles.unstuck, troubles.jams, troubles.offPath, troubles.ghostPasses, troubles.followFrames, TrafficText());
    if (Pass < passes) return Teleport(startPosition, startRotation, Pass + 1, true);
    Done = true;
    ReleaseCar();
}

// --- wheel and pedals ---

void GraphicsBenchAutoDrive::Drive() {
    const float lookAhead = std::max(car->speed / 3.6f, 1.f) * 0.6f + 8;
    Steer(lookAhead);
    float target = std::min(targetKmh, BendSpeed(BendAt(Distance + lookAhead)));
    blocked = false;
    if (Follow) target = FollowTarget(target);
    const DrivePedals pedals = PedalsFor(target, car->speed, blocked);
    inputs->throttleInput = pedals.throttle;
    inputs->brakeInput = pedals.brake;
    inputs->handbrakeInput = inputs->nosInput = 0;
}

void GraphicsBenchAutoDrive::Steer(float lookAhead) {
    const Vector3 aim = car->transform->ToLocal(OffsetPoint(Distance + std::max(lookAhead, 6.f)));
    Vector3 lane = car->transform->ToLocal(OffsetPoint(Distance));
    lane.x -= kForesight * Dot(car->Rigid()->Velocity(), RightOf(path.Direction(Distance - 2, Distance + 2)));
    inputs->steerInput = SteeringTowards(aim, lane, car->speed, maxSteer);
}

float GraphicsBenchAutoDrive::BendAt(float distance) const {
    const Vector3 before = path.SamplePath(distance) - path.SamplePath(distance - 15);
    const Vector3 after = path.SamplePath(distance + 30) - path.SamplePath(distance + 15);
    return Angle(before.Flat(), after.Flat());
}
