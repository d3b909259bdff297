#pragma once

#include "engine/objects/scene_object.h"
#include "presentation/impacts/props/prop_impact_profile.h"

class ImpactPropCarTrigger;
class Renderer;
class RigidBody;

enum class PropState {
    Dormant,  // scenery without a body
    Armed,    // a car is near: it has a body, which sleeps
    Hit,
    Sinking,
    Despawned
};

// A thing beside the road that cars knock over. Its flight is scripted, so that it never stops a car or gets under one.
class ImpactProp : public Component {
public:
    static constexpr float OnTopOfCarSideSpeed = 6;  // m/s at which it slides off

    Ref<PropImpactProfile_SO> profile;

    PropState State = PropState::Dormant;
    Vector3 HomePosition;
    Quaternion HomeRotation;
    // The manager's notes.
    double DespawnAt = 0;
    int CellX = 0, CellZ = 0;
    int RegistryIndex = -1;

    bool Arm();
    void Disarm();
    void ReleaseAsDebris();  // it falls, because what held it was hit
    void ClampLaunchVelocity();
    void BeginDespawn();
    bool TickSink(float deltaTime);  // whether it is gone
    void Hide();
    void Restore();
    void ForceReset();

    void Awake();
    void OnEnable();
    void OnDisable();
    void OnCollisionEnter(const Collision& collision);
    void OnCollisionStay(const Collision& collision);

private:
    void CacheParts();
    bool ArmOutOfBand();  // whether it is armed now
    void Knock();
    void ReleaseChildProps();
    void DropBody();

    void ApplyHit(const Collision& collision, ImpactPropCarTrigger& trigger, float impactSpeedKmh);
    Vector3 LaunchDirection(const RigidBody& car) const;
    void Launch(const RigidBody& car, float intensity);
    Vector3 ApplyEscape(Vector3 velocity, const RigidBody& car, bool forward, float sideFloor) const;
    void RefreshEscape(const RigidBody& car);
    float ApplyCarSpeedPenalty(RigidBody& car, ImpactPropCarTrigger& trigger) const;  // km/h

    void SwapToDamagedVisual();
    void ReturnDamagedVisual();
    void SetRenderersEnabled(bool on);
    void SetCollidersEnabled(bool on);

    Ref<RigidBody> body;
    bool cached = false;
    List<Ref<Collider>> cachedColliders;
    List<Ref<Renderer>> cachedRenderers;
    List<Ref<ImpactProp>> childProps;
    bool scriptedHitDone = false;
    Ref<SceneObject> damagedInstance, damagedSource;
    float launchSpeedCeiling = 0;            // m/s
    float sinkSpeed = 0, sinkRemaining = 0;  // m/s, s
};
