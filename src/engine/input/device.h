// The devices that are there: real ones, which come and go, and virtual ones.
#pragma once

#include "engine/events/event.h"
#include "engine/input/control.h"

// What a device says of itself.
struct DeviceDescription {
    std::string interface;                // "HID"; empty for virtual ones
    std::string manufacturer, product;    // as the device tells them, every space counts
};

struct ControlSpec {
    std::string path;                     // "leftStick", "touch0"; its parts come by themselves: "leftStick/left"
    ControlKind kind = ControlKind::Button;
    std::vector<std::string> usages = {}; // what it is good for: "Submit"
    std::vector<std::string> aliases = {};
    std::vector<std::string> anyOf = {};  // pressed while one of these controls is
};

// The controls of a kind of device. A layout has those of its base too.
struct DeviceLayout {
    std::string name, base;
    std::vector<ControlSpec> controls;
    // Devices that describe themselves so get this layout; empty for none.
    DeviceDescription match = {};
    // For a device that only numbers what it has: the control of each number. An axis "y" counts downwards there.
    std::vector<std::string> axes = {}, buttons = {};
    std::string hat = {};

    static void Register(DeviceLayout layout);
    static const DeviceLayout* Find(std::string_view name);
    static const DeviceLayout* For(const DeviceDescription& description);
    static bool IsBasedOn(std::string_view name, std::string_view base);  // also on itself
};

class InputDevice : public Object {
public:
    InputDevice(const DeviceLayout& layout, DeviceDescription description);

    const std::string layout;
    const DeviceDescription description;
    int place = 0;                        // among the devices of its layout, in the order in which they joined

    bool IsA(std::string_view layoutName) const;         // also "HID::" with manufacturer and product
    bool IsEnabled() const { return enabled; }           // a disabled one reads as zero
    void SetEnabled(bool on) { enabled = on; }
    int LastUse() const { return lastUse; }              // counts up from device to device; 0: never
    void MarkUsed();

    const std::vector<Control*>& Top() const { return top; }
    const std::vector<std::unique_ptr<Control>>& Controls() const { return controls; }
    const std::vector<Control*>& Motions() const { return motions; }  // those that count for one frame
    Control* Find(std::string_view path) const;          // "leftStick/x"; null when there is none
    template <class T>
    T Read(std::string_view path) const {                // zero when there is none
        const Control* control = Find(path);
        return control ? control->Read<T>() : T();
    }

private:
    friend class DeviceBuilder;
    std::vector<std::unique_ptr<Control>> controls;
    std::vector<Control*> top, motions;
    mutable std::map<std::string, Control*, std::less<>> known;  // what Find has found
    bool enabled = true;
    int lastUse = 0;
};

class InputDevices {
public:
    // In the order in which they joined. A keyboard, a mouse and a touch screen are always there.
    static const List<Ref<InputDevice>>& All();
    static Ref<InputDevice> Add(std::string_view layout, DeviceDescription description = {});
    static void Remove(const Ref<InputDevice>& device);  // its controls are let go first
    static Event<InputDevice&, bool> OnChanged;          // true: it joined; false: it leaves

    // The one of that layout, or of one based on it, that was used last; the first when none was. Empty when there is none.
    static Ref<InputDevice> Current(std::string_view layout);
    // "Gamepad", "Keyboard" ...: the layout of the device that moved last.
    static std::string LastUsedLayout();
    // What the player's keyboard has in the place of that letter on an English one: the controls are named after that.
    static std::string KeyCap(char letter);
    static Event<> OnKeyCapsChanged;  // he has switched to another layout

    // All controls that a path names: "<Keyboard>/w", "<Gamepad>/leftStick/x", "<Touchscreen>/touch*/press", "*/{Submit}".
    static std::vector<Control*> Find(std::string_view path);

    // Moves a control as if the player did. It takes effect in the next frame's input, in the order of the calls.
    static void Move(Control& control, const InputValue& value);
    // The same by path. A device that a path names by layout is made when there is none. False when nothing fits the path.
    static bool Move(std::string_view path, const InputValue& value);
};
