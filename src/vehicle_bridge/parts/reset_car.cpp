/*
 * Watches a racing car from frame to frame and calls for a reset when it goes the wrong way or
 * lies over. UpdateInit runs the checks and then the countdown of the window in which the wrong
 * way is ignored. Results leave through the holder's isCarResetting flag and, for the player,
 * through RaceHub. Until SetActiveCarDravikVariables has supplied the holder, UpdateInit does
 * nothing.
 */
#include "vehicle_bridge/parts/reset_car.h"

#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(ResetCar) {}

namespace {

constexpr float kLyingSpeed = 5;      // km/h below which a car on its side counts as lying
constexpr float kLyingRoll = 60;      // degrees
constexpr float kLyingTime = 2;       // s
constexpr float kCrashMinSpeed = 5;   // km/h
constexpr float kCrashChange = 0.4f;  // share of the speed, lost or gained within a frame

}  // namespace

void ResetCar::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    isPlayer = controller->GetCarComponent<DravikProxyControllerBase>()->isPlayer();
    rootTransform = controller->transform;
    rigidBody = controller->Get<RigidBody>();
}

void ResetCar::SetActiveCarDravikVariables(const Ref<ActiveCarDravikVariablesHolder_SO>& holder) {
    RaceCarComponent::SetActiveCarDravikVariables(holder);
    // A flag left over in the holder could otherwise cause a reset or show one that is not under
    // way.
    holder->isGoingWrongWay->Value = false;
    holder->isCarResetting->Value = false;
}

void ResetCar::OnEnableInit() {
    // Kept apart from the other subscription, so that OnRaceStarted can drop it without losing the
    // end of the race.
    untilStart.Add(RaceHub::OnRaceStarted, Bind<&ResetCar::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&ResetCar::OnRaceEnd>(this));
}

void ResetCar::OnDisableInit() {
    untilStart.Clear();
    subscriptions.Clear();
}

void ResetCar::OnRaceStarted() {
    // Opens the same window as a reset does, so a wrong-way flag cannot send the car back right at
    // the start.
    isResetCheckTimerFinished = false;
    isRaceStarted = true;
    untilStart.Clear();
}

void ResetCar::UpdateInit(float deltaTime) {
    if (!activeCarDravikVariablesHolder || isRaceEnd) return;
    if (activeCarDravikVariablesHolder->isRaceOverForThisCar->Value) {
        // Stays set from here on, as the countdown that clears it is no longer reached.
        activeCarDravikVariablesHolder->isCarResetting->Value = true;
        return;
    }
    CheckCarResetValues();
    CheckCarIsUpsideDown(deltaTime);
    if (isPlayer && isRaceStarted) CheckCarCrash(deltaTime);
    if (!isResetCheckTimerFinished) CountDownResetWindow(deltaTime);
}

void ResetCar::CheckCarResetValues() {
    if (isRaceStarted && isResetCheckTimerFinished && activeCarDravikVariablesHolder->isGoingWrongWay->Value) Reset();
}

void ResetCar::CheckCarIsUpsideDown(float deltaTime) {
    if (activeCarDravikVariablesHolder->speed->Value >= kLyingSpeed || rigidBody->IsKinematic()) return;
    const float roll = rootTransform->Rotation().EulerAngles().z;
    // The angle runs from 0 to 360: a roll of -90 reads as 270 and counts as lying, one of -30
    // reads as 330 and does not.
    if (roll <= kLyingRoll || roll >= 360 - kLyingRoll) return;
    // Not cleared when the car rights itself: 1.5 s now and 0.6 s later make a reset.
    resetTime += deltaTime;
    if (resetTime <= kLyingTime) return;
    Reset();
    resetTime = 0;
}

void ResetCar::CheckCarCrash(float deltaTime) {
    const float speed = activeCarDravikVariablesHolder->speed->Value;
    crashEventTime += deltaTime;
    // From 50 km/h a change of more than 20 within a frame is a jolt. The minimum keeps out slow
    // cars, where 3 to 6 km/h would already double the speed.
    const bool jolt = previousSpeed > kCrashMinSpeed && std::abs(speed - previousSpeed) > kCrashChange * previousSpeed;
    // A jolt within the spacing is dropped and does not prolong it.
    if (jolt && crashEventTime >= kCrashSpacing) {
        crashEventTime = 0;
        RaceHub::PlayerCarCrash();
    }
    // Stored whether or not there was a jolt, so that the next call compares neighbouring frames.
    previousSpeed = speed;
}

void ResetCar::CountDownResetWindow(float deltaTime) {
    resetCheckTimer -= deltaTime;
    if (resetCheckTimer > 0) return;
    // Refilled for the next window, since Reset only clears the finished flag.
    resetCheckTimer = kResetWindow;
    isResetCheckTimerFinished = true;
    activeCarDravikVariablesHolder->isCarResetting->Value = false;
}

// Only the player's car is moved, by whoever knows its checkpoint; other drivers help themselves.
void ResetCar::Reset() {
    if (isPlayer) RaceHub::ResetPlayerCar(rootTransform);
    isResetCheckTimerFinished = false;
    activeCarDravikVariablesHolder->isCarResetting->Value = true;
}
