#include <SDL.h>

#include "engine/app/loop.h"
#include "engine/input/action_asset.h"
#include "engine/input/composite.h"
#include "engine/input/device.h"
#include "engine/input/on_screen_control.h"
#include "engine/platform/window.h"
#include "engine/services/device_file.h"
#include "engine/time/clock.h"
#include "engine/ui/pointer_input.h"
#include "support/engine_test.h"

namespace {

// A composite of the game's own: how far two buttons are apart in what they read, times a factor.
struct SpreadComposite : InputComposite {
    float factor = 1;
    std::span<const std::string_view> Parts() const override {
        static constexpr std::string_view parts[] = {"first", "second"};
        return parts;
    }
    InputValue Read(const CompositeParts& parts) const override { return (parts.Axis(0) - parts.Axis(1)) * factor; }
    float Magnitude(const CompositeParts&) const override { return 1; }
};
DESCRIBE(SpreadComposite) { Field("factor", &SpreadComposite::factor); }
const InputComposite::Registration<SpreadComposite> spread("Spread");

class InputTest : public EngineTest {
protected:
    // Moves a control until the test ends.
    void Move(const std::string& path, const InputValue& value) {
        ASSERT_TRUE(InputDevices::Move(path, value)) << path;
        moved.push_back(path);
        RunFrames();
    }
    void TearDown() override {
        for (const std::string& path : moved) InputDevices::Move(path, {});
        RunFrames();
        asset = nullptr;
        for (const Ref<InputDevice>& device : List(InputDevices::All()))
            if (device->IsA("Gamepad") || device->IsA("Joystick")) InputDevices::Remove(device);
        EngineTest::TearDown();
    }

    // An enabled action with bindings in the document's form.
    Ref<InputAction> Make(const std::string& action, const std::string& bindings) {
        asset = InputActionAsset::FromJson(R"({"maps": [{"name": "Car", "actions": [{"name": "Do", )" + action +
                                           R"(}], "bindings": [)" + bindings + R"(]}], "controlSchemes": [
                                               {"name": "Keys", "bindingGroup": "Keys", "devices": [{"devicePath": "<Keyboard>"}]}]})");
        Ref<InputAction> made = asset->FindAction("Car/Do", true);
        made->OnStarted += [this](const InputContext& context) { Hear("started", context); };
        made->OnPerformed += [this](const InputContext& context) { Hear("performed", context); };
        made->OnCancelled += [this](const InputContext& context) { Hear("cancelled", context); };
        made->Enable();
        RunFrames();
        return made;
    }
    void Hear(const char* what, const InputContext& context) {
        heard += std::string(heard.empty() ? "" : " ") + what + ":" + std::to_string(context.ReadValue<int>());
    }

    Ref<InputActionAsset> asset;
    std::string heard;
    std::vector<std::string> moved;
};

std::string Member(const std::string& name, const std::string& text) { return '"' + name + R"(": ")" + text + '"'; }
std::string Bind(const std::string& path, const std::string& more = "") {
    return R"({"action": "Do", "path": ")" + path + '"' + (more.empty() ? "" : ", " + more) + "}";
}
std::string Composite(const std::string& path, std::initializer_list<std::pair<const char*, const char*>> parts, const std::string& more = "") {
    std::string text = Bind(path, R"("isComposite": true)" + (more.empty() ? "" : ", " + more));
    for (auto [name, control] : parts) text += ", " + Bind(control, R"("isPartOfComposite": true, "name": ")" + std::string(name) + '"');
    return text;
}

