#include "vehicle_bridge/assists/dynamic_steering.h"

#include "engine/core/log.h"
#include "engine/physics/collision.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/driving/input.h"
#include "vehicle/driving/stability.h"
#include "vehicle_bridge/physics/record_copy.h"

DESCRIBE(Torvex_DynamicAxleSteerAngle) {
    Order(-3);  // after the car has taken the driver's input, before its axles steer
    FIELD(steerAxles);
    FIELD(tuning);
    FIELD(agilityMultiplier);
    FIELD(maxLateralDamping);
    FIELD(assistedGrip);
    FIELD(contactImpactMinSpeed);
    FIELD(contactDampingOffTime);
    FIELD(contactDampingRampTime);
    FIELD(contactAntiRollTime);
    FIELD(antiRollStartDeg);
    FIELD(antiRollTorque);
    FIELD(antiRollDamping);
    FIELD(wallReleaseAcceleration);
    FIELD(wallReleaseReferenceSpeedKmh);
    FIELD(wallReleaseMaxAcceleration);
    FIELD(wallReleaseInputThreshold);
    FIELD(wallContactHoldTime);
    FIELD(debugLog);
}

namespace {

constexpr float kGroundNormalY = 0.6f;    // what faces further up is no wall
constexpr float kAwayFromWallDot = 0.3f;  // how clearly the player must steer away

}  // namespace

Ref<CarSteeringTuning> Torvex_DynamicAxleSteerAngle::BareTuning() {
    const Ref<CarSteeringTuning> bare = New<CarSteeringTuning>();
    bare->lowSpeedSteerAngle = 12;
    bare->highSpeedSteerAngle = 10.5f;
    bare->steerReductionStartsAtKmh = 80;
    bare->steerReductionEndsAtKmh = 300;
    bare->lowSpeedSteerSpeed = 1;
    bare->highSpeedSteerSpeed = 0.95f;
    bare->inputDeadZone = 0.03f;
    bare->lowSpeedYawPower = 22;
    bare->highSpeedYawPower = 17;
    bare->yawPowerReductionStartsAtKmh = 120;
    bare->yawPowerReductionEndsAtKmh = 320;
    bare->activeInputYawMultiplier = 1.35f;
    bare->directionChangeYawMultiplier = 1.18f;
    bare->burstStartSpeedKmh = 90;
    bare->burstFullSpeedKmh = 180;
    bare->burstDuration = 0.22f;
    bare->burstYawMultiplier = 2;
    bare->directionChangeBurstMultiplier = 1.25f;
    bare->noInputYawDamping = 4.2f;
    bare->inputYawDamping = 1.35f;
    bare->lateralVelocityDamping = 2.6f;
    bare->highSpeedStabilityMultiplier = 1.08f;
    bare->bodySteerStartSpeedKmh = 18;
    bare->bodySteerFullSpeedKmh = 32;
    bare->veryLowSpeedCutoffKmh = 12;
    return bare;
}

void Torvex_DynamicAxleSteerAngle::ApplyTuning(const CarSteeringTuning& next) { tuning = CopyOfRecord(next); }

// --- life ---

void Torvex_DynamicAxleSteerAngle::Init(const Ref<CarComponentController>&, bool) {
    CacheComponents();
    if (const Ref<Torvex_Stability> aids = carController->GetInChildren<Torvex_Stability>(true)) aids->estimatedMu = assistedGrip;
}

void Torvex_DynamicAxleSteerAngle::OnEnableInit() {
    CacheComponents();
    wallContactTimer = lastInput = burstTimer = 0;
    wasInputActive = false;
}

void Torvex_DynamicAxleSteerAngle::CacheComponents() {
    if (!carController) carController = GetInParents<Torvex_CarController>(true);
    if (!rb) rb = GetInParents<RigidBody>(true);
    if (steerAxles.empty() && carController) AutoFindSteerAxles();
    if (defaults.empty())
        for (const Ref<Torvex_Axle>& axle : steerAxles) defaults.push_back({axle, axle->steerSpeed, axle->maxSteerAngle});
}

void Torvex_DynamicAxleSteerAngle::AutoFindSteerAxles() {
    steerAxles = carController->GetAllInChildren<Torvex_Axle>(true);
    std::erase_if(steerAxles, [](const Ref<Torvex_Axle>& axle) { return !axle->isSteer; });
}

void Torvex_DynamicAxleSteerAngle::RestoreDefaults() {
    for (const AxleDefaults& was : defaults) {
        if (!was.axle) continue;
        was.axle->steerSpeed = was.steerSpeed;
        was.axle->maxSteerAngle = was.maxSteerAngle;
    }
}

