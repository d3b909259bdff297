// A virtual camera draws nothing: it only says from where the scene should be seen. The CameraBrain on the real camera shows
// the active one with the highest priority, and blends when another takes over.
//
//     { "name": "Chase", "components": [{ "kind": "VirtualCamera", "follow": "#car" },
//         { "kind": "CameraFollow", "followOffset": [0, 2, -6] }, { "kind": "RotationComposer" }] }
//
// It begins each frame at its object's place. The parts beside it (camera/parts) then move it, stage by stage; the object
// itself stays where it is.
#pragma once

#include "engine/camera/camera_state.h"
#include "engine/objects/scene_object.h"

class ManagerCamera;
class VirtualCamera;

enum class CameraStage { Body, Aim, Noise, Finalize };

// One step of the cameras.
struct CameraFrame {
    float seconds = 0;
    float aspect = 16 / 9.f;
    bool fresh = false;  // the camera was not looked through in the step before: nothing lags
};

class VirtualCameraBase : public Component {
public:
    int priority = 10;
    Ref<Transform> follow, lookAt;      // empty: its manager's
    bool previousStateIsValid = false;  // cleared after a jump of its targets, so that it doesn't lag behind

    Ref<Transform> FollowTarget() const;
    Ref<Transform> LookAtTarget() const;  // without one, what it follows
    ManagerCamera* Manager() const;       // the camera above it that chooses among its children; null for none
    bool IsLive() const;                  // it is seen, alone or in a blend

    const CameraState& State() const { return state; }
    const CameraState& Evaluate(CameraFrame frame);  // once in each step, however often it is asked

    static const std::vector<VirtualCameraBase*>& All();  // that are enabled, in the order in which they became so
    static void BeginStep();                              // by a brain

    void OnEnable();
    void OnDisable();
    ~VirtualCameraBase() override { OnDisable(); }

protected:
    virtual CameraState Place(const CameraFrame& frame) = 0;

private:
    CameraState state;
    int64_t evaluatedInStep = -2;
    int evaluatedInFrame = -2;
};

class VirtualCamera : public VirtualCameraBase {
public:
    Lens lens;
    BlendHint blendHint = BlendHint::Straight;  // counts when both cameras of a blend ask for a swing

protected:
    CameraState Place(const CameraFrame& frame) override;
};

// Does one stage's work for the camera on its object.
class CameraPart : public Component {
public:
    virtual CameraStage Stage() const = 0;
    virtual void Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) = 0;
};

// Adds something after any stage: for the camera on its object, or for all children of the manager there.
class CameraExtension : public Component {
public:
    virtual void PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                           const CameraFrame& frame) = 0;
};
