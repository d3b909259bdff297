#pragma once

#include "engine/input/device.h"

// The children of a touch, in their order.
enum class TouchPart : uint8_t { Press, Position, Delta, StartPosition, Phase, Id };

// Brings the changes of the controls to the actions, one after the other: a key that goes down and up within a frame is heard.
class InputFrame {
public:
    static void Run();
    static void Queue(Control& control, const InputValue& value);
    static void LetGo(InputDevice& device);   // at once

    static void Watch(Control& control, const Ref<InputAction>& action, size_t binding);
    static void Unwatch(Control& control, const InputAction& action);

private:
    static void Apply(Control& control, const InputValue& value);
    static void Changed(Control& control);
    static void Look(Control& control);
    static void Notify();

    static void PressTouch(Control& touch, bool down);
    static void MoveTouch(Control& touch, Vector2 from);
    static void SetPart(Control& touch, TouchPart part, const InputValue& value);
    static void FollowWithPrimary(Control& touch);
    static void DriveTouch(InputDevice& mouse);
    static void AgeTouches();
};