// --- steering ---

void Torvex_DynamicAxleSteerAngle::FixedUpdate() {
    if (!carController || !rb) return;
    const float step = Time::PhysicsDelta();
    RunContactTimers(step);
    if (tuning->requireGrounded && !HasAnyGroundedSteerAxle()) return;

    // Behind the finish the car takes no input, but its assists still steer.
    const float asked = carController->canControl ? carController->steerInput_P : carController->Inputs()->steerInput;
    const float input = Clamp(asked, -1, 1);
    const float speed = carController->absoluteSpeed();
    const bool steering = std::abs(input) > tuning->inputDeadZone;
    const bool directionChanged = steering && std::abs(lastInput) > tuning->inputDeadZone && input * lastInput < 0;
    RunBurst(steering, directionChanged, step);
    const float yawPower = YawPower(speed, steering, directionChanged);
    SteerWheels(input, speed);
    if (!tuning->disableBodySteerAtVeryLowSpeed || speed >= tuning->veryLowSpeedCutoffKmh)
        ApplyArcadeBodySteering(input, speed, yawPower);
    lastInput = input;

    if (!debugLog) return;
    const Vector3 velocity = transform->DirectionToLocal(rb->Velocity());
    LogInfo(
        Format("[Torvex_DynamicAxleSteerAngle] speed={0:F1} input={1:F2} yawPower={2:F2} burst={3:F2} localX={4:F2} "
               "localZ={5:F2}",
               speed, input, yawPower, burstTimer, velocity.x, velocity.z));
}

bool Torvex_DynamicAxleSteerAngle::HasAnyGroundedSteerAxle() const {
    return std::ranges::any_of(steerAxles, [](const Ref<Torvex_Axle>& axle) { return axle->isSteer && axle->isGrounded; });
}

void Torvex_DynamicAxleSteerAngle::RunBurst(bool steering, bool directionChanged, float step) {
    if (steering && !wasInputActive) burstTimer = tuning->burstDuration;
    if (directionChanged) burstTimer = std::max(burstTimer, tuning->burstDuration * tuning->directionChangeBurstMultiplier);
    burstTimer = std::max(burstTimer - step, 0.f);
    wasInputActive = steering;
}

float Torvex_DynamicAxleSteerAngle::YawPower(float speedKmh, bool steering, bool directionChanged) const {
    const CarSteeringTuning& t = *tuning;
    const float burstLeft = t.burstDuration > 0.0001f ? Clamp01(burstTimer / t.burstDuration) : 0;
    const float burst = InverseLerp(t.burstStartSpeedKmh, t.burstFullSpeedKmh, speedKmh) * burstLeft * burstLeft;
    float power =
        Remap(speedKmh, t.yawPowerReductionStartsAtKmh, t.yawPowerReductionEndsAtKmh, t.lowSpeedYawPower, t.highSpeedYawPower);
    power *= agilityMultiplier * Lerp(1, t.burstYawMultiplier, burst);
    if (steering) power *= t.activeInputYawMultiplier;
    if (directionChanged) power *= t.directionChangeYawMultiplier;
    return power * Remap(speedKmh, t.highSpeedClampStartsAtKmh, t.highSpeedClampEndsAtKmh, 1, t.highSpeedYawClampMultiplier);
}

void Torvex_DynamicAxleSteerAngle::SteerWheels(float input, float speedKmh) {
    const float fast = InverseLerp(tuning->steerReductionStartsAtKmh, tuning->steerReductionEndsAtKmh, speedKmh);
    carController->steerInput_P = input;
    for (const Ref<Torvex_Axle>& axle : steerAxles) {
        if (!axle->isSteer) continue;
        axle->steerInput = input;
        axle->maxSteerAngle = Lerp(tuning->lowSpeedSteerAngle, tuning->highSpeedSteerAngle, fast);
        axle->steerSpeed = Lerp(tuning->lowSpeedSteerSpeed, tuning->highSpeedSteerSpeed, fast);
    }
}

