// What a collision does to health, wheels, parts and lamps. Dents stand in dents.cpp, their undoing in repair.cpp.
#include "vehicle/damage_fx/damage/damage.h"

#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/damage/damage_mechanics.h"
#include "vehicle/damage_fx/damage/detachable_part.h"
#include "vehicle/damage_fx/deformation/solver.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE_ENUM(Torvex_DamageZone, Front, Rear, Left, Right);
DESCRIBE_ENUM(Torvex_Damage::DeformationDirectionMode, Legacy, Corrected);
DESCRIBE_ENUM(Torvex_Damage::RepairRoute, None, LegacySameFrame, InstantSnap, SettledClean, SettledShortSnap, BackstopSnap,
              Preempted);
DESCRIBE(Torvex_Damage) {
    FIELD(saveName);
    FIELD(automaticInstallation);
    FIELD(damageFilter);
    FIELD(maximumDamage);
    FIELD(processInactiveSceneObjects);
    FIELD(meshDeformation);
    FIELD(softBodyDeformation);
    FIELD(deformationRadius);
    FIELD(deformationMultiplier);
    FIELD(deformationDirectionMode);
    FIELD(minimumCollisionImpulse);
    FIELD(minimumVertDistanceForDamagedMesh);
    FIELD(recalculateNormals);
    FIELD(preserveAuthoredNormals);
    FIELD(normalDeformBlendRange);
    FIELD(weldSeamNormals);
    FIELD(recalculateBounds);
    FIELD(wheelDamage);
    FIELD(wheelDamageRadius);
    FIELD(wheelDamageMultiplier);
    FIELD(wheelDetachment);
    FIELD(spawnDetachGrace);
    FIELD(lightDamage);
    FIELD(lightDamageRadius);
    FIELD(lightDamageMultiplier);
    FIELD(partDamage);
    FIELD(partDamageRadius);
    FIELD(partDamageMultiplier);
    FIELD(trackZoneHealth);
    FIELD(mechanicalDamage);
    FIELD(zoneDamageMultiplier);
    FIELD(meshFilters);
    FIELD(lights);
    FIELD(parts);
    FIELD(wheels);
    Operation("Save", &Self::Save);
    Operation("Load", &Self::Load);
    Operation("Delete", &Self::Delete);
}

namespace {

// Impulses are counted in this unit from OnCollision on: 15000 N·s becomes 2.
constexpr float kUnitImpulse = 7500;  // N·s
// In units, so anything above 75000 N·s does no more harm than that.
constexpr float kHardestImpulse = 10;
// With a multiplier of 1, an impulse of 3 moves a wheel by 0.1 m at the contact.
constexpr float kImpulsePerWheelMetre = 30;

Torvex_DamageZone ZoneAt(Vector3 inCar) {
    // The larger offset from the car's origin decides, and a tie goes to front or rear. With x 0.8
    // and z -1.5 it is the rear; with x 0.9 and z 0.5, the right.
    if (std::abs(inCar.z) >= std::abs(inCar.x)) return inCar.z >= 0 ? Torvex_DamageZone::Front : Torvex_DamageZone::Rear;
    return inCar.x >= 0 ? Torvex_DamageZone::Right : Torvex_DamageZone::Left;
}

// All of it at the contact, half at the edge of the radius.
float FallenOff(float amount, float squaredDistance, float radius) {
    // The loss grows with the square of the distance: at half the radius 4 becomes 3.5, at the
    // edge 2. Testing for zero first also avoids dividing zero by zero when the radius is 0.
    return squaredDistance > 0 ? amount - 0.5f * Clamp01(squaredDistance / (radius * radius)) * amount : amount;
}

template <class T>
bool TakesDamage(const Ref<T>& piece) {
    return piece && piece->object->IsActiveSelf();
}

}  // namespace

