#pragma once

#include "engine/physics/configurable_joint.h"
#include "vehicle/core/component.h"
#include "vehicle/core/generic_component.h"

class Torvex_Light;
class Torvex_TrailerAttacher;
class WheelCollider;

// Stands beside the rigid body and the joint of a trailer; the template TrackTrailer shows how. It begins unhitched.
class Torvex_TrailerController : public Torvex_GenericComponent {
public:
    struct TrailerWheel {
        Ref<WheelCollider> wheelCollider;
        Ref<Transform> wheelModel;
        bool steering = false;     // it turns to where it slides
        float maxSteerAngle = 40;  // degrees
        Vector3 localPosition;     // of the collider before it steered

        void Torque(float newtonMetres) const;
        void Brake(float newtonMetres) const;
        void Steer(float byDegrees);
    };
    // How the joint may move.
    struct JointRestrictions {
        JointMotion motionX = JointMotion::Free, motionY = JointMotion::Free, motionZ = JointMotion::Free;
        JointMotion angularMotionX = JointMotion::Limited, angularMotionY = JointMotion::Free,
                    angularMotionZ = JointMotion::Limited;

        void Get(const ConfigurableJoint& joint);
        void Set(ConfigurableJoint& joint) const;
        static void Reset(ConfigurableJoint& joint);  // all free
    };

    Ref<Torvex_CarController> carController;  // that tows it
    List<TrailerWheel> trailerWheels;
    Ref<Transform> COM;
    Ref<SceneObject> legs;  // shown while it is unhitched
    Ref<Torvex_TrailerAttacher> attacher;
    Ref<Transform> trailerConnectionPoint;
    float maxAngle = 90;  // degrees to the car
    // For the simulation's chase camera, in m.
    bool manualSetCameraDistanceAndHeight = false;
    float TPSDistance = 20, TPSHeight = 6;

    bool attached = false;
    bool isSleeping = false;
    float timer = 0;  // s until it can be hitched again
    JointRestrictions jointRestrictions;
    List<Ref<Torvex_Light>> allLights;

    Ref<RigidBody> Rigid() const { return Get<RigidBody>(); }
    Ref<ConfigurableJoint> Joint() const { return Get<ConfigurableJoint>(); }
    const Ref<Transform>& TrailerConnectionPoint();
    Vector3 CenterPosition();  // of what is seen of it, in the world
    void AttachTrailer(const Ref<Torvex_CarController>& car);
    void DetachTrailer();
    void GetAllLights();

    void Start();
    void Update();
    void FixedUpdate();

private:
    void HitchTo(const Ref<Torvex_CarController>& car);
    void AlignWheels();
    void LimitAngle();

    Ref<Transform> centerPosition;
};

// The trigger where a car and a trailer are hitched together. Each of them has one.
class Torvex_TrailerAttacher : public Torvex_Component {
public:
    Ref<Torvex_TrailerController> attachedTrailer;  // that the car tows

    Ref<Torvex_TrailerController> Trailer() const { return GetInParents<Torvex_TrailerController>(true); }
    void OnTriggerEnter(Collider& other);

protected:
    bool JoinCar(Torvex_CarController& car) override;
    bool NeedsCar() const override { return false; }
};
