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
    {"name": "Others",
     "actions": [{"name": "Navigate"}, {"name": "Submit", "type": "Button"}, {"name": "Cancel", "type": "Button"},
                 {"name": "Press", "type": "PassThrough"}],
     "bindings": [
        {"action": "Press", "path": "<Mouse>/leftButton"}, {"action": "Press", "path": "<Touchscreen>/touch*/press"},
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
std::vector<UiPointer> pointerPresses;  // and liftings, each with its place
Vector2 scrolled, pushed;        // by the wheel; in which direction of the interface

void OnPress(const InputContext& context) {
    if (!context.control) return;
    const InputDevice& device = *context.control->device;
    const bool byMouse = device.layout == "Mouse";
    const TouchState touch = byMouse ? TouchState() : context.control->parent->Touch();
    pointerPresses.push_back({byMouse ? UiPointer::kMouse : touch.id, byMouse ? device.Read<Vector2>("position") : touch.position,
                              context.control->IsPressed(), Window::IsOpen() && !Window::IsSeen()});
}

// Without a window nobody turns keys into text.
void OnWritingKey(const InputContext& context) {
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
        for (const Ref<InputActionMap>& map : {keys, others}) map->FindAction("Navigate")->OnPerformed += OnNavigate;
        keys->FindAction("Submit")->OnPerformed += OnSubmit;
        others->FindAction("Submit")->OnPerformed += OnSubmit;
        others->FindAction("Cancel")->OnPerformed += OnCancel;
        others->FindAction("Press")->OnPerformed += OnPress;
        actions->FindAction("Writing/Key")->OnPerformed += OnWritingKey;
        keys->Enable();
        others->Enable();
    }

    // While a text is edited the keys write.
    void SetWriting(bool on) {
        if (std::exchange(writing, on) == on) return;
        on ? keys->Disable() : keys->Enable();
        on && !Window::IsOpen() ? typing->Enable() : typing->Disable();
    }

    // What is held, or was within this frame.
    Vector2 Navigation() const {
        auto byKeys = keys->FindAction("Navigate")->ReadValue<Vector2>(), byPad = others->FindAction("Navigate")->ReadValue<Vector2>();
        const Vector2 held = byKeys.Length() >= byPad.Length() ? byKeys : byPad, tapped = std::exchange(pushed, {});
        return held == Vector2() ? tapped : held;
    }

private:
    static void OnNavigate(const InputContext& context) { pushed = context.ReadValue<Vector2>(); }
    static void OnSubmit(const InputContext&) { submitted = true; }
    static void OnCancel(const InputContext&) { cancelled = true; }

    Ref<InputActionAsset> actions = InputActionAsset::FromJson(kActions);
    Ref<InputActionMap> keys = actions->FindActionMap("Keys"), others = actions->FindActionMap("Others"),
                        typing = actions->FindActionMap("Writing");
    bool writing = false;
};

UiActions& Actions() {
    static auto& actions = *new UiActions;
    return actions;
}

// Where it is now; not for a finger that was lifted.
std::optional<Vector2> PlaceOf(int pointer) {
    if (pointer == UiPointer::kMouse) return InputDevices::Current("Mouse")->Read<Vector2>("position");
    for (const Control* control : InputDevices::Current("Touchscreen")->Top())
        if (TouchState touch = control->Touch(); touch.id == pointer && control->children[0]->IsPressed()) return touch.position;
    return {};
}

// In each frame a pointer goes down or up once at most, and in its place: in a slow frame no click is lost or strays.
void FillPointers(List<UiPointer>& pointers) {
    scrolled += InputDevices::Current("Mouse")->Read<Vector2>("scroll");
    std::erase_if(pointers, [](const UiPointer& pointer) { return pointer.id != UiPointer::kMouse && !pointer.pressed; });
    const bool hasMouse = std::any_of(pointers.begin(), pointers.end(), [](const UiPointer& pointer) { return pointer.id == UiPointer::kMouse; });
    if (Ref<InputDevice> mouse = InputDevices::Current("Mouse"); !hasMouse && mouse->LastUse() > 0) pointers.insert(pointers.begin(), UiPointer());
    for (const UiPointer& press : pointerPresses)
        if (std::none_of(pointers.begin(), pointers.end(), [&](const UiPointer& pointer) { return pointer.id == press.id; }))
            pointers.push_back({press.id});
    for (UiPointer& pointer : pointers) {
        auto next = std::find_if(pointerPresses.begin(), pointerPresses.end(), [&](const UiPointer& press) { return press.id == pointer.id; });
        if (next != pointerPresses.end()) {
            pointer = *next;
            pointerPresses.erase(next);
            continue;
        }
        pointer.position = PlaceOf(pointer.id).value_or(pointer.position);
        pointer.scroll = pointer.id == UiPointer::kMouse ? std::exchange(scrolled, {}) : Vector2();
    }
}

void Fill() {
    // Until somebody touches a device, the interface can be fed by hand.
    Actions();
    if (InputDevices::LastUsedLayout().empty()) return;
    UiInput& input = UiInput::Now();
    FillPointers(input.pointers);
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
