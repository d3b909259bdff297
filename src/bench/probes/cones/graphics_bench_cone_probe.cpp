#include "bench/probes/cones/graphics_bench_cone_probe.h"

#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "engine/app/loop.h"
#include "engine/camera/camera_brain.h"
#include "engine/platform/counter.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/text/words.h"
#include "foundation/graphics/graphics_log.h"
#include "presentation/impacts/props/impact_prop.h"
#include "presentation/impacts/props/prop_impact_events.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "presentation/impacts/props/prop_impact_settings.h"
#include "presentation/race_cameras/feel/camera_dynamics.h"
#include "traffic/car/traffic_car.h"
#include "traffic/spawning/traffic_controller.h"
#include "vehicle/core/car_controller.h"

namespace {

constexpr const char* BodyStates[] = {"noBody", "kinematic", "sleeping", "awake"};
constexpr int kHitLines = 200;

[[clang::no_destroy]] Ref<GraphicsBenchConeProbe> coneProbe;

void BeginCones(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    if (config.Cone) GraphicsBenchConeProbe::Install(config, drive);
}
void EndCones(const std::string&) { GraphicsBenchConeProbe::LogSummary(); }
const GameplayProbe conesOfDrive(GameplayProbe::Cones, {.begin = BeginCones, .end = EndCones});

int64_t IgnoredSweeps() { return Counter::Read("Ignored Sweeps").value_or(0); }

List<Ref<Collider>> SolidColliders(const SceneObject& object) {
    List<Ref<Collider>> solid = object.GetAllInChildren<Collider>(true);
    std::erase_if(solid, [](const Ref<Collider>& collider) { return collider->IsTrigger(); });
    return solid;
}

std::string BrainUpdate() {
    const Ref<Camera> camera = Camera::Main();
    const Ref<CameraBrain> brain = camera ? camera->Get<CameraBrain>() : nullptr;
    return !brain ? "na" : brain->manualUpdate ? "ManualUpdate" : "LateUpdate";
}

}  // namespace

void GraphicsBenchConeProbe::Install(const BenchConfig& config, const Ref<GraphicsBenchAutoDrive>& drive) {
    if (coneProbe || !drive) return;
    const Ref<SceneObject> object = SceneObject::Make("GraphicsBenchConeProbe");
    Scenes::KeepAcrossScenes(*object);
    coneProbe = object->Add<GraphicsBenchConeProbe>();
    coneProbe->config = config;
    coneProbe->drive = drive;
    coneProbe->files = CaptureFiles(config.Tag);
    coneProbe->arms = Split(config.ConeArms, "|");
    if (config.ConeTrace) coneProbe->OpenTrace();
    BenchLog(Culture::Device(),
             "CONE armed arms={0} shots={1} window=-{2:0}/+{3:0} radius={4:0} laneHalf={5:0.0} minProps={6} phases=na",
             config.ConeArms, config.ConeShots, config.ConeBefore, config.ConeAfter, config.ConeRadius, config.ConeLaneHalf,
             config.ConeMinProps);
    static const Loop::Part beforeDrawing(
        Phase::Cameras,
        [] {
            if (coneProbe) coneProbe->Sample();
        },
        INT_MAX);
}

void GraphicsBenchConeProbe::LogSummary() {
    if (!coneProbe) return;
    coneProbe->EndPass();
    for (const auto& [arm, all] : coneProbe->pooled) BenchLog("CONEJIT arm={0} passes={1} {2}", arm, all.Passes, all.Stats());
    DestroyNow(coneProbe->object);
}

void GraphicsBenchConeProbe::OnEnable() { PropImpactEvents::PropHit += Bind<&GraphicsBenchConeProbe::OnPropHit>(this); }
void GraphicsBenchConeProbe::OnDisable() { PropImpactEvents::PropHit -= Bind<&GraphicsBenchConeProbe::OnPropHit>(this); }
void GraphicsBenchConeProbe::OnDestroy() {
    arm.Undo();
    SetIgnore(false);
}

