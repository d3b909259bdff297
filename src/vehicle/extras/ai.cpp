#include "vehicle/extras/ai.h"

#include "engine/navigation/nav_mesh_agent.h"
#include "engine/objects/scene.h"
#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "vehicle/core/addon.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/driving/input.h"
#include "vehicle/extras/obstacle_avoidance.h"
#include "vehicle/extras/path_corners.h"
#include "vehicle/extras/waypoints.h"

DESCRIBE_ENUM(Torvex_AI::BehaviourType, FollowWaypoints, RaceWaypoints, FollowTarget, ChaseTarget);
DESCRIBE(Torvex_AI) {
    Order(-11);
    FIELD(obstacleAvoidance).MayBeEmpty();
    FIELD(behaviour);
    FIELD(waypointsContainer).MayBeEmpty();
    FIELD(target).MayBeEmpty();
    FIELD(waypointReachThreshold);
    FIELD(raceLookAhead);
    FIELD(roadGrip);
    FIELD(maxThrottle);
    FIELD(maxBrake);
    FIELD(agressiveness);
    FIELD(steerSensitivity);
    FIELD(minLookAhead);
    FIELD(lookAheadPerKph);
    FIELD(kp);
    FIELD(ki);
    FIELD(kd);
    FIELD(followTargetDistance);
    FIELD(chasePredictionTime);
    FIELD(stopNow);
    FIELD(reverseNow);
    FIELD(checkStuck);
    FIELD(stopAtEnd);
    FIELD(brakeFeedForwardFactor);
}

namespace {
constexpr float kStuckSeconds = 2;
}

bool Torvex_AI::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::AI, this); }

Ref<NavMeshAgent> Torvex_AI::Agent() {
    Ref<NavMeshAgent> agent = GetInChildren<NavMeshAgent>(true);
    if (!agent) agent = SceneObject::Make("Agent", transform)->Add<NavMeshAgent>();
    agent->object->SetActive(true);
    return agent;
}

Vector3 Torvex_AI::CarPosition() { return CarController()->transform->Position(); }
void Torvex_AI::EnteredBrakeZone(const Ref<Torvex_AIBrakeZone>& zone) { currentBrakeZone = zone; }

// --- taking the car over ---

void Torvex_AI::Reload() {
    currentBrakeZone = nullptr;
    stuckTimer = pidIntegral = lastSpeedError = 0;
    stopNow = reverseNow = false;
}

void Torvex_AI::OnEnable() {
    constexpr float kSteerSpeed = 10;
    Torvex_Component::OnEnable();
    if (!CarController()) return;
    previousBehaviour = behaviour;
    OnBehaviorChanged();
    CarController()->externalControl = true;
    if (!waypointsContainer) waypointsContainer = Scenes::FindFirst<Torvex_AIWaypointsContainer>(true);
    defaultSteerSpeedOfAxle.clear();
    if (const Ref<Torvex_Axles>& all = CarController()->AxleManager())
        for (const Ref<Torvex_Axle>& axle : all->Axles())
            defaultSteerSpeedOfAxle.push_back(std::exchange(axle->steerSpeed, kSteerSpeed));
    otherInputStates = {false, true, false, false};
    ExchangeInputStates();
}

void Torvex_AI::OnDisable() {
    Torvex_Component::OnDisable();
    StopAllRoutines();
    if (!CarController()) return;
    CarController()->externalControl = false;
    if (const Ref<Torvex_Axles>& all = CarController()->AxleManager())
        for (int i = 0; i < std::min(all->Axles().Count(), defaultSteerSpeedOfAxle.Count()); ++i)
            if (all->Axles()[i]) all->Axles()[i]->steerSpeed = defaultSteerSpeedOfAxle[i];
    ExchangeInputStates();
    if (CarController()->Inputs()) CarController()->Inputs()->DisableOverrideInputs();
}

void Torvex_AI::ExchangeInputStates() {
    constexpr bool Torvex_Input::*kAids[] = {&Torvex_Input::autoReverse, &Torvex_Input::inverseThrottleBrakeOnReverse,
                                             &Torvex_Input::counterSteering, &Torvex_Input::steeringLimiter};
    if (const Ref<Torvex_Input>& input = CarController()->Inputs())
        for (size_t i = 0; i < otherInputStates.size(); ++i) std::swap((*input).*kAids[i], otherInputStates[i]);
}

