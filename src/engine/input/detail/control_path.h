// The texts that name controls: "<Layout>/name/child". A name may hold '*', and "{Usage}" asks for what a control is good for.
#pragma once

#include "engine/input/control.h"

bool SameText(std::string_view a, std::string_view b);               // whatever the case
bool MatchesName(std::string_view pattern, std::string_view name);   // the same, with '*' for any characters

struct ControlPath {
    explicit ControlPath(std::string_view text);

    std::string layout;                  // empty: any device
    std::vector<std::string_view> names; // from the device down; they look into the given text

    bool Fits(const InputDevice& device) const;
    void Collect(const InputDevice& device, std::vector<Control*>& found) const;
};