TEST_F(InputTest, ReadsWhatABindingSays) {
    const std::string axis = Composite("1DAxis", {{"Negative", "<Keyboard>/s"}, {"positive", "<Keyboard>/w"}});
    const auto cross = [](const char* path, const std::string& more) {
        return Composite(path, {{"up", "<Gamepad>/leftStick/up"}, {"down", "<Gamepad>/leftStick/down"},
                                {"left", "<Gamepad>/leftStick/left"}, {"right", "<Gamepad>/leftStick/right"}}, more);
    };
    const std::string drag = Composite("OneModifier", {{"modifier", "<Mouse>/leftButton"}, {"binding", "<Mouse>/position"}});
    const std::string ordered = Composite("OneModifier(modifiersOrder=1)", {{"modifier", "<Keyboard>/m"}, {"binding", "<Keyboard>/n"}});
    using Moves = std::vector<std::pair<const char*, InputValue>>;
    struct {
        std::string bindings;
        Moves moves;
        Vector2 value;
    } cases[] = {
        {Bind("<Keyboard>/space"), {{"<Keyboard>/space", 1}}, {1, 0}},
        {Bind("<Keyboard>/shift"), {{"<Keyboard>/rightShift", 1}}, {1, 0}},
        {Bind("*/{Submit}"), {{"<Gamepad>/buttonSouth", 1}}, {1, 0}},
        {Bind("<Gamepad>/cross"), {{"<Gamepad>/buttonSouth", 1}}, {1, 0}},
        {Bind("<Touchscreen>/touch*/press"), {{"<Touchscreen>/touch3/press", 1}}, {1, 0}},
        {axis, {{"<Keyboard>/w", 1}}, {1, 0}},
        {axis, {{"<Keyboard>/s", 1}}, {-1, 0}},
        {axis, {{"<Keyboard>/s", 1}, {"<Keyboard>/w", 1}}, {0, 0}},
        {Bind("<Gamepad>/leftStick"), {{"<Gamepad>/leftStick", Vector2{0.1f, 0}}}, {0, 0}},
        {Bind("<Gamepad>/leftStick/x"), {{"<Gamepad>/leftStick/x", -0.525f}}, {-0.5f, 0}},
        {cross("2DVector", ""), {{"<Gamepad>/leftStick", Vector2{0.7f, 0.7f}}}, {std::sqrt(0.5f), std::sqrt(0.5f)}},
        {cross("2DVector(mode=1)", ""), {{"<Gamepad>/leftStick", Vector2{0.7f, 0.7f}}}, {1, 1}},
        {cross("2DVector(mode=2)", Member("processors", "ScaleVector2(x=10,y=2)")), {{"<Gamepad>/leftStick", Vector2{0, -0.525f}}}, {0, -1}},
        {Bind("<Keyboard>/up*", Member("processors", "Invert,Scale(factor=3)")), {{"<Keyboard>/upArrow", 1}}, {-3, 0}},
        {drag, {{"<Mouse>/position", Vector2{20, 30}}}, {0, 0}},
        {drag, {{"<Mouse>/position", Vector2{20, 30}}, {"<Mouse>/leftButton", 1}}, {20, 30}},
        {ordered, {{"<Keyboard>/m", 1}, {"<Keyboard>/n", 1}}, {1, 0}},
        {ordered, {{"<Keyboard>/n", 1}, {"<Keyboard>/m", 1}}, {0, 0}},
        {Composite("Spread(factor=4)", {{"first", "<Keyboard>/k"}, {"second", "<Keyboard>/l"}}), {{"<Keyboard>/l", 1}}, {-4, 0}},
    };
    InputDevices::Add("Gamepad");
    for (auto& test : cases) {
        SCOPED_TRACE(test.bindings);
        Ref<InputAction> action = Make(Member("type", "Value"), test.bindings);
        for (auto& [path, value] : test.moves) Move(path, value);
        auto value = action->ReadValue<Vector2>();
        EXPECT_NEAR(value.x, test.value.x, 1e-4f);
        EXPECT_NEAR(value.y, test.value.y, 1e-4f);
        for (auto& [path, moved] : test.moves) Move(path, {});
        EXPECT_EQ(action->ReadValue<Vector2>(), Vector2());
    }
}

TEST_F(InputTest, TellsListenersWhatHappens) {
    struct {
        std::string action, binding, heard;
    } cases[] = {
        {Member("type", "Value"), "", "started:1 performed:1 cancelled:0"},
        {Member("type", "Button"), "", "started:1 performed:1 cancelled:0"},
        {Member("type", "PassThrough"), "", "performed:1 performed:0"},
        {Member("type", "PassThrough"), Member("interactions", "Press"), "started:1 performed:1 cancelled:0"},
        {Member("type", "PassThrough"), Member("interactions", "Press(behavior=1)"), "started:1 performed:0 cancelled:0"},
        {Member("type", "PassThrough") + ", " + Member("interactions", "Press(pressPoint=0.01,behavior=2)"), "", "started:1 performed:1 performed:0 cancelled:0"},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.action + test.binding);
        heard.clear();
        Ref<InputAction> action = Make(test.action, Bind("<Keyboard>/g", test.binding));
        // Down and up within one frame.
        InputDevices::Move("<Keyboard>/g", 1);
        InputDevices::Move("<Keyboard>/g", 0);
        RunFrames(2);
        EXPECT_EQ(heard, test.heard);
    }
}

