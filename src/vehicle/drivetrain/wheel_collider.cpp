// What a wheel does in a physics step. How it looks and sounds, and what damages it, stands in wheel_looks.cpp.
#include "vehicle/drivetrain/wheel_collider.h"

#include "engine/assets/content.h"
#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/ground_materials.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/effects/skidmarks.h"

DESCRIBE(Torvex_WheelCollider) {
    FIELD(alignWheels);
    FIELD(wheelModel);
    FIELD(spinModel).MayBeEmpty();
    FIELD(width);
    FIELD(camber);
    FIELD(caster);
    FIELD(offset);
    FIELD(grip);
    FIELD(drawSkid);
    FIELD(deflatedRadiusMultiplier);
    FIELD(deflatedStiffnessMultiplier);
    FIELD(driftMode);
    FIELD(wheelbase);
    FIELD(trackWidth);
}

namespace {

constexpr float kTemperatureIncrease = 25;  // °C per second for each unit of slip
constexpr float kTemperatureDecrease = 4;   // °C per second
constexpr float kColdestTyre = 20, kHottestTyre = 125;
constexpr float kMassDivider = 25;                // the car's mass to that of a wheel
constexpr float kSpring = 50000, kDamper = 3500;  // where the physics' wheel has none
constexpr float kLeastBrake = 5;                  // N·m; less is not applied
constexpr float kLeastMotor = 1;
constexpr float kHandbrakeDivisor = 5;  // the handbrake takes this part of the sideways grip
constexpr float kGearSpeedTolerance = 1.02f;
constexpr float kFeedbackTorque = 500;  // N·m that an intensity of 1 stands for

bool IsAtOrigin(Vector3 v) { return v.LengthSquared() < 1e-10f; }

// What smoothed values follow in the present step or frame.
float FilterShare() {
    static float seconds = 0, share = 0;
    if (const float now = Time::Delta(); now != seconds) {
        seconds = now;
        share = Clamp01(1 - std::pow(0.85f, now / 0.02f));
    }
    return share;
}

}  // namespace

void Torvex_WheelCollider::FindWheelCollider() { _wheelCollider = Get<::WheelCollider>(); }
bool Torvex_WheelCollider::IsAttached() { return WheelCollider() && WheelCollider()->IsEnabled(); }

// --- life ---

void Torvex_WheelCollider::Awake() {
    Torvex_Component::Awake();
    if (!wheelModel) {
        LogError("Wheel model is not selected for " + object->name + ". Disabling this wheelcollider.");
        SetEnabled(false);
        return;
    }
    if (const Ref<Torvex_Settings>& settings = Torvex_Settings::Instance())
        object->layer = LayerNamed(settings->TorvexWheelColliderLayer);
    const SuspensionSpring spring = WheelCollider() ? WheelCollider()->suspensionSpring : SuspensionSpring{0, 0, 0};
    BaseSuspensionSpring = spring.spring > 0 ? spring.spring : kSpring;
    BaseSuspensionDamper = spring.damper > 0 ? spring.damper : kDamper;
    cachedGroundMaterials = Torvex_GroundMaterials::Instance();
    cachedSkidmarksManager = Torvex_SkidmarksManager::Instance();
}

void Torvex_WheelCollider::Start() {
    if (TorvexSettings() && TorvexSettings()->useFixedWheelColliders && WheelCollider() && CarController() &&
        CarController()->Rigid())
        WheelCollider()->mass = CarController()->Rigid()->Mass() / kMassDivider;
    PrepareModel();
    StartRoutine(CreateAudio());
}

void Torvex_WheelCollider::Update() {
    if (alignWheels) Align();
}

void Torvex_WheelCollider::FixedUpdate() {
    if (!IsAttached() || !CarController()) return;
    Torvex_CarController& car = *CarController();
    wheelRPM2Speed = std::abs(WheelRPM()) > 0.01f ? WheelCollider()->radius * 2 * kPi * WheelRPM() * 0.06f : 0;
    MotorTorque(car);
    BrakeTorque();
    GroundMaterial();
    Frictions();
    SkidMarks(car);
    WheelTemperature();
    SkidSound(car);
    DamageToeError();
    engineBrakeTorqueNm = 0;
}

