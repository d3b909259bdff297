// Brings what the system hears of keyboard, mouse, fingers and pads to the devices.
#include <SDL.h>

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/input/detail/ui_feed.h"
#include "engine/input/device.h"
#include "engine/input/vibrator.h"
#include "engine/platform/window.h"
#include "engine/text/utf8.h"

namespace {

// --- keyboard ---

std::string KeyName(SDL_Scancode code) {
    static constexpr std::pair<SDL_Scancode, const char*> kNames[] = {
        {SDL_SCANCODE_RETURN, "enter"}, {SDL_SCANCODE_ESCAPE, "escape"}, {SDL_SCANCODE_BACKSPACE, "backspace"},
        {SDL_SCANCODE_TAB, "tab"}, {SDL_SCANCODE_SPACE, "space"}, {SDL_SCANCODE_MINUS, "minus"}, {SDL_SCANCODE_EQUALS, "equals"},
        {SDL_SCANCODE_LEFTBRACKET, "leftBracket"}, {SDL_SCANCODE_RIGHTBRACKET, "rightBracket"}, {SDL_SCANCODE_BACKSLASH, "backslash"},
        {SDL_SCANCODE_SEMICOLON, "semicolon"}, {SDL_SCANCODE_APOSTROPHE, "quote"}, {SDL_SCANCODE_GRAVE, "backquote"},
        {SDL_SCANCODE_COMMA, "comma"}, {SDL_SCANCODE_PERIOD, "period"}, {SDL_SCANCODE_SLASH, "slash"},
        {SDL_SCANCODE_CAPSLOCK, "capsLock"}, {SDL_SCANCODE_PRINTSCREEN, "printScreen"}, {SDL_SCANCODE_SCROLLLOCK, "scrollLock"},
        {SDL_SCANCODE_PAUSE, "pause"}, {SDL_SCANCODE_INSERT, "insert"}, {SDL_SCANCODE_HOME, "home"}, {SDL_SCANCODE_PAGEUP, "pageUp"},
        {SDL_SCANCODE_DELETE, "delete"}, {SDL_SCANCODE_END, "end"}, {SDL_SCANCODE_PAGEDOWN, "pageDown"},
        {SDL_SCANCODE_RIGHT, "rightArrow"}, {SDL_SCANCODE_LEFT, "leftArrow"}, {SDL_SCANCODE_DOWN, "downArrow"},
        {SDL_SCANCODE_UP, "upArrow"}, {SDL_SCANCODE_NUMLOCKCLEAR, "numLock"}, {SDL_SCANCODE_KP_DIVIDE, "numpadDivide"},
        {SDL_SCANCODE_KP_MULTIPLY, "numpadMultiply"}, {SDL_SCANCODE_KP_MINUS, "numpadMinus"}, {SDL_SCANCODE_KP_PLUS, "numpadPlus"},
        {SDL_SCANCODE_KP_ENTER, "numpadEnter"}, {SDL_SCANCODE_KP_PERIOD, "numpadPeriod"}, {SDL_SCANCODE_KP_0, "numpad0"},
        {SDL_SCANCODE_APPLICATION, "contextMenu"}, {SDL_SCANCODE_LCTRL, "leftCtrl"}, {SDL_SCANCODE_LSHIFT, "leftShift"},
        {SDL_SCANCODE_LALT, "leftAlt"}, {SDL_SCANCODE_LGUI, "leftMeta"}, {SDL_SCANCODE_RCTRL, "rightCtrl"},
        {SDL_SCANCODE_RSHIFT, "rightShift"}, {SDL_SCANCODE_RALT, "rightAlt"}, {SDL_SCANCODE_RGUI, "rightMeta"},
        {SDL_SCANCODE_AC_BACK, "escape"}, {SDL_SCANCODE_0, "0"}};
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return std::string(1, static_cast<char>('a' + code - SDL_SCANCODE_A));
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return std::to_string(code - SDL_SCANCODE_1 + 1);
    if (code >= SDL_SCANCODE_KP_1 && code <= SDL_SCANCODE_KP_9) return "numpad" + std::to_string(code - SDL_SCANCODE_KP_1 + 1);
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return "f" + std::to_string(code - SDL_SCANCODE_F1 + 1);
    for (const auto& [known, name] : kNames)
        if (known == code) return name;
    return {};
}

void OnKey(const SDL_KeyboardEvent& event) {
    std::string key = KeyName(event.keysym.scancode);
    if (key.empty()) return;
    if (!event.repeat) InputDevices::Move("<Keyboard>/" + key, event.state == SDL_PRESSED);
    if (event.state != SDL_PRESSED) return;
    bool withCtrl = event.keysym.mod & KMOD_CTRL;
    UiFeed::Press(key, withCtrl);
    if (!withCtrl || key != "v") return;
    if (char* pasted = SDL_GetClipboardText()) {
        UiFeed::Write(pasted);
        SDL_free(pasted);
    }
}

// --- mouse and fingers ---

// The middle of a pixel.
Vector2 FromWindow(int x, int y) {
    const Vector2 pixels = Window::ToPixels({static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f});
    return {pixels.x, static_cast<float>(Window::Height()) - pixels.y};
}

void OnMouseMotion(const SDL_MouseMotionEvent& event) {
    InputDevices::Move("<Mouse>/position", FromWindow(event.x, event.y));
    InputDevices::Move("<Mouse>/delta", Window::ToPixels({static_cast<float>(event.xrel), static_cast<float>(-event.yrel)}));
}

constexpr const char* kMouseButtons[] = {"<Mouse>/leftButton", "<Mouse>/middleButton", "<Mouse>/rightButton",
                                         "<Mouse>/backButton", "<Mouse>/forwardButton"};

void OnMouseButton(const SDL_MouseButtonEvent& event) {
    if (event.button < 1 || event.button > std::size(kMouseButtons)) return;
    const char* button = kMouseButtons[event.button - 1];
    InputDevices::Move("<Mouse>/position", FromWindow(event.x, event.y));
    if (event.state != SDL_PRESSED) InputDevices::Move(button, true);  // after a release that SDL has missed, it tells no press
    InputDevices::Move(button, event.state == SDL_PRESSED);
}

// Nobody tells of a button that is released while the window is minimised. After the machine's sleep it is told.
void OnPause(bool paused) {
    if (!paused || Window::IsSeen()) return;
    for (const char* button : kMouseButtons) InputDevices::Move(button, false);
}

// Which finger drives which touch.
struct Finger {
    SDL_FingerID id;
    std::string touch;
};
std::vector<Finger> fingers;

std::string FreeTouch() {
    for (int i = 0; i < 10; ++i) {
        std::string touch = "<Touchscreen>/touch" + std::to_string(i);
        std::vector<Control*> found = InputDevices::Find(touch);
        bool taken = std::any_of(fingers.begin(), fingers.end(), [&](const Finger& finger) { return finger.touch == touch; });
        if (!taken && !found.empty() && found[0]->Touch().phase == TouchPhase::None) return touch;
    }
    return {};
}

void OnFinger(const SDL_TouchFingerEvent& event) {
    auto finger = std::find_if(fingers.begin(), fingers.end(), [&](const Finger& known) { return known.id == event.fingerId; });
    if (finger == fingers.end()) {
        std::string touch = event.type == SDL_FINGERDOWN ? FreeTouch() : std::string();
        if (touch.empty()) return;
        finger = fingers.insert(fingers.end(), {event.fingerId, touch});
    }
    Vector2 position{event.x * static_cast<float>(Window::Width()), (1 - event.y) * static_cast<float>(Window::Height())};
    InputDevices::Move(finger->touch + "/position", position);
    if (event.type == SDL_FINGERMOTION) return;
    InputDevices::Move(finger->touch + "/press", event.type == SDL_FINGERDOWN);
    if (event.type == SDL_FINGERUP) fingers.erase(finger);
}

// --- pads, which come and go ---

struct Pad {
    SDL_JoystickID id;
    SDL_GameController* controller;  // null for one whose buttons are not known
    SDL_Joystick* joystick;
    Ref<InputDevice> device;
};
std::vector<Pad> pads;

std::string LayoutOf(int index, const DeviceDescription& description) {
    if (const DeviceLayout* known = DeviceLayout::For(description)) return known->name;
    if (!SDL_IsGameController(index)) return "Joystick";
    switch (SDL_GameControllerTypeForIndex(index)) {
        case SDL_CONTROLLER_TYPE_XBOX360:
        case SDL_CONTROLLER_TYPE_XBOXONE: return "XInputController";
        case SDL_CONTROLLER_TYPE_PS4: return "DualShock4GamepadHID";
        case SDL_CONTROLLER_TYPE_PS5: return "DualSenseGamepadHID";
        default: return "Gamepad";
    }
}

void OnPadAdded(int index) {
    SDL_JoystickID id = SDL_JoystickGetDeviceInstanceID(index);
    if (std::any_of(pads.begin(), pads.end(), [&](const Pad& pad) { return pad.id == id; })) return;
    const char* name = SDL_JoystickNameForIndex(index);
    DeviceDescription description{"HID", "", name ? name : ""};
    std::string layout = LayoutOf(index, description);
    const bool isNumbered = !DeviceLayout::Find(layout)->buttons.empty();
    SDL_GameController* controller = isNumbered ? nullptr : SDL_GameControllerOpen(index);
    SDL_Joystick* joystick = controller ? nullptr : SDL_JoystickOpen(index);
    if (controller || joystick) pads.push_back({id, controller, joystick, InputDevices::Add(layout, description)});
}

void OnPadRemoved(SDL_JoystickID id) {
    auto at = std::find_if(pads.begin(), pads.end(), [&](const Pad& pad) { return pad.id == id; });
    if (at == pads.end()) return;
    Pad pad = *at;
    pads.erase(at);
    if (pad.controller) SDL_GameControllerClose(pad.controller);
    if (pad.joystick) SDL_JoystickClose(pad.joystick);
    InputDevices::Remove(pad.device);
}

void Move(SDL_JoystickID id, bool byController, const char* path, float value) {
    for (const Pad& pad : pads)
        if (pad.id == id && byController == (pad.controller != nullptr))
            if (Control* control = pad.device->Find(path)) InputDevices::Move(*control, value);
}

// Only a pad that somebody has touched shakes: the others lie on a table.
SDL_GameController* PadInHand() {
    const Pad* latest = nullptr;
    for (const Pad& pad : pads)
        if (pad.controller && pad.device->LastUse() > (latest ? latest->device->LastUse() : 0)) latest = &pad;
    return latest ? latest->controller : nullptr;
}

// A pad holds one strength for a time; the later steps of a pattern are begun in the frames in which they are due.
class PadVibrator : public Vibrator {
public:
    bool Exists() const override {
        return std::ranges::any_of(pads, [](const Pad& pad) { return SDL_GameControllerHasRumble(pad.controller); });
    }
    bool HasAmplitudeControl() const override { return true; }
    bool Vibrate(const Pattern& next) override {
        pattern = next;
        step = 0;
        return Begin();
    }
    bool Cancel() override { return Vibrate({}); }
    void Continue() {
        if (step + 1 >= pattern.size() || Time::Real() < stepEnd) return;
        do ++step;
        while (step + 1 < pattern.size() && pattern[step].amplitude == 0);  // waiting for this frame was pause enough
        if (pattern[step].milliseconds > 0) Begin();
    }

private:
    bool Begin() {
        const auto [milliseconds, amplitude] = pattern[step];
        stepEnd = Time::Real() + milliseconds / 1000.0;
        SDL_GameController* pad = PadInHand();
        if (!pad || !SDL_GameControllerHasRumble(pad)) return true;
        // The light motor buzzes from the least pulse on; the heavy one joins for blows.
        const int level = amplitude == kUsualAmplitude ? 255 : amplitude;
        return SDL_GameControllerRumble(pad, static_cast<Uint16>(level * level), static_cast<Uint16>(level * 257),
                                        static_cast<Uint32>(milliseconds)) == 0;
    }