Routine Torvex_AI::Start() {
    const Ref<NavMeshAgent> agent = Agent();
    agent->speed = 60;
    co_await PhysicsStep();
    if (agent && !agent->IsOnNavMesh())
        LogWarning("Torvex: The agent of '" + object->name +
                   "' is not on a navigation mesh. Bake one, or move the vehicle onto one; until then the AI stays stationary.");
}

void Torvex_AI::OnBehaviorChanged() {
    stopNow = reverseNow = false;
    if (DrivesWaypoints()) currentWaypointIndex = GetClosestWaypoint();
}

void Torvex_AI::FixedUpdate() {
    if (!CarController()) return;
    NavMeshAgent& agent = *Agent();
    if (std::exchange(previousBehaviour, behaviour) != behaviour) OnBehaviorChanged();
    SetDestination(agent);
    agent.Plan(transform->Position());
    ComputeControls(agent);
    if (checkStuck) HandleStuck();
    AvoidObstacles();
    if (CarController()->Inputs()) CarController()->Inputs()->OverrideInputs(inputs);
}

// --- where to ---

int Torvex_AI::GetClosestWaypoint() {
    if (!waypointsContainer) return 0;
    int closest = 0;
    std::pair best{true, INFINITY};  // whether it lies behind, and how far away
    for (int i = 0; i < waypointsContainer->waypoints.Count(); ++i) {
        if (!waypointsContainer->waypoints[i]) continue;
        const Vector3 offset = waypointsContainer->waypoints[i]->transform->Position() - CarPosition();
        const std::pair rank{Dot(offset, CarController()->transform->Forward()) <= 0, offset.Length()};
        if (rank >= best) continue;
        best = rank;
        closest = i;
    }
    return closest;
}

void Torvex_AI::SetDestination(NavMeshAgent& agent) {
    if (DrivesWaypoints()) {
        if (!waypointsContainer || waypointsContainer->waypoints.empty()) return;
        PassReachedWaypoints();
        if (const Ref<Torvex_Waypoint>& next = waypointsContainer->waypoints[currentWaypointIndex])
            agent.SetDestination(behaviour == BehaviourType::RaceWaypoints ? WaypointLookAhead(raceLookAhead)
                                                                           : next->transform->Position());
    } else if (target && behaviour == BehaviourType::FollowTarget) {
        const Vector3 behind = target->Position() - target->Forward() * followTargetDistance;
        stopNow = Distance(CarPosition(), behind) < followTargetDistance;
        agent.SetDestination(behind);
    } else if (target) {
        const Ref<RigidBody> body = target->Get<RigidBody>();
        const float away = Distance(transform->Position(), target->Position());
        const float lead = agent.speed > 0 ? Clamp(away / agent.speed, 0, chasePredictionTime) : 0;
        agent.SetDestination(target->Position() + (body ? body->Velocity() * lead : Vector3()));
    }
}

// Those that are gone count as reached. One lap at most: all of them may be near.
void Torvex_AI::PassReachedWaypoints() {
    const List<Ref<Torvex_Waypoint>>& all = waypointsContainer->waypoints;
    currentWaypointIndex = Clamp(currentWaypointIndex, 0, all.Count() - 1);
    for (int passed = 0; passed < all.Count(); ++passed) {
        const Ref<Torvex_Waypoint>& next = all[currentWaypointIndex];
        if (next && Distance(CarPosition(), next->transform->Position()) >= waypointReachThreshold) return;
        if (stopAtEnd && currentWaypointIndex == all.Count() - 1) return Stop();
        currentWaypointIndex = (currentWaypointIndex + 1) % all.Count();
    }
}

Vector3 Torvex_AI::WaypointLookAhead(float metres) {
    List<Vector3> lap{CarPosition()};
    const int count = waypointsContainer ? waypointsContainer->waypoints.Count() : 0;
    for (int i = 0; count > 0 && i <= count; ++i)
        if (const Ref<Torvex_Waypoint>& waypoint = waypointsContainer->waypoints[(currentWaypointIndex + i) % count])
            lap.push_back(waypoint->transform->Position());
    return PathLookAhead(lap, std::max(metres, 0.f));
}

Vector3 Torvex_AI::PathLookAhead(const List<Vector3>& corners, float metres) {
    return corners.size() < 2 ? CarPosition() + CarController()->transform->Forward() * metres : PointAlong(corners, metres);
}

// --- how ---