void GraphicsBenchConeProbe::Update() {
    if (!drive || !drive->Car() || drive->Pass < 1) return;
    if (!rowsReady) FindRows();
    if (drive->Pass == pass) return;
    EndPass();
    StartPass(drive->Pass);
}

// --- rows ---

void GraphicsBenchConeProbe::FindRows() {
    constexpr float kSampleEvery = 10;  // m
    rowsReady = true;
    car = drive->Car()->transform;
    body = drive->Car()->Get<RigidBody>();
    carColliders = SolidColliders(*car->object);
    routeStart = drive->StartDistance() < 0 ? drive->Distance : drive->StartDistance();

    List<Vector3> way;
    for (int i = 0; i <= CeilToInt(drive->RouteMeters() / kSampleEvery); ++i)
        way.push_back(drive->PathPoint(routeStart + kSampleEvery * static_cast<float>(i)).Flat());
    const List<Ref<ImpactProp>> props = Scenes::FindAll<ImpactProp>();
    List<ConeInLane> inLane;
    for (const Ref<ImpactProp>& prop : props)
        if (TakeNear(prop, way, inLane)) nearProps.push_back(prop);
    for (const Ref<ImpactProp>& prop : nearProps)
        for (const Ref<Collider>& collider : SolidColliders(*prop->object)) nearColliders.push_back(collider);

    rows = GroupCones(inLane, config.ConeMinProps);
    for (int i = 0; i < rows.Count(); ++i) {
        const ConeRow& row = rows[i];
        const Vector3 at = drive->PathPoint(routeStart + row.Start);
        BenchLog(Culture::Device(), "CONE row i={0} name={1} d={2:0}-{3:0} abs={4:0} props={5} crossMax={6:0.0} pos={7:0},{8:0}",
                 i, row.Name, row.Start, row.End, routeStart + row.Start, row.Props, row.CrossMax, at.x, at.z);
    }
    BenchLog("CONE rows={0} propsScanned={1} inLane={2} nearColliders={3} carColliders={4} routeStart={5:0} routeMeters={6:0}",
             rows.Count(), props.Count(), inLane.Count(), nearColliders.Count(), carColliders.Count(), routeStart,
             drive->RouteMeters());
}

// Whether it stands near the way; one that stands in the lane is noted.
bool GraphicsBenchConeProbe::TakeNear(const Ref<ImpactProp>& prop, const List<Vector3>& way, List<ConeInLane>& inLane) {
    constexpr float kSampleEvery = 10, kFineStep = 0.25f, kFar = 20, kBesideLane = 12;  // m
    const Vector3 at = prop->transform->Position().Flat();
    const auto nearest = std::ranges::min_element(way, {}, [&](Vector3 point) { return (point - at).LengthSquared(); });
    if (nearest == way.end() || (*nearest - at).LengthSquared() >= kFar * kFar) return false;

    const float around = routeStart + kSampleEvery * static_cast<float>(nearest - way.begin());
    float cross = FLT_MAX, distance = 0;
    for (float offset = -kSampleEvery; offset <= kSampleEvery; offset += kFineStep)
        if (const float beside = (drive->DrivePoint(around + offset).Flat() - at).Length(); beside < cross)
            cross = beside, distance = around + offset;
    const Transform* parent = prop->transform->Parent();
    if (cross <= config.ConeLaneHalf)
        inLane.push_back({distance - routeStart, cross, AsOneWord(parent ? parent->object->name : prop->object->name)});
    return cross <= config.ConeLaneHalf + kBesideLane;
}

float GraphicsBenchConeProbe::RouteDistance() const {
    return drive->PathLength() > 0 ? Repeat(drive->Distance - drive->StartDistance(), drive->PathLength()) : 0;
}

const ConeRow* GraphicsBenchConeProbe::InWindow() const {
    return drive->StartDistance() < 0 ? nullptr : FindConeRow(rows, RouteDistance(), config.ConeBefore, config.ConeAfter);
}

// --- passes ---