void Torvex_WheelCollider::Reload() {
    wheelRotation = bumpForce = oldForce = 0;
    steerInput = handbrakeInput = motorTorque = brakeTorque = engineBrakeTorqueNm = 0;
    cutTractionESP = cutTractionTCS = cutBrakeABS = 0;
    skidVolume = damageSteerBias = 0;
    lastSkidmark = -1;
    deflationT = deflated ? 1 : 0;
    if (!deflated) defRadius = -1;
    Silence();
}

// --- readings ---

float Torvex_WheelCollider::WheelRPM() {
    if (!WheelCollider()) return 0;
    if (WheelCollider()->IsGrounded()) _filteredRpm += (WheelCollider()->Rpm() - _filteredRpm) * FilterShare();
    return _filteredRpm;
}

namespace {
float FilteredOncePerFrame(float& filtered, int& lastFrame, float raw) {
    if (std::exchange(lastFrame, Time::Frame()) != Time::Frame()) filtered += (raw - filtered) * FilterShare();
    return filtered;
}
}  // namespace

float Torvex_WheelCollider::ForwardSlip() {
    if (!WheelCollider()) return 0;
    return FilteredOncePerFrame(_filteredForwardSlip, _forwardSlipLastFrame, isGrounded ? wheelHit.forwardSlip : 0);
}
float Torvex_WheelCollider::SidewaysSlip() {
    if (!WheelCollider()) return 0;
    return FilteredOncePerFrame(_filteredSidewaysSlip, _sidewaysSlipLastFrame, isGrounded ? wheelHit.sidewaysSlip : 0);
}

float Torvex_WheelCollider::NegativeFeedbackIntensity() const { return Clamp01(engineBrakeTorqueNm / kFeedbackTorque); }
void Torvex_WheelCollider::SetNegativeFeedbackIntensity(float intensity) {
    engineBrakeTorqueNm = std::max(0.f, kFeedbackTorque * intensity);
}

// --- what others ask for ---

void Torvex_WheelCollider::AddMotorTorque(float torque) {
    if (IsAttached()) motorTorque += torque;
}
void Torvex_WheelCollider::AddBrakeTorque(float torque) {
    if (IsAttached()) brakeTorque += torque;
}
void Torvex_WheelCollider::AddHandbrakeTorque(float torque) {
    if (!IsAttached()) return;
    brakeTorque += torque;
    handbrakeInput += Clamp01(torque / 1000);
}
void Torvex_WheelCollider::AddEngineBrakeTorque(float nmAtWheel) {
    if (IsAttached() && nmAtWheel > 0) engineBrakeTorqueNm += nmAtWheel;
}
void Torvex_WheelCollider::AddNegativeFeedback(float intensity) { AddEngineBrakeTorque(Clamp01(intensity) * kFeedbackTorque); }
void Torvex_WheelCollider::CutTractionESP(float cut) {
    if (IsAttached()) cutTractionESP = cut;
}
void Torvex_WheelCollider::CutTractionTCS(float cut) {
    if (IsAttached()) cutTractionTCS = cut;
}
void Torvex_WheelCollider::CutBrakeABS(float cut) {
    if (IsAttached()) cutBrakeABS = cut;
}

void Torvex_WheelCollider::ApplySteering(float steeringAngle) {
    if (!IsAttached()) return;
    float angle = 0;
    if (steeringAngle != 0) {
        // Both wheels roll around one point on the line of the rear axle.
        const float radius = wheelbase / std::tan(std::abs(steeringAngle) * kToRadians);
        const bool inner = IsRightWheel() == (steeringAngle > 0);
        angle = std::atan2(wheelbase, radius + (inner ? -trackWidth : trackWidth) / 2) * kToDegrees * Sign(steeringAngle);
    }
    WheelCollider()->steerAngle = angle + damageSteerBias;
}

