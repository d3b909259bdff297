/*
 * Suggests steering and braking that keep the car clear of obstacles ahead. At each interval
 * FixedUpdate takes a snapshot of the car's position, velocity and axes, which the other methods
 * read, so it has to come before the pool is refreshed and Suggest runs. Suggest rates each
 * obstacle in two ways: Assess tells how likely and how urgent a collision is, Analyse how near
 * the obstacle is and which way leads round it. The highest risk sets the braking and scales the
 * steering, while the nearest obstacle gives the side.
 */
#include "vehicle/extras/obstacle_avoidance.h"

#include "engine/navigation/nav_mesh_agent.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/extras/path_corners.h"

DESCRIBE(Torvex_AIDynamicObstacleAvoidance) {
    FIELD(possibleObstacles);
    FIELD(autoDetectObstacles);
    FIELD(dynamicObstacleLayers);
    FIELD(detectionRadius);
    FIELD(predictionTime);
    FIELD(poolUpdateInterval);
    FIELD(sampleSpacing);
    FIELD(maxSteerInput);
    FIELD(maxBrakeInput);
    FIELD(emergencyBrakeDistance);
    FIELD(steerSensitivity);
    FIELD(minSpeedThreshold);
    FIELD(riskThreshold);
    FIELD(vehicleWidth);
    FIELD(vehicleLength);
    FIELD(safetyMargin);
}

namespace {

using Avoidance = Torvex_AIDynamicObstacleAvoidance;

constexpr float kLeastAhead = 0.1f;   // cosine from which something lies before the car
constexpr float kFullRiskSpeed = 20;  // m/s

// 1 for boxes in one place, 0 from where the balls around them part.
float Closeness(const Bounds& a, const Bounds& b) {
    // Centres 4 m apart, with half diagonals of 3 and 2 m, give 1 - 4 / 5 = 0.2.
    return std::max(1 - Distance(a.center, b.center) / (a.extents.Length() + b.extents.Length()), 0.f);
}

float IntersectionRisk(const Bounds& car, const Bounds& obstacle, float speed) {
    const auto volume = [](Vector3 size) { return size.x * size.y * size.z; };
    // Negative sides are raised to 0 first; two of them multiplied would otherwise pass for a
    // shared volume.
    const float shared = volume(Max(Min(car.High(), obstacle.High()) - Max(car.Low(), obstacle.Low()), {}));
    if (shared <= 0) return Closeness(car, obstacle) * 0.8f;
    // Overlapping boxes start at 0.7. A quarter of the car's box shared at 10 m/s gives 0.075 +
    // 0.7 + 0.1 = 0.875.
    return Clamp01(shared / volume(car.Size()) * 0.3f + 0.7f + Clamp01(speed / kFullRiskSpeed) * 0.2f);
}

float Urgency(float risk, float seconds, float speed) {
    if (risk <= 0.01f) return 0;
    // A risk of 0.5 half a second away gives 0.5 * 1.5 = 0.75; at 10 s and 10 m/s it is 0.5 * 0.5
    // * 1.5 = 0.375. An obstacle that is not being approached has a huge time, so its urgency is
    // practically 0.
    return Clamp01(risk * (seconds < 1 ? 2 - seconds : Clamp01(5 / seconds) * (1 + Clamp01(speed / kFullRiskSpeed))));
}

}  // namespace

void Avoidance::Awake() {
    Torvex_Component::Awake();
    agent = GetInChildren<NavMeshAgent>(true);
    if (dynamicObstacleLayers == 0)
        LogWarning("Torvex: Dynamic Obstacle Layers is set to Nothing on '" + object->name +
                   "'. Obstacle avoidance will detect nothing - assign the layers your obstacles/vehicles use.");
}

void Avoidance::AddObstacle(const Ref<Transform>& obstacle) {
    // The car's own parts are left out, and an object hit through several colliders is listed
    // once. CarController() must be there, which FixedUpdate has checked before it gets here.
    if (!obstacle || obstacle->IsChildOf(CarController()->transform) || possibleObstacles.Contains(obstacle)) return;
    const Ref<Collider> collider = obstacle->Get<Collider>();
    if (!collider || !collider->IsTrigger()) possibleObstacles.push_back(obstacle);
}

void Avoidance::FixedUpdate() {
    updateTimer += Time::PhysicsDelta();
    // Between intervals the last suggestion stands. The timer keeps growing while there is no car,
    // so the first suggestion does not wait once one joins.
    if (updateTimer < poolUpdateInterval || !CarController()) return;
    updateTimer = 0;
    const Transform& car = *CarController()->transform;
    position = car.Position();
    velocity = CarController()->Rigid()->Velocity();
    right = car.Right();
    forward = car.Forward();
    if (autoDetectObstacles) RefreshPool();
    Suggest();
}

