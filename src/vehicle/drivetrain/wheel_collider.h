#pragma once

#include "engine/physics/wheel_collider.h"
#include "vehicle/core/component.h"

class AudioClip;
class AudioSource;
class Torvex_Axle;
class Torvex_GroundMaterials;
class Torvex_SkidmarksManager;
class GroundMaterialFrictions;

// One wheel of a car. During a physics step the drivetrain and the driving aids tell it what they want; at the step's end it
// hands that to the physics' own wheel on the same object, together with the grip of the ground below. It also moves the
// visible wheel, and knows flat tyres and wheels that were torn off.
class Torvex_WheelCollider : public Torvex_Component {
public:
    Ref<Torvex_Axle> connectedAxle;
    WheelHit wheelHit;  // where it last touched the ground

    bool alignWheels = true;         // the visible wheel follows
    float BaseSuspensionSpring = 0;  // as the content has them
    float BaseSuspensionDamper = 0;
    bool isGrounded = false;
    bool isSkidding = false;
    int groundIndex = 0;  // of the kind of ground

    // What this step has asked for so far, N·m.
    float motorTorque = 0;
    float brakeTorque = 0;
    float steerInput = 0;
    float handbrakeInput = 0;
    float engineBrakeTorqueNm = 0;

    Ref<Transform> wheelModel;
    Ref<Transform> spinModel;  // a child of the model that spins while the model only steers
    float spinSide = 1;        // 1 right, -1 left
    float wheelRPM2Speed = 0;  // km/h
    float width = 0.25f;       // of its skid marks, m
    float wheelRotation = 0;   // degrees
    float camber = 0;
    float caster = 0;
    float offset = 0;  // inwards, m
    float grip = 1;
    float totalWheelTemp = 20;  // °C, 20 to 125

    float bumpForce = 0;  // how much the load has changed since the last step, N
    float oldForce = 0;
    bool drawSkid = true;
    int lastSkidmark = -1;

    // What the driving aids take away in this step.
    float cutTractionESP = 0;
    float cutTractionTCS = 0;
    float cutBrakeABS = 0;

    Ref<AudioSource> skidAudioSource;
    Ref<AudioClip> skidClip;
    float skidVolume = 0;

    bool deflated = false;
    float deflatedRadiusMultiplier = 0.8f;
    float deflatedStiffnessMultiplier = 0.25f;
    float damageSteerBias = 0;  // degrees that damage has bent it
    float deflationT = 0;       // 0 to 1
    float deflationWobble = 0;  // degrees
    float defRadius = -1;       // before it went flat

    bool driftMode = false;
    float driftForwardStiffnessMultiplier = 1;
    float driftSidewaysStiffnessMultiplier = 1;

    float wheelbase = 2.55f;  // m, for steering
    float trackWidth = 1.5f;

    const Ref<::WheelCollider>& WheelCollider() {  // the physics' own
        if (!_wheelCollider) FindWheelCollider();
        return _wheelCollider;
    }
    float WheelRPM();      // smoothed a little more with every read
    float ForwardSlip();   // smoothed once a frame; positive: driving
    float SidewaysSlip();  // positive: it slides to its right
    float TotalSlip() { return std::abs(ForwardSlip()) + std::abs(SidewaysSlip()); }
    float NegativeFeedbackIntensity() const;  // of engine braking, 0 to 1
    void SetNegativeFeedbackIntensity(float intensity);

    // All act in this physics step, and are forgotten after it.
    void AddMotorTorque(float torque);
    void AddBrakeTorque(float torque);
    void AddHandbrakeTorque(float torque);
    void AddEngineBrakeTorque(float nmAtWheel);
    void AddNegativeFeedback(float intensity);
    void CutTractionESP(float cut);
    void CutTractionTCS(float cut);
    void CutBrakeABS(float cut);

    void ApplySteering(float steeringAngle);  // the inner wheel of a bend steers further
    void SetFrictionCurvesForward(float extremumSlip, float extremumValue, float asymptoteSlip, float asymptoteValue);
    void SetFrictionCurvesSideways(float extremumSlip, float extremumValue, float asymptoteSlip, float asymptoteValue);
    void SetSuspension(float spring, float damper, float distance);
    void SetSuspensionForces(float spring, float damper);

    void Deflate(float duration);  // seconds
    void Deflate();
    void Inflate();
    void DetachWheel();
    void OnRepair();
    void PrepareModel();  // hangs a model without a spinModel on a pivot; happens by itself at the start
    void AlignWheel();    // place and radius from the visible wheel
    void Reload() override;

    void Awake() override;
    void Start();
    void Update();
    void FixedUpdate();

private:
    bool IsAttached();
    bool IsRightWheel() const { return transform->LocalPosition().x >= 0; }
    const GroundMaterialFrictions* Ground() const;  // the entry of groundIndex, or null

    void MotorTorque(Torvex_CarController& car);
    bool OverTorque(Torvex_CarController& car);
    void BrakeTorque();
    void GroundMaterial();
    void GroundOfTerrain(const Ref<PhysicsMaterial>& surface);
    void Frictions();
    void SkidMarks(Torvex_CarController& car);
    void WheelTemperature();
    void DamageToeError();

    void Align();
    void SkidSound(Torvex_CarController& car);
    Routine CreateAudio();
    void Silence();
    void BeginDeflation();
    void TellDeflated();
    Routine DeflateSlowly(float duration);

    void FindWheelCollider();
    Ref<::WheelCollider> _wheelCollider;
    float cachedTiltZ = NAN;
    Quaternion cachedTilt;
    float _filteredRpm = 0;
    float _filteredForwardSlip = 0;
    int _forwardSlipLastFrame = -1;
    float _filteredSidewaysSlip = 0;
    int _sidewaysSlipLastFrame = -1;
    Ref<Torvex_GroundMaterials> cachedGroundMaterials;
    Ref<Torvex_SkidmarksManager> cachedSkidmarksManager;
    bool toeErrorApplied = false;
    bool modelPrepared = false;
};
