/*
 * Feeds values into simulated devices and checks what the generated-style set of action maps makes
 * of them, by reading action values and by listening to callbacks. Each test makes its own
 * controller, and nothing reacts until the controller or one of its maps is enabled. A control
 * keeps its value until it is moved again, so tests put it back to 0 where a later reading depends
 * on it.
 */
#include "foundation/input/input_car_controller.h"

#include "engine/input/device.h"
#include "support/engine_test.h"

namespace {

class InputCarControllerTest : public EngineTest {
protected:
    // ASSERT_TRUE leaves only this helper, so a test goes on after an unknown path. The frames
    // must run before anything is read, since a moved control takes effect in them.
    void Move(const std::string& path, const InputValue& value) {
        ASSERT_TRUE(InputDevices::Move(path, value)) << path;
        RunFrames();
    }
};

// One letter for each call, so the string shows which action was heard, how often and in what
// order.
struct Listener : Object, InputCarController::IDecalEditorActions {
    std::string heard;
    void OnMove(const InputContext& context) override { heard += 'm'; }
    void OnMoveDelta(const InputContext& context) override { heard += 'd'; }
    void OnMovePress(const InputContext& context) override { heard += 'p'; }
};

TEST_F(InputCarControllerTest, HoldsTheWholeDocument) {
    auto input = New<InputCarController>();
    std::vector<size_t> counts;
    for (const Ref<InputActionMap>& map : input->asset->Maps()) counts.push_back(map->Bindings().size());
    // The four maps add up to 41 + 36 + 45 + 12 = 134 bindings, the number that the ids are
    // compared with below.
    EXPECT_THAT(counts, testing::ElementsAre(41, 36, 45, 12));
    EXPECT_EQ(input->Actions().size(), 33u);
    // Compares addresses: repeated calls must give the same scheme object, not an equal copy.
    EXPECT_EQ(&input->KeyboardScheme(), &input->KeyboardScheme());
    EXPECT_EQ(input->MobileScheme().devices[1].devicePath, "<Accelerometer>");
    EXPECT_EQ(input->GamePadScheme().devices.size(), 8u);
    EXPECT_EQ(input->JoystickScheme().bindingGroup, "Joystick");
    EXPECT_EQ(input->Player().ShiftUp->name, "Shift Up");

    // A set drops duplicates, so a size of 134 proves that no two bindings share an id.
    std::set<std::string> ids;
    for (const InputBinding& binding : input->Bindings()) ids.insert(binding.id);
    EXPECT_EQ(ids.size(), 134u);
    // A composite has no control of its own, its parts have. The device kinds left out here need
    // not be present, but any other path has to match a control.
    for (const InputBinding& binding : input->Bindings())
        if (!binding.isComposite && binding.path.find("Pen>") == binding.path.npos && binding.path.find("XR") == binding.path.npos &&
            binding.path.find("DragonRise") == binding.path.npos && binding.path.find("<Joystick>") == binding.path.npos &&
            binding.path.find("<Gamepad>") == binding.path.npos)
            EXPECT_FALSE(InputDevices::Find(binding.path).empty()) << binding.path;
}

TEST_F(InputCarControllerTest, DrivesByKeyboardAndPad) {
    // The second controller is enabled and disabled again to show that this leaves the first one
    // enabled.
    auto input = New<InputCarController>(), other = New<InputCarController>();
    Ref<InputDevice> pad = InputDevices::Add("Gamepad");
    Move("<Keyboard>/w", 1);
    EXPECT_EQ(input->Player().Gas->ReadValue<float>(), 0) << "nothing is enabled to begin with";
    Move("<Keyboard>/w", 0);
    input->Enable();
    other->Enable();
    other->Disable();
    const struct {
        const char* control;
        const Ref<InputAction>& action;
        float value;
    } cases[] = {
        {"<Keyboard>/upArrow", input->Player().Gas, 1},         {"<Keyboard>/w", input->Player().Gas, 1},
        {"<Keyboard>/downArrow", input->Player().Gas, -1},      {"<Keyboard>/s", input->Player().Gas, -1},
        {"<Gamepad>/rightTrigger", input->Player().Gas, 1},     {"<Gamepad>/leftTrigger", input->Player().Gas, -1},
        {"<Keyboard>/a", input->Player().Steering, -1},         {"<Gamepad>/leftStick/right", input->Player().Steering, 1},
        {"<Keyboard>/space", input->Player().Handbrake, 1},     {"<Keyboard>/rightShift", input->Player().NOS, 1},
        {"<Gamepad>/buttonNorth", input->Player().ChangeCamera, 1},
    };
    // Each control goes back to 0 before the next row, because several rows read the same action
    // and a held key would still count.
    for (auto& test : cases) {
        SCOPED_TRACE(test.control);
        Move(test.control, 1);
        EXPECT_EQ(test.action->ReadValue<float>(), test.value);
        Move(test.control, 0);
        EXPECT_EQ(test.action->ReadValue<float>(), 0);
    }
    // With the mask only bindings of the pad's group count, so the key that gave 1 above now gives
    // 0.
    input->SetBindingMask(InputBinding::MaskByGroup(input->GamePadScheme().bindingGroup));
    Move("<Keyboard>/w", 1);
    EXPECT_EQ(input->Player().Gas->ReadValue<float>(), 0);
    Move("<Keyboard>/w", 0);
    // Keeps the action itself, so that it can still be asked after the controller is disposed of.
    Ref<InputAction> gas = input->Player().Gas;
    input->Dispose();
    EXPECT_FALSE(gas->IsEnabled());
    InputDevices::Remove(pad);
}

TEST_F(InputCarControllerTest, CallsListenersOfAWholeMap) {
    auto input = New<InputCarController>();
    auto first = New<Listener>(), second = New<Listener>();
    auto& map = input->DecalEditor();
    map.AddCallbacks(first);
    // A listener added twice is called once, and null is ignored. Otherwise "mm" would be heard
    // after one move.
    map.AddCallbacks(first);
    map.AddCallbacks(nullptr);
    map.Enable();
    Move("<Mouse>/position", Vector2{5, 5});
    EXPECT_EQ(first->heard, "m");
    // Setting replaces the earlier listeners. If the first one had stayed, the two strings
    // together would be "mmm".
    map.SetCallbacks(second);
    Move("<Mouse>/position", Vector2{6, 5});
    EXPECT_EQ(first->heard + second->heard, "mm");
    map.RemoveCallbacks(second);
    Move("<Mouse>/position", Vector2{7, 5});
    EXPECT_EQ(second->heard, "m");
}

TEST_F(InputCarControllerTest, ADecalIsHeldAndLetGo) {
    auto input = New<InputCarController>();
    std::string heard;
    // The position is not zero while the button is held, so a zero vector can only mean that it
    // was let go. That is why the mouse moves to (100, 100) before the press.
    input->DecalEditor().MovePress->OnPerformed += [&](const InputContext& context) {
        heard += context.ReadValue<Vector2>() == Vector2() ? "released " : "held ";
    };
    input->Enable();
    Move("<Mouse>/position", Vector2{100, 100});
    Move("<Mouse>/leftButton", 1);
    Move("<Mouse>/position", Vector2{120, 100});
    Move("<Mouse>/leftButton", 0);
    EXPECT_EQ(heard, "held released ");
}

TEST_F(InputCarControllerTest, FingersPinch) {
    auto input = New<InputCarController>();
    input->BasicControl().Enable();
    const Ref<InputAction>& zoom = input->BasicControl().Zoom;
    Move("<Touchscreen>/touch0/position", Vector2{100, 100});
    Move("<Touchscreen>/touch1/position", Vector2{200, 100});
    Move("<Touchscreen>/touch0/press", 1);
    Move("<Touchscreen>/touch1/press", 1);
    Move("<Touchscreen>/touch0/position", Vector2{150, 100});
    EXPECT_EQ(zoom->ReadValue<float>(), 0) << "the second finger has not moved";
    // The fingers were 100 apart when both were down and are now 190 - 150 = 40 apart, which gives
    // (100 / 40 - 1) * 10 = 15.
    Move("<Touchscreen>/touch1/position", Vector2{190, 100});
    EXPECT_NEAR(zoom->ReadValue<float>(), (100.f / 40 - 1) * 10, 1e-4f);
    // The distance is now 200 and still measured against the first 100, not against the 40 before
    // it: (100 / 200 - 1) * 10 = -5.
    Move("<Touchscreen>/touch1/position", Vector2{350, 100});
    EXPECT_NEAR(zoom->ReadValue<float>(), (100.f / 200 - 1) * 10, 1e-4f);
    Move("<Touchscreen>/touch0/press", 0);
    Move("<Touchscreen>/touch1/press", 0);
    EXPECT_EQ(zoom->ReadValue<float>(), 0);
}

}  // namespace