void Avoidance::RefreshPool() {
    const auto collect = [&] {
        return static_cast<size_t>(Physics::OverlapSphere(position, detectionRadius, hits, dynamicObstacleLayers));
    };
    size_t count = collect();
    // A full buffer may have cut off hits, so it is doubled and the query repeated until a place
    // stays free. It must not start empty, since doubling 0 gets nowhere.
    for (; count == hits.size(); count = collect()) hits.resize(count * 2);
    // Obstacles listed by hand are lost here when autoDetectObstacles is on.
    possibleObstacles.clear();
    for (const Ref<Collider>& hit : std::span(hits.data(), count))
        if (Dot((hit->transform->Position() - position).Normalized(), forward) > 0.2f) AddObstacle(hit->transform);
}

void Avoidance::Suggest() {
    // Cleared first, so that each early return below leaves no steering or braking behind.
    steerInput = brakeInput = 0;
    risks.clear();
    highestRisk = {};
    if (velocity.Length() < minSpeedThreshold) return;
    const float reach = AvoidanceDistance();
    ObstacleAnalysis nearest;
    for (const Ref<Transform>& obstacle : possibleObstacles) {
        if (!obstacle || obstacle->IsChildOf(CarController()->transform)) continue;
        const Ref<Collider> collider = obstacle->Get<Collider>();
        if (!collider) continue;
        if (const RiskAssessment risk = Assess(*collider); risk.collisionRisk > riskThreshold) risks.push_back(risk);
        // An empty analysis is no nearer than the initial one, so it never replaces it.
        if (const ObstacleAnalysis analysis = Analyse(*collider, reach); analysis.distance < nearest.distance) nearest = analysis;
    }
    if (risks.empty()) return;
    highestRisk = *std::ranges::max_element(risks, {}, &RiskAssessment::collisionRisk);

    const float aside = Clamp(steerSensitivity * Dot(nearest.avoidanceDirection, right), -1, 1);
    // The power below 1 makes steering set in early: halfway into the reach the factor is about
    // 0.62 instead of 0.5.
    const float steer = Clamp(aside * std::pow(Clamp01((reach - nearest.distance) / reach), 0.7f), -maxSteerInput, maxSteerInput);
    steerInput = highestRisk.avoidanceUrgency * steer;
    // An emergency is a collision due before the car covers emergencyBrakeDistance: for 5 m at 10
    // m/s, in under 0.5 s. Otherwise braking is at most 0.3 of what the risk asks for.
    const bool isEmergency = highestRisk.timeToCollision < emergencyBrakeDistance / velocity.Length();
    brakeInput = Clamp01(highestRisk.collisionRisk * maxBrakeInput * (isEmergency ? 1 : highestRisk.avoidanceUrgency * 0.3f));
}

float Avoidance::AvoidanceDistance() const {
    Torvex_CarController& car = *GetInParents<Torvex_CarController>();
    // The lower limit keeps the division below away from zero when brakeInput_V is 0.
    const float braking = Clamp(car.brakeInput_V * 1000 / car.Rigid()->Mass(), 2, 15);
    // At 10 m/s, with a predictionTime of 2 s and braking of 2, this is 20 + 100 / 4 * 1.2 = 50 m.
    const float stopping = velocity.Length() * predictionTime + velocity.LengthSquared() / (2 * braking) * 1.2f;
    return stopping < emergencyBrakeDistance ? emergencyBrakeDistance : std::min(stopping, detectionRadius);
}

// --- how likely a collision is ---

Vector3 Avoidance::PredictedPosition() const {
    // Without a path of at least two corners the car is taken to go straight on.
    if (!agent || agent->Corners().size() < 2) return position + velocity * predictionTime;
    return PointAlong(agent->Corners(), MetresUpTo(agent->Corners(), position) + velocity.Length() * predictionTime);
}

Bounds Avoidance::CarBox(Vector3 at) const {
    const Vector3 across = right * ((vehicleWidth + safetyMargin) / 2), along = forward * ((vehicleLength + safetyMargin) / 2);
    // The box is aligned to the world axes and must enclose the turned car. Half sizes of 1 and 2
    // m at 45 degrees give (1 + 2) * 0.71, about 2.1 m, along x and z.
    return {at, {std::abs(across.x) + std::abs(along.x), 1, std::abs(across.z) + std::abs(along.z)}};
}

