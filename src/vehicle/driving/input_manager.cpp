/*
 * Turns what the player does into one shared record of continuous values and into static events
 * for single presses. OnEnable finds the action maps, enables the asset and hooks handlers to the
 * actions it finds; OnDisable takes that back. In between, Update refills the record from the
 * devices or the on-screen controls, unless another record overrides them. Presses don't pass
 * through the record: their handlers raise the events straight from the input system. While the
 * player types in a text field, presses raise nothing and the record is cleared except for looking
 * around.
 */
#include "vehicle/driving/input_manager.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/input/action_asset.h"
#include "engine/input/control.h"
#include "engine/text/format.h"
#include "engine/ui/focus.h"
#include "engine/ui/pointer_input.h"
#include "engine/ui/selectable.h"
#include "vehicle/core/input_actions.h"
#include "vehicle/core/settings.h"
#include "vehicle/extras/mobile_inputs.h"

DESCRIBE(Torvex_InputManager) { Order(-50); }

// A null record is refused and the present one stays, so the code that reads inputs needs no
// check. While the override holds, Update and OnPause leave the record to its owner, but key
// presses still raise their events.
void Torvex_InputManager::OverrideInputs(const Ref<Torvex_Inputs>& record) {
    if (!record) {
        LogWarning("Cannot override inputs with null value");
        return;
    }
    inputs = record;
    overrideInputs = true;
}

namespace {
// In menus the pad's cross goes from button to button. There it must not work the lamps as well.
bool MovesFocus(const Control* control) { return control && control->path.starts_with("dpad") && Focus::First(); }
}  // namespace

bool Torvex_InputManager::IsTypingInInputField() { return UiInput::Now().wantsText; }

// --- life ---

void Torvex_InputManager::Awake() {
    // Only the object that is the current instance is carried over to the next scene.
    if (Instance() == this) Scenes::KeepAcrossScenes(*object);
}
void Torvex_InputManager::OnEnable() {
    InitializeInputSystem();
    Loop::OnPause += Bind<&Torvex_InputManager::OnPause>(this);
}
void Torvex_InputManager::OnDisable() {
    Loop::OnPause -= Bind<&Torvex_InputManager::OnPause>(this);
    CleanupInputSystem();
}

// Each early return leaves the maps null. ReadDevices then stops at its first check, while the
// on-screen controls still work, as they need no maps.
void Torvex_InputManager::InitializeInputSystem() {
    const Ref<Torvex_InputActions>& actions = Torvex_InputActions::Instance();
    if (!actions) {
        LogWarning("Torvex_InputActions.Instance is null. Input system will not be initialized.");
        return;
    }
    inputActionsInstance = actions->inputActions;
    if (!inputActionsInstance) {
        LogWarning("InputActions asset is null in Torvex_InputActions.Instance");
        return;
    }
    drivingMap = FindMap("Vehicle");
    cameraMap = FindMap("Camera");
    replayMap = FindMap("Optional");
    inputActionsInstance->Enable();
    SubscribeToAllEvents();
}

// The maps are dropped so that ReadDevices reads nothing until InitializeInputSystem has found
// them again.
void Torvex_InputManager::CleanupInputSystem() {
    if (inputActionsInstance) {
        UnsubscribeFromAllEvents();
        inputActionsInstance->Disable();
    }
    drivingMap = cameraMap = replayMap = nullptr;
}

// A missing map is logged but doesn't stop the set-up: OnPress and OnHold skip a null map, so the
// other maps still get their handlers.
Ref<InputActionMap> Torvex_InputManager::FindMap(std::string_view name) const {
    Ref<InputActionMap> map = inputActionsInstance->FindActionMap(name);
    if (!map) LogError("Could not find action map: " + std::string(name));
    return map;
}

void Torvex_InputManager::OnPause(bool paused) {
    // Goes on only when there is something to change: a pause needs an enabled asset, a resume a
    // disabled one. Repeated notices of the same kind therefore do nothing.
    if (!inputActionsInstance || overrideInputs || inputActionsInstance->IsEnabled() != paused) return;
    if (paused) {
        inputActionsInstance->Disable();
        // Without this the last throttle or steering would stay in the record for the length of
        // the pause.
        inputs->Clear();
    } else {
        inputActionsInstance->Enable();
    }
}

// --- each frame ---

void Torvex_InputManager::Update() {
    if (overrideInputs) return;
    if (TorvexSettings()->mobileControllerEnabled) ReadMobileInputs();
    else ReadDevices();
    // This comes after reading, so that what was just read is wiped before others see it. Looking
    // around is put back, because the mouse doesn't type.
    if (IsTypingInInputField()) {
        const Vector2 looking = inputs->mouseInput;
        inputs->Clear();
        inputs->mouseInput = looking;
    }
}

