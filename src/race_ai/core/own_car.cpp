/*
 * Gives the driver one place from which to find, measure, steer and push its car. Find has to
 * succeed first, because the other steps follow the controller or the body it stores. RememberAids
 * must run before TakeControl, which overwrites the very settings that RestoreAids later puts
 * back. Locate copies the pose into fields that hold until its next call, whereas speed, velocity
 * and yaw rate are read afresh from the car each time.
 */
#include "race_ai/core/own_car.h"

#include "engine/render/mesh_filter.h"
#include "race_ai/core/rival_driver.h"
#include "race_ai/perception/collider_facts.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/torvex.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input.h"
#include "vehicle_bridge/assists/start_speed_sync.h"

namespace RaceAI {

namespace {

// A car without an axle manager gets a shared empty list, so callers can loop without asking.
const List<Ref<Torvex_Axle>>& AxlesOf(Torvex_CarController& car) {
    static const List<Ref<Torvex_Axle>> none;
    return car.AxleManager() ? car.AxleManager()->Axles() : none;
}

// The boxes are taken in the root's own frame, so the way the car is facing does not change the
// result. Meshes spanning 4.6 m along z give 2.3; the result is at least 0.5, and empty when no
// mesh is found.
std::optional<float> HalfLengthOfMeshes(const Transform& root) {
    std::optional<Bounds> all;
    for (const Ref<MeshFilter>& filter : root.GetAllInChildren<MeshFilter>())
        if (filter->SharedMesh()) Include(all, BoxIn(root, *filter->transform, filter->SharedMesh()->GetBounds()));
    return all ? std::optional(std::max(0.5f, all->extents.z)) : std::nullopt;
}

}  // namespace

OwnCar::OwnCar(RivalDriver& driver) : DriverPart(driver), inputs(New<Torvex_Inputs>()) {}

void OwnCar::Find() {
    controller = driver.component.GetInParents<Torvex_CarController>(true);
    if (!controller) return;
    body = controller->Rigid();
    controller->customBehaviorIndex = Torvex::GetBehaviorIndexByName("Race");
}

// Fallbacks are written first and replaced one by one where the car yields a believable value. A
// car that lacks an axle or a left wheel keeps them, apart from the half length, which comes from
// the meshes.
void OwnCar::Measure() {
    constexpr float kLeastSpan = 0.5f, kBodyBeyondTrack = 0.5f;  // m
    maxSteerAngleDeg = 40;
    wheelbase = tuning.fallbackWheelbase;
    width = tuning.fallbackVehicleWidth;
    halfLength = HalfLengthOfMeshes(*controller->transform).value_or(tuning.fallbackVehicleHalfLength);

    const Ref<Torvex_Axle> front = controller->FrontAxle(), rear = controller->RearAxle();
    if (!front || !rear || !front->leftWheelCollider || !rear->leftWheelCollider) return;
    auto spanTo = [&](const Component& wheel) {
        // These are local positions, so the difference is a true distance only between wheels that
        // share a parent.
        return wheel.transform->LocalPosition() - front->leftWheelCollider->transform->LocalPosition();
    };
    // A span of 0.5 m or less is not believed, as when both wheels sit at the same point, and the
    // fallback stays.
    if (const float span = std::abs(spanTo(*rear->leftWheelCollider).z); span > kLeastSpan) wheelbase = span;
    const float track = front->rightWheelCollider ? std::abs(spanTo(*front->rightWheelCollider).x) : 0;
    // The distance between the front wheels leaves out the bodywork beside them: 1.6 m between
    // them gives a width of 2.1 m.
    if (track > kLeastSpan) width = track + kBodyBeyondTrack;
    if (front->maxSteerAngle > 1) maxSteerAngleDeg = front->maxSteerAngle;
}

void OwnCar::Locate() {
    const Transform& root = *controller->transform;
    const Quaternion rotation = root.Rotation();
    position = root.Position();
    forward = rotation * Vector3::Forward();
    right = rotation * Vector3::Right();
    up = rotation * Vector3::Up();
    ahead = FlatDirection(forward);
}

void OwnCar::RememberAids() {
    ownSteerSpeeds.clear();
    for (const Ref<Torvex_Axle>& axle : AxlesOf(*controller)) ownSteerSpeeds.push_back(axle->steerSpeed);
    if (!controller->Inputs()) return;
    ownCounterSteering = controller->Inputs()->counterSteering;
    ownSteeringLimiter = controller->Inputs()->steeringLimiter;
}

// Every step anew: a handling preset is applied a step after the car wakes, and would bring the aids back.
void OwnCar::TakeControl() {
    controller->externalControl = true;
    const auto& axles = AxlesOf(*controller);
    // Only axles with a remembered speed are changed, so every one altered here can be given back
    // its own, even if the number of axles has changed since.
    for (size_t i = 0; i < std::min(axles.size(), ownSteerSpeeds.size()); ++i) axles[i]->steerSpeed = tuning.axleSteerSpeed;
    if (const Ref<Torvex_Input>& input = controller->Inputs()) {
        input->overridePlayerInputs = true;
        input->counterSteering = input->steeringLimiter = false;
    }
}

// Gives back the steering speeds and the two aids only; externalControl and overridePlayerInputs
// stay as TakeControl set them.
void OwnCar::RestoreAids() {
    const auto& axles = AxlesOf(*controller);
    for (size_t i = 0; i < std::min(axles.size(), ownSteerSpeeds.size()); ++i)
        if (axles[i]) axles[i]->steerSpeed = ownSteerSpeeds[i];
    if (!controller->Inputs()) return;
    controller->Inputs()->counterSteering = ownCounterSteering;
    controller->Inputs()->steeringLimiter = ownSteeringLimiter;
}

float OwnCar::CrabSweptWidthMargin() const {
    // Turned by the crab angle, each end of the car swings out sideways by half its length times
    // the sine. With 2.3 m and 10 degrees that is about 0.8 m for both ends together, before the
    // safety factor.
    return tuning.crabSweptWidthSafetyFactor * 2 * halfLength * std::sin(tuning.maxCrabAngleDeg * kToRadians);
}

// Asked each time: a race gives its rivals their strength after they have woken.
float OwnCar::TopSpeedKmh() const {
    const Ref<Torvex_Engine>& engine = controller->Engine();
    // A maximum of 250 with a reduction of 0.1 gives 225 km/h. Without an engine, or with a
    // maximum of 1 or less, 140 is assumed.
    return engine && engine->maximumSpeed > 1 ? engine->maximumSpeed * (1 - tuning.maxSpeedReductionFraction) : 140;
}

float OwnCar::SpeedKmh() const { return controller->speed; }
Vector3 OwnCar::Velocity() const { return body->Velocity(); }
float OwnCar::YawRate() const { return body->AngularVelocity().y; }
bool OwnCar::Owns(const Collider& collider) const { return collider.transform->IsChildOf(controller->transform); }

const List<Ref<Collider>>& OwnCar::Solids() {
    // Gathered once and then kept, so colliders added to the car later are not in the list.
    if (!solids) ListSolidsBelow(*controller->transform, solids.emplace());
    return *solids;
}

// Only the steering is clamped here; throttle and brake go on as given, so the caller must keep
// them in range.
void OwnCar::Drive(float throttle, float brake, float steer) {
    if (!controller->Inputs()) return;
    inputs->throttleInput = throttle;
    inputs->brakeInput = brake;
    inputs->steerInput = Clamp(steer, -1, 1);
    controller->Inputs()->OverrideInputs(inputs);
}

// Acts at once and regardless of mass. Only changes made through here are counted in pushed, so a
// sudden push given any other way would look like a knock; what Accelerate adds is not counted.
void OwnCar::AddVelocityChange(Vector3 change) {
    body->SetVelocity(body->Velocity() + change);
    pushed += change;
}

// Replaces the turn about the upright axis alone and leaves pitch and roll spinning as they were.
void OwnCar::SetYawRate(float rate) {
    const Vector3 spin = body->AngularVelocity();
    body->SetAngularVelocity({spin.x, rate, spin.z});
}

void OwnCar::Accelerate(Vector3 acceleration) { body->AddForce(acceleration, ForceMode::Acceleration); }
void OwnCar::AccelerateTurn(Vector3 angularAcceleration) { body->AddTorque(angularAcceleration, ForceMode::Acceleration); }

void OwnCar::BringUpTo(float speedKmh) {
    const Vector3 road = driver.lanes.RoadForward();
    // Only the speed along the road counts. Asked for 108 km/h, which is 30 m/s, a car doing 25
    // m/s along it gets 5 more, and its sideways motion stays.
    const float missing = speedKmh / kKmhPerMps - Dot(Velocity(), road);
    if (missing <= 0) return;
    AddVelocityChange(road * missing);
    // The push above changes the body alone, so the wheels and the gear are matched to the new
    // speed separately.
    if (tuning.raceLaunchSyncWheels) Torvex_StartSpeedSync::MatchWheelsAndGear(controller, speedKmh);
}

}  // namespace RaceAI
