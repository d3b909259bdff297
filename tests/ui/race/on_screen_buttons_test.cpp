#include "ui/race/on_screen_buttons.h"

#include "engine/input/device.h"
#include "foundation/input/input_car_controller.h"
#include "support/engine_test.h"

namespace {

class OnScreenButtonsTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        input = New<InputCarController>();
        input->Enable();
    }
    void TearDown() override {
        if (Ref<InputDevice> pad = InputDevices::Current("Gamepad")) InputDevices::Remove(pad);
        EngineTest::TearDown();
    }
    static PointerEvent At(Vector2 place) {
        PointerEvent event;
        event.position = place;
        return event;
    }
    Ref<InputCarController> input;
};

TEST_F(OnScreenButtonsTest, AButtonStaysPressedWhileAnyFingerIsOnIt) {
    auto pedal = SceneObject::Make("Pedal")->Add<CustomOnScreenButton>();
    pedal->controlPath = "<Keyboard>/upArrow";
    const auto gas = [&] { return RunFrames(), input->Player().Gas->ReadValue<float>(); };
    PointerEvent event;
    pedal->OnPointerDown(event);
    pedal->OnPointerDown(event);
    EXPECT_EQ(gas(), 1);
    pedal->OnPointerUp(event);
    EXPECT_EQ(gas(), 1);
    pedal->OnPointerUp(event);
    EXPECT_EQ(gas(), 0);

    pedal->OnPointerDown(event);
    pedal->SetEnabled(false);
    EXPECT_EQ(gas(), 0);
    pedal->SetEnabled(true);
    pedal->OnPointerDown(event);
    EXPECT_EQ(gas(), 1) << "a finger that was lost does not count for ever";
    pedal->OnPointerUp(event);
    EXPECT_EQ(gas(), 0);
}

TEST_F(OnScreenButtonsTest, AFingerTurnsTheWheel) {
    Ref<RectTransform> place = RectTransform::Make("Wheel", nullptr, false);
    place->SetPosition({300, 200, 0});
    auto wheel = place->object->Add<RotatingOnScreenButton>();
    wheel->steeringWheel = place->object->Add<Picture>();
    wheel->controlPath = "<Gamepad>/leftStick/x";
    place->object->SetActive(true);
    const auto steering = [&] { return input->Player().Steering->ReadValue<float>(); };
    const auto drag = [&](Vector2 by) {
        PointerEvent event = At(Vector2{300, 200} + by);
        wheel->OnDrag(event);
        RunFrames();
    };

    RunFrames(2);
    EXPECT_EQ(steering(), 0);
    PointerEvent event = At({300, 280});
    wheel->OnPointerDown(event);
    drag({40, 40 * std::sqrt(3.f)});
    EXPECT_NEAR(wheel->WheelAngle(), 30, 0.01f);
    RunFrames(2);
    EXPECT_NEAR(steering(), 1 / 3.f, 0.001f);
    drag({2, 1});
    EXPECT_NEAR(wheel->WheelAngle(), 30, 0.01f) << "near the centre a finger does not turn it";
    drag({80, 0});
    drag({10, -80});
    EXPECT_EQ(wheel->WheelAngle(), 90);
    RunFrames(2);
    EXPECT_NEAR(steering(), 1, 1e-4f);

    wheel->OnPointerUp(event);
    std::vector<float> angles;
    for (int i = 0; i < 5; ++i) RunFrames(), angles.push_back(wheel->WheelAngle());
    EXPECT_THAT(angles, testing::ElementsAre(70, 50, 30, 10, 0));
    RunFrames(3);
    EXPECT_EQ(steering(), 0);
}

}  // namespace
