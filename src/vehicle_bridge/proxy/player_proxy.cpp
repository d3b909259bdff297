/*
 * Adds the player's side to the base proxy: steering is published per frame, acceleration and
 * nitro changes per physics step, and light buttons are passed on as events. The car parts' Init
 * must come first, since it fetches the controller; the race's Init then supplies the control
 * choices and creates the auto gas helper. From then on the helper is run from the physics steps
 * before and after the race start.
 */
#include "vehicle_bridge/proxy/player_proxy.h"

#include "engine/time/clock.h"
#include "foundation/events/hubs.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input_manager.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/auto_gas_and_brake.h"

DESCRIBE(PlayerDravikProxyController) {}

// Reads the shared variable at each call, so a changed setting shows at once. Valid after the
// race's Init has supplied it, as is AutoGas below.
bool PlayerDravikProxyController::AutomaticGear() const { return isAutomaticGear->Value; }
bool PlayerDravikProxyController::AutoGas() const { return carControlTypeVariable->carControlType == CarControlType::AUTO_GAS; }

void PlayerDravikProxyController::Init(const Ref<GearAndRatiosHolder>& gears, const Ref<BoolVariable>& automaticGear,
                                       RaceType type, const Ref<CarControlTypeVariable>& controlType) {
    DravikProxyControllerBase::Init(gears, automaticGear, type, controlType);
    // The holder may still carry lengths from earlier use. The total is cleared here on joining,
    // while the current length is also cleared in each physics step.
    activeCarDravikVariablesHolderSo->totalDriftLength->Value = 0;
    activeCarDravikVariablesHolderSo->currentDriftLength->Value = 0;
}

void PlayerDravikProxyController::OnSpawn() { CarHub::PlayerCarSpawned(this); }

void PlayerDravikProxyController::AddListeners() {
    using Self = PlayerDravikProxyController;
    // Outside a race scene there is no control choice to follow. The base drops these
    // subscriptions again in OnDisableInit.
    if (isRaceScene) subscriptions.Add(CarHub::OnCarControlSettingsChanged, Bind<&Self::OnCarControlSettingsChanged>(this));
    subscriptions.Add(Torvex_InputManager::OnPressedLeftIndicatorLights, Bind<&Self::OnLeftSignalPressed>(this));
    subscriptions.Add(Torvex_InputManager::OnPressedRightIndicatorLights, Bind<&Self::OnRightSignalPressed>(this));
    subscriptions.Add(Torvex_InputManager::OnPressedIndicatorLights, Bind<&Self::OnHazardPressed>(this));
    subscriptions.Add(Torvex_InputManager::OnPressedHighBeamLights, Bind<&Self::OnHighBeamPressed>(this));
}

// --- publishing ---

void PlayerDravikProxyController::UpdateSetRRCValuesToHolderValues() {
    activeCarDravikVariablesHolderSo->steerInput->Value = carControllerV3->steerInput_V;
}

void PlayerDravikProxyController::FixedUpdateSetRRCValuesToHolderValues() {
    DravikProxyControllerBase::FixedUpdateSetRRCValuesToHolderValues();
    activeCarDravikVariablesHolderSo->currentDriftLength->Value = 0;
    SetAcceleration(Time::PhysicsDelta());
    // Reports changes, not states: the two values differ here, so negating the old one gives the
    // new one. Holding nitro for many steps raises one event at its start and one at its end.
    if (Dravik_IsUsingNOS() != wasUsingNitro) OnUseNitro(!wasUsingNitro);
}

void PlayerDravikProxyController::SetAcceleration(float deltaTime) {
    const float speed = carControllerV3->speed;
    // From 100 to 100.4 km/h in a step of 0.02 s gives 20 km/h per second. The speed is signed, so
    // gaining speed backwards gives a negative value. The first step compares with 0.
    activeCarDravikVariablesHolderSo->acceleration->Value = (speed - speedOnPreviousFrame) / deltaTime;
    speedOnPreviousFrame = speed;
}

void PlayerDravikProxyController::OnUseNitro(bool inUse) {
    // Stored before the event goes out, so the state is already current while listeners run.
    wasUsingNitro = inUse;
    RaceHub::PlayerCarUseNitro(inUse);
}

// --- who drives ---

void PlayerDravikProxyController::SetPlayerVehicleAutoGasAndBrake() {
    // Reuses a helper that is already on the object, so joining a race again does not leave two of
    // them writing the throttle.
    playerVehicleAutoGasAndBrake = object->GetOrAdd<PlayerVehicleAutoGasAndBrake>();
    playerVehicleAutoGasAndBrake->Init(carControllerV3, AutoGas());
}

// The race has written the new choice into the variable before: it listens since before the car was there.
void PlayerDravikProxyController::OnCarControlSettingsChanged(Ref<CarControlSettings>) {
    // The helper keeps its own copy of the choice, which would stay old without this. Before the
    // race's Init there is no helper, and its creation reads the current choice anyway.
    if (playerVehicleAutoGasAndBrake) playerVehicleAutoGasAndBrake->isAutoGas = AutoGas();
}

void PlayerDravikProxyController::ApplyAutoGas() {
    if (playerVehicleAutoGasAndBrake) playerVehicleAutoGasAndBrake->ApplyAutoGas();
}

// Repeating this in each step after the race end changes nothing further.
void PlayerDravikProxyController::RaceEndPhysicValues() { carControllerV3->canControl = false; }

void PlayerDravikProxyController::DisableDravikCarController(bool disabled) {
    carControllerV3->SetEnabled(!disabled);
    // The wheels are switched separately, as disabling the controller alone would leave them
    // enabled.
    for (const Ref<Torvex_WheelCollider>& wheel : carControllerV3->AllWheelColliders()) wheel->SetEnabled(!disabled);
}
