#include "engine/input/detail/device_builder.h"

void DeviceBuilder::Build(const DeviceLayout& layout) {
    if (const DeviceLayout* base = DeviceLayout::Find(layout.base)) Build(*base);
    for (const ControlSpec& spec : layout.controls) Add(spec);
    if (layout.name != "Touchscreen") return;
    for (const char* name : {"press", "position", "delta"}) Mirror(name, *device.Find("primaryTouch/" + std::string(name)));
}

Control& DeviceBuilder::Make(Control* parent, std::string name, ControlKind kind) {
    Control& control = *device.controls.emplace_back(std::make_unique<Control>());
    control.path = parent ? parent->path + '/' + name : name;
    control.name = std::move(name);
    control.kind = kind;
    control.device = &device;
    control.parent = parent;
    (parent ? parent->children : device.top).push_back(&control);
    return control;
}

void DeviceBuilder::Add(const ControlSpec& spec) {
    Control& control = Make(nullptr, spec.path, spec.kind);
    control.usages = spec.usages;
    control.aliases = spec.aliases;
    for (const std::string& name : spec.anyOf) {
        Control* other = device.Find(name);
        control.anyOf.push_back(other);
        other->dependents.push_back(&control);
    }
    control.motion = spec.path == "delta" || spec.path == "scroll";
    if (spec.kind == ControlKind::Touch) TouchParts(control);
    else Parts(control);
}

void DeviceBuilder::Part(Control& whole, std::string name, int channel, float half, ControlKind kind) {
    Control& part = Make(&whole, std::move(name), kind);
    part.source = whole.source;
    part.channel = channel;
    part.half = half;
    if (whole.kind == ControlKind::Stick) part.zone = Control::Zone::Axis;
    whole.source->dependents.push_back(&part);
}

void DeviceBuilder::Parts(Control& control) {
    using enum ControlKind;
    if (control.kind == Button || control.kind == Axis) return;
    if (control.kind == Stick) control.zone = Control::Zone::Stick;
    if (control.kind == Dpad) control.zone = Control::Zone::Dpad;
    Part(control, "x", 0, 0, Axis);
    Part(control, "y", 1, 0, Axis);
    if (control.kind == Vector3 || control.kind == Quaternion) Part(control, "z", 2, 0, Axis);
    if (control.kind == Quaternion) Part(control, "w", 3, 0, Axis);
    if (control.kind != Stick && control.kind != Dpad) return;
    Part(control, "up", 1, 1, Button);
    Part(control, "down", 1, -1, Button);
    Part(control, "left", 0, -1, Button);
    Part(control, "right", 0, 1, Button);
}

void DeviceBuilder::TouchParts(Control& touch) {
    auto add = [&](const char* name, ControlKind kind) -> Control& {
        Control& part = Make(&touch, name, kind);
        part.dependents.push_back(&touch);
        Parts(part);
        return part;
    };
    // In the order of TouchPart.
    add("press", ControlKind::Button);
    Control& position = add("position", ControlKind::Vector2);
    add("delta", ControlKind::Vector2).motion = true;
    add("startPosition", ControlKind::Vector2);
    add("phase", ControlKind::Axis);
    add("touchId", ControlKind::Axis);
    touch.source = &position;
}

void DeviceBuilder::Mirror(std::string name, Control& original) {
    Control& control = Make(nullptr, std::move(name), original.kind);
    control.source = &original;
    original.dependents.push_back(&control);
    Parts(control);
}