Avoidance::RiskAssessment Avoidance::Assess(const Collider& obstacle) const {
    const RigidBody* body = obstacle.AttachedBody();
    const Vector3 place = obstacle.transform->Position(), itsVelocity = body ? body->Velocity() : Vector3();
    const Vector3 closing = velocity - itsVelocity, itsWay = itsVelocity * predictionTime;
    const float approach = Dot(closing, place - position);
    const Bounds carBox = CarBox(PredictedPosition()), box{obstacle.GetBounds().center + itsWay, obstacle.GetBounds().extents};

    RiskAssessment risk;
    // The time of closest approach: closing at 10 m/s on something 20 m straight ahead gives 200 /
    // 100 = 2 s. Equal velocities make approach 0 and so never reach the division.
    risk.timeToCollision = approach > 0 ? approach / closing.LengthSquared() : std::numeric_limits<float>::max();
    risk.collisionRisk = TrajectoryRisk(place, itsVelocity, box.extents);
    risk.canSafelyPass = !carBox.Overlaps(box) && risk.collisionRisk < 0.2f;
    if (carBox.Overlaps(box)) risk.collisionRisk = std::max(risk.collisionRisk, IntersectionRisk(carBox, box, velocity.Length()));
    risk.avoidanceUrgency = Urgency(risk.collisionRisk, risk.timeToCollision, velocity.Length());
    const auto room = [&](Vector3 side) {
        // A side that points towards the obstacle loses room: at 60 degrees from it, half of its
        // clearance.
        return Clearance(side, detectionRadius) * (1 - std::max(Dot(side, (place - position).Normalized()), 0.f));
    };
    risk.safeAvoidanceDirection = room(right) > room(-right) ? right : -right;
    risk.collisionPoint = (carBox.center + place + itsWay) / 2;
    return risk;
}

float Avoidance::TrajectoryRisk(Vector3 place, Vector3 itsVelocity, Vector3 extents) const {
    constexpr float kStep = 0.04f;  // s
    const float horizon = std::max(predictionTime, 3.f);
    float highest = 0;
    for (float time = kStep; time <= horizon; time += kStep) {
        const Bounds car = CarBox(position + velocity * time), obstacle{place + itsVelocity * time, extents};
        const float soon = 1 - time / horizon;
        // Both move in straight lines here, and early contact weighs more: an overlap at 1.5 s of
        // 3 gives 0.5 * 0.9 + 0.1 = 0.55. A near miss stays below 0.7.
        highest = std::max(highest, car.Overlaps(obstacle) ? soon * 0.9f + 0.1f : soon * Closeness(car, obstacle) * 0.7f);
    }
    return highest;
}

// --- the way round ---

float Avoidance::Clearance(Vector3 direction, float reach) const {
    RayHit hit;
    return Physics::Raycast({position, direction}, hit, reach, dynamicObstacleLayers) ? hit.distance : reach;
}

Avoidance::ObstacleAnalysis Avoidance::Analyse(const Collider& obstacle, float reach) const {
    const Vector3 toNearest = obstacle.GetBounds().ClosestPoint(position) - position;
    if (Dot(toNearest.Normalized(), forward) <= kLeastAhead || toNearest.Length() > reach) return {};
    const std::optional<Vector3> seenAt = MeanDirectionTo(obstacle, reach);
    if (!seenAt) return {};
    const Vector3 away = Dot(*seenAt, right) > 0 ? -right : right;
    // The side away from the obstacle is preferred unless it has less than half the room of the
    // other: 4 m against 10 m switches, 6 m does not.
    return {toNearest.Length(), Clearance(away, reach) < Clearance(-away, reach) / 2 ? -away : away};
}

// Of what rays towards a grid in its box meet; what is near counts most. Of no certain length.
std::optional<Vector3> Avoidance::MeanDirectionTo(const Collider& obstacle, float reach) const {
    constexpr float kWidestAngle = 30;
    const Bounds box = obstacle.GetBounds();
    const auto gridOf = [&](int axis) {
        // At least one step, so both faces of the box are sampled. The ray count is the product of
        // three axes, so halving sampleSpacing costs up to about eight times as many.
        const int steps = std::max(CeilToInt(box.Size()[axis] / sampleSpacing), 1);
        std::vector<float> grid;
        for (int i = 0; i <= steps; ++i) {
            const float offset =
                box.Low()[axis] + box.Size()[axis] * static_cast<float>(i) / static_cast<float>(steps) - position[axis];
            if (std::abs(offset) <= reach) grid.push_back(offset);
        }
        return grid;
    };
    const std::vector<float> xs = gridOf(0), ys = gridOf(1), zs = gridOf(2);
    std::optional<Vector3> sum;
    const auto sample = [&](Vector3 offset) {
        RayHit hit;
        if (offset.Length() > reach || Dot(offset.Normalized(), forward) <= kLeastAhead || Angle(offset, forward) > kWidestAngle)
            return;
        if (!Physics::Raycast({position, offset.Normalized()}, hit, offset.Length() + 0.5f, dynamicObstacleLayers)) return;
        // Something else in front of the grid point counts too, as it blocks the same way. The 0.1
        // keeps a hit at no distance from dividing by zero.
        if (hit.collider.Get() == &obstacle || hit.distance < offset.Length())
            sum = sum.value_or(Vector3()) + offset.Normalized() / (hit.distance + 0.1f);
    };
    for (float x : xs)
        for (float z : zs)
            for (float y : ys) sample({x, y, z});
    return sum;
}
