#include "engine/animation/humanoid_rig.h"

#include "engine/animation/two_bones.h"
#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"

DESCRIBE_ENUM(HumanBone, LeftShoulder, LeftUpperArm, LeftLowerArm, LeftHand, LeftThumbProximal, LeftThumbIntermediate,
              LeftIndexProximal, LeftIndexIntermediate, LeftMiddleProximal, LeftMiddleIntermediate, LeftRingProximal,
              LeftRingIntermediate, LeftLittleProximal, LeftLittleIntermediate, RightShoulder, RightUpperArm, RightLowerArm,
              RightHand, RightThumbProximal, RightThumbIntermediate, RightIndexProximal, RightIndexIntermediate,
              RightMiddleProximal, RightMiddleIntermediate, RightRingProximal, RightRingIntermediate, RightLittleProximal,
              RightLittleIntermediate);

DESCRIBE(HumanoidRig) {
    FIELD(skin).MayBeEmpty();
    FIELD(activeWithin);
}

namespace {

[[clang::no_destroy]] std::vector<HumanoidRig*> activeRigs;

const Loop::Part solveRigs(Phase::Animation, HumanoidRig::SolveAll, 100);
const Loop::Part finishRigs(Phase::Cameras, HumanoidRig::AfterCameras);

// Turns a bone the shortest way until its child lies towards a point.
void AimBone(const Transform& space, Transform& bone, const Transform& child, Vector3 at) {
    const Pose pose = PoseIn(space, bone);
    const Quaternion turn = Quaternion::FromTo(PoseIn(space, child).position - pose.position, at - pose.position);
    SetRotationIn(space, bone, turn * pose.rotation);
}

// The part of a rotation that goes about an axis.
Quaternion TwistAbout(Vector3 axis, Quaternion turn) {
    const Vector3 along = Project({turn.x, turn.y, turn.z}, axis);
    return Quaternion{along.x, along.y, along.z, turn.w}.Normalized();
}

}  // namespace

void HumanoidRig::OnEnable() { activeRigs.push_back(this); }
void HumanoidRig::OnDisable() { std::erase(activeRigs, this); }

void HumanoidRig::FindBones() {
    if (!joints.empty()) return;
    for (const HumanBone name : EnumValues<HumanBone>()) {
        Transform* bone = transform->FindDeep(EnumName(name));
        joints.push_back(bone ? Joint{bone, bone->LocalRotation(), PoseIn(*transform, *bone).Inverse()} : Joint{});
    }
}

Transform* HumanoidRig::Bone(HumanBone bone) {
    FindBones();
    return joints[static_cast<size_t>(bone)].bone.Get();
}

void HumanoidRig::SolveAll() {
    // By index: a listener may switch rigs on and off.
    for (size_t i = 0; i < activeRigs.size(); ++i)
        if (HumanoidRig& rig = *activeRigs[i]; rig.activeWithin <= 0 || rig.solvesFromAfar || rig.wasNearCamera) rig.Solve();
}

bool HumanoidRig::IsNearCamera() const {
    const Ref<Camera> camera = Camera::Main();
    return !camera || Distance(camera->transform->Position(), transform->Position()) <= activeWithin;
}

void HumanoidRig::Solve() {
    for (const Joint& joint : joints)
        if (joint.bone) joint.bone->SetLocalRotation(joint.restRotation);
    goals = {};
    OnPass();
    for (const bool isLeft : {true, false}) SolveArm(isLeft);
    skinIsBehind = true;
}

void HumanoidRig::SolveArm(bool isLeft) {
    Transform* upper = Bone(OfArm(isLeft, HumanBone::LeftUpperArm));
    Transform* lower = Bone(OfArm(isLeft, HumanBone::LeftLowerArm));
    Transform* hand = Bone(OfArm(isLeft, HumanBone::LeftHand));
    if (!upper || !lower || !hand) return;
    const Transform& space = *transform;
    const ArmGoal& goal = Goal(isLeft);

    const Vector3 shoulder = PoseIn(space, *upper).position, elbow = PoseIn(space, *lower).position;
    const Vector3 wrist = PoseIn(space, *hand).position, target = Lerp(wrist, goal.hand.position, goal.positionWeight);
    const Vector3 hint = Lerp(elbow, goal.elbowHint, goal.hintWeight);
    AimBone(space, *upper, *lower, MiddleJoint(shoulder, target, hint, Distance(shoulder, elbow), Distance(elbow, wrist)));
    AimBone(space, *lower, *hand, target);

    // The forearm takes half of the hand's twist, or the skin at the wrist would be wrung out.
    const Pose forearm = PoseIn(space, *lower), carried = PoseIn(space, *hand);
    const Quaternion wanted = Slerp(carried.rotation, goal.hand.rotation, goal.rotationWeight);
    const Quaternion twist = TwistAbout(carried.position - forearm.position, wanted * carried.rotation.Inverse());
    SetRotationIn(space, *lower, Slerp({}, twist, 0.5f) * forearm.rotation);
    SetRotationIn(space, *hand, wanted);
}

void HumanoidRig::AfterCameras() {
    for (HumanoidRig* rig : activeRigs) {
        // Not at the next pass: by then a figure in a fast car is metres ahead of the camera that rides with it.
        rig->wasNearCamera = rig->IsNearCamera();
        if (std::exchange(rig->skinIsBehind, false) && rig->skin) rig->MoveSkin();
    }
}

void HumanoidRig::MoveSkin() {
    static const PropertyId kBones("_Bones");
    std::array<Vector4, 2 * (kHumanBones + 1)> rows{};  // the last one stands for what does not move
    for (size_t i = 0; i < joints.size(); ++i) {
        if (!joints[i].bone) continue;
        const auto [shift, turn] = PoseIn(*transform, *joints[i].bone) * joints[i].fromRest;
        rows[2 * i] = {turn.x, turn.y, turn.z, turn.w};
        rows[2 * i + 1] = {shift.x, shift.y, shift.z, 0};
    }
    PropertyValues values;
    values.SetArray(kBones, rows);
    skin->SetValues(std::move(values));
}
