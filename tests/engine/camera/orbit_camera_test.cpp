#include "engine/camera/orbit_camera.h"

#include "engine/input/device.h"
#include "support/engine_test.h"

namespace {

TEST_F(EngineTest, AFingerAndAStickTurnTheOrbit) {
    auto camera = SceneObject::Make("Camera")->Add<OrbitCamera>();
    camera->target = SceneObject::Make("Car")->transform;
    const auto distance = [&] { return Distance(camera->transform->Position(), camera->focus); };
    RunSeconds(1);
    EXPECT_NEAR(distance(), 6, 0.01f);
    EXPECT_NEAR(Angle(camera->transform->Forward(), camera->focus - camera->transform->Position()), 0, 0.1f);

    float yaw = camera->yaw;
    InputDevices::Move("<Mouse>/position", Vector2{600, 300});
    InputDevices::Move("<Mouse>/leftButton", 1);
    RunFrames();
    InputDevices::Move("<Mouse>/position", Vector2{672, 300});
    RunFrames();
    InputDevices::Move("<Mouse>/leftButton", 0);
    InputDevices::Move("<Mouse>/scroll", Vector2{0, 3});
    RunFrames();
    EXPECT_NEAR(camera->yaw, yaw + 18, 0.2f);
    RunSeconds(1);
    EXPECT_NEAR(distance(), 6 * std::pow(0.9f, 3.f), 0.01f);

    InputDevices::Move("<Gamepad>/rightStick", Vector2{0, 1});
    RunSeconds(2);
    EXPECT_EQ(camera->pitch, camera->lowestPitch);
    InputDevices::Move("<Gamepad>/rightStick", Vector2{});
    yaw = camera->yaw;
    RunSeconds(10);
    EXPECT_GT(camera->yaw, yaw + 30) << "left alone it goes on by itself";
}

}  // namespace