// The ground gives the stiffness in the next step.
void Torvex_WheelCollider::SetFrictionCurvesForward(float extremumSlip, float extremumValue, float asymptoteSlip,
                                                    float asymptoteValue) {
    if (WheelCollider()) WheelCollider()->forwardFriction = {extremumSlip, extremumValue, asymptoteSlip, asymptoteValue, 0};
}
void Torvex_WheelCollider::SetFrictionCurvesSideways(float extremumSlip, float extremumValue, float asymptoteSlip,
                                                     float asymptoteValue) {
    if (WheelCollider()) WheelCollider()->sidewaysFriction = {extremumSlip, extremumValue, asymptoteSlip, asymptoteValue, 0};
}
void Torvex_WheelCollider::SetSuspension(float spring, float damper, float distance) {
    SetSuspensionForces(spring, damper);
    if (WheelCollider()) WheelCollider()->suspensionDistance = distance;
}
void Torvex_WheelCollider::SetSuspensionForces(float spring, float damper) {
    if (!WheelCollider()) return;
    WheelCollider()->suspensionSpring.spring = spring;
    WheelCollider()->suspensionSpring.damper = damper;
}

// --- the step ---

void Torvex_WheelCollider::MotorTorque(Torvex_CarController& car) {
    float torque = std::exchange(motorTorque, 0);
    const float forward = std::abs(ForwardSlip());
    if (torque >= 0) {
        if (cutTractionESP != 0) torque -= std::max(0.f, torque * std::abs(SidewaysSlip()) * cutTractionESP);
        torque = std::max(0.f, torque);
        if (cutTractionTCS != 0 && forward > 0.05f && WheelRPM() >= 0) torque -= std::max(0.f, torque * forward * cutTractionTCS);
        torque = std::max(0.f, torque);
        if (wheelRPM2Speed < -50 || OverTorque(car)) torque = 0;
    } else if (cutTractionTCS != 0 && forward > 0.05f && WheelRPM() < 0) {
        torque = std::min(0.f, torque + std::max(0.f, -torque * forward * cutTractionTCS));
    }
    if (std::abs(torque) < kLeastMotor) torque = 0;
    if (engineBrakeTorqueNm > 0 && std::abs(wheelRPM2Speed) > 0.5f) torque -= engineBrakeTorqueNm * Sign(wheelRPM2Speed);
    WheelCollider()->motorTorque = torque;
    cutTractionESP = cutTractionTCS = 0;
}

// Whether the wheel already turns as fast as the engine can drive it.
bool Torvex_WheelCollider::OverTorque(Torvex_CarController& car) {
    if ((car.Engine() && !car.Engine()->engineRunning) || car.absoluteSpeed() > car.maximumSpeed) return true;
    if (!car.Gearbox()) return false;
    const List<float>& speeds = car.Gearbox()->TargetSpeeds();
    const int gear = car.Gearbox()->currentGear;
    return gear >= 0 && gear < speeds.Count() &&
           std::abs(wheelRPM2Speed) > speeds[static_cast<size_t>(gear)] * kGearSpeedTolerance;
}

void Torvex_WheelCollider::BrakeTorque() {
    float torque = std::exchange(brakeTorque, 0);
    if (const float cut = std::exchange(cutBrakeABS, 0); cut != 0) torque = std::max(0.f, torque - std::max(0.f, torque * cut));
    WheelCollider()->brakeTorque = torque >= kLeastBrake ? torque : 0;
}

const GroundMaterialFrictions* Torvex_WheelCollider::Ground() const {
    if (!cachedGroundMaterials || groundIndex < 0 || groundIndex >= cachedGroundMaterials->frictions.Count()) return nullptr;
    return cachedGroundMaterials->frictions[static_cast<size_t>(groundIndex)].Get();
}

void Torvex_WheelCollider::GroundMaterial() {
    isGrounded = WheelCollider()->GetGroundHit(wheelHit);
    if (!isGrounded || IsAtOrigin(wheelHit.point) || !wheelHit.collider || !cachedGroundMaterials) {
        groundIndex = 0;
        return;
    }
    const Ref<PhysicsMaterial>& surface = wheelHit.collider->material;
    const List<Ref<GroundMaterialFrictions>>& frictions = cachedGroundMaterials->frictions;
    for (size_t i = 0; i < frictions.size(); ++i)
        if (frictions[i] && frictions[i]->groundMaterial == surface) {
            groundIndex = static_cast<int>(i);
            return;
        }
    GroundOfTerrain(surface);
}

