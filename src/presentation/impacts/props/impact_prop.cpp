// A prop's states, from standing to coming back.
#include "presentation/impacts/props/impact_prop.h"

#include "engine/physics/collision.h"
#include "engine/render/renderer.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "presentation/impacts/props/prop_impact_settings.h"

DESCRIBE(ImpactProp) { FIELD(profile); }

void ImpactProp::Awake() {
    // The pose that Restore brings the prop back to.
    HomePosition = transform->Position();
    HomeRotation = transform->Rotation();
}

void ImpactProp::OnEnable() { PropImpactManager::Register(this); }
void ImpactProp::OnDisable() { PropImpactManager::Unregister(this); }

// Runs once, at the first Arm or ForceReset; until then the cached lists are empty.
void ImpactProp::CacheParts() {
    if (std::exchange(cached, true)) return;
    for (const Ref<ImpactProp>& nested : GetAllInChildren<ImpactProp>(true)) {
        if (nested.Get() == this) continue;
        // Nested props move out before the parts are collected. Otherwise their colliders and
        // renderers would land in this prop's lists, and hiding this one would hide them too.
        nested->transform->SetParent(transform->Parent());
        childProps.push_back(nested);
    }
    cachedColliders = GetAllInChildren<Collider>(true);
    cachedRenderers = GetAllInChildren<Renderer>(true);
    PropImpactManager::RegisterSweepColliders(cachedColliders);
    float height = 1;
    for (const Ref<Renderer>& renderer : cachedRenderers) height = std::max(height, renderer->GetBounds().Size().y);
    // Sinks a quarter further than the prop is high: 2 m in 2 s gives 1.25 m/s, so 2.5 m in all.
    // The lower bound keeps a sinkSeconds of 0 from dividing by zero.
    if (profile) sinkSpeed = 1.25f * height / std::max(profile->sinkSeconds, 0.1f);
    if (cachedColliders.empty())
        LogWarning("[PropImpact] " + object->name + " has no collider, so it cannot be hit. Run Quenbrel > Gameplay > " +
                   "Prop Impact Setup to stamp one onto the source prefab.");
}

// True only when this call did the arming; a prop that is already armed gives false.
bool ImpactProp::Arm() {
    if (State != PropState::Dormant || !profile) return false;
    CacheParts();
    if (!body) {
        body = object->GetOrAdd<RigidBody>();
        body->SetInterpolation(Interpolation::None);
        body->SetCollisionDetection(CollisionDetection::ContinuousSpeculative);
        body->SetMaximumDepenetrationSpeed(1);
    }
    // Set at each arming and not just for a new body, because Disarm may have kept the old one and
    // Knock changes some of it.
    body->SetMass(profile->mass);
    body->SetLinearDamping(profile->linearDamping);
    body->SetAngularDamping(profile->angularDamping);
    // Launch spins at no more than spinSpeed, so this limit never cuts the scripted spin.
    body->SetMaximumAngularSpeed(std::max(profile->spinSpeed, 7.f));
    body->SetKinematic(false);
    // Gravity stays off until a touch, so that an armed prop does not sag or topple by itself.
    body->SetUsesGravity(false);
    if (profile->anchorMode == PropAnchorMode::TipOver) body->SetCenterOfMass({0, 0.05f, 0});
    else if (profile->overrideCenterOfMass)
        body->SetCenterOfMass(transform->DirectionToLocal({0, profile->centerOfMassHeight, 0}));
    launchSpeedCeiling = profile->maxLaunchSpeed;
    body->Sleep();
    State = PropState::Armed;
    return true;
}

// For arming outside the manager's own round, which is told of it only if the state really
// changed. Also true if the prop was armed before.
bool ImpactProp::ArmOutOfBand() {
    if (Arm()) PropImpactManager::NotifyArmedOutOfBand(this);
    return State == PropState::Armed && body;
}