void GraphicsBenchConeProbe::StartPass(int next) {
    pass = next;
    arm = ConeArm(arms[static_cast<size_t>(pass - 1) % arms.size()]);
    notes = {.sweepsBefore = IgnoredSweeps()};
    stepPosition = {};
    shotTaken = false;
    lastKmh = {};
    figures = {};
    figures.Idx.reserve(ConeFigures::MaxSamples);
    tracked = nullptr;
    trackedTrail = {};
    carTrail = {};

    PropImpactManager::ResetAll();
    if (!traffic) traffic = Scenes::FindFirst<TrafficController>();
    SetIgnore(arm.PassesThrough);
    if (!dynamics) dynamics = Scenes::FindFirst<RaceCameraDynamics>(true);
    if (!std::exchange(setupLogged, true)) LogSetup();
    arm.Apply({body, dynamics, nearColliders});

    const PropImpactSettings_SO& props = PropImpactSettings_SO::Instance();
    BenchLog(
        "CONE pass={0} arm={1} shots={2} ignoredPairs={3} propsReset=1 disarm={4} maxDt={5:0.0000} fixedDt={6:0.0000} "
        "gfWeights={7} sweepFix={8} carCcd={9}",
        pass, arm.Name, int(arm.Shots), ignoring ? carColliders.Count() * nearColliders.Count() : 0, props.disarmMode,
        Time::LongestDelta(), Time::PhysicsDelta(), WeightsText(), props.ignoreSweepContacts, CarDetection());
}

void GraphicsBenchConeProbe::EndPass() {
    if (pass < 1) return;
    std::string text = Format("CONEJIT pass={0} arm={1} shots={2} {3} clampSteps={4} posLossM={5:0.00}", pass, arm.Name,
                              int(arm.Shots), figures.Stats(), notes.clampSteps, notes.posLoss);
    if (arm.Has("ccdmod")) text += Format(" ccdIgnored={0}", IgnoredSweeps() - notes.sweepsBefore);
    if (arm.Has("wake")) text += Format(" wakeCalls={0}", notes.wakeCalls);
    if (arm.Has("nopen")) text += Format(" restoredKmh={0:0.0}", notes.restoredKmh);
    BenchLog("{0}", text);
    arm.Undo();
    if (trace.is_open()) trace.flush();
    if (!arm.Shots) {
        auto pool = std::ranges::find(pooled, arm.Name, &std::pair<std::string, ConeFigures>::first);
        if (pool == pooled.end()) pool = pooled.insert(pool, {arm.Name, {}});
        pool->second.Add(figures);
    }
    pass = 0;
}

void GraphicsBenchConeProbe::SetIgnore(bool on) {
    if (std::exchange(ignoring, on) == on) return;
    for (const Ref<Collider>& one : carColliders)
        for (const Ref<Collider>& other : nearColliders)
            if (one && other) Physics::IgnorePair(*one, *other, on);
}

void GraphicsBenchConeProbe::LogSetup() {
    const std::string brain = BrainUpdate();
    Ref<TrafficCar> first;
    if (traffic && !traffic->ActiveTrafficCars().empty()) first = traffic->ActiveTrafficCars().front();
    const RigidBody* const its = first ? first->Body().Get() : nullptr;
    const std::string cars = Format("carInterp={0} trafficInterp={1} trafficKinematic={2} trafficVisInterp={3}",
                                    body ? ToText(body->GetInterpolation()) : "na", its ? ToText(its->GetInterpolation()) : "na",
                                    its && its->IsKinematic(), first ? ToText(first->useVisualInterpolation) : "na");
    BenchLog(
        "CONE setup brainUpdate={0} brainBlendUpdate={0} {1} fixedDt={2:0.0000} maxDt={3:0.0000} targetFps={4} vSync={5} "
        "dynamics={6} weights={7} screen={8}x{9}",
        brain, cars, Time::PhysicsDelta(), Time::LongestDelta(), Time::TargetFrameRate(), int(Window::IsOpen()),
        dynamics ? AsOneWord(dynamics->object->name) : "none", WeightsText(), Window::Width(), Window::Height());
}