bool IsWheelMesh(const MeshFilter& meshFilter, const List<Ref<Torvex_WheelCollider>>& wheels) {
    // Any mesh at or below a wheel's model counts, however deep.
    return std::ranges::any_of(wheels, [&](const Ref<Torvex_WheelCollider>& wheel) {
        return wheel && wheel->wheelModel && meshFilter.transform->IsChildOf(wheel->wheelModel.Get());
    });
}

// --- life ---

bool Torvex_Damage::JoinCar(Torvex_CarController& car) { return car.Damage() = this, true; }

void Torvex_Damage::Initialize() {
    if (initialized) return;
    if (const Ref<Torvex_CarController>& car = CarController()) {
        // An empty save name falls back on the car object's name.
        if (saveName.empty()) saveName = car->object->name;
        if (automaticInstallation) CollectPieces(*car);
    }
    CheckMeshData();
    CheckWheelData();
    if (mechanicalDamage) AddWhenMissing<Torvex_DamageMechanics>();
    if (softBodyDeformation) AddWhenMissing<Torvex_DeformationSolver>();
    initialized = true;
    // Starts the grace period during which DamageWheel tears no wheel off.
    _spawnTime = Time::Now();
}

void Torvex_Damage::CollectPieces(Torvex_CarController& car) {
    // Has to be filled before the meshes are gathered, as IsWheelMesh tests against this list.
    wheels = car.AllWheelColliders();
    parts = car.GetAllInChildren<Torvex_DetachablePart>(processInactiveSceneObjects);
    lights = car.GetAllInChildren<Torvex_Light>(processInactiveSceneObjects);
    meshFilters.clear();
    // Wheel meshes are left out because a wheel is displaced as a whole by DamageWheel, not
    // dented.
    for (const Ref<MeshFilter>& filter : car.GetAllInChildren<MeshFilter>(processInactiveSceneObjects))
        if (filter->Get<MeshRenderer>() && filter->SharedMesh() && !IsWheelMesh(*filter, wheels)) meshFilters.push_back(filter);
}

void Torvex_Damage::CheckWheelData() {
    originalWheelData.clear();
    if (CarController())
        for (const Ref<Torvex_WheelCollider>& wheel : CarController()->AllWheelColliders())
            originalWheelData.push_back(
                wheel ? OriginalWheelPos{wheel->transform->LocalPosition(), wheel->transform->LocalRotation()}
                      : OriginalWheelPos{});
    // Both lists start equal. Collisions move only the damaged one, and the difference between the
    // two is the wheel's displacement.
    damagedWheelData = originalWheelData;
}

template <class Helper>
void Torvex_Damage::AddWhenMissing() {
    const Ref<Torvex_CarController> car = CarController();
    // Searches the whole car, inactive objects included, so a helper placed elsewhere on it is not
    // doubled.
    if ((car ? car->object : object)->template GetInChildren<Helper>(true)) return;
    const Ref<Helper> helper = SceneObject::Make(TypeName(typeid(Helper)), transform)->template Add<Helper>();
    if (car) helper->Initialize(car);
}

void Torvex_Damage::Update() {
    // Requests wait as flags until here, and a repair is looked at before damage is shown.
    // deformed stays true from one showing until the next collision that hurts something.
    if (!repaired && repairNow) CheckRepair();
    if (!deformed && deformingNow) CheckDamage();
    if (repairPending) PollSolverRepair();
}

void Torvex_Damage::OnDestroy() {
    CancelSearches();
    instancedMeshes.clear();
}

// --- a collision ---

