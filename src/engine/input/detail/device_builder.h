#pragma once

#include "engine/input/device.h"

// Fills a new device with the controls of its layout.
class DeviceBuilder {
public:
    explicit DeviceBuilder(InputDevice& device) : device(device) {}
    void Build(const DeviceLayout& layout);

private:
    void Add(const ControlSpec& spec);
    Control& Make(Control* parent, std::string name, ControlKind kind);
    // A part that shows one number of the whole, or one side of it.
    void Part(Control& whole, std::string name, int channel, float half, ControlKind kind);
    void Parts(Control& control);
    void TouchParts(Control& touch);
    void Mirror(std::string name, Control& original);

    InputDevice& device;
};
