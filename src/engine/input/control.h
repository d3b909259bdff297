// What a player moves: a key, a stick, a touch. Controls belong to a device and stand in a tree there.
#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "engine/math/vector.h"

class InputDevice;
class InputAction;

// What a control or an action reads as: up to four numbers.
struct InputValue {
    std::array<float, 4> at{};

    InputValue() = default;
    InputValue(float x) : at{x} {}
    InputValue(Vector2 v) : at{v.x, v.y} {}
    InputValue(Vector3 v) : at{v.x, v.y, v.z} {}
    InputValue(Quaternion q) : at{q.x, q.y, q.z, q.w} {}

    // As a float, bool (from 0.5), int, Vector2, Vector3 or Quaternion.
    template <class T>
    T As() const {
        if constexpr (std::is_same_v<T, bool>) return at[0] >= 0.5f;
        else if constexpr (std::is_arithmetic_v<T>) return static_cast<T>(at[0]);
        else if constexpr (std::is_same_v<T, Vector2>) return {at[0], at[1]};
        else if constexpr (std::is_same_v<T, Vector3>) return {at[0], at[1], at[2]};
        else return {at[0], at[1], at[2], at[3]};
    }
    float Magnitude() const { return std::sqrt(at[0] * at[0] + at[1] * at[1] + at[2] * at[2] + at[3] * at[3]); }
    bool operator==(const InputValue&) const = default;
};

enum class ControlKind : uint8_t { Button, Axis, Vector2, Vector3, Quaternion, Stick, Dpad, Touch };

enum class TouchPhase : uint8_t { None, Began, Moved, Ended, Cancelled };

// A finger on the screen. Positions are pixels of the picture, from its lower left corner.
struct TouchState {
    int id = 0;                // counts up with each touch
    TouchPhase phase = TouchPhase::None;
    Vector2 position, startPosition;
    Vector2 delta;             // of this frame
    bool byMouse = false;      // the mouse drives it
};

class Control {
public:
    std::string name;          // "left"
    std::string path;          // within its device: "leftStick/left"
    std::vector<std::string> aliases, usages;
    ControlKind kind = ControlKind::Axis;
    InputDevice* device = nullptr;
    Control* parent = nullptr;
    std::vector<Control*> children;

    InputValue Value() const;  // with the dead zone of sticks: 0.125 to 0.925
    template <class T>
    T Read() const { return Value().As<T>(); }
    bool IsPressed() const { return Read<bool>(); }
    TouchState Touch() const;  // of a control of kind Touch
    TouchPhase Phase() const;  // the same
    bool IsNamed(std::string_view text) const;  // by name or alias, whatever the case; '*' stands for any characters

    int PressedAt() const { return pressedAt; }           // counts up with each press of any control; 0: not pressed
    bool IsMotion() const { return source->motion; }     // it counts for one frame, and adds up within it
    bool IsByMouse() const;    // of a touch that the mouse drives

private:
    friend class InputDevice;
    friend class DeviceBuilder;
    friend class InputFrame;

    // A binding that wants to hear of changes.
    struct Monitor {
        Ref<InputAction> action;
        size_t binding;
    };

    enum class Zone : uint8_t { None, Axis, Stick, Dpad };

    InputValue raw;                    // of a control that is its own source
    InputValue seen;                   // when it was last looked at for changes
    Control* source = this;            // whose raw value it shows
    int channel = -1;                  // one number of it; -1: all
    float half = 0;                    // only that side of it: 1 or -1
    Zone zone = Zone::None;
    bool motion = false;
    bool moved = false;                // a motion has come in this frame
    bool byMouse = false;
    bool fresh = false;                // a touch that began in this frame
    int pressedAt = 0;
    InputValue coming;                 // the motion of this frame so far
    std::vector<Control*> anyOf;       // pressed while one of these is
    std::vector<Control*> dependents;  // that may change with it
    std::vector<Monitor> monitors;

    bool Write(const InputValue& value);  // answers whether the raw value changed
};