void Torvex_WheelCollider::GroundOfTerrain(const Ref<PhysicsMaterial>& surface) {
    const Ref<Torvex_SceneManager>& scene = TorvexSceneManager();
    if (!scene || !scene->terrainsInitialized || cachedGroundMaterials->terrainFrictions.empty()) {
        groundIndex = 0;
        return;
    }
    const auto frictions = std::ranges::find_if(cachedGroundMaterials->terrainFrictions, [&](const Ref<TerrainFrictions>& one) {
        return one && one->groundMaterial == surface;
    });
    if (frictions == cachedGroundMaterials->terrainFrictions.end()) return;
    const auto terrain =
        std::ranges::find_if(scene->terrains, [&](const Terrains& one) { return one.terrainCollider == surface; });
    if (terrain == scene->terrains.end() || !terrain->terrain || terrain->mSplatmapData.empty()) return;

    const Vector3 place = transform->Position() - terrain->terrain->transform->Position();
    const Vector3 size = terrain->mTerrainData ? terrain->mTerrainData->size : Vector3();
    const float x = size.x != 0 ? place.x / size.x * static_cast<float>(terrain->alphamapWidth) : 0;
    const float z = size.z != 0 ? place.z / size.z * static_cast<float>(terrain->alphamapHeight) : 0;
    if (!(x >= 0 && z >= 0 && x < static_cast<float>(terrain->alphamapWidth) && z < static_cast<float>(terrain->alphamapHeight)))
        return;
    for (int layer = 0; layer < terrain->mNumTextures; ++layer)
        if (terrain->Weight(static_cast<int>(x), static_cast<int>(z), layer) > 0) groundIndex = layer;
    const List<SplatmapIndexes>& indexes = (*frictions)->splatmapIndexes;
    if (groundIndex >= 0 && groundIndex < indexes.Count()) groundIndex = indexes[static_cast<size_t>(groundIndex)].index;
}

void Torvex_WheelCollider::Frictions() {
    const float handbrake = std::exchange(handbrakeInput, 0);
    const GroundMaterialFrictions* ground = Ground();
    if (!ground || !connectedAxle) return;
    isSkidding = TotalSlip() >= ground->slip;
    float forward = ground->forwardStiffness * grip;
    float sideways =
        connectedAxle->tractionHelpedSidewaysStiffness * grip * ground->sidewaysStiffness * (1 - handbrake / kHandbrakeDivisor);
    if (deflated) {
        const float flat = Lerp(1, deflatedStiffnessMultiplier, deflationT);
        forward *= flat;
        sideways *= flat;
    }
    if (driftMode) {
        forward *= driftForwardStiffnessMultiplier;
        sideways *= driftSidewaysStiffnessMultiplier;
    }
    ::WheelCollider& wheel = *WheelCollider();
    wheel.forwardFriction.stiffness = forward;
    wheel.sidewaysFriction.stiffness = sideways;
    wheel.wheelDampingRate = Lerp(ground->damp, ground->damp / 2, std::min(std::abs(wheel.motorTorque) / 100, 1.f));
}

void Torvex_WheelCollider::SkidMarks(Torvex_CarController& car) {
    const GroundMaterialFrictions* ground = Ground();
    if (!drawSkid || !ground) return;
    const float slip = TotalSlip() - ground->slip;
    int next = -1;
    if (slip > 0 && isGrounded && cachedSkidmarksManager && car.Rigid()) {
        const Vector3 velocity = car.Rigid()->Velocity(), point = wheelHit.point + velocity * Time::Delta();
        if (velocity.Length() > 0.1f && !IsAtOrigin(wheelHit.normal) && !IsAtOrigin(wheelHit.point) && point.Length() >= 0.1f)
            next = cachedSkidmarksManager->AddSkidMark(point, wheelHit.normal, slip, width, lastSkidmark, groundIndex);
    }
    lastSkidmark = next;
}

void Torvex_WheelCollider::WheelTemperature() {
    if (isSkidding) totalWheelTemp += Time::Delta() * kTemperatureIncrease * TotalSlip();
    totalWheelTemp = Clamp(totalWheelTemp - Time::Delta() * kTemperatureDecrease, kColdestTyre, kHottestTyre);
}

void Torvex_WheelCollider::DamageToeError() {
    if (connectedAxle && connectedAxle->isSteer) return;  // its steering holds the error
    if (damageSteerBias == 0 && !toeErrorApplied) return;
    WheelCollider()->steerAngle = damageSteerBias;
    toeErrorApplied = damageSteerBias != 0;
}
