/*
 * Drives a spawned car frame by frame and checks what becomes of the driver's pedals and steering
 * on the way to it. The first tests write raw values into a record that overrides the devices, run
 * frames, and read the processed values from the car's input component. The key tests drop that
 * override and move simulated keys, so values pass through the shared input manager first. The
 * last test needs no car and checks which sprite replaces a gamepad binding's text.
 */
#include "engine/app/loop.h"
#include "engine/input/action_asset.h"
#include "engine/input/device.h"
#include "engine/storage/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "engine/ui/picture.h"
#include "engine/ui/text_field.h"
#include "vehicle/core/events.h"
#include "vehicle/core/input_actions.h"
#include "vehicle/core/settings.h"
#include "vehicle/driving/gamepad_icons.h"
#include "vehicle/driving/input_manager.h"
#include "vehicle/driving/rebinding.h"
#include "vehicle/floating_car.h"

namespace {

using testing::ElementsAre;

// An object with a place on the screen.
Ref<SceneObject> Rect(std::string name, Transform* parent = nullptr, bool active = true) {
    return RectTransform::Make(std::move(name), parent, active)->object;
}

// The car takes its input from record. Curve, counter steering and limiter stay out of the
// steering until a test switches them on; the dead zone remains in force.
class DriverTest : public FloatingCarTest {
protected:
    void SetUp() override {
        FloatingCarTest::SetUp();
        Spawn();
        record = New<Torvex_Inputs>();
        input = car->Inputs();
        input->OverrideInputs(record);
        input->steeringCurve = Curve();  // no factor
        input->counterSteering = input->steeringLimiter = false;
    }
    // Goes on at this speed, in km/h, for a few frames.
    void Go(float speed, int frames = 4) {
        for (int i = 0; i < frames; ++i) {
            // The velocity is set again before each run of frames, so lost speed does not add up.
            // 36 km/h gives 10 m/s, and a negative speed moves the car backwards.
            Move(car->transform->Forward() * (speed / 3.6f));
            RunFrames();
        }
    }
    Ref<Torvex_Inputs> record;
    Ref<Torvex_Input> input;
};

TEST_F(DriverTest, HasDeadZones) {
    // What lies beyond the dead zone is stretched to reach 1 again: with a zone of 0.05, -0.5
    // becomes -(0.5 - 0.05) / 0.95 = -0.473684. The edge itself gives 0, and so does NaN.
    for (auto [raw, processed] : {std::pair(0.05f, 0.f), {0.049f, 0.f}, {1.f, 1.f}, {-0.5f, -0.473684f}, {NAN, 0.f}}) {
        record->steerInput = raw;
        RunFrames();
        EXPECT_NEAR(input->steerInput, processed, 1e-5f) << raw;
    }
}

TEST_F(DriverTest, DropsWhatTheLastDriverDid) {
    record->throttleInput = 1;
    RunFrames();
    EXPECT_EQ(input->throttleInput, 1);
    car->externalControl = true;
    RunFrames();
    EXPECT_EQ(input->throttleInput, 0);
    // The car is still under external control here, yet a fresh override brings the throttle back.
    input->OverrideInputs(record);
    RunFrames();
    EXPECT_EQ(input->throttleInput, 1);
    input->DisableOverrideInputs();
    car->externalControl = false;
    RunFrames();
    EXPECT_EQ(input->inputs, Torvex_InputManager::Instance()->GetInputs());
}

TEST_F(DriverTest, BrakesIntoReverseAtAStandstill) {
    auto reverses = [&] { return car->Gearbox()->IsInReverseGear(); };
    record->brakeInput = 0.7f;
    // Pedal and speed must both fit: 0.7 of brake at a standstill is too little, 0.8 at 10 km/h is
    // too fast, and 0.8 at 2 km/h engages reverse.
    Go(0, 40);
    EXPECT_FALSE(reverses());
    record->brakeInput = 0.8f;
    Go(10, 40);
    EXPECT_FALSE(reverses());
    Go(2, 40);
    ASSERT_TRUE(reverses());
    EXPECT_FLOAT_EQ(input->throttleInput, 0.8f);  // the pedals have changed places
    EXPECT_EQ(input->brakeInput, 0);
    record->brakeInput = 0;
    record->throttleInput = 1;
    // At -10 km/h the throttle pedal works as the brake. Once the car is down to -2 km/h the
    // gearbox leaves reverse and the pedal is a throttle again.
    Go(-10, 40);
    EXPECT_TRUE(reverses());
    EXPECT_EQ(input->brakeInput, 1);
    Go(-2, 40);
    EXPECT_FALSE(reverses());
    EXPECT_EQ(input->throttleInput, 1);
}

TEST_F(DriverTest, LeavesTheReverseOfAManualGearboxAlone) {
    car->Gearbox()->transmissionType = TransmissionType::Manual;
    record->brakeInput = 1;
    Go(0, 40);
    EXPECT_FALSE(car->Gearbox()->IsInReverseGear());
    // Even with reverse chosen by hand the brake pedal must go on braking, where an automatic
    // would swap the pedals.
    car->Gearbox()->ShiftReverse();
    Go(0, 40);
    ASSERT_TRUE(car->Gearbox()->IsInReverseGear());
    EXPECT_EQ(input->brakeInput, 1);
}

TEST_F(DriverTest, SteersIntoASlideAndNotBeyondTheGrip) {
    // With a zone of 0.05 the 0.9 would be rescaled to about 0.895, too far off for the tolerance
    // of 0.001 below.
    input->steeringDeadzone = 0;
    record->steerInput = 0.9f;
    Slip(car->FrontAxle()->leftWheelCollider, 0, 0.4f);
    Slip(car->FrontAxle()->rightWheelCollider, 0, 0.4f);
    input->counterSteering = true;
    RunFrames();
    EXPECT_NEAR(input->steerInput, 0.92f, 0.001f);

    input->counterSteering = false;
    input->steeringLimiter = true;
    for (const Ref<Torvex_WheelCollider>& wheel : {car->FrontAxle()->leftWheelCollider, car->FrontAxle()->rightWheelCollider}) {
        wheel->WheelCollider()->steerAngle = 5;  // the wheels' own components are off
    }
    struct Case {
        float speed, steer, expected;
    };
    // The slip of 0.4 is still set. At 50 km/h the limiter holds -0.9 to -0.6, which equals 1 less
    // the slip, but leaves 0.9 to the other side alone; at 10 km/h it does not step in.
    for (const Case& one : {Case{10, -0.9f, -0.9f}, {50, -0.9f, -0.6f}, {50, 0.9f, 0.9f}}) {
        record->steerInput = one.steer;
        Go(one.speed);
        EXPECT_NEAR(input->steerInput, one.expected, 0.01f) << one.speed;
    }
}

TEST_F(DriverTest, SteersLessAtSpeed) {
    input->steeringCurve = Torvex_Input::DefaultSteeringCurve();
    record->steerInput = 1;
    Go(100);
    EXPECT_NEAR(input->steerInput, 0.2f, 0.01f);
}

TEST_F(DriverTest, HoldsASpeedUntilItIsBraked) {
    input->SetCruiseControl(true, 80);
    // Being 2 km/h short of the target gives about half throttle. A driver who presses harder gets
    // more, and a brake of 0.1 is enough to end cruise control.
    Go(78);
    EXPECT_NEAR(input->throttleInput, 0.5f, 0.02f);
    record->throttleInput = 0.9f;
    Go(78);
    EXPECT_GT(input->throttleInput, 0.85f);
    record->throttleInput = 0;
    record->brakeInput = 0.1f;
    Go(78);
    EXPECT_FALSE(input->cruiseControl);
    EXPECT_EQ(input->throttleInput, 0);
}

TEST_F(DriverTest, HoldsTheCarOnASlope) {
    input->hillStartAssist = true;
    car->FrontAxle()->SetEnabled(false);
    auto stand = [&](float slope) {
        car->transform->SetRotation(Quaternion::Euler(-slope, 0, 0));
        car->AxleManager()->Axles()[0]->isGrounded = true;
        Go(0);
        return input->brakeInput;
    };
    // The order of these calls matters, because the hold carries over from one to the next: 1
    // degree does not start it, 3 degrees do, and a throttle of 0.4 ends it even on the slope.
    EXPECT_EQ(stand(1), 0);
    EXPECT_EQ(stand(3), 1);
    EXPECT_EQ(stand(0), 1);  // once it holds it goes on
    record->throttleInput = 0.4f;
    EXPECT_EQ(stand(3), 0);
}

// --- keys ---

class KeyTest : public DriverTest {
protected:
    void SetUp() override {
        DriverTest::SetUp();
        input->DisableOverrideInputs();
        RunFrames();  // the keys are read from now on
        settings->useInputDebugger = true;
        Torvex_Events::OnTorvexUIInformer += informer;
    }
    void TearDown() override {
        // The event is static and the handler captures this fixture, so it has to come off before
        // the fixture is destroyed.
        Torvex_Events::OnTorvexUIInformer -= informer;
        DriverTest::TearDown();
    }
    void Press(const std::string& key) {
        // A failed ASSERT leaves just this helper, not the test. The frames after the release let
        // a second press of the same key count as a new one.
        ASSERT_TRUE(InputDevices::Move("<Keyboard>/" + key, 1.f)) << key;
        RunFrames(2);
        InputDevices::Move("<Keyboard>/" + key, 0.f);
        RunFrames(2);
    }
    std::vector<std::string> told;
    Handler<const std::string&> informer{[this](const std::string& text) { told.push_back(text); }};
};

TEST_F(KeyTest, DriveTheCarThatThePlayerControls) {
    InputDevices::Move("<Keyboard>/w", 1.f);
    InputDevices::Move("<Keyboard>/a", 1.f);
    RunFrames(5);
    EXPECT_EQ(car->throttleInput_P, 1);
    EXPECT_THAT(car->steerInput_P, testing::AllOf(testing::Lt(-0.5f), testing::Gt(-0.8f)));  // the longer, the more
    RunFrames(24);
    EXPECT_EQ(car->steerInput_P, -1);
    InputDevices::Move("<Keyboard>/a", 0.f);
    InputDevices::Move("<Keyboard>/d", 1.f);
    // Five frames reach the same range as from rest, so changing from a to d does not work its way
    // back from -1.
    RunFrames(5);
    EXPECT_THAT(car->steerInput_P, testing::AllOf(testing::Gt(0.5f), testing::Lt(0.8f)));
    car->externalControl = true;
    RunFrames(3);
    EXPECT_EQ(car->throttleInput_P, 0);
    InputDevices::Move("<Keyboard>/w", 0.f);
    InputDevices::Move("<Keyboard>/d", 0.f);
}

TEST_F(KeyTest, ReachTheCarsParts) {
    Press("l");
    Press("z");
    Press("x");
    EXPECT_TRUE(car->Lights()->lowBeamHeadlights && car->Lights()->indicatorsRight && !car->Lights()->indicatorsLeft);
    Press("i");
    EXPECT_FALSE(car->Engine()->engineRunning);
    Press("3");
    // Key 3 selects gear 2, as gears count from 0. The half second lets the shift finish.
    RunSeconds(0.5);
    EXPECT_EQ(car->Gearbox()->currentGear, 2);
    Press("n");
    EXPECT_EQ(car->Gearbox()->currentGearState.gearState, GearState::Neutral);
    Torvex_InputManager::OnESP();
    EXPECT_FALSE(car->Stability()->ESP);
    Torvex_InputManager::OnAutomaticGear(SemiAutomaticDNRPGear::P);
    // The list must match exactly and in order. The left indicators go out when the right ones
    // come on, but no message tells of it.
    EXPECT_THAT(told, ElementsAre("Switched Low Beam Lights To True", "Switched Left Indicators To True",
                                  "Switched Right Indicators To True", "Killing Engine", "Shifted To: 2", "Shifted To N",
                                  "Switched ESP To False", "Automatic Gearbox = P"));
    car->canControl = false;
    Press("l");
    EXPECT_TRUE(car->Lights()->lowBeamHeadlights);
}

TEST_F(KeyTest, RestWhileTheGameIsPausedOrOverridden) {
    Torvex_InputManager& manager = *Torvex_InputManager::Instance();
    InputDevices::Move("<Keyboard>/w", 1.f);
    RunFrames(2);
    EXPECT_EQ(manager.GetInputs()->throttleInput, 1);
    // Pausing clears the values at once: no frame runs before the check, and w is still down.
    Loop::OnPause(true);
    EXPECT_EQ(manager.GetInputs()->throttleInput, 0);
    Loop::OnPause(false);
    record->Clear();
    manager.OverrideInputs(record);
    RunFrames(2);
    // The manager hands out the very object it was given, and the held w is not written into it
    // while the override lasts.
    EXPECT_EQ(manager.GetInputs(), record);
    EXPECT_EQ(record->throttleInput, 0);
    manager.DisableOverrideInputs();
    RunFrames(2);
    EXPECT_EQ(record->throttleInput, 1);  // the devices write into it from now on
    InputDevices::Move("<Keyboard>/w", 0.f);

    LogCapture log;
    manager.OverrideInputs(nullptr);
    EXPECT_THAT(log.messages, ElementsAre("Cannot override inputs with null value"));
}

TEST_F(KeyTest, DoNotDriveWhileTheyWrite) {
    const Ref<SceneObject> name = Rect("Name", Rect("Screen")->Add<Canvas>()->transform);
    name->Add<TextField>()->Edit();
    RunFrames(2);
    InputDevices::Move("<Keyboard>/w", 1.f);
    Press("l");
    EXPECT_EQ(Torvex_InputManager::Instance()->GetInputs()->throttleInput, 0);
    EXPECT_FALSE(car->Lights()->lowBeamHeadlights);
    // w went down during editing and is still held, so the throttle returns without a new key
    // press once the field loses focus.
    Focus::Set(nullptr);
    RunFrames();
    EXPECT_EQ(Torvex_InputManager::Instance()->GetInputs()->throttleInput, 1);
    InputDevices::Move("<Keyboard>/w", 0.f);
}

TEST_F(KeyTest, AreRemembered) {
    const Ref<InputActionAsset> keys = Torvex_InputActions::Instance()->inputActions;
    const Ref<InputAction> engine = keys->FindAction("Vehicle/Start/Stop Engine");
    ASSERT_TRUE(engine);
    engine->ApplyBindingOverride(0, "<Keyboard>/o");
    Torvex_RebindSaveLoad::Save();
    // Wiping the override before loading proves that the o key comes back from what was saved.
    keys->RemoveAllBindingOverrides();
    Torvex_RebindSaveLoad::Load();
    Press("o");
    EXPECT_FALSE(car->Engine()->engineRunning);
    // The asset is shared and the preference is stored, so both are cleaned up lest later tests
    // find the engine on o.
    keys->RemoveAllBindingOverrides();
    Preferences::Delete("rebinds");
}

// --- pictures of buttons ---

struct RebindRow : Torvex_RebindControl {
    std::string layout, path;
    void UpdateBindingDisplay() override { OnBindingDisplayUpdated(*this, "text", layout, path); }
};
DESCRIBE(RebindRow) {}

TEST_F(EngineTest, GamepadButtonsAreShownAsPictures) {
    // The screen is built inactive, so that the row, its text and its picture are in place when it
    // is switched on.
    Ref<SceneObject> screen = Rect("Screen", nullptr, false);
    const Ref<Torvex_GamepadIcons> icons = screen->Add<Torvex_GamepadIcons>();
    icons->xbox.leftTrigger = New<Sprite>();
    icons->ps4.leftTrigger = New<Sprite>();
    Ref<RebindRow> row = Rect("Row", screen->transform)->Add<RebindRow>();
    row->bindingText = Rect("Text", row->transform)->Add<Picture>();
    // No field is given this picture, so the icons have to find it in the scene; keep its name and
    // place.
    const Ref<Picture> picture = Rect("ActionBindingIcon", row->transform)->Add<Picture>();
    screen->SetActive(true);

    struct Case {
        const char *layout, *path;
        Ref<Sprite> icon;
    };
    // The layout chooses the sprite set, and the path must match in upper and lower case too:
    // leftTriggerButton has an icon, leftTriggerbutton has none. Without an icon the text stays
    // visible and the picture is hidden.
    for (const Case& one : {Case{"Gamepad", "leftTriggerButton", icons->xbox.leftTrigger},
                            {"DualSenseGamepadHID", "leftTrigger", icons->ps4.leftTrigger},
                            {"Gamepad", "leftTriggerbutton", nullptr},
                            {"Keyboard", "leftTrigger", nullptr}}) {
        row->layout = one.layout, row->path = one.path;
        row->UpdateBindingDisplay();
        EXPECT_EQ(picture->object->IsActive(), static_cast<bool>(one.icon)) << one.path;
        EXPECT_EQ(row->bindingText->object->IsActive(), !one.icon) << one.path;
        if (one.icon) EXPECT_EQ(picture->GetSprite(), one.icon);
    }
}

}  // namespace
