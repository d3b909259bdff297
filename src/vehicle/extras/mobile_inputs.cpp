/*
 * Turns touches on the on-screen widgets, or the tilt of the device, into throttle, steering,
 * brake, handbrake and NOS values. Update runs in a fixed order: it decides whether the canvas
 * shows, switches the widgets that suit the steering method, and then reads them. Switching comes
 * before reading because a hidden widget falls back to 0, so a method no longer chosen adds
 * nothing to the sum.
 */
#include "vehicle/extras/mobile_inputs.h"

#include "engine/input/device.h"
#include "engine/objects/scene.h"
#include "vehicle/core/addon.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/cameras/photo_mode.h"
#include "vehicle/drivetrain/nos.h"

DESCRIBE(Torvex_UIController) { FIELD(input); }
DESCRIBE(Torvex_UI_SteeringWheelController) { FIELD(reach); }
DESCRIBE(Torvex_UI_Joystick) { FIELD(reach); }
DESCRIBE(Torvex_MobileInputs) {
    FIELD(mobileCanvas).MayBeEmpty();
    FIELD(throttle).MayBeEmpty();
    FIELD(brake).MayBeEmpty();
    FIELD(left).MayBeEmpty();
    FIELD(right).MayBeEmpty();
    FIELD(ebrake).MayBeEmpty();
    FIELD(nos).MayBeEmpty();
    FIELD(steeringWheel).MayBeEmpty();
    FIELD(joystick).MayBeEmpty();
}

using SteeringMethod = Torvex_Settings::MobileController;

Ref<Torvex_MobileInputs> Torvex_MobileInputs::Instance() {
    // Kept on the heap and never freed, so no destructor runs at exit. An empty reference is
    // searched for again at the next call.
    static auto& instance = *new Ref<Torvex_MobileInputs>;
    if (!instance) instance = Scenes::FindFirst<Torvex_MobileInputs>();
    return instance;
}

void Torvex_MobileInputs::Update() {
    const bool isOn = TorvexSettings()->mobileControllerEnabled;
    if (!mobileCanvas) {
        // The flag is touched only while the controls are on, so the one warning is not used up
        // earlier.
        if (isOn && !std::exchange(missingCanvasWarned, true))
            LogWarning("Torvex: Mobile controller is enabled but no mobile canvas is assigned on '" + object->name +
                       "'. Add the Torvex UI Canvas to the scene (Tools > Pellwick Games > Torvex > Add to Scene > UI Canvas) "
                       "so the touch controls appear.");
        return;
    }
    // Photo mode leaves the canvas as it is; with the controls off the code still goes on to hide
    // it.
    if (isOn && Torvex_PhotoMode::IsActive) return;
    const bool isShown = isOn && IsWanted();
    mobileCanvas->SetActive(isShown);
    if (!isShown) return;
    ShowWidgets();
    ReadWidgets();
}

bool Torvex_MobileInputs::IsWanted() const {
    const Ref<Torvex_SceneManager>& manager = TorvexSceneManager();
    // While a layout is being edited the widgets must show, even without a car to drive.
    if (Torvex_UI_MobileLayoutManager::IsAnyEditing || !manager || !manager->disableUIWhenNoPlayerVehicle) return true;
    const Ref<Torvex_CarController>& car = manager->activePlayerVehicle;
    return car && car->canControl && car->IsActiveAndEnabled();
}

void Torvex_MobileInputs::ShowWidgets() const {
    const auto show = [](const auto& widget, bool on) {
        if (widget) widget->object->SetActive(on);
    };
    if (TorvexSceneManager() && TorvexSceneManager()->activePlayerVehicle) {
        const Ref<Torvex_OtherAddons>& addons = TorvexSceneManager()->activePlayerVehicle->OtherAddonsManager();
        // Without an active player car this is not reached, and the button keeps its last state.
        show(nos, addons && addons->Nos());
    }
    const SteeringMethod method = TorvexSettings()->mobileController;
    show(steeringWheel, method == SteeringMethod::SteeringWheel);
    show(joystick, method == SteeringMethod::Joystick);
    show(left, method == SteeringMethod::TouchScreen);
    show(right, method == SteeringMethod::TouchScreen);
}

void Torvex_MobileInputs::ReadWidgets() {
    const auto valueOf = [](const auto& widget) { return widget ? widget->input : 0; };
    // The touch buttons count only as a pair; both held cancel out to 0.
    float steer =
        (left && right ? right->input - left->input : 0) + valueOf(steeringWheel) + (joystick ? joystick->inputHorizontal : 0);
    if (const Ref<InputDevice> tilt = InputDevices::Current("Accelerometer");
        tilt && TorvexSettings()->mobileController == SteeringMethod::Gyro) {
        tilt->SetEnabled(true);
        steer += tilt->Read<Vector3>("acceleration").x * TorvexSettings()->gyroSensitivity;
    }
    // The NOS button also presses the throttle: NOS 1 and throttle 0 give 1 for both.
    throttleInput = Clamp01(valueOf(throttle) + valueOf(nos));
    steerInput = Clamp(steer, -1, 1);
    brakeInput = Clamp01(valueOf(brake));
    ebrakeInput = Clamp01(valueOf(ebrake));
    nosInput = Clamp01(valueOf(nos));
}
