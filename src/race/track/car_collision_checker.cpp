/*
 * Makes a car pass through others after a reset until it stands clear. The reset event starts a
 * routine that waits for time to run, moves bodywork and wheels to the ghost layer and swaps the
 * materials. After the cooldown it tests a box around the body again and again, and restores
 * layers and materials once no other car is inside. Awake must have collected the parts and the
 * box beforehand, while the car is still on its normal layers.
 */
#include "race/track/car_collision_checker.h"

#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "foundation/events/hubs.h"

DESCRIBE(CarWithCarCollisionChecker) {
    FIELD(wheelCollidersParentTransform);
    FIELD(carColliderTransformParent);
    FIELD(carMaterialChanger);
    FIELD(cooldownSecs);
    FIELD(overlapRecheckInterval);
    FIELD(overlapMargin);
}

namespace {

constexpr std::string_view kBodyLayer = "Torvex_Vehicle", kWheelLayer = "Torvex_WheelCollider", kGhostLayer = "ResetLayer";

// Reads the current layer, so it recognizes no bodywork while the car is a ghost.
bool IsBodywork(const Collider& collider) { return !collider.IsTrigger() && collider.object->layer == LayerNamed(kBodyLayer); }

std::optional<Bounds> OwnBoxOf(const Ref<Collider>& collider) {
    if (const auto box = collider.As<BoxCollider>()) return Bounds{box->Center(), box->Size() / 2};
    if (const auto mesh = collider.As<MeshCollider>(); mesh && mesh->Mesh()) return mesh->Mesh()->GetBounds();
    return std::nullopt;
}

}  // namespace

// The root comes first, since both steps below work from it.
void CarWithCarCollisionChecker::Awake() {
    rootTransform = transform->Root();
    InitColliders();
    CacheLocalBodyBounds();
}

void CarWithCarCollisionChecker::InitColliders() {
    // Layers belong to objects, so an object with several colliders is listed once.
    for (const Ref<Collider>& collider : rootTransform->GetAllInChildren<Collider>(true))
        if (IsBodywork(*collider) && !dravikColliders.Contains(collider->object)) dravikColliders.push_back(collider->object);
    for (const Ref<Transform>& wheel : wheelCollidersParentTransform->GetAllInChildren<Transform>())
        wheelColliders.push_back(wheel->object);
}

void CarWithCarCollisionChecker::CacheLocalBodyBounds() {
    for (const Ref<Collider>& collider : carColliderTransformParent->GetAllInChildren<Collider>(true)) {
        const std::optional<Bounds> own = IsBodywork(*collider) ? OwnBoxOf(collider) : std::nullopt;
        if (!own) continue;
        // Goes from the collider's space through the world into the root's, so the box stays valid
        // wherever the car drives.
        const Bounds box = Moved(*own, rootTransform->World().Inverse() * collider->transform->World());
        if (localBodyBounds) localBodyBounds->Include(box);
        else localBodyBounds = box;
    }
}

void CarWithCarCollisionChecker::OnEnable() {
    subscriptions.Add(RaceHub::OnResetPlayerCar, Bind<&CarWithCarCollisionChecker::OnResetPlayerCar>(this));
    // Kept apart from the other subscriptions, so that dropping it after the first customization
    // leaves the reset handler in place.
    firstLook.Add(CarHub::OnCustomizationApplied, Bind<&CarWithCarCollisionChecker::OnCustomizationApplied>(this));
    // A ghost phase still pending from before the car was disabled is taken up here, with the
    // cooldown counted from the start.
    if (!isGhostDue) return;
    ghostRoutine.Stop();
    ghostRoutine = StartRoutine(WaitForOpenCollidersAgain());
}

void CarWithCarCollisionChecker::OnDisable() {
    subscriptions.Clear();
    firstLook.Clear();
}

void CarWithCarCollisionChecker::OnCustomizationApplied(Ref<Transform> car) {
    if (car != rootTransform) return;
    firstLook.Clear();
    carMaterialChanger.Init(*rootTransform);
}

void CarWithCarCollisionChecker::OnResetPlayerCar(Ref<Transform> car) {
    if (car != rootTransform) return;
    isGhostDue = true;
    // A second reset during the ghost phase ends the old wait, which would otherwise make the car
    // solid too early.
    ghostRoutine.Stop();
    ghostRoutine = StartRoutine(GhostAfterReset());
}

Routine CarWithCarCollisionChecker::GhostAfterReset() {
    // A car reset during a pause turns into a ghost only when time runs again.
    co_await Until([] { return Time::Scale() > 0; });
    ChangeLayerAndMakeCarGhost(true);
    co_await WaitForOpenCollidersAgain();
}

// With the default values, a car that is clear after 4.5 s is tested at about 4.0, 4.2, 4.4 and
// 4.6 s and becomes solid at the last.
Routine CarWithCarCollisionChecker::WaitForOpenCollidersAgain() {
    co_await Seconds(cooldownSecs);
    while (IsOverlappingOtherCar()) co_await Seconds(overlapRecheckInterval);
    ChangeLayerAndMakeCarGhost(false);
    isGhostDue = false;
}

bool CarWithCarCollisionChecker::IsOverlappingOtherCar() const {
    // Without a box the ghost phase ends right after the cooldown.
    if (!localBodyBounds) return false;
    std::array<Ref<Collider>, 8> found;
    // The margin is added after scaling and so stays in metres: a half width of 0.9 at scale 1
    // becomes 1.2.
    const Vector3 halfSize = localBodyBounds->extents * rootTransform->Scale() + Vector3::One() * overlapMargin;
    // The ghost layer is not in the mask, so two ghosts in the same place don't hold each other
    // up.
    const int count = Physics::OverlapBox(rootTransform->ToWorld(localBodyBounds->center), halfSize, rootTransform->Rotation(),
                                          found, LayerMask({kBodyLayer, kWheelLayer, "Traffic"}));
    const Ref<RigidBody> own = rootTransform->Get<RigidBody>();
    return std::any_of(found.begin(), found.begin() + count,
                       [&](const Ref<Collider>& hit) { return hit->AttachedBody() != own.Get(); });
}

void CarWithCarCollisionChecker::ChangeLayerAndMakeCarGhost(bool isGhost) {
    for (const Ref<SceneObject>& body : dravikColliders) body->layer = LayerNamed(isGhost ? kGhostLayer : kBodyLayer);
    for (const Ref<SceneObject>& wheel : wheelColliders) wheel->layer = LayerNamed(isGhost ? kGhostLayer : kWheelLayer);
    if (isGhost) carMaterialChanger.MakeTheCarGhost();
    else carMaterialChanger.ResetCarToInitialMaterials();
}
