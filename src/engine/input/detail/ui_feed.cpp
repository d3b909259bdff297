#include "engine/input/detail/ui_feed.h"

#include "engine/app/loop.h"
#include "engine/input/action_asset.h"
#include "engine/input/device.h"
#include "engine/platform/window.h"
#include "engine/ui/pointer_input.h"

namespace {

constexpr std::string_view kActions = R"json({"maps": [
    {"name": "Keys",
     "actions": [{"name": "Navigate"}, {"name": "Submit", "type": "Button"}],
     "bindings": [
        {"action": "Navigate", "path": "2DVector(mode=1)", "isComposite": true},
        {"action": "Navigate", "name": "up", "path": "<Keyboard>/upArrow", "isPartOfComposite": true},
        {"action": "Navigate", "name": "up", "path": "<Keyboard>/w", "isPartOfComposite": true},
        {"action": "Navigate", "name": "down", "path": "<Keyboard>/downArrow", "isPartOfComposite": true},
        {"action": "Navigate", "name": "down", "path": "<Keyboard>/s", "isPartOfComposite": true},
        {"action": "Navigate", "name": "left", "path": "<Keyboard>/leftArrow", "isPartOfComposite": true},
        {"action": "Navigate", "name": "left", "path": "<Keyboard>/a", "isPartOfComposite": true},
        {"action": "Navigate", "name": "right", "path": "<Keyboard>/rightArrow", "isPartOfComposite": true},
        {"action": "Navigate", "name": "right", "path": "<Keyboard>/d", "isPartOfComposite": true},
        {"action": "Submit", "path": "<Keyboard>/{Submit}"}]},
    {"name": "Pads",
     "actions": [{"name": "Navigate"}, {"name": "Submit", "type": "Button"}, {"name": "Cancel", "type": "Button"}],
     "bindings": [
        {"action": "Navigate", "path": "<Gamepad>/dpad"}, {"action": "Navigate", "path": "<Gamepad>/leftStick"},
        {"action": "Navigate", "path": "<Joystick>/hat"}, {"action": "Navigate", "path": "<Joystick>/stick"},
        {"action": "Submit", "path": "<Gamepad>/{Submit}"}, {"action": "Submit", "path": "<Joystick>/{Submit}"},
        {"action": "Cancel", "path": "*/{Cancel}"}]},
    {"name": "Writing",
     "actions": [{"name": "Key", "type": "PassThrough"}],
     "bindings": [{"action": "Key", "path": "<Keyboard>/*"}]}
]})json";

// What the devices have done since the last frame.
bool submitted = false, cancelled = false;
std::string written;
List<UiKey> edits;

// Without a window nobody turns keys into text.
void OnKey(const InputContext& context) {
    if (!context.control || !context.control->IsPressed()) return;
    const InputDevice& keyboard = *context.control->device;
    const std::string& key = context.control->name;
    UiFeed::Press(key, keyboard.Read<bool>("ctrl"));
    if (key == "space") written += ' ';
    if (key.size() == 1) written += static_cast<char>(keyboard.Read<bool>("shift") ? std::toupper(key[0]) : key[0]);
}

class UiActions {
public:
    UiActions() {
        keys->FindAction("Submit")->OnPerformed += OnSubmit;
        pads->FindAction("Submit")->OnPerformed += OnSubmit;
        pads->FindAction("Cancel")->OnPerformed += OnCancel;
        actions->FindAction("Writing/Key")->OnPerformed += OnKey;
        keys->Enable();
        pads->Enable();
    }

    // While a text is edited the keys write.
    void SetWriting(bool on) {
        if (std::exchange(writing, on) == on) return;
        on ? keys->Disable() : keys->Enable();
        on && !Window::IsOpen() ? typing->Enable() : typing->Disable();
    }

    Vector2 Navigation() const {
        auto byKeys = keys->FindAction("Navigate")->ReadValue<Vector2>(), byPad = pads->FindAction("Navigate")->ReadValue<Vector2>();
        return byKeys.Length() >= byPad.Length() ? byKeys : byPad;
    }

private:
    static void OnSubmit(const InputContext&) { submitted = true; }
    static void OnCancel(const InputContext&) { cancelled = true; }

    Ref<InputActionAsset> actions = InputActionAsset::FromJson(kActions);
    Ref<InputActionMap> keys = actions->FindActionMap("Keys"), pads = actions->FindActionMap("Pads"),
                        typing = actions->FindActionMap("Writing");
    bool writing = false;
};

UiActions& Actions() {
    static auto& actions = *new UiActions;
    return actions;
}

void AddMouse(List<UiPointer>& pointers) {
    Ref<InputDevice> mouse = InputDevices::Current("Mouse");
    if (!mouse || mouse->LastUse() == 0) return;
    UiPointer pointer;
    pointer.position = mouse->Read<Vector2>("position");
    const Control& button = *mouse->Find("leftButton");
    pointer.pressed = button.IsPressed() || button.WentDown();
    pointer.scroll = mouse->Read<Vector2>("scroll");
    pointers.push_back(pointer);
}

void AddTouches(List<UiPointer>& pointers, const List<UiPointer>& before) {
    Ref<InputDevice> screen = InputDevices::Current("Touchscreen");
    if (!screen) return;
    for (const Control* control : screen->Top()) {
        if (control->kind != ControlKind::Touch || control->name == "primaryTouch") continue;
        TouchState touch = control->Touch();
        if (touch.byMouse || touch.id == 0) continue;
        UiPointer pointer{touch.id, touch.position};
        const Control& press = *control->children[0];
        pointer.pressed = press.IsPressed() || press.WentDown();
        if (pointer.pressed) pointers.push_back(pointer);
    }
    for (UiPointer pointer : before) {
        bool stays = std::any_of(pointers.begin(), pointers.end(), [&](const UiPointer& now) { return now.id == pointer.id; });
        if (pointer.id == UiPointer::kMouse || !pointer.pressed || stays) continue;
        pointer.pressed = false;
        pointers.push_back(pointer);
    }
}

void Fill() {
    // Until somebody touches a device, the interface can be fed by hand.
    Actions();
    if (InputDevices::LastUsedLayout().empty()) return;
    UiInput& input = UiInput::Now();
    List<UiPointer> before = std::exchange(input.pointers, {});
    AddMouse(input.pointers);
    AddTouches(input.pointers, before);
    input.navigate = Actions().Navigation();
    input.submit = std::exchange(submitted, false);
    input.cancel = std::exchange(cancelled, false);
    input.typed = std::exchange(written, {});
    input.keys = std::exchange(edits, {});
    Actions().SetWriting(input.wantsText);
}

const Loop::Part fill(Phase::Input, Fill, 10);

}  // namespace

void UiFeed::Press(std::string_view key, bool withCtrl) {
    static constexpr std::pair<std::string_view, UiKey> kKeys[] = {
        {"leftArrow", UiKey::Left}, {"rightArrow", UiKey::Right}, {"home", UiKey::Home}, {"end", UiKey::End},
        {"backspace", UiKey::Backspace}, {"delete", UiKey::Delete}, {"enter", UiKey::Enter}, {"numpadEnter", UiKey::Enter}};
    if (!UiInput::Now().wantsText) return;
    if (withCtrl && key == "a") edits.push_back(UiKey::SelectAll);
    for (const auto& [name, meaning] : kKeys)
        if (name == key) edits.push_back(meaning);
}

void UiFeed::Write(std::string_view text) {
    if (UiInput::Now().wantsText) written += text;
}