void Torvex_DynamicAxleSteerAngle::ApplyArcadeBodySteering(float input, float speedKmh, float yawPower) {
    const CarSteeringTuning& t = *tuning;
    const float stability =
        Remap(speedKmh, t.stabilitySpeedFactorStartKmh, t.stabilitySpeedFactorEndKmh, 1, t.highSpeedStabilityMultiplier);
    const float share = InverseLerp(t.bodySteerStartSpeedKmh, t.bodySteerFullSpeedKmh, speedKmh);
    const bool steering = std::abs(input) > t.activeSteerInputThreshold;
    const float yawDamping = steering ? t.inputYawDamping * t.inputYawDampingReduction : t.noInputYawDamping;
    const float travel = Sign(carController->speed);  // backwards the wheels turn the car the other way
    const float yaw = travel * input * yawPower * share - stability * yawDamping * rb->AngularVelocity().y;
    rb->AddTorque(Vector3::Up() * yaw, ForceMode::Acceleration);

    float side = -Dot(rb->Velocity(), transform->Right()) * t.lateralVelocityDamping * stability * GetContactDampingScale();
    if (maxLateralDamping > 0) side = Clamp(side, -maxLateralDamping, maxLateralDamping);
    const Vector3 force = transform->Right() * side;
    rb->AddForce(wallContactTimer > 0 ? ReleasedFromWall(force, speedKmh) : force, ForceMode::Acceleration);
}

// --- walls and knocks ---

void Torvex_DynamicAxleSteerAngle::OnCollisionEnterProxy(const Collision& collision) {
    RegisterWallContact(collision);
    if (collision.relativeVelocity.Length() < contactImpactMinSpeed) return;
    if (collision.contacts.empty() || collision.contacts[0].normal.y > kGroundNormalY) return;
    contactAntiRollTimer = contactAntiRollTime;
    contactDampingTimer = contactDampingOffTime + contactDampingRampTime;
}

void Torvex_DynamicAxleSteerAngle::RegisterWallContact(const Collision& collision) {
    if (collision.body) return;
    Vector3 away;
    for (const ContactPoint& contact : collision.contacts)
        if (std::abs(contact.normal.y) <= kGroundNormalY) away += contact.normal.Flat();
    if (away.LengthSquared() < 0.0001f) return;
    wallNormal = away.Normalized();
    wallContactTimer = wallContactHoldTime;
}

void Torvex_DynamicAxleSteerAngle::RunContactTimers(float step) {
    if (contactDampingTimer > 0) contactDampingTimer -= step;
    if (wallContactTimer > 0) wallContactTimer -= step;
    if (contactAntiRollTimer <= 0) return;
    contactAntiRollTimer -= step;
    ApplyContactAntiRoll(step);
}

void Torvex_DynamicAxleSteerAngle::ApplyContactAntiRoll(float step) {
    const Quaternion rotation = rb->Rotation();
    const Vector3 up = rotation * Vector3::Up();
    if (!contactAntiRollEnabled || antiRollStartDeg <= 0 || Angle(up, Vector3::Up()) < antiRollStartDeg) return;
    rb->AddTorque(Cross(up, Vector3::Up()) * antiRollTorque, ForceMode::Acceleration);
    const float kept = std::exp(-antiRollDamping * step);
    rb->SetAngularVelocity(rotation * (rotation.Inverse() * rb->AngularVelocity() * Vector3{kept, 1, kept}));
}

float Torvex_DynamicAxleSteerAngle::GetContactDampingScale() const {
    if (contactDampingTimer <= 0) return 1;
    return contactDampingTimer > contactDampingRampTime ? 0 : 1 - contactDampingTimer / contactDampingRampTime;
}

float Torvex_DynamicAxleSteerAngle::GetWallReleaseAcceleration(float speedKmh) const {
    if (wallReleaseReferenceSpeedKmh <= 0 || speedKmh <= wallReleaseReferenceSpeedKmh) return wallReleaseAcceleration;
    const float ratio = speedKmh / wallReleaseReferenceSpeedKmh;
    return std::min(wallReleaseAcceleration * ratio * ratio, std::max(wallReleaseAcceleration, wallReleaseMaxAcceleration));
}

float Torvex_DynamicAxleSteerAngle::GetRawSteerInput() const {
    const Ref<Torvex_Input>& input = carController->Inputs();
    return input && input->inputs ? input->inputs->steerInput : carController->steerInput_P;
}

// A car that lies against a wall cannot turn away from it: its tail is in the way. So it is pushed off.
Vector3 Torvex_DynamicAxleSteerAngle::ReleasedFromWall(Vector3 force, float speedKmh) const {
    const float raw = GetRawSteerInput();
    if (std::abs(raw) < wallReleaseInputThreshold || Dot(transform->Right() * Sign(raw), wallNormal) <= kAwayFromWallDot)
        return force;
    const float intoWall = std::min(Dot(force, wallNormal), 0.f);
    return force + wallNormal * (std::abs(raw) * GetWallReleaseAcceleration(speedKmh) - intoWall);
}
