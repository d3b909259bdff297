/*
 * Two kinds of trigger answer a car with a customizer: one switches on the dashboard's
 * customization panel, the other hands the car to the showroom found in the scene. The showroom
 * swaps cameras and canvas, moves the car to its spot and takes control away until
 * DisableCustomization gives it back. The trigger remembers the car it sent and hides its marker,
 * and its Update shows the marker again once that car is far enough off.
 */
#include "vehicle/damage_fx/customization/station.h"

#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/physics/collider.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/torvex.h"
#include "vehicle/effects/dashboard.h"

DESCRIBE(Torvex_CustomizationStation) {}
DESCRIBE(Torvex_CustomizationTrigger) { FIELD(trigger); }
DESCRIBE(Torvex_CustomizationDemo) {
    FIELD(location).MayBeEmpty();
    FIELD(drivingCamera).MayBeEmpty();
    FIELD(showroomCamera).MayBeEmpty();
    FIELD(canvas).MayBeEmpty();
    Operation("DisableCustomization", &Self::DisableCustomization);
}

namespace {

constexpr float kRearmDistance = 30;  // m

Ref<Torvex_CarController> CustomizableCar(const Collider& collider) {
    // The collider may sit on a child of the car, so the car is sought among its parents. One
    // without a customizer comes back as null, which leaves callers a single test.
    const Ref<Torvex_CarController> car = collider.GetInParents<Torvex_CarController>();
    return car && car->Customizer() ? car : nullptr;
}

}  // namespace

void Torvex_CustomizationStation::OnTriggerEnter(Collider& other) {
    if (!CustomizableCar(other)) return;
    const Ref<Torvex_UIManager> dashboard = Torvex_UIManager::Instance();
    if (!dashboard) return LogError("Torvex_UIManager couldn't be found in the scene.");
    if (dashboard->customization) dashboard->customization->SetActive(true);
}

void Torvex_CustomizationTrigger::OnTriggerEnter(Collider& other) {
    const Ref<Torvex_CarController> car = CustomizableCar(other);
    // A hidden marker means the trigger is waiting for its last car to leave. Without a marker it
    // is not held back at all.
    if (!car || (trigger && !trigger->IsActiveSelf())) return;
    const Ref<Torvex_CustomizationDemo> showroom = Torvex_CustomizationDemo::Instance();
    if (!showroom) return LogError("Torvex_CustomizationDemo couldn't be found in the scene.");
    showroom->EnableCustomization(car);
    if (trigger) trigger->SetActive(false);
    vehicle = car;
}

void Torvex_CustomizationTrigger::Update() {
    if (!vehicle || !trigger || trigger->IsActiveSelf()) return;
    // Measured to wherever the car now stands. At exactly 30 m it already works again.
    if (Distance(transform->Position(), vehicle->transform->Position()) < kRearmDistance) return;
    trigger->SetActive(true);
    vehicle = nullptr;
}

Ref<Torvex_CustomizationDemo> Torvex_CustomizationDemo::Instance() { return Scenes::FindFirst<Torvex_CustomizationDemo>(); }

void Torvex_CustomizationDemo::EnableCustomization(const Ref<Torvex_CarController>& car) {
    vehicle = car;
    ShowShowroom(true);
    // Without a location the car is held where it stands.
    if (location) Torvex::Transport(car, location->Position(), location->Rotation());
    Torvex::SetControl(car, false);
}

void Torvex_CustomizationDemo::DisableCustomization() {
    ShowShowroom(false);
    // The exchange empties vehicle while handing it on, so a second call gives no control back to
    // a car already released.
    if (vehicle) Torvex::SetControl(std::exchange(vehicle, nullptr), true);
}

void Torvex_CustomizationDemo::ShowShowroom(bool shown) {
    if (drivingCamera) drivingCamera->SetActive(!shown);
    if (showroomCamera) showroomCamera->SetActive(shown);
    if (canvas) canvas->SetActive(shown);
}