void Torvex_Damage::OnCollision(const Collision& collision) {
    // At least one contact is needed, as the first one stands for the whole collision.
    if (!IsEnabled() || !CarController() || collision.contacts.empty() || !damageFilter.Contains(collision.object->layer)) return;
    const float whole = collision.impulse.Length() / kUnitImpulse;
    // Written as a negation so that an impulse that is not a number is turned away as well. The
    // minimum is in units too: 0.5 means 3750 N·s.
    if (!(whole > 0) || whole < minimumCollisionImpulse) return;
    const float impulse = std::min(whole, kHardestImpulse);
    contactPoint = collision.contacts[0];
    // Zone health is settled before the rest and does not depend on it, so a car with nothing to
    // bend can still lose health.
    const bool healthChanged = trackZoneHealth && DamageZone(impulse);

    Torvex_CarController& car = *CarController();
    // These four say what could be hurt, not what was. A collision out of reach of every wheel,
    // part and lamp still counts as one to be shown.
    const bool dents = meshDeformation && !meshFilters.empty();
    const bool bendsWheels = wheelDamage && !car.AllWheelColliders().empty();
    const bool loosensParts = partDamage && !parts.empty();
    const bool breaksLights = lightDamage && car.Lights() && !car.Lights()->lights.empty();
    if (dents) DamageMesh(impulse);
    if (bendsWheels) DamageWheel(impulse);
    if (loosensParts) DamagePart(impulse);
    if (breaksLights) DamageLight(impulse);

    if (dents || bendsWheels || loosensParts || breaksLights) {
        deformingNow = true;
        deformed = false;
    } else if (!healthChanged) {
        // With nothing to hurt and no health lost, a requested repair stays requested.
        return;
    }
    // A new hit calls off a repair that was asked for but not yet begun.
    repairNow = false;
    MarkDamaged();
}

bool Torvex_Damage::DamageZone(float impulse) {
    const int zone = static_cast<int>(ZoneAt(CarController()->transform->ToLocal(contactPoint.point)));
    float& health = zoneHealth[zone];
    // Stops at zero, so a zone that has nothing left to lose reports no change and sends no event.
    const float before = std::exchange(health, Clamp(health - impulse * zoneDamageMultiplier, 0, kFullHealth));
    if (Approximately(before, health)) return false;
    Torvex_Events::OnTorvexZoneDamaged(CarController(), zone, health / kFullHealth);
    return true;
}

void Torvex_Damage::DamageWheel(float impulse) {
    if (!IsReady()) return;
    if (originalWheelData.empty()) CheckWheelData();
    const Transform& car = *CarController()->transform;
    // Points from the car's origin to the contact. Wheels in reach are all pushed the opposite
    // way, whichever side of the car they are on.
    const Vector3 towardsContact = (contactPoint.point - car.Position()).Normalized();
    // A maximumDamage of 0 means that wheels bend but do not come off.
    const bool mayDetach = wheelDetachment && maximumDamage > 0 && Time::Now() - _spawnTime > spawnDetachGrace;
    for (const Ref<Torvex_WheelCollider>& wheel : wheels) {
        // The poses follow the order of the car's own list, which need not be that of wheels. A
        // wheel the car does not list is skipped.
        const int index = CarController()->AllWheelColliders().IndexOf(wheel);
        if (!TakesDamage(wheel) || !wheel->WheelCollider() || index < 0 || index >= damagedWheelData.Count()) continue;
        // Distance counts from the collider's bounding box, so a contact inside the box gives 0
        // and the full push.
        const Vector3 nearest = wheel->WheelCollider()->GetBounds().ClosestPoint(contactPoint.point);
        const float squared = (nearest - contactPoint.point).LengthSquared();
        if (squared >= wheelDamageRadius * wheelDamageRadius) continue;
        // With a multiplier of 1 and an impulse of 3, the push is 0.1 m at the contact and nearly
        // 0.05 m close to the edge of the radius.
        const float push = FallenOff(wheelDamageMultiplier * impulse / kImpulsePerWheelMetre, squared, wheelDamageRadius);
        Vector3& position = damagedWheelData[index].wheelPosition;
        // The stored position is taken as the car's local space, while the push is in world space,
        // hence the way there and back. Pushes add up over collisions; the wheel itself moves only
        // in CheckDamage.
        position = car.ToLocal(car.ToWorld(position) - towardsContact * push);
        // Compares the whole offset since the original pose, so several light hits can tear a
        // wheel off as one hard hit does.
        if (mayDetach && GetWheelDamageOffset(index) > maximumDamage) DetachWheel(wheel);
    }
}

