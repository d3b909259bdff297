/*
 * Swaps the look of a car's wheels for clones of a template and can give the wheel colliders the
 * clone's radius. Choose checks an index against the list of sets, and ChangeWheels removes
 * earlier clones and fits a new one to each wheel with a model. The car's own wheels stay in
 * place, only hidden, and their radii are noted in ownRadii, so that Restore can bring both back.
 * UpdateWheel also keeps the choice in the loadout.
 */
#include "vehicle/damage_fx/customization/wheel_sets.h"

#include "engine/core/log.h"
#include "engine/render/renderer.h"
#include "engine/text/format.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/changeable_wheels.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_VehicleUpgrade_WheelManager) {}

namespace {

// What turns with the wheel.
Transform& HubOf(const Torvex_WheelCollider& wheel) { return wheel.spinModel ? *wheel.spinModel : *wheel.wheelModel; }

// The objects from the model down to the hub must stay active to carry a fitted wheel: only their renderers go dark.
void ShowOwnWheel(const Torvex_WheelCollider& wheel, bool shown) {
    for (const Ref<Transform>& part : wheel.wheelModel->GetAllInChildren<Transform>(true)) {
        const bool carries = HubOf(wheel).IsChildOf(part.Get());
        // Deactivating a carrying object would hide the fitted clone below it too.
        if (shown || !carries) part->object->SetActive(shown);
        if (carries)
            for (const Ref<Renderer>& renderer : part->GetAll<Renderer>()) renderer->SetEnabled(shown);
    }
}

Ref<SceneObject> CopyAtOrigin(const Ref<SceneObject>& original, Transform& parent) {
    // The clone keeps its own scale and stays off until somebody activates it; the copy of the
    // default wheel never is here.
    const Ref<SceneObject> copy = CloneInactive(original, &parent);
    copy->transform->SetLocalPosition({});
    copy->transform->SetLocalRotation({});
    return copy;
}

void SetRadius(Torvex_WheelCollider& wheel, float radius) {
    // defRadius holds the full radius even while the tyre is flat, and -1 is left alone. With a
    // multiplier of 0.8, a radius of 0.4 puts 0.32 on a deflated collider and 0.4 in defRadius.
    if (wheel.defRadius != -1) wheel.defRadius = radius;
    wheel.WheelCollider()->radius = wheel.deflated ? radius * wheel.deflatedRadiusMultiplier : radius;
}

}  // namespace

Ref<SceneObject> Torvex_VehicleUpgrade_WheelManager::DefaultWheelObj() {
    // Made once, from the first wheel found, then handed out again.
    if (defaultWheelObj || !CarController()) return defaultWheelObj;
    const Ref<Torvex_WheelCollider> wheel = CarController()->GetInChildren<Torvex_WheelCollider>(true);
    if (!wheel || !wheel->wheelModel) return {};
    defaultWheelObj = CopyAtOrigin(wheel->wheelModel->object, *transform);
    defaultWheelObj->transform->SetLocalScale(Vector3::One());
    return defaultWheelObj;
}

void Torvex_VehicleUpgrade_WheelManager::Initialize() {
    // Copied before a set is fitted, as the copy would otherwise take the hidden parts and the
    // fitted clone with it.
    DefaultWheelObj();
    defaultWheelIndex = -1;
    // An index that does not fit leaves the wheels untouched, so the car's own are put back here.
    if (!Choose(Chosen().wheel)) Restore();
}

void Torvex_VehicleUpgrade_WheelManager::UpdateWheel(int index) {
    if (Choose(index)) Keep();
}

// False for -1 as well, though the car's own wheels are restored then. A bad index or an empty
// entry is logged and changes nothing.
bool Torvex_VehicleUpgrade_WheelManager::Choose(int index) {
    if (index == -1) {
        Restore();
        return false;
    }
    const Ref<Torvex_ChangableWheels>& sets = TorvexChangableWheels();
    if (!sets || Fitting(index, sets->wheels) == -1) {
        LogError(Format("Torvex_ChangableWheels doesn't have wheelIndex {0}", index));
        return false;
    }
    const Ref<SceneObject>& wheel = sets->wheels[static_cast<size_t>(index)].wheel;
    if (!wheel) {
        LogError(Format("Torvex_ChangableWheels wheel at index {0} is null", index));
        return false;
    }
    wheelIndex = index;
    ChangeWheels(wheel, true);
    return true;
}

void Torvex_VehicleUpgrade_WheelManager::ChangeWheels(const Ref<SceneObject>& wheel, bool applyRadius) {
    if (!wheel || !wheel->IsActiveSelf() || !CarController() || CarController()->AllWheelColliders().empty()) return;
    // Old clones hang below the hubs, where ShowOwnWheel would take them for parts of the car's
    // own wheel.
    CleanupInstantiatedWheels();
    for (const Ref<Torvex_WheelCollider>& collider : CarController()->AllWheelColliders())
        if (collider && collider->wheelModel) Fit(*collider, wheel, applyRadius);
}

void Torvex_VehicleUpgrade_WheelManager::Fit(Torvex_WheelCollider& wheel, const Ref<SceneObject>& original, bool applyRadius) {
    wheel.PrepareModel();
    // Has to happen before the clone is attached, or the clone's parts would be switched off along
    // with the car's own.
    ShowOwnWheel(wheel, false);
    const Ref<SceneObject> copy = CopyAtOrigin(original, HubOf(wheel));
    // A positive x is the right side, so the left-hand template is mirrored: a scale of (1, 1, 1)
    // becomes (-1, 1, 1).
    if (wheel.transform->LocalPosition().x > 0) copy->transform->SetLocalScale(copy->transform->LocalScale() * Vector3{-1, 1, 1});
    // Activated before it is measured, since a hidden model has no size.
    copy->SetActive(true);
    instantiatedWheels.push_back(copy);

    const float radius = Torvex_GetBounds::MaxBoundsExtent(*copy->transform);
    if (!applyRadius || radius <= 0) return;  // the model of a wheel that was torn off is hidden, and has no size
    // try_emplace keeps the first entry, so fitting a second set does not record the first set's
    // radius as the car's own. On a flat tyre the collider's radius is the reduced one, hence
    // defRadius.
    ownRadii.try_emplace(&wheel, wheel.deflated ? wheel.defRadius : wheel.WheelCollider()->radius);
    SetRadius(wheel, radius);
}

void Torvex_VehicleUpgrade_WheelManager::Restore() {
    wheelIndex = -1;
    CleanupInstantiatedWheels();
    // The exchange empties the map, so the next set fitted notes the radii afresh.
    for (const auto& [wheel, radius] : std::exchange(ownRadii, {}))
        if (wheel) SetRadius(*wheel, radius);
    if (!CarController()) return;
    for (const Ref<Torvex_WheelCollider>& wheel : CarController()->AllWheelColliders())
        if (wheel && wheel->wheelModel) ShowOwnWheel(*wheel, true);
}

void Torvex_VehicleUpgrade_WheelManager::CleanupInstantiatedWheels() {
    // Emptying the list first makes repeated calls harmless. The clones go at once, so that the
    // steps after this no longer meet them under the hubs.
    for (const Ref<SceneObject>& wheel : std::exchange(instantiatedWheels, {}))
        if (wheel) DestroyNow(wheel);
}
