// A figure whose arms reach for goals. Its bones are the objects below it that are named as in HumanBone; the pose in which they
// stand at first is its rest.
//
// Each frame, between the updates and the late updates, the bones turn back to their rest, `OnPass` asks for the goals, and the
// arms are solved. Late updates may move the bones further: rotations hold for that frame, positions until they are set again.
//
// Goals are in the figure's own space: in the world's, far from the origin, hands would tremble by millimetres.
#pragma once

#include "engine/animation/human_bone.h"
#include "engine/animation/pose.h"
#include "engine/events/event.h"
#include "engine/objects/scene_object.h"

class Renderer;

struct ArmGoal {
    Pose hand;  // of its bone
    float positionWeight = 0, rotationWeight = 0;
    Vector3 elbowHint;  // the elbow bends towards it
    float hintWeight = 0;
};

class HumanoidRig : public Component {
public:
    // Its mesh stands at rest, and says in its second texture channel which two bones each vertex follows and how much the
    // second: Bones.glsl moves it.
    Ref<Renderer> skin;
    float activeWithin = 0;       // m from the main camera beyond which passes are left out and the pose stays; 0: none are
    bool solvesFromAfar = false;  // all the same, while somebody waits for its passes

    Event<> OnPass;

    Transform* Bone(HumanBone bone);                              // null when the figure has none
    ArmGoal& Goal(bool isLeft) { return goals[isLeft ? 0 : 1]; }  // each pass begins with none

    void Awake() { FindBones(); }
    void OnEnable();
    void OnDisable();
    ~HumanoidRig() override { OnDisable(); }

    static void SolveAll();
    static void AfterCameras();

private:
    struct Joint {
        Ref<Transform> bone;
        Quaternion restRotation;  // within its parent
        Pose fromRest;            // from the figure's space into the bone's, at rest
    };

    void FindBones();
    bool IsNearCamera() const;
    void Solve();
    void SolveArm(bool isLeft);
    void MoveSkin();

    std::vector<Joint> joints;  // by HumanBone
    std::array<ArmGoal, 2> goals;
    bool skinIsBehind = false;
    bool wasNearCamera = false;  // in the last picture
};
