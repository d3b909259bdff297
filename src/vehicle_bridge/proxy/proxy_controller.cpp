/*
 * Connects one simulated car to the game: it fetches the car's controller and gearbox, copies
 * their state into the variables holder in each physics step, and turns race events into entries
 * there. The parts' Init comes first, then OnEnableInit subscribes, and the race's Init hands over
 * settings and calls the hooks that subclasses fill. Subclasses share carControllerV3 and the
 * holder, and the publishing hooks rely on both being set. The last part switches the car's
 * physics off for a recording and back on again.
 */
#include "vehicle_bridge/proxy/proxy_controller.h"

#include "engine/assets/content.h"
#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/gear_and_ratios_holder.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/nos.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE_ENUM(TurnSignalButton, Left, Right, Hazard);

namespace {

// Paths below the car's root. Switching off and on again both use this list, so they stay a pair;
// a car that lacks one of the objects is skipped there.
constexpr const char* kBodyColliders[] = {"ColliderMesh/Top Body", "ColliderMesh/MainBody"};

// Both wheels get the same angle, without mirroring. A missing axle is ignored, but an existing
// one must have both its wheels.
void SetAxleCamber(const Ref<Torvex_Axle>& axle, float degrees) {
    if (axle) axle->leftWheelCollider->camber = axle->rightWheelCollider->camber = degrees;
}

// The nitro part is optional, and so is the manager that holds it; null covers a gap at any stage,
// including a missing car.
const Torvex_Nos* NosOf(const Ref<Torvex_CarController>& car) {
    return car && car->OtherAddonsManager() ? car->OtherAddonsManager()->Nos().Get() : nullptr;
}

}  // namespace

// --- life ---

void DravikProxyControllerBase::Init(const Ref<CarComponentController>& controller, bool inRace) {
    isRaceScene = inRace;
    // Events name a car by its transform, so this is also the identity that the handlers below
    // compare with.
    root = controller->transform;
    carControllerV3 = controller->Get<Torvex_CarController>();
    gearbox = controller->GetInChildren<Torvex_Gearbox>(true);
}

void DravikProxyControllerBase::Init(const Ref<GearAndRatiosHolder>& gears, const Ref<BoolVariable>& automaticGear, RaceType type,
                                     const Ref<CarControlTypeVariable>& controlType) {
    // The settings are stored before the hooks run, because the player's hook asks AutoGas(),
    // which reads carControlTypeVariable.
    gearAndRatiosHolder = gears;
    isAutomaticGear = automaticGear;
    carControlTypeVariable = controlType;
    raceType = type;
    activeCarDravikVariablesHolderSo->nitroValue->Value = 0;
    // The player's version reads the controller, so the parts' Init must have run by now.
    UpdateSetRRCValuesToHolderValues();
    SetPlayerVehicleAutoGasAndBrake();
}

void DravikProxyControllerBase::OnEnableInit() {
    AddListeners();
    if (gearbox) gearbox->OnGearChanged += Bind<&DravikProxyControllerBase::OnDravikGearChanged>(this);
    // Kept in a group of its own, so that the race start can be dropped alone while the other
    // subscriptions go on.
    untilStart.Add(RaceHub::OnRaceStarted, Bind<&DravikProxyControllerBase::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnBrakeZoneEntered, Bind<&DravikProxyControllerBase::OnBrakeZoneEntered>(this));
    subscriptions.Add(RaceHub::OnRaceIsOverForCar, Bind<&DravikProxyControllerBase::OnRaceIsOverForCar>(this));
}

void DravikProxyControllerBase::OnDisableInit() {
    // The gearbox event is in neither group and has to be removed by hand, with the same method
    // and object as it was added. Enabling the car again sets up all of these anew, the race start
    // included.
    if (gearbox) gearbox->OnGearChanged -= Bind<&DravikProxyControllerBase::OnDravikGearChanged>(this);
    untilStart.Clear();
    subscriptions.Clear();
}

// Overrides call this too; without it a second start event would run them again.
void DravikProxyControllerBase::OnRaceStarted() { untilStart.Clear(); }

// The number goes out as the gearbox gives it, without the 1 that is added to the published gear.
void DravikProxyControllerBase::OnDravikGearChanged(int gear) { RaceHub::GearChangedTo(this, gear); }

void DravikProxyControllerBase::OnBrakeZoneEntered(bool entered, Ref<Transform> car, float) {
    // The event is heard by the proxies of all cars, so one that concerns another car is ignored.
    if (car == root && activeCarDravikVariablesHolderSo) activeCarDravikVariablesHolderSo->isInBrakeZone->Value = entered;
}

