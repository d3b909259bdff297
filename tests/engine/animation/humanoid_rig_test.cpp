/*
 * Checks a two-bone arm solver by laying a bare chain of three bones under a figure and running
 * frames. A listener on the rig's passes hands over the goal, the rig turns the bones, and the
 * tests read them back in the figure's own space. All expected numbers are in that space, so the
 * figure's place in the world must not show in them.
 */
#include "engine/animation/humanoid_rig.h"

#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "support/engine_test.h"

namespace {

// A right arm of two times 0.3 m, straight ahead, on a figure that stands turned and far from the origin.
class HumanoidRigTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        figure = SceneObject::Make("Figure");
        figure->transform->SetPose({20000, 10, -30000}, Quaternion::Euler(10, 70, 0));
        Transform* parent = figure->transform;
        for (const char* name : {"RightUpperArm", "RightLowerArm", "RightHand"}) {
            Transform* bone = SceneObject::Make(name, parent)->transform;
            // The upper arm sits on the figure's origin, so at rest the hand is at z = 0.6.
            bone->SetLocalPosition({0, 0, parent == figure->transform ? 0 : 0.3f});
            parent = bone;
        }
        rig = figure->Add<HumanoidRig>();
        // The goal is written anew on each pass, so a test changes it by assigning the member and
        // running frames.
        rig->OnPass += {figure, [this] { ++passes, rig->Goal(false) = goal; }};
    }
    // Dereferences the bone unchecked, so ask only for bones of the right arm.
    Pose Solved(HumanBone bone) const { return PoseIn(*figure->transform, *rig->Bone(bone)); }

    Ref<SceneObject> figure;
    Ref<HumanoidRig> rig;
    ArmGoal goal{{{0.48f, 0, 0}, Quaternion::Euler(20, 80, 40)}, 1, 1, {0.2f, -1, 0}, 1};
    int passes = 0;
};

TEST_F(HumanoidRigTest, AHandReachesItsGoalExactlyAndTheElbowBendsTowardsItsHint) {
    RunFrames();
    EXPECT_LT(Distance(Solved(HumanBone::RightHand).position, goal.hand.position), 1e-5);
    EXPECT_LT(Angle(Solved(HumanBone::RightHand).rotation, goal.hand.rotation), 0.1);
    // The elbow lies halfway, at x = 0.24, and sqrt(0.3² - 0.24²) = 0.18 off the line, downwards
    // because the hint is.
    EXPECT_LT(Distance(Solved(HumanBone::RightLowerArm).position, {0.24f, -0.18f, 0}), 1e-5);
    EXPECT_EQ(rig->Bone(HumanBone::LeftHand), nullptr);
}

TEST_F(HumanoidRigTest, AnArmStretchesOutForWhatIsTooFarAndRestsWithoutAGoal) {
    goal.hand.position = {0, 2, 0};
    RunFrames();
    EXPECT_LT(Distance(Solved(HumanBone::RightHand).position, {0, 0.6f, 0}), 1e-3);
    goal = {};
    RunFrames();
    EXPECT_LT(Distance(Solved(HumanBone::RightHand).position, {0, 0, 0.6f}), 1e-3);
}

TEST_F(HumanoidRigTest, TheSkinIsToldHowEachBoneHasMovedFromItsRest) {
    rig->skin = figure->Add<MeshRenderer>();
    RunFrames();
    // Two vectors per bone: rotation first, then position.
    const Vector4* hand = &rig->skin->Values().Find("_Bones")->numbers[2 * static_cast<size_t>(HumanBone::RightHand)];
    const Pose moved{{hand[1].x, hand[1].y, hand[1].z}, {hand[0].x, hand[0].y, hand[0].z, hand[0].w}};
    const Vector3 fingertip{0, 0, 0.1f};
    EXPECT_LT(Distance(moved * (Vector3{0, 0, 0.6f} + fingertip), goal.hand * fingertip), 1e-4);
}

TEST_F(HumanoidRigTest, PassesAreLeftOutFarFromTheCameraAndWhileItIsOff) {
    const Ref<SceneObject> camera = Clone(Assets::Load<SceneObject>("Camera"));
    rig->activeWithin = 4;
    RunFrames(2);
    EXPECT_EQ(passes, 0);
    // Three metres is within the four allowed.
    camera->transform->SetPosition(figure->transform->Position() + Vector3::Up() * 3);
    RunFrames(3);  // the first still goes by the last picture
    rig->SetEnabled(false);
    RunFrames(2);
    EXPECT_EQ(passes, 2);
}

}  // namespace
