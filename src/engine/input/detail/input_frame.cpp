#include "engine/input/detail/input_frame.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/input/action.h"
#include "engine/objects/life.h"

namespace {

struct Change {
    Ref<InputDevice> device;
    Control* control;
    InputValue value;
};
std::vector<Change> queue, applying;

struct Call {
    Ref<InputAction> action;
    size_t binding;
    const Control* control;
};
std::vector<Call> calls;

int touches = 0, presses = 0;  // since the program began

const Loop::Part part(Phase::Input, &InputFrame::Run);

}  // namespace

void InputFrame::Queue(Control& control, const InputValue& value) {
    // Of a pointer that only wanders, the last place is enough.
    bool replaces = control.kind == ControlKind::Vector2 && !control.IsMotion();
    if (replaces && !queue.empty() && queue.back().control == &control) queue.back().value = value;
    else queue.push_back({control.device, &control, value});
}

void InputFrame::Run() {
    AgeTouches();
    InputAction::CheckInitialStates();
    applying.swap(queue);
    for (const Change& change : applying) {
        if (!change.device) continue;
        Apply(*change.control, change.value);
        Notify();
    }
    applying.clear();

    for (size_t i = 0; i < InputDevices::All().size(); ++i) {
        Ref<InputDevice> device = InputDevices::All()[i];
        for (Control* control : device->Motions()) {
            if (!control->moved && control->raw == InputValue()) continue;
            control->Write(std::exchange(control->coming, {}));
            Changed(*control);
            control->moved = false;
        }
        Notify();
    }
}

void InputFrame::LetGo(InputDevice& device) {
    for (auto& control : device.Controls())
        if (control->source == control.get() && control->Write({})) Changed(*control);
    Notify();
}

void InputFrame::Apply(Control& control, const InputValue& value) {
    Control& source = *control.source;
    if (source.motion) {
        for (size_t i = 0; i < value.at.size(); ++i) source.coming.at[i] += value.at[i];
        source.moved = true;
        return;
    }
    InputValue before = source.raw;
    if (!control.Write(value)) return;
    Changed(source);
    InputDevice& device = *control.device;
    if (control.Value() != InputValue()) device.MarkUsed();

    bool ofTouch = source.parent && source.parent->kind == ControlKind::Touch;
    if (ofTouch && source.name == "press") PressTouch(*source.parent, source.raw.As<bool>());
    else if (ofTouch && source.name == "position") MoveTouch(*source.parent, before.As<Vector2>());
    else if (device.layout == "Mouse" && (source.name == "position" || source.name == "leftButton")) DriveTouch(device);
}

// --- notices ---

void InputFrame::Changed(Control& control) {
    Look(control);
    for (Control* dependent : control.dependents) Look(*dependent);
}

void InputFrame::Look(Control& control) {
    InputValue value = control.Value();
    bool same = std::exchange(control.seen, value) == value;
    if (!value.As<bool>()) control.pressedAt = 0;
    else if (control.pressedAt == 0) control.pressedAt = ++presses;
    bool movesAgain = control.IsMotion() && value != InputValue();
    if (same && !movesAgain && control.kind != ControlKind::Touch) return;
    for (const Control::Monitor& monitor : control.monitors) {
        bool known = std::any_of(calls.begin(), calls.end(), [&](const Call& call) {
            return call.binding == monitor.binding && call.action == monitor.action;
        });
        if (!known) calls.push_back({monitor.action, monitor.binding, &control});
    }
}

void InputFrame::Notify() {
    if (calls.empty()) return;
    // A listener may remove a device, which leads here again.
    std::vector<Call> now;
    now.swap(calls);
    for (const Call& call : now) {
        try {
            if (call.action) call.action->React(call.binding, call.control);
        } catch (const std::exception& error) {
            LogError("A listener to the action " + call.action->name + " failed: " + error.what());
        }
    }
    now.clear();
    if (calls.empty()) now.swap(calls);  // its memory serves again
}

void InputFrame::Watch(Control& control, const Ref<InputAction>& action, size_t binding) {
    control.seen = control.Value();
    control.monitors.push_back({action, binding});
}

