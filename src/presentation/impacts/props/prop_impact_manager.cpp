#include "presentation/impacts/props/prop_impact_manager.h"

#include "engine/app/loop.h"
#include "engine/physics/collision.h"
#include "presentation/impacts/props/impact_prop.h"
#include "presentation/impacts/props/impact_prop_car_trigger.h"
#include "presentation/impacts/props/prop_impact_settings.h"

DESCRIBE(PropImpactManager) {}

namespace {

const PropImpactSettings_SO& PropSettings() { return PropImpactSettings_SO::Instance(); }
int CellOf(float coordinate) { return FloorToInt(coordinate / PropSettings().GridCellSize()); }

void MarkForSweeps(Collider& collider) { collider.ignoredBySweeps = PropSettings().ignoreSweepContacts; }

// A copy that is only seen.
Ref<SceneObject> MakeDamagedVisual(const Ref<SceneObject>& variant) {
    const Ref<SceneObject> visual = CloneInactive(variant);
    visual->name = variant->name + " (Damaged Visual)";
    for (const Ref<Component>& part : visual->GetAllInChildren<Component>(true))
        if (part.As<ImpactProp>() || part.As<Collider>() || part.As<RigidBody>()) DestroyNow(part);
    return visual;
}

}  // namespace

PropImpactManager::PropImpactManager() = default;
PropImpactManager::~PropImpactManager() = default;

Ref<PropImpactManager> PropImpactManager::GetOrCreate() {
    if (!instance && !Loop::IsQuitting()) SceneObject::Make("[Prop Impact Manager]")->Add<PropImpactManager>();
    return instance;
}

void PropImpactManager::Awake() {
    if (instance) Destroy(this);
    else instance = this;
}

void PropImpactManager::OnDestroy() {
    if (instance.Get() != this) return;
    instance = {};
    sweepColliders.clear();
}

// --- props and cars come and go ---

int64_t PropImpactManager::CellKey(int x, int z) { return int64_t{x} << 32 | static_cast<uint32_t>(z); }

void PropImpactManager::Register(const Ref<ImpactProp>& prop) {
    if (!GetOrCreate()) return;
    if (!prop->profile) return LogWarning("[PropImpact] " + prop->object->name + " has no profile assigned, skipping.");
    prop->CellX = CellOf(prop->HomePosition.x);
    prop->CellZ = CellOf(prop->HomePosition.z);
    prop->RegistryIndex = instance->allProps.Count();
    instance->grid[CellKey(prop->CellX, prop->CellZ)].push_back(prop);
    instance->allProps.push_back(prop);
}

void PropImpactManager::Unregister(const Ref<ImpactProp>& prop) {
    const int index = std::exchange(prop->RegistryIndex, -1);
    if (!instance || index < 0) return;
    Props& all = instance->allProps;
    if (index >= all.Count() || all[index] != prop) return;  // it was registered with a manager that has ended
    all[index] = all.back();
    all.pop_back();
    if (index < all.Count() && all[index]) all[index]->RegistryIndex = index;
    for (Props* list :
         {&instance->grid[CellKey(prop->CellX, prop->CellZ)], &instance->armed, &instance->active, &instance->despawned})
        std::erase(*list, prop);
}

void PropImpactManager::NotifyArmedOutOfBand(const Ref<ImpactProp>& prop) {
    if (instance && !instance->armed.Contains(prop)) instance->armed.push_back(prop);
}

void PropImpactManager::OnPropHit(const Ref<ImpactProp>& prop) {
    if (!instance) return;
    std::erase(instance->armed, prop);
    prop->DespawnAt = Time::Now() + prop->profile->lifetimeSeconds;
    if (!instance->active.Contains(prop)) instance->active.push_back(prop);
}

void PropImpactManager::ResetAll() {
    if (!instance) return;
    for (const Ref<ImpactProp>& prop : instance->allProps)
        if (prop && prop->State != PropState::Dormant) prop->ForceReset();
    for (Props* list : {&instance->armed, &instance->active, &instance->despawned}) list->clear();
}

void PropImpactManager::RegisterTrigger(const Ref<ImpactPropCarTrigger>& trigger) {
    if (!GetOrCreate()) return;
    List<Ref<ImpactPropCarTrigger>>& all = instance->triggers;
    std::erase(all, trigger);
    all.insert(trigger->IsPlayer ? all.begin() : all.end(), trigger);
}

void PropImpactManager::UnregisterTrigger(const Ref<ImpactPropCarTrigger>& trigger) {
    if (instance) std::erase(instance->triggers, trigger);
}

Ref<ImpactPropCarTrigger> PropImpactManager::GetTrigger(const RigidBody& body) {
    if (!instance) return {};
    for (const Ref<ImpactPropCarTrigger>& trigger : instance->triggers)
        if (trigger && trigger->Body.Get() == &body) return trigger;
    return {};
}

// --- each frame ---

void PropImpactManager::Update() {
    std::erase_if(triggers, [](const Ref<ImpactPropCarTrigger>& trigger) { return !trigger; });
    if (!PropSettings().systemEnabled || triggers.empty()) return;
    RunKnockedProps();
    if ((armTimer -= Time::Delta()) > 0) return;
    armTimer = PropSettings().armCheckInterval;
    ArmNearProps();
    DisarmFarProps();
    RestoreFarProps();
}

