#pragma once

#include "engine/objects/scene_object.h"

class ImpactProp;
class ImpactPropCarTrigger;
class PropImpactAudioPool;
class PropImpactProfile_SO;
class RigidBody;

// Keeps the props of a scene cheap: only those near a car have a body, and those that were hit leave after a while and come
// back when nobody looks. The first prop or car makes it; without one the other operations do nothing.
class PropImpactManager : public Component {
public:
    PropImpactManager();
    ~PropImpactManager() override;
    static Ref<PropImpactManager> GetOrCreate();  // none while the program ends

    static void Register(const Ref<ImpactProp>& prop);
    static void Unregister(const Ref<ImpactProp>& prop);
    static void NotifyArmedOutOfBand(const Ref<ImpactProp>& prop);
    static void OnPropHit(const Ref<ImpactProp>& prop);
    static void ResetAll();
    static int RegisteredPropCount() { return instance ? instance->allProps.Count() : 0; }
    static int ArmedPropCount() { return instance ? instance->armed.Count() : 0; }
    static int ActivePropCount() { return instance ? instance->active.Count() : 0; }
    static int64_t CellKey(int x, int z);

    static void RegisterTrigger(const Ref<ImpactPropCarTrigger>& trigger);
    static void UnregisterTrigger(const Ref<ImpactPropCarTrigger>& trigger);
    static Ref<ImpactPropCarTrigger> GetTrigger(const RigidBody& body);

    // The colliders of all props that were ever armed.
    static void RegisterSweepColliders(const List<Ref<Collider>>& colliders);
    static bool IsPropCollider(const Collider& collider);
    static void ApplySweepSetting();

    static void PlayImpactSound(const PropImpactProfile_SO& profile, Vector3 position, float intensity01);
    static Ref<SceneObject> RentDamagedVisual(const Ref<SceneObject>& variantPrefab, Transform& parent);
    static void ReturnDamagedVisual(const Ref<SceneObject>& variantPrefab, const Ref<SceneObject>& visual);

    void Awake();
    void Update();
    void FixedUpdate();
    void OnDestroy();

private:
    using Props = List<Ref<ImpactProp>>;

    void RunKnockedProps();
    bool IsFarBehindPlayer(Vector3 position) const;
    void ArmNearProps();
    void DisarmFarProps();
    void RestoreFarProps();
    bool IsAnyCarWithin(Vector3 position, float distance) const;

    static inline Ref<PropImpactManager> instance;
    static inline std::set<Ref<Collider>> sweepColliders;

    std::unordered_map<int64_t, Props> grid;  // by where they belong
    Props allProps, armed, active, despawned;
    List<Ref<ImpactPropCarTrigger>> triggers;  // the player's first
    float armTimer = 0;  // s

    std::map<Ref<SceneObject>, List<Ref<SceneObject>>> damagedPool;  // by template
    Ref<Transform> damagedPoolRoot;
    std::unique_ptr<PropImpactAudioPool> audioPool;
};