    Pattern pattern;
    size_t step = pattern.size();
    double stepEnd = 0;
} padVibrator;
const Loop::Part continueVibrating(Phase::Input, [] { padVibrator.Continue(); });

float FromAxis(int value) { return std::max(static_cast<float>(value) / 32767, -1.f); }

void OnPadAxis(const SDL_ControllerAxisEvent& event) {
    static constexpr const char* kAxes[] = {"leftStick/x", "leftStick/y", "rightStick/x", "rightStick/y", "leftTrigger", "rightTrigger"};
    if (event.axis >= std::size(kAxes)) return;
    bool upsideDown = event.axis == SDL_CONTROLLER_AXIS_LEFTY || event.axis == SDL_CONTROLLER_AXIS_RIGHTY;
    Move(event.which, true, kAxes[event.axis], upsideDown ? -FromAxis(event.value) : FromAxis(event.value));
}

void OnPadButton(const SDL_ControllerButtonEvent& event) {
    static constexpr const char* kButtons[] = {"buttonSouth", "buttonEast", "buttonWest", "buttonNorth", "select", nullptr, "start",
                                               "leftStickPress", "rightStickPress", "leftShoulder", "rightShoulder", "dpad/up",
                                               "dpad/down", "dpad/left", "dpad/right"};
    if (event.button < std::size(kButtons) && kButtons[event.button])
        Move(event.which, true, kButtons[event.button], event.state == SDL_PRESSED);
}

// Null unless that pad only numbers its controls.
const DeviceLayout* NumberingOf(SDL_JoystickID id) {
    const auto pad = std::ranges::find(pads, id, &Pad::id);
    return pad != pads.end() && pad->joystick ? DeviceLayout::Find(pad->device->layout) : nullptr;
}

void OnJoystickAxis(const SDL_JoyAxisEvent& event) {
    const DeviceLayout* layout = NumberingOf(event.which);
    if (!layout || event.axis >= layout->axes.size() || layout->axes[event.axis].empty()) return;
    const std::string& axis = layout->axes[event.axis];
    Move(event.which, false, axis.c_str(), axis.ends_with("/y") ? -FromAxis(event.value) : FromAxis(event.value));
}

void OnJoystickButton(const SDL_JoyButtonEvent& event) {
    if (const DeviceLayout* layout = NumberingOf(event.which); layout && event.button < layout->buttons.size())
        Move(event.which, false, layout->buttons[event.button].c_str(), event.state == SDL_PRESSED);
}

void OnJoystickHat(const SDL_JoyHatEvent& event) {
    const DeviceLayout* layout = NumberingOf(event.which);
    if (!layout) return;
    auto side = [&](int plus, int minus) { return static_cast<float>(!!(event.value & plus) - !!(event.value & minus)); };
    Move(event.which, false, (layout->hat + "/x").c_str(), side(SDL_HAT_RIGHT, SDL_HAT_LEFT));
    Move(event.which, false, (layout->hat + "/y").c_str(), side(SDL_HAT_UP, SDL_HAT_DOWN));
}

// --- all of it ---

void OnEvent(const SDL_Event& event) {
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP: return OnKey(event.key);
        case SDL_KEYMAPCHANGED: return InputDevices::OnKeyCapsChanged();
        case SDL_TEXTINPUT: return UiFeed::Write(event.text.text);
        case SDL_MOUSEMOTION: return OnMouseMotion(event.motion);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: return OnMouseButton(event.button);
        case SDL_MOUSEWHEEL: InputDevices::Move("<Mouse>/scroll", Vector2{event.wheel.preciseX, event.wheel.preciseY}); return;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: return OnFinger(event.tfinger);
        case SDL_JOYDEVICEADDED: return OnPadAdded(event.jdevice.which);
        case SDL_JOYDEVICEREMOVED: return OnPadRemoved(event.jdevice.which);
        case SDL_CONTROLLERAXISMOTION: return OnPadAxis(event.caxis);
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: return OnPadButton(event.cbutton);
        case SDL_JOYBUTTONDOWN:
        case SDL_JOYBUTTONUP: return OnJoystickButton(event.jbutton);
        case SDL_JOYHATMOTION: return OnJoystickHat(event.jhat);
        case SDL_JOYAXISMOTION: return OnJoystickAxis(event.jaxis);
        default: return;
    }
}

void Begin() {
    Window::OnSystemEvent += OnEvent;
    Loop::OnPause += OnPause;
    if (!Window::IsOpen()) return;
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is no mouse
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) LogWarning(std::string("There will be no gamepads: ") + SDL_GetError());
}

const AtStart begin(StartMoment::BeforeFirstScene, Begin, -900);

}  // namespace

Vibrator& Vibrator::OfPad() { return padVibrator; }

std::string InputDevices::KeyCap(char letter) {
    const std::string english(1, letter);
    const auto has = [](SDL_Keycode key) { return SDL_GetScancodeFromKey(key) != SDL_SCANCODE_UNKNOWN; };
    if (letter < 'A' || letter > 'Z' || !Window::IsOpen()) return english;
    if (!has('a')) return english;  // keyboards of other scripts have the English letters beside their own
    const SDL_Keycode key = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(SDL_SCANCODE_A + letter - 'A'));
    constexpr SDL_Keycode kDotlessI = 0x131, kLastLatin = 0x24F;
    if (key == 'i' && has(kDotlessI)) return "İ";  // beside a key with a plain I
    return key > ' ' && key <= kLastLatin ? ToUpper(SDL_GetKeyName(key)) : english;
}