void Torvex_Damage::DetachWheel(const Ref<Torvex_WheelCollider>& wheel) {
    if (!IsReady() || !wheel || !wheel->IsEnabled()) return;
    // Returning here also keeps the event from being sent again for the same wheel.
    if (!wheel->WheelCollider() || !wheel->WheelCollider()->IsEnabled()) return;  // it is off already
    wheel->DetachWheel();
    Torvex_Events::OnTorvexWheelDetached(CarController(), wheel);
}

void Torvex_Damage::DamagePart(float impulse) {
    if (!IsReady()) return;
    for (const Ref<Torvex_DetachablePart>& part : parts) {
        if (!TakesDamage(part)) continue;
        // The first collider stands for the part; a part without one is measured from its own
        // position.
        const bool isSolid = !part->partColliders.empty() && part->partColliders[0];
        const Vector3 nearest =
            isSolid ? part->partColliders[0]->GetBounds().ClosestPoint(contactPoint.point) : part->transform->Position();
        const float squared = (nearest - contactPoint.point).LengthSquared();
        // The edge counts as hit here, unlike for wheels and lamps, so even with a radius of 0 a
        // contact inside the bounds reaches the part.
        if (squared <= partDamageRadius * partDamageRadius)
            part->OnCollision(FallenOff(partDamageMultiplier * impulse, squared, partDamageRadius));
    }
}

void Torvex_Damage::DamageLight(float impulse) {
    if (!IsReady()) return;
    for (const Ref<Torvex_Light>& light : lights) {
        if (!TakesDamage(light)) continue;
        const float squared = (light->transform->Position() - contactPoint.point).LengthSquared();
        if (squared < lightDamageRadius * lightDamageRadius)
            light->OnCollision(FallenOff(lightDamageMultiplier * impulse, squared, lightDamageRadius));
    }
}

// However many collisions a frame has had, they are shown once.
void Torvex_Damage::CheckDamage() {
    if (!IsReady()) return;
    // Both flags change before the event goes out, and together they keep Update from coming back
    // here until another collision.
    deformingNow = false;
    deformed = true;
    Torvex_Events::OnTorvexDamaged(CarController());
    // Meshes owned by the solver are left to it; the wheels below are placed in either case.
    if (!SolverOwnsMeshes())
        for (int i = 0; i < meshFilters.Count(); ++i) ShowMesh(i);
    const List<Ref<Torvex_WheelCollider>>& all = CarController()->AllWheelColliders();
    // The car's list may have changed in length since the poses were noted, so only indices found
    // in both are used.
    for (int i = 0; i < std::min(all.Count(), damagedWheelData.Count()); ++i)
        if (all[i]) all[i]->transform->SetLocalPosition(damagedWheelData[i].wheelPosition);
}

// --- how bad it is ---

float Torvex_Damage::GetZoneHealth(int zone) const { return Clamp01(zoneHealth.at(zone) / kFullHealth); }

float Torvex_Damage::GetOverallDamageRatio() const {
    float sum = 0;
    for (const float health : zoneHealth) sum += Clamp(health, 0, kFullHealth);
    // With one of the four zones at zero and the others full, this gives 0.25; an unhurt car gives
    // 0.
    return 1 - sum / (4 * kFullHealth);
}

Vector3 Torvex_Damage::GetWheelDisplacement(int wheelIndex) const {
    // An index without both poses counts as not displaced, so its offset is 0 and DamageWheel
    // would not detach it.
    if (wheelIndex < 0 || wheelIndex >= std::min(originalWheelData.Count(), damagedWheelData.Count())) return {};
    return damagedWheelData[wheelIndex].wheelPosition - originalWheelData[wheelIndex].wheelPosition;
}

float Torvex_Damage::GetWheelDamageOffset(int wheelIndex) const { return GetWheelDisplacement(wheelIndex).Length(); }