TEST_F(InputTest, WhatIsHeldCountsWhenAnActionIsEnabled) {
    Move("<Keyboard>/h", 1);
    Ref<InputAction> gas = Make(Member("type", "Value"), Bind("<Keyboard>/h"));
    EXPECT_EQ(heard, "started:1 performed:1");
    gas->Disable();
    EXPECT_EQ(heard, "started:1 performed:1 cancelled:0");
    EXPECT_EQ(gas->ReadValue<float>(), 0);
    heard.clear();
    Make(Member("type", "Button"), Bind("<Keyboard>/h"));
    EXPECT_EQ(heard, "") << "a button must go down first";
}

TEST_F(InputTest, PadsComeAndGo) {
    Ref<InputAction> gas = Make(Member("type", "Value"), Bind("<Gamepad>/rightTrigger"));
    Ref<InputDevice> first = InputDevices::Add("Gamepad"), second = InputDevices::Add("DualSenseGamepadHID");
    InputDevices::Move(*second->Find("rightTrigger"), 0.75f);
    RunFrames();
    EXPECT_EQ(gas->ReadValue<float>(), 0.75f);
    EXPECT_EQ(InputDevices::LastUsedLayout(), "DualSenseGamepadHID");
    EXPECT_EQ(InputDevices::Current("Gamepad"), second);
    InputDevices::Remove(second);
    RunFrames();
    EXPECT_EQ(gas->ReadValue<float>(), 0);
    EXPECT_EQ(heard, "started:0 performed:0 cancelled:0");
    EXPECT_EQ(InputDevices::Current("Gamepad"), first);
}

TEST_F(InputTest, AMaskOverridesAndDevicesRestrictAnAction) {
    Ref<InputAction> action = Make(Member("type", "Value"), Bind("<Keyboard>/t", R"("id": "b1", "groups": ";Keys")") + ", " +
                                                             Bind("<Gamepad>/start", R"("groups": "Pads")"));
    Move("<Gamepad>/start", 1);
    EXPECT_TRUE(action->IsPressed());
    asset->SetBindingMask(InputBinding::MaskByGroup(asset->ControlSchemes()[0].bindingGroup));
    RunFrames();
    EXPECT_FALSE(action->IsPressed());
    asset->SetBindingMask({});
    asset->SetDevices(List<Ref<InputDevice>>{InputDevices::Current("Keyboard")});
    RunFrames();
    EXPECT_FALSE(action->IsPressed());
    asset->SetDevices({});

    action->ApplyBindingOverride(0, "<Keyboard>/u");
    std::string saved = asset->SaveBindingOverridesAsJson();
    action = Make(Member("type", "Value"), Bind("<Keyboard>/t", R"("id": "b1")"));
    asset->LoadBindingOverridesFromJson(saved);
    Move("<Keyboard>/t", 1);
    EXPECT_FALSE(action->IsPressed());
    Move("<Keyboard>/u", 1);
    EXPECT_TRUE(action->IsPressed());
}

TEST_F(InputTest, ABrokenDocumentIsRefused) {
    for (const char* text : {"{", "{}", R"({"maps": [{"actions": [{"name": "A", "type": "Lever"}]}]})",
                             R"({"maps": [{"bindings": [{"action": "A"}]}]})"})
        EXPECT_THROW(InputActionAsset::FromJson(text), JsonError) << text;
    LogCapture log;
    Ref<InputAction> action = Make(Member("type", "Value"), Composite("Juggle", {{"ball", "<Keyboard>/j"}}));
    Move("<Keyboard>/j", 1);
    EXPECT_TRUE(log.Has("Juggle"));
    EXPECT_FALSE(action->IsPressed());
}

TEST_F(InputTest, TheMouseDrivesATouch) {
    const Control& touch = *InputDevices::Current("Touchscreen")->Find("primaryTouch");
    Move("<Mouse>/position", Vector2{100, 50});
    EXPECT_EQ(touch.Touch().phase, TouchPhase::None);
    Move("<Mouse>/leftButton", 1);
    EXPECT_EQ(touch.Touch().phase, TouchPhase::Began);
    Move("<Mouse>/position", Vector2{130, 60});
    TouchState state = touch.Touch();
    EXPECT_EQ(state.phase, TouchPhase::Moved);
    EXPECT_EQ(state.startPosition, (Vector2{100, 50}));
    EXPECT_EQ(state.position, (Vector2{130, 60}));
    EXPECT_EQ(state.delta, (Vector2{30, 10}));
    Move("<Mouse>/leftButton", 0);
    EXPECT_EQ(touch.Touch().phase, TouchPhase::Ended);
    RunFrames();
    EXPECT_EQ(touch.Touch().phase, TouchPhase::None);
    EXPECT_EQ(touch.Touch().delta, Vector2());
}

