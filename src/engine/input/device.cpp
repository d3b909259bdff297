#include "engine/input/device.h"

#include "engine/input/action.h"
#include "engine/input/detail/control_path.h"
#include "engine/input/detail/device_builder.h"
#include "engine/input/detail/input_frame.h"

Event<InputDevice&, bool> InputDevices::OnChanged;
Event<> InputDevices::OnKeyCapsChanged;

InputDevice::InputDevice(const DeviceLayout& layout, DeviceDescription description)
    : layout(layout.name), description(std::move(description)) {
    DeviceBuilder(*this).Build(layout);
    for (const auto& control : controls)
        if (control->motion) motions.push_back(control.get());
}

bool InputDevice::IsA(std::string_view layoutName) const {
    if (DeviceLayout::IsBasedOn(layout, layoutName)) return true;
    constexpr std::string_view kHid = "HID::";
    if (!layoutName.starts_with(kHid) || description.product.empty()) return false;
    std::string_view name = layoutName.substr(kHid.size());
    return description.manufacturer.empty() ? name == description.product : name == description.manufacturer + " " + description.product;
}

void InputDevice::MarkUsed() {
    static int uses = 0;
    if (lastUse == 0 || lastUse != uses) lastUse = ++uses;
}

Control* InputDevice::Find(std::string_view path) const {
    if (const auto before = known.find(path); before != known.end()) return before->second;
    std::vector<Control*> found;
    ControlPath("*/" + std::string(path)).Collect(*this, found);
    return found.empty() ? nullptr : known[std::string(path)] = found[0];
}

static List<Ref<InputDevice>>& Devices() {
    static auto& devices = *new List<Ref<InputDevice>>;
    return devices;
}

const List<Ref<InputDevice>>& InputDevices::All() {
    static const bool begun = [] {
        for (const char* name : {"Keyboard", "Mouse", "Touchscreen"}) Devices().push_back(New<InputDevice>(*DeviceLayout::Find(name), DeviceDescription()));
        return true;
    }();
    (void)begun;
    return Devices();
}

Ref<InputDevice> InputDevices::Add(std::string_view layout, DeviceDescription description) {
    const DeviceLayout* known = DeviceLayout::Find(layout);
    if (!known) return {};
    auto device = New<InputDevice>(*known, std::move(description));
    for (const Ref<InputDevice>& other : All())
        if (other->layout == known->name) device->place = std::max(device->place, other->place + 1);
    Devices().push_back(device);
    InputAction::FindControlsAgain();
    OnChanged(*device, true);
    return device;
}

void InputDevices::Remove(const Ref<InputDevice>& device) {
    if (!All().Contains(device)) return;
    Ref<InputDevice> keep = device;
    InputFrame::LetGo(*keep);
    Devices().Remove(keep);
    InputAction::FindControlsAgain();
    OnChanged(*keep, false);
}

Ref<InputDevice> InputDevices::Current(std::string_view layout) {
    Ref<InputDevice> best;
    for (const Ref<InputDevice>& device : All())
        if (device->IsA(layout) && (!best || device->LastUse() > best->LastUse())) best = device;
    return best;
}

std::string InputDevices::LastUsedLayout() {
    const InputDevice* last = nullptr;
    for (const Ref<InputDevice>& device : All())
        if (device->LastUse() > (last ? last->LastUse() : 0)) last = device.Get();
    return last ? last->layout : "";
}

std::vector<Control*> InputDevices::Find(std::string_view path) {
    std::vector<Control*> found;
    ControlPath wanted(path);
    for (const Ref<InputDevice>& device : All()) wanted.Collect(*device, found);
    return found;
}

void InputDevices::Move(Control& control, const InputValue& value) { InputFrame::Queue(control, value); }

bool InputDevices::Move(std::string_view path, const InputValue& value) {
    std::vector<Control*> found = Find(path);
    if (found.empty()) {
        std::string layout = ControlPath(path).layout;
        bool missing = std::none_of(All().begin(), All().end(), [&](auto& device) { return device->IsA(layout); });
        if (layout.empty() || !missing || !Add(layout)) return false;
        found = Find(path);
    }
    if (found.empty()) return false;
    Move(*found[0], value);
    return true;
}