void ImpactProp::Disarm() {
    if (State != PropState::Armed) return;
    // Arm copes with both outcomes: it reuses a sleeping body and adds one where none is left.
    if (body && PropImpactSettings_SO::Instance().disarmMode == PropDisarmMode::KeepAsleep) body->Sleep();
    else DropBody();
    State = PropState::Dormant;
}

// At once: a prop may be armed again in this very frame.
void ImpactProp::DropBody() {
    if (body) DestroyNow(body);
    body = {};
}

// Needs a body, so callers go through ArmOutOfBand first or know that the prop is loose already.
void ImpactProp::Knock() {
    State = PropState::Hit;
    body->SetUsesGravity(true);
    body->SetInterpolation(Interpolation::Interpolate);
    body->SetCollisionDetection(CollisionDetection::Discrete);  // only the first touch must be found in time
    body->WakeUp();
    PropImpactManager::OnPropHit(this);
}

void ImpactProp::ReleaseAsDebris() {
    if (ArmOutOfBand()) Knock();
}

void ImpactProp::ReleaseChildProps() {
    // A child's ReleaseAsDebris does not go on to that child's own list.
    for (const Ref<ImpactProp>& child : childProps)
        if (child) child->ReleaseAsDebris();
}

// --- leaving and coming back ---

void ImpactProp::BeginDespawn() {
    if (State != PropState::Hit) return;
    if (profile->despawnStyle == PropDespawnStyle::Hide) return Hide();
    SetCollidersEnabled(false);
    if (body) {
        // From here TickSink moves the transform, so physics must no longer pull at the body.
        body->SetKinematic(true);
        body->SetInterpolation(Interpolation::None);
    }
    sinkRemaining = profile->sinkSeconds;
    State = PropState::Sinking;
}

// Leaves the state at Sinking even when the time is up; taking the prop away is left to the
// caller.
bool ImpactProp::TickSink(float deltaTime) {
    transform->SetPosition(transform->Position() - Vector3::Up() * (sinkSpeed * deltaTime));
    return (sinkRemaining -= deltaTime) <= 0;
}

// The object itself stays active, so the prop is not unregistered and can be restored.
void ImpactProp::Hide() {
    SetRenderersEnabled(false);
    if (damagedInstance) damagedInstance->SetActive(false);
    SetCollidersEnabled(false);
    DropBody();
    State = PropState::Despawned;
}

void ImpactProp::Restore() {
    ReturnDamagedVisual();
    // The body goes before the pose is set, so that no velocity from the flight survives the
    // return. Child props are not restored here.
    DropBody();
    transform->SetPose(HomePosition, HomeRotation);
    launchSpeedCeiling = profile ? profile->maxLaunchSpeed : 0;
    scriptedHitDone = false;
    SetRenderersEnabled(true);
    SetCollidersEnabled(true);
    State = PropState::Dormant;
}

void ImpactProp::ForceReset() {
    // Restore switches the renderers and colliders in the cached lists, which may not be filled
    // yet.
    CacheParts();
    Restore();
}

// --- what is seen of it ---

void ImpactProp::SwapToDamagedVisual() {
    // The source is kept because the manager needs it again when the visual is returned.
    damagedSource = profile->PickDamagedVariant();
    damagedInstance = PropImpactManager::RentDamagedVisual(damagedSource, *transform);
    // If no visual could be rented, the intact one stays in sight.
    if (damagedInstance) SetRenderersEnabled(false);
}

void ImpactProp::ReturnDamagedVisual() {
    if (damagedInstance) PropImpactManager::ReturnDamagedVisual(damagedSource, damagedInstance);
    damagedInstance = damagedSource = {};
}

void ImpactProp::SetRenderersEnabled(bool on) {
    for (const Ref<Renderer>& renderer : cachedRenderers)
        if (renderer) renderer->SetEnabled(on);
}

void ImpactProp::SetCollidersEnabled(bool on) {
    for (const Ref<Collider>& collider : cachedColliders)
        if (collider) collider->SetEnabled(on);
}