TEST_F(InputTest, OnScreenControlsFeedADevice) {
    Ref<InputAction> gas = Make(Member("type", "Value"), Bind("<Keyboard>/upArrow"));
    auto pedal = SceneObject::Make("Pedal")->Add<OnScreenControl>();
    pedal->controlPath = "<Keyboard>/upArrow";
    pedal->SendValue(1);
    RunFrames();
    EXPECT_TRUE(gas->IsPressed());
    pedal->SetEnabled(false);
    RunFrames();
    EXPECT_FALSE(gas->IsPressed());
}

// --- what the interface hears ---

TEST_F(InputTest, TheInterfaceHearsPointersAndKeys) {
    UiInput& ui = UiInput::Now();
    Move("<Mouse>/position", Vector2{10, 20});
    ASSERT_EQ(ui.pointers.size(), 1u);
    EXPECT_EQ(ui.pointers[0].id, UiPointer::kMouse);
    // A click that is shorter than a frame is still one, and in its place.
    InputDevices::Move("<Mouse>/leftButton", 1);
    InputDevices::Move("<Mouse>/leftButton", 0);
    InputDevices::Move("<Mouse>/position", Vector2{30, 20});
    RunFrames();
    EXPECT_TRUE(ui.pointers[0].pressed);
    EXPECT_EQ(ui.pointers[0].position, (Vector2{10, 20}));
    RunFrames();
    EXPECT_FALSE(ui.pointers[0].pressed);
    EXPECT_EQ(ui.pointers[0].position, (Vector2{10, 20}));
    RunFrames();
    EXPECT_EQ(ui.pointers[0].position, (Vector2{30, 20}));

    Move("<Touchscreen>/touch0/position", Vector2{5, 6});
    Move("<Touchscreen>/touch0/press", 1);
    ASSERT_EQ(ui.pointers.size(), 2u);
    UiPointer finger = ui.pointers[1];
    EXPECT_TRUE(finger.pressed);
    EXPECT_EQ(finger.position, (Vector2{5, 6}));
    Move("<Touchscreen>/touch0/press", 0);
    ASSERT_EQ(ui.pointers.size(), 2u);
    EXPECT_EQ(ui.pointers[1].id, finger.id);
    EXPECT_FALSE(ui.pointers[1].pressed);
    RunFrames();
    EXPECT_EQ(ui.pointers.size(), 1u);

    Move("<Keyboard>/enter", 1);
    EXPECT_TRUE(ui.submit);
    Move("<Gamepad>/dpad/up", 1);
    EXPECT_FALSE(ui.submit);
    EXPECT_EQ(ui.navigate, (Vector2{0, 1}));
    Move("<Gamepad>/dpad/up", 0);
    EXPECT_EQ(ui.navigate, Vector2());
    InputDevices::Move("<Keyboard>/leftArrow", 1);
    InputDevices::Move("<Keyboard>/leftArrow", 0);
    RunFrames();
    EXPECT_EQ(ui.navigate, (Vector2{-1, 0}));
    RunFrames();
    EXPECT_EQ(ui.navigate, Vector2());
    Move("<Gamepad>/buttonEast", 1);
    EXPECT_TRUE(ui.cancel);
}

TEST_F(InputTest, KeysWriteWhileATextIsEdited) {
    UiInput& ui = UiInput::Now();
    ui.wantsText = true;
    RunFrames(2);
    InputDevices::Move("<Keyboard>/leftShift", 1);
    InputDevices::Move("<Keyboard>/a", 1);
    InputDevices::Move("<Keyboard>/leftShift", 0);
    InputDevices::Move("<Keyboard>/d", 1);
    Move("<Keyboard>/enter", 1);
    EXPECT_EQ(ui.typed, "Ad");
    EXPECT_THAT(ui.keys, testing::ElementsAre(UiKey::Enter));
    EXPECT_FALSE(ui.submit);
    EXPECT_EQ(ui.navigate, Vector2());
    for (const char* key : {"a", "d"}) moved.push_back(std::string("<Keyboard>/") + key);
    ui.wantsText = false;
    RunFrames();
}