void PropImpactManager::FixedUpdate() {
    for (const Ref<ImpactProp>& prop : active)
        if (prop && prop->State == PropState::Hit) prop->ClampLaunchVelocity();
}

void PropImpactManager::RunKnockedProps() {
    std::erase_if(active, [&](const Ref<ImpactProp>& prop) {
        if (!prop) return true;
        if (prop->State == PropState::Hit) {
            if (IsFarBehindPlayer(prop->transform->Position())) prop->Hide();
            else if (Time::Now() >= prop->DespawnAt) prop->BeginDespawn();
        } else if (prop->State == PropState::Sinking && prop->TickSink(Time::Delta())) {
            prop->Hide();
        }
        if (prop->State == PropState::Despawned) despawned.push_back(prop);
        return prop->State != PropState::Hit && prop->State != PropState::Sinking;
    });
}

bool PropImpactManager::IsFarBehindPlayer(Vector3 position) const {
    const ImpactPropCarTrigger& first = *triggers.front();
    return first.IsPlayer && Dot(position - first.Position(), first.Forward()) < -PropSettings().despawnBehindDistance;
}

void PropImpactManager::ArmNearProps() {
    const PropImpactSettings_SO& settings = PropSettings();
    int left = std::min(settings.maxArmsPerTick, settings.maxArmedBodies - armed.Count());
    for (const Ref<ImpactPropCarTrigger>& trigger : triggers) {
        if (!trigger->IsPlayer && !settings.aiCarsCanTrigger) continue;
        const Vector3 car = trigger->Position();
        for (int around = 0; around < 9; ++around) {
            const auto cell = grid.find(CellKey(CellOf(car.x) + around / 3 - 1, CellOf(car.z) + around % 3 - 1));
            if (cell == grid.end()) continue;
            for (const Ref<ImpactProp>& prop : cell->second) {
                if (left <= 0) return;
                if (!prop || Distance(prop->HomePosition, car) > settings.armRadius || !prop->Arm()) continue;
                armed.push_back(prop);
                --left;
            }
        }
    }
}

void PropImpactManager::DisarmFarProps() {
    const PropImpactSettings_SO& settings = PropSettings();
    int left = settings.maxDisarmsPerTick;
    std::erase_if(armed, [&](const Ref<ImpactProp>& prop) {
        if (!prop || prop->State != PropState::Armed) return true;
        if (left <= 0 || IsAnyCarWithin(prop->HomePosition, settings.armRadius * settings.disarmRadiusMultiplier)) return false;
        prop->Disarm();
        --left;
        return true;
    });
}

void PropImpactManager::RestoreFarProps() {
    if (PropSettings().restoreMode != PropRestoreMode::DistanceBehind) return;
    std::erase_if(despawned, [&](const Ref<ImpactProp>& prop) {
        if (prop && IsAnyCarWithin(prop->HomePosition, PropSettings().restoreDistance)) return false;
        if (prop) prop->Restore();
        return true;
    });
}

bool PropImpactManager::IsAnyCarWithin(Vector3 position, float distance) const {
    return std::ranges::any_of(triggers,
                               [&](const auto& trigger) { return Distance(trigger->Position(), position) <= distance; });
}

// --- colliders ---

void PropImpactManager::RegisterSweepColliders(const List<Ref<Collider>>& colliders) {
    for (const Ref<Collider>& collider : colliders)
        if (collider && !collider->IsTrigger() && sweepColliders.insert(collider).second) MarkForSweeps(*collider);
}

bool PropImpactManager::IsPropCollider(const Collider& collider) {
    return sweepColliders.contains(const_cast<Collider*>(&collider));
}

void PropImpactManager::ApplySweepSetting() {
    for (const Ref<Collider>& collider : sweepColliders)
        if (collider) MarkForSweeps(*collider);
}

// --- what props share ---

void PropImpactManager::PlayImpactSound(const PropImpactProfile_SO& profile, Vector3 position, float intensity01) {
    if (!instance) return;
    if (!instance->audioPool) instance->audioPool = std::make_unique<PropImpactAudioPool>(instance->transform, PropSettings());
    instance->audioPool->PlayImpactSound(profile.impactClips, position, intensity01, profile.impactVolumeScale);
}

Ref<SceneObject> PropImpactManager::RentDamagedVisual(const Ref<SceneObject>& variantPrefab, Transform& parent) {
    if (!instance || !variantPrefab) return {};
    List<Ref<SceneObject>>& spare = instance->damagedPool[variantPrefab];
    if (spare.empty()) spare.push_back(MakeDamagedVisual(variantPrefab));
    const Ref<SceneObject> visual = spare.back();
    spare.pop_back();
    visual->transform->SetParent(&parent, false);
    visual->transform->SetLocalPosition({});
    visual->transform->SetLocalRotation({});
    visual->transform->SetLocalScale(Vector3::One());
    visual->SetActive(true);
    return visual;
}

void PropImpactManager::ReturnDamagedVisual(const Ref<SceneObject>& variantPrefab, const Ref<SceneObject>& visual) {
    if (!instance || !variantPrefab) return Destroy(visual);
    if (!instance->damagedPoolRoot)
        instance->damagedPoolRoot = SceneObject::Make("[Damaged Visual Pool]", instance->transform)->transform;
    visual->SetActive(false);
    visual->transform->SetParent(instance->damagedPoolRoot.Get(), false);
    instance->damagedPool[variantPrefab].push_back(visual);
}