Torvex_AI::FutureState Torvex_AI::PredictFutureState(float seconds) {
    const RigidBody& body = *CarController()->Rigid();
    return {CarPosition() + body.Velocity() * seconds,
            CarController()->transform->Rotation() * Quaternion::Euler(body.AngularVelocity() * (seconds * kToDegrees)),
            body.Velocity(), body.AngularVelocity()};
}

void Torvex_AI::ComputeControls(const NavMeshAgent& agent) {
    inputs->Clear();
    if (!agent.HasPath() || stopNow || reverseNow) {
        inputs->brakeInput = agent.HasPath() && !stopNow ? 1 : maxBrake;  // a full brake at rest drives backwards
        return;
    }
    const FutureState soon = PredictFutureState(0.5f);
    const float kmh = std::max(CarController()->speed, 0.f), lookAhead = std::max(minLookAhead, lookAheadPerKph * kmh);
    const Vector3 aim = DrivesWaypoints() ? WaypointLookAhead(lookAhead) : PathLookAhead(agent.Corners(), lookAhead);
    const Vector3 toAim = soon.rotation.Inverse() * (aim - soon.position);
    inputs->steerInput = Clamp(std::atan2(toAim.x, toAim.z) * steerSensitivity, -1, 1);

    const bool isRacing = behaviour == BehaviourType::RaceWaypoints || behaviour == BehaviourType::ChaseTarget;
    const float cornerKmh =
        std::sqrt(roadGrip * 9.81f * TightestRadius(agent.Corners(), isRacing ? raceLookAhead : lookAhead)) * 3.6f;
    WorkPedals(kmh, currentBrakeZone ? std::min(cornerKmh, currentBrakeZone->targetSpeed) : cornerKmh,
               Angle(toAim, Vector3::Forward()));
}

void Torvex_AI::WorkPedals(float kmh, float targetKmh, float headingError) {
    constexpr float kLeastBrakingKmh = 25, kLeastBrake = 0.3f;
    const auto excessOver = [&](float limit) { return kmh > limit ? Clamp01((kmh - limit) / limit) : 0; };
    const float error = targetKmh - kmh, step = Time::PhysicsDelta(), boldness = Clamp01(agressiveness / 3);
    pidIntegral += error * step;
    const float change = (error - std::exchange(lastSpeedError, error)) / step;
    const float demand = (kp * error + ki * pidIntegral + kd * change) / (30 - 20 * boldness);
    const float brake = std::max({Clamp01(-demand) * maxBrake, excessOver(targetKmh) * brakeFeedForwardFactor,
                                  Clamp01(headingError / (20 + 55 * boldness)) * maxBrake});
    if (kmh < kLeastBrakingKmh || brake < kLeastBrake) inputs->throttleInput = Clamp01(Clamp01(demand) * maxThrottle);
    else inputs->brakeInput = Clamp01(brake);

    if (!currentBrakeZone || kmh <= currentBrakeZone->targetSpeed) return;
    inputs->brakeInput = Clamp01(std::max(inputs->brakeInput, excessOver(currentBrakeZone->targetSpeed) * maxBrake));
    inputs->throttleInput = 0;
}

void Torvex_AI::HandleStuck() {
    const Torvex_CarController& car = *CarController();
    const bool isStuck =
        car.canControl && !reverseNow && car.direction == 1 && car.absoluteSpeed() < 2 && inputs->throttleInput >= 0.3f;
    stuckTimer = isStuck ? stuckTimer + Time::PhysicsDelta() : 0;
    if (stuckTimer <= kStuckSeconds) return;
    stuckTimer = 0;
    StartRoutine(BackOut());
}

Routine Torvex_AI::BackOut() {
    const auto reverse = [this](bool on) {
        reverseNow = on;
        if (CarController()->Inputs()) CarController()->Inputs()->autoReverse = on;
    };
    reverse(true);
    co_await Seconds(1.5f);
    reverse(false);
    if (CarController()->Gearbox()) CarController()->Gearbox()->ShiftToGear(0);
}

void Torvex_AI::AvoidObstacles() {
    if (!obstacleAvoidance) obstacleAvoidance = Get<Torvex_AIDynamicObstacleAvoidance>();
    if (!obstacleAvoidance || std::abs(obstacleAvoidance->steerInput) < 0.1f || stuckTimer >= kStuckSeconds) return;
    inputs->steerInput = Clamp(inputs->steerInput + 2 * obstacleAvoidance->steerInput, -1, 1);
    inputs->brakeInput = std::max(inputs->brakeInput, obstacleAvoidance->brakeInput);
}