TEST_F(InputTest, TheDeviceFilePlays) {
    double now = Time::UnscaledNow();
    auto input = [&](double after, const char* control, Json value) {
        return Json::MakeObject({{"at", now + after}, {"control", control}, {"value", std::move(value)}});
    };
    LogCapture log;
    DeviceFile::Use(Json::MakeObject({{"inputs", Json::Array{input(0.5, "<Keyboard>/w", 0), input(0.1, "<Keyboard>/w", 1),
                                                             input(0.1, "<Gamepad>/leftStick", Json::Array{0, -1}),
                                                             input(0.1, "<Keyboard>/any", 1)}}}));
    EXPECT_FALSE(InputDevices::Current("Keyboard")->Read<bool>("w"));
    RunSeconds(0.2);
    EXPECT_TRUE(InputDevices::Current("Keyboard")->Read<bool>("w"));
    EXPECT_EQ(InputDevices::Current("Gamepad")->Read<Vector2>("leftStick"), (Vector2{0, -1}));
    EXPECT_TRUE(log.Has("<Keyboard>/any"));
    RunSeconds(0.4);
    EXPECT_FALSE(InputDevices::Current("Keyboard")->Read<bool>("w"));
    DeviceFile::Use({});
}

// --- what the system tells ---

void Tell(SDL_Event event) { Window::OnSystemEvent(event); }
void TellAll() {
    SDL_PumpEvents();
    SDL_JoystickUpdate();
    for (SDL_Event event; SDL_PollEvent(&event);) Tell(event);
}

TEST_F(InputTest, HearsTheWindow) {
    SDL_Event key{.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.scancode = SDL_SCANCODE_W}}};
    Tell(key);
    SDL_Event button{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT, .state = SDL_PRESSED, .x = 10, .y = 19}};
    Tell(button);
    SDL_Event finger{.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 77, .x = 0.5f, .y = 0.25f}};
    Tell(finger);
    finger.tfinger.fingerId = 78;
    Tell(finger);
    RunFrames();
    EXPECT_TRUE(InputDevices::Current("Keyboard")->Read<bool>("w"));
    EXPECT_TRUE(InputDevices::Current("Mouse")->Read<bool>("rightButton"));
    EXPECT_EQ(InputDevices::Current("Mouse")->Read<Vector2>("position"), (Vector2{10.5f, 700.5f}));
    Ref<InputDevice> screen = InputDevices::Current("Touchscreen");
    EXPECT_EQ(screen->Read<Vector2>("touch0/position"), (Vector2{640, 540}));
    EXPECT_TRUE(screen->Read<bool>("touch1/press"));

    Loop::OnPause(true);  // nobody tells of what is released while the window is minimised, nor of the next press
    const Ref<InputAction> click = Make(Member("type", "Button"), Bind("<Mouse>/rightButton"));
    EXPECT_FALSE(click->IsPressed());
    Loop::OnPause(false);

    key.type = SDL_KEYUP, key.key.state = SDL_RELEASED;
    button.type = SDL_MOUSEBUTTONUP, button.button.state = SDL_RELEASED;
    finger.type = SDL_FINGERUP;
    Tell(key), Tell(button), Tell(finger);
    finger.tfinger.fingerId = 77;
    Tell(finger);
    RunFrames();
    EXPECT_FALSE(InputDevices::Current("Keyboard")->Read<bool>("w"));
    EXPECT_FALSE(screen->Read<bool>("touch0/press"));
    EXPECT_EQ(heard, "started:1 performed:1 cancelled:0");
}

TEST_F(InputTest, HearsAPadThatIsPluggedIn) {
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) GTEST_SKIP() << SDL_GetError();
    int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    SDL_JoystickID id = SDL_JoystickGetDeviceInstanceID(index);
    TellAll();
    Ref<InputDevice> pad = InputDevices::Current("Gamepad");
    ASSERT_TRUE(pad);
    SDL_Joystick* stick = SDL_JoystickFromInstanceID(id);
    ASSERT_TRUE(stick);
    SDL_JoystickSetVirtualAxis(stick, SDL_CONTROLLER_AXIS_LEFTY, -32768);
    SDL_JoystickSetVirtualAxis(stick, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 32767);
    SDL_JoystickSetVirtualButton(stick, SDL_CONTROLLER_BUTTON_A, SDL_PRESSED);
    TellAll();
    RunFrames();
    EXPECT_EQ(pad->Read<Vector2>("leftStick"), (Vector2{0, 1}));
    EXPECT_EQ(pad->Read<float>("rightTrigger"), 1);
    EXPECT_TRUE(pad->Read<bool>("buttonSouth"));
    for (int i = 0; i < SDL_NumJoysticks(); ++i)
        if (SDL_JoystickGetDeviceInstanceID(i) == id) SDL_JoystickDetachVirtual(i);
    TellAll();
    EXPECT_FALSE(InputDevices::Current("Gamepad"));
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

}  // namespace
