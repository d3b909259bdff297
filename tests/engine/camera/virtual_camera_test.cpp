#include "engine/camera/camera_brain.h"
#include "engine/camera/manager_camera.h"
#include "engine/camera/parts/camera_clearance.h"
#include "engine/camera/parts/camera_follow.h"
#include "engine/camera/parts/camera_hop.h"
#include "engine/camera/parts/camera_kept_width.h"
#include "engine/camera/parts/rotation_composer.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "support/engine_test.h"

namespace {

struct VirtualCameraTest : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        camera = SceneObject::Make("Camera")->Add<Camera>();
        brain = camera->object->Add<CameraBrain>();
        car = SceneObject::Make("Car")->transform;
    }
    static Ref<VirtualCamera> Shot(const std::string& name, Vector3 position, Transform* parent = nullptr) {
        const Ref<VirtualCamera> shot = SceneObject::Make(name, parent)->Add<VirtualCamera>();
        shot->transform->SetLocalPosition(position);
        return shot;
    }
    Ref<VirtualCamera> Chase() {
        const Ref<VirtualCamera> chase = Shot("Chase", {});
        chase->follow = car;
        chase->object->Add<CameraFollow>()->rotationDamping = {0.3f, 0.3f, 0};
        chase->object->Add<RotationComposer>();
        return chase;
    }
    Vector3 Eye() const { return camera->transform->Position(); }

    Ref<Camera> camera;
    Ref<CameraBrain> brain;
    Ref<Transform> car;
};

TEST_F(VirtualCameraTest, TheHighestPriorityIsShownAndAmongEqualsTheNewest) {
    const Ref<VirtualCamera> first = Shot("First", {1, 0, 0}), second = Shot("Second", {2, 0, 0});
    Shot("Kept for a timeline", {3, 0, 0})->priority = -1;
    RunFrames(1);
    EXPECT_EQ(Eye().x, 2);
    first->priority = 11;
    RunFrames(2);
    EXPECT_EQ(Eye().x, 1);
    EXPECT_TRUE(first->IsLive() && !second->IsLive());
}

TEST_F(VirtualCameraTest, AnInterruptedBlendKeepsUpWithAFastCar) {
    const Ref<StateDrivenCamera> rig = SceneObject::Make("Rig", car.Get())->Add<StateDrivenCamera>();
    for (auto [name, x] : {std::pair("Left", -2.f), {"Middle", 0.f}, {"Right", 2.f}}) Shot(name, {x, 0, -5}, rig->transform);
    RunFrames(1);
    for (int frame = 0; frame < 50; ++frame) {
        rig->Play(frame < 15 ? "Middle" : "Right");
        const float before = Eye().x;
        car->Translate({0, 0, 1.2f});
        RunFrames(1);
        EXPECT_NEAR(Eye().z, car->Position().z - 5, 0.001f);
        EXPECT_NEAR(Eye().x, before, 0.25f);
    }
    EXPECT_EQ(Eye().x, 2);
    EXPECT_FALSE(rig->IsBlending());
}

TEST_F(VirtualCameraTest, ASwingGoesRoundTheSubject) {
    CameraState behind{.rawPosition = {0, 2, -6}, .referenceLookAt = Vector3(), .blendHint = BlendHint::Cylindrical},
        ahead = behind;
    ahead.rawPosition.z = 6;
    EXPECT_NEAR(std::abs(BlendStates(behind, ahead, 0.5f).rawPosition.x), 6, 0.001f);
}

TEST_F(VirtualCameraTest, TheComposerPutsItsTargetWhereItIsAsked) {
    Chase()->Get<RotationComposer>()->screenPosition = {0.25f, 0.1f};
    RunFrames(1);
    const Vector3 seen = camera->ToScreen(car->Position());
    EXPECT_NEAR(seen.x / camera->TargetSize().x, 0.75f, 0.001f);
    EXPECT_NEAR(seen.y / camera->TargetSize().y, 0.4f, 0.001f);
    EXPECT_NEAR(camera->transform->Right().y, 0, 0.0001f);
}

TEST_F(VirtualCameraTest, AFollowerLagsAlikeAtEveryFrameRate) {
    const Ref<VirtualCamera> chase = Chase();
    std::vector<float> aside;
    for (int rate : {20, 60, 240}) {
        Clocks::DriveByHand(1.0 / rate);
        chase->previousStateIsValid = false;
        for (int frame = 0; frame <= rate / 2; ++frame) {
            car->SetLocalAngles({0, 160 + 60.f * static_cast<float>(frame) / static_cast<float>(rate), 0});
            RunFrames(1);
        }
        aside.push_back(car->ToLocal(Eye()).x);
    }
    Clocks::DriveByHand(1 / 60.0);
    EXPECT_GT(aside[0], 1);
    EXPECT_THAT(aside, testing::Each(testing::FloatNear(aside[0], 0.01f)));
}

TEST_F(VirtualCameraTest, ItKeepsInFrontOfAWallAndEasesBack) {
    Chase()->object->Add<CameraClearance>()->layers = {kAllLayers};
    const Ref<SceneObject> wall = SceneObject::Make("Wall");
    wall->transform->SetPosition({0, 0, -4});
    wall->Add<BoxCollider>()->SetSize({10, 10, 1});
    RunFrames(3);
    EXPECT_NEAR(Eye().z, -3.25f, 0.05f);
    DestroyNow(wall);
    RunFrames(2);
    EXPECT_GT(Eye().z, -4);
    RunSeconds(2);
    EXPECT_NEAR(Eye().z, -6, 0.05f);
}

TEST_F(VirtualCameraTest, ACameraInTheRoadHopsOverACar) {
    Shot("Road", {0, 1, 80})->object->Add<CameraHop>()->layers = {kAllLayers};
    car->object->Add<BoxCollider>()->SetSize({2, 3, 4});
    const Ref<RigidBody> body = car->object->Add<RigidBody>();
    body->SetUsesGravity(false);
    body->SetVelocity({0, 0, 70});
    for (int frame = 0; frame < 150; ++frame) {
        RunFrames(1);
        ASSERT_FALSE(car->Get<Collider>()->GetBounds().Contains(Eye() - Vector3::Up() * 0.3f));
    }
    EXPECT_NEAR(Eye().y, 1, 0.05f);
}

TEST_F(VirtualCameraTest, ANarrowPictureShowsMoreAboveAndBelow) {
    const Ref<VirtualCamera> shot = Shot("Menu", {});
    shot->object->Add<CameraKeptWidth>()->aspect = 2 * camera->TargetSize().x / camera->TargetSize().y;
    RunFrames(1);
    const auto height = [](float degrees) { return std::tan(degrees / 2 * kToRadians); };
    EXPECT_NEAR(height(camera->fieldOfView), 2 * height(shot->lens.fieldOfView), 0.001f);
}

}  // namespace