void Torvex_InputManager::ReadDevices() {
    if (!drivingMap || !cameraMap) return;
    // The field decides which type is asked of the action, a float or a Vector2. An action that is
    // missing or disabled leaves its field at the last value instead of setting it to zero.
    auto read = [](const Ref<InputActionMap>& map, std::string_view name, auto& value) {
        const Ref<InputAction> action = map->FindAction(name);
        if (action && action->IsEnabled()) value = action->ReadValue<std::remove_cvref_t<decltype(value)>>();
    };
    read(drivingMap, "Throttle", inputs->throttleInput);
    read(drivingMap, "Brake", inputs->brakeInput);
    read(drivingMap, "Steering", inputs->steerInput);
    read(drivingMap, "Handbrake", inputs->handbrakeInput);
    read(drivingMap, "NOS", inputs->nosInput);
    read(drivingMap, "Clutch", inputs->clutchInput);
    read(cameraMap, "MouseInput", inputs->mouseInput);
}

// Clutch and mouse have no source here, so those two fields keep what they held before.
void Torvex_InputManager::ReadMobileInputs() {
    const Ref<Torvex_MobileInputs> mobile = Torvex_MobileInputs::Instance();
    if (!mobile) return;
    inputs->throttleInput = mobile->throttleInput;
    inputs->brakeInput = mobile->brakeInput;
    inputs->steerInput = mobile->steerInput;
    inputs->handbrakeInput = mobile->ebrakeInput;
    inputs->nosInput = mobile->nosInput;
}

// --- keys that do something once ---

void Torvex_InputManager::SubscribeToAllEvents() {
    // Handlers that are still hooked up must not be added twice, or one press would raise its
    // event twice.
    if (!subscriptions.empty()) return;
    OnPress(drivingMap, "Start/Stop Engine", [] { OnStartEngine(); });
    OnPress(drivingMap, "Low Beam Lights", [] { OnPressedLowBeamLights(); });
    OnPress(drivingMap, "High Beam Lights", [] { OnPressedHighBeamLights(); });
    OnPress(drivingMap, "Indicator Right", [] { OnPressedRightIndicatorLights(); });
    OnPress(drivingMap, "Indicator Left", [] { OnPressedLeftIndicatorLights(); });
    OnPress(drivingMap, "Indicator Hazard", [] { OnPressedIndicatorLights(); });
    OnPress(drivingMap, "Gear Shift Up", [] { OnGearShiftedUp(); });
    OnPress(drivingMap, "Gear Shift Down", [] { OnGearShiftedDown(); });
    OnPress(drivingMap, "Trail Detach", [] { OnTrailerDetach(); });
    OnPress(drivingMap, "Gear_N", [] { OnGearShiftedToN(); });
    OnPress(drivingMap, "Gear_R", [] { OnGearShiftedTo(-1); });
    // Actions count gears from 1 and the event from 0: "Gear_3" raises OnGearShiftedTo(2). The
    // lambda copies gear, because the loop variable is gone by the time a key is pressed.
    for (int gear = 0; gear < 6; ++gear) OnPress(drivingMap, Format("Gear_{0}", gear + 1), [gear] { OnGearShiftedTo(gear); });
    OnPress(cameraMap, "Change Camera", [] { OnChangedCamera(); });
    OnHold(cameraMap, "Look Back", OnLookBackCamera);
    OnHold(cameraMap, "Hold", OnHoldOrbitCamera);
    OnPress(replayMap, "Record", [] { OnRecord(); });
    OnPress(replayMap, "Replay", [] { OnReplay(); });
    OnPress(replayMap, "Feature Lab", [] { OnFeatureLab(); });
}
void Torvex_InputManager::UnsubscribeFromAllEvents() {
    // The list is emptied before the handlers come off, which also lets SubscribeToAllEvents pass
    // its check next time. The member pointer says whether a handler sits on OnPerformed or
    // OnCancelled, so one list serves both.
    for (const Subscription& subscription : std::exchange(subscriptions, {}))
        if (subscription.action) (*subscription.action).*subscription.notice -= subscription.handler;
}

// An action that the asset lacks is skipped without a message. Typing and menu focus are checked
// at the moment of the press, not when the handler is added.
void Torvex_InputManager::OnPress(const Ref<InputActionMap>& map, const std::string& name, std::function<void()> raise) {
    const Ref<InputAction> action = map ? map->FindAction(name) : nullptr;
    if (!action) return;
    const Handler<const InputContext&> handler([raise = std::move(raise)](const InputContext& context) {
        if (!IsTypingInInputField() && !MovesFocus(context.control)) raise();
    });
    action->OnPerformed += handler;
    subscriptions.push_back({action, &InputAction::OnPerformed, handler});
}
// The press goes through OnPress with its checks, but the release is passed on without them: a
// hold that began before a text field opened can still end. The handlers keep a reference to the
// event, so it must outlive them, as the static events do.
void Torvex_InputManager::OnHold(const Ref<InputActionMap>& map, const std::string& name, Event<bool>& event) {
    OnPress(map, name, [&event] { event(true); });
    const Ref<InputAction> action = map ? map->FindAction(name) : nullptr;
    if (!action) return;
    const Handler<const InputContext&> handler([&event](const InputContext&) { event(false); });
    action->OnCancelled += handler;
    subscriptions.push_back({action, &InputAction::OnCancelled, handler});
}