void DravikProxyControllerBase::OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable> raceTime) {
    if (car != root || !activeCarDravikVariablesHolderSo) return;
    // The time is copied, so later changes to the race's variable do not reach the holder. It is
    // written before the flag, so whoever sees the flag finds the time in place.
    activeCarDravikVariablesHolderSo->raceFinishTime->Value = raceTime->Value;
    activeCarDravikVariablesHolderSo->isRaceOverForThisCar->Value = true;
}

// --- publishing ---

void DravikProxyControllerBase::UpdateInit() {
    if (activeCarDravikVariablesHolderSo) UpdateSetRRCValuesToHolderValues();
}

void DravikProxyControllerBase::FixedUpdate() {
    // These checks stand for the overrides as well, which use the holder and the controller
    // without asking again.
    if (activeCarDravikVariablesHolderSo && carControllerV3) FixedUpdateSetRRCValuesToHolderValues();
}

void DravikProxyControllerBase::FixedUpdateSetRRCValuesToHolderValues() {
    ActiveCarDravikVariablesHolder_SO& to = *activeCarDravikVariablesHolderSo;
    Torvex_CarController& car = *carControllerV3;
    const Torvex_Nos* nos = NosOf(carControllerV3);
    // The fill amount is what the nitro part holds, while nitroValue below comes from the
    // controller's input. A car without nitro shows an amount of 0.
    to.nitroFillAmount->Value = nos ? nos->amount : 0;
    to.nitroValue->Value = car.nosInput_V;
    // The simulation counts gears from 0, readers from 1: its gear 2 is published as 3.
    to.gear->Value = car.currentGear + 1;
    to.rpm->Value = car.engineRPM;
    to.throttleInput->Value = car.throttleInput_V;
    to.brakeInput->Value = car.brakeInput_V;
    to.minEngineRPM->Value = car.minEngineRPM;
    to.speed->Value = to.fakeSpeed->Value = car.speed;
    // Takes absoluteSpeed() instead of the signed speed published above. The finish handler sets
    // the flag that stops this record, so rolling on after the finish cannot raise it.
    to.TrackRaceTopSpeed(car.absoluteSpeed());
    to.finalRatio->Value = car.GetFinalDriveRatio();
    // Written again in each step, so a value set from elsewhere does not outlast the next one. The
    // drift scores are not touched here.
    to.isDrifting->Value = false;
    to.maxEngineTorque->Value = to.signedDriftAngle->Value = to.driftAngle->Value = to.angularVelocityY->Value = 0;
}

// --- the simulated car ---

float DravikProxyControllerBase::Dravik_Speed() const { return carControllerV3->speed; }
// The plain getters for speed, gear and final ratio use the controller unchecked, so they need
// Init first. Those that check it answer 0 or false before that.
float DravikProxyControllerBase::Dravik_MaxSpeed() const { return carControllerV3->maximumSpeed; }
// The length of the velocity vector: it is not negative in reverse, and sideways and vertical
// movement count too.
float DravikProxyControllerBase::Dravik_RigidbodySpeed() const { return carControllerV3->Rigid()->Velocity().Length(); }
int DravikProxyControllerBase::Dravik_CurrentGear() const { return carControllerV3->currentGear; }
// There is one target speed per gear, so their number serves as the gear count.
int DravikProxyControllerBase::Dravik_MaxGearCount() const { return gearbox ? gearbox->TargetSpeeds().Count() : 0; }
// Goes by the controller's direction, whereas Dravik_IsGearboxInReverse asks the gearbox.
bool DravikProxyControllerBase::Dravik_IsInReverseGear() const { return carControllerV3 && carControllerV3->direction == -1; }
float DravikProxyControllerBase::Dravik_FinalRatio() const { return carControllerV3->GetFinalDriveRatio(); }
float DravikProxyControllerBase::Dravik_GearShiftUpRPM() const { return gearbox->shiftUpRPM; }
void DravikProxyControllerBase::SetDravik_GearShiftUpRPM(float rpm) { gearbox->shiftUpRPM = rpm; }
float DravikProxyControllerBase::RealizedBrakeInput() const { return carControllerV3 ? carControllerV3->brakeInput_V : 0; }
// A different input field from the one published as throttleInput, so the two need not agree.
float DravikProxyControllerBase::ThrottleInputNow() const { return carControllerV3 ? carControllerV3->throttleInput_P : 0; }
float DravikProxyControllerBase::EngineRPMNow() const { return carControllerV3 ? carControllerV3->engineRPM : 0; }
// 0 is also the lowest gear's index, so the result does not tell a missing gearbox from that gear.
int DravikProxyControllerBase::Dravik_GearboxGear() const { return gearbox ? gearbox->currentGear : 0; }
bool DravikProxyControllerBase::Dravik_IsShiftingGear() const { return gearbox && gearbox->shiftingNow; }
bool DravikProxyControllerBase::Dravik_IsGearboxInReverse() const { return gearbox && gearbox->IsInReverseGear(); }