void InputFrame::Unwatch(Control& control, const InputAction& action) {
    std::erase_if(control.monitors, [&](const Control::Monitor& monitor) { return monitor.action == &action; });
}

// --- touches ---

void InputFrame::SetPart(Control& touch, TouchPart part, const InputValue& value) {
    Control& control = *touch.children[static_cast<size_t>(part)];
    if (control.Write(value)) Changed(control);
}

void InputFrame::AgeTouches() {
    for (const Ref<InputDevice>& device : InputDevices::All()) {
        if (device->layout != "Touchscreen") continue;
        for (Control* touch : device->Top()) {
            if (touch->kind != ControlKind::Touch) continue;
            touch->fresh = false;
            const TouchPhase phase = touch->Phase();
            if (phase != TouchPhase::Ended && phase != TouchPhase::Cancelled) continue;
            SetPart(*touch, TouchPart::Phase, static_cast<float>(TouchPhase::None));
            touch->byMouse = false;
        }
    }
    Notify();
}

void InputFrame::PressTouch(Control& touch, bool down) {
    if (down) {
        touch.fresh = true;
        Vector2 position = touch.Touch().position;
        SetPart(touch, TouchPart::Id, static_cast<float>(++touches));
        SetPart(touch, TouchPart::StartPosition, position);
    }
    SetPart(touch, TouchPart::Phase, static_cast<float>(down ? TouchPhase::Began : TouchPhase::Ended));
    FollowWithPrimary(touch);
}

void InputFrame::MoveTouch(Control& touch, Vector2 from) {
    TouchState state = touch.Touch();
    if (state.phase != TouchPhase::Began && state.phase != TouchPhase::Moved) return;
    Control& delta = *touch.children[static_cast<size_t>(TouchPart::Delta)];
    delta.coming = delta.coming.As<Vector2>() + state.position - from;
    delta.moved = true;
    // The frame of the touch shows that it began.
    if (!touch.fresh) SetPart(touch, TouchPart::Phase, static_cast<float>(TouchPhase::Moved));
    FollowWithPrimary(touch);
}

// The first finger on an empty screen is the primary touch until it is lifted.
void InputFrame::FollowWithPrimary(Control& touch) {
    Control& primary = *touch.device->Find("primaryTouch");
    if (&touch == &primary) return;
    TouchState state = touch.Touch(), shown = primary.Touch();
    bool begins = state.phase == TouchPhase::Began && shown.id != state.id;
    if (begins) {
        const auto& top = touch.device->Top();
        auto down = [&](const Control* other) {
            return other != &touch && other != &primary && other->kind == ControlKind::Touch && other->children[0]->IsPressed();
        };
        if (std::any_of(top.begin(), top.end(), down)) return;
    } else if (shown.id != state.id) {
        return;
    }
    primary.byMouse = touch.byMouse;
    for (TouchPart part : {TouchPart::Position, TouchPart::StartPosition, TouchPart::Id, TouchPart::Phase, TouchPart::Press})
        SetPart(primary, part, touch.children[static_cast<size_t>(part)]->raw);
    Control& delta = *primary.children[static_cast<size_t>(TouchPart::Delta)];
    const Control& original = *touch.children[static_cast<size_t>(TouchPart::Delta)];
    delta.coming = original.coming;
    delta.moved = original.moved;
}

// Who reads touches alone gets them from the mouse as well.
void InputFrame::DriveTouch(InputDevice& mouse) {
    Ref<InputDevice> screen = InputDevices::Current("Touchscreen");
    if (!screen) return;
    Control& touch = *screen->Find("touch0");
    bool down = mouse.Find("leftButton")->raw.As<bool>(), wasDown = touch.children[0]->IsPressed();
    if (wasDown && !touch.byMouse) return;  // a finger is there
    if (!down && !wasDown) return;
    touch.byMouse = true;
    Apply(*touch.children[static_cast<size_t>(TouchPart::Position)], mouse.Find("position")->raw);
    Apply(*touch.children[static_cast<size_t>(TouchPart::Press)], down ? 1.f : 0.f);
}