std::string GraphicsBenchConeProbe::WeightsText() const {
    if (!dynamics) return "na";
    List<std::string> weights;
    for (const RaceCameraDynamics::ModeProfile& profile : dynamics->modeProfiles)
        weights.push_back(Format("{0}:{1:0.##}/{2:0.##}", profile.Mode, profile.GForce, profile.Kicks));
    return Join(weights, ",");
}

std::string GraphicsBenchConeProbe::CarDetection() const { return body ? ToText(body->GetCollisionDetection()) : "na"; }
bool GraphicsBenchConeProbe::IsMeasuring() const { return body && pass > 0 && drive && drive->Pass == pass; }

// --- each physics step ---

void GraphicsBenchConeProbe::FixedUpdate() {
    ++pending.steps;
    if (!IsMeasuring()) {
        stepPosition = {};
        return;
    }
    const Vector3 position = body->Position();
    if (InWindow()) {
        SnapshotProps(position);
        if (arm.Has("wake")) WakeProps(position);
        CheckTravel(position);
    }
    stepPosition = position;
    stepVelocity = body->Velocity();
}

std::string GraphicsBenchConeProbe::PropLook::ToText() const {
    return state == 0 ? BodyStates[0] : Format("{0}/{1}", BodyStates[state], detection);
}

void GraphicsBenchConeProbe::SnapshotProps(Vector3 around) {
    constexpr float kRadius = 30;  // m
    for (const Ref<ImpactProp>& prop : nearProps) {
        if (!prop || (prop->transform->Position() - around).LengthSquared() > kRadius * kRadius) continue;
        const Ref<RigidBody> its = prop->Get<RigidBody>();
        looks[prop] = its ? PropLook{its->IsKinematic()  ? 1
                                     : its->IsSleeping() ? 2
                                                         : 3,
                                     its->GetCollisionDetection()}
                          : PropLook{};
    }
}

void GraphicsBenchConeProbe::WakeProps(Vector3 around) {
    constexpr float kRadius = 25;  // m
    for (const Ref<ImpactProp>& prop : nearProps) {
        if (!prop || (prop->transform->Position() - around).LengthSquared() > kRadius * kRadius) continue;
        const Ref<RigidBody> its = prop->Get<RigidBody>();
        if (!its || its->IsKinematic() || !its->IsSleeping()) continue;
        its->WakeUp();
        ++notes.wakeCalls;
    }
}

// The car got less far than its speed says: the sweep has stopped it early.
void GraphicsBenchConeProbe::CheckTravel(Vector3 position) {
    constexpr float kSlow = 5, kLost = 0.2f;  // m/s; share of the way
    const float speed = stepVelocity.Length();
    if (!stepPosition || speed <= kSlow) return;
    const float expected = speed * Time::PhysicsDelta();
    const float loss = expected - Dot(position - *stepPosition, stepVelocity) / speed;
    if (loss <= kLost * expected) return;
    ++notes.clampSteps;
    notes.posLoss += loss;
}

void GraphicsBenchConeProbe::OnPropHit(const PropImpactInfo& info) {
    if (!info.IsPlayer) return;
    if (info.Prop && hitLines < kHitLines) {
        ++hitLines;
        const auto look = looks.find(info.Prop);
        BenchLog("CONEHIT pass={0} arm={1} frame={2} prop={3} pre={4} carCcd={5} kmh={6:0} pen={7:0.0}", pass, arm.Name,
                 Time::Frame(), AsOneWord(info.Prop->object->name), look == looks.end() ? "unseen" : look->second.ToText(),
                 CarDetection(), info.ImpactSpeedKmh, info.AppliedPenaltyKmh);
    }
    ++pending.contacts;
    pending.penalty += info.AppliedPenaltyKmh;
    if (!arm.Has("nopen") || info.AppliedPenaltyKmh <= 0 || !body || body->Velocity().LengthSquared() <= 0.01f) return;
    body->SetVelocity(body->Velocity() + body->Velocity().Normalized() * (info.AppliedPenaltyKmh / 3.6f));
    notes.restoredKmh += info.AppliedPenaltyKmh;
}
