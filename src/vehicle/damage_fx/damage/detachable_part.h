#pragma once

#include "engine/events/stored_event.h"
#include "vehicle/core/component.h"
#include "vehicle/core/joint.h"

// A panel with a body of its own that hangs on the car by a ConfigurableJoint. It begins locked, comes loose as far as the joint
// was made to allow, and at last falls off. What is seen of it and its colliders stand on its children.
class Torvex_DetachablePart : public Torvex_Component {
public:
    enum class DetachablePartType { Hood, Trunk, Door, Bumper_F, Bumper_R, Other };
    static constexpr std::array<float, 6> damageMultipliers{1, 1.2f, 0.8f, 1.5f, 1.5f, 1};  // by type

    Torvex_Joint jointProperties;  // as it was made
    Ref<Transform> COM;            // its centre of mass; none: that of its colliders
    List<Ref<Collider>> partColliders;
    DetachablePartType partType = DetachablePartType::Hood;
    bool lockAtStart = true;
    float strength = 100;
    float orgStrength = 100;
    bool isDetachable = true;
    int loosePoint = 50;  // of strength
    int detachPoint = 0;
    float deactiveAfterSeconds = 5;  // for which it lies on the road
    Vector3 addTorqueAfterLoose;     // N·m for each m/s forward: the wind that lifts a bonnet
    bool useDamageWeighting = true;  // by its type
    StoredEvent<float> onDamaged;    // the strength that a hit costs

    const Ref<ConfigurableJoint>& Joint();
    void SetJoint(const Ref<ConfigurableJoint>& next) { joint = next; }
    const Ref<RigidBody>& Rigid();
    bool Broken() const { return broken; }

    void OnCollision(float impulse);  // normalised
    void CheckJoint();                // loosens it or breaks it off, as its strength says
    void OnRepair();
    void RestoreState(float savedStrength, bool savedBroken);
    void GetJointProperties();
    void CreatePivot();  // its object moves to the joint, and its children stay
    void Reset();        // gives an object that has not woken yet what a part needs

    void Awake() override;
    void FixedUpdate();

private:
    bool IsLoose() const { return strength <= static_cast<float>(loosePoint); }
    void FollowBodyTilt();
    void Loosen();
    void BreakOff();
    Routine DisablePart(float afterSeconds);
    Routine FixInterpolation();

    Ref<ConfigurableJoint> joint;
    Ref<RigidBody> rigid;
    bool broken = false;
    Vector3 connectedAnchor;  // for a joint that has to be made anew
    bool movesCar = true;
    RunningRoutine hiding;
};