bool DravikProxyControllerBase::Dravik_IsManualTransmission() const {
    return gearbox && gearbox->transmissionType == TransmissionType::Manual;
}

bool DravikProxyControllerBase::Dravik_IsUsingNOS() const {
    const Torvex_Nos* nos = NosOf(carControllerV3);
    return nos && nos->nosInUse;
}

float DravikProxyControllerBase::Dravik_MaxEngineRPM() const {
    return carControllerV3 && carControllerV3->Engine() ? carControllerV3->Engine()->maxEngineRPM : 0;
}

int DravikProxyControllerBase::Dravik_GroundedWheelCount() const {
    // Empty entries among the wheels count as not grounded.
    const auto isGrounded = [](const Ref<Torvex_WheelCollider>& wheel) { return wheel && wheel->isGrounded; };
    return static_cast<int>(std::ranges::count_if(carControllerV3->AllWheelColliders(), isGrounded));
}

float DravikProxyControllerBase::Dravik_RawSteerInput() const {
    const Ref<Torvex_Input>& input = carControllerV3->Inputs();
    // This is the input before steer assist: the assist below changes the outer steerInput and
    // leaves this one alone.
    return input && input->inputs ? input->inputs->steerInput : 0;
}

// Adds to the steering already there and limits the sum, so 0.9 with 0.3 more becomes 1. Without
// an input part nothing happens.
void DravikProxyControllerBase::Dravik_ApplySteerAssist(float additiveSteerValue) {
    if (const Ref<Torvex_Input>& input = carControllerV3->Inputs())
        input->steerInput = Clamp(input->steerInput + additiveSteerValue, -1, 1);
}

// The garage sets the camber before the car's parts are initialised.
Torvex_CarController& DravikProxyControllerBase::CarControllerForCustomization() {
    // The result is kept for later calls, and Init replaces it with the one from the component
    // controller. One must exist above this component, since the callers use it unchecked.
    if (!carControllerV3) carControllerV3 = GetInParents<Torvex_CarController>(true);
    return *carControllerV3;
}

void DravikProxyControllerBase::SetDravik_CamberAngleFrontAxis(float degrees) {
    SetAxleCamber(CarControllerForCustomization().FrontAxle(), degrees);
}

void DravikProxyControllerBase::SetDravik_CamberAngleRearAxis(float degrees) {
    SetAxleCamber(CarControllerForCustomization().RearAxle(), degrees);
}

// --- moved by a recording ---

void DravikProxyControllerBase::DisablePhysics() {
    // Gravity and colliders go separately: without gravity but with colliders the car could still
    // be pushed, and without colliders but with gravity it would fall.
    carControllerV3->Rigid()->SetUsesGravity(false);
    for (const char* path : kBodyColliders)
        if (Transform* body = root->Find(path)) body->object->SetActive(false);
    for (const Ref<WheelCollider>& wheel : root->GetAllInChildren<WheelCollider>()) wheel->SetEnabled(false);
}

void DravikProxyControllerBase::SetDravikComponents(bool enabled) {
    for (const Ref<Torvex_Component>& part : root->GetAllInChildren<Torvex_Component>()) part->SetEnabled(enabled);
}

void DravikProxyControllerBase::EnablePhysicsAgainWithResetLayer() {
    const int resetLayer = LayerNamed("ResetLayer");
    for (const char* path : kBodyColliders)
        if (Transform* body = root->Find(path)) {
            // The layer is set while the body is still inactive, so it does not come back on its
            // old layer.
            body->object->layer = resetLayer;
            body->object->SetActive(true);
        }
    RigidBody& rigid = *carControllerV3->Rigid();
    // Read before gravity and the wheels return and written back after them, so that switching
    // them on does not cost the car the speed at which it should roll on.
    const Vector3 velocity = rigid.Velocity();
    rigid.SetUsesGravity(true);
    for (const Ref<WheelCollider>& wheel : root->GetAllInChildren<WheelCollider>(true)) {
        wheel->SetEnabled(true);
        wheel->object->layer = resetLayer;
    }
    rigid.SetVelocity(velocity);
    // Comes last, so the simulation resumes with its colliders, gravity and speed already in
    // place.
    SetDravikComponents(true);
}
