// What ties an action to controls, as a bindings document tells it.
#pragma once

#include "engine/input/control.h"

struct InputBinding {
    std::string name;           // of a composite, or the part of it that this binding feeds: "negative"
    std::string id;
    std::string path;           // a control, or a composite: "2DVector(mode=2)"
    std::string interactions;   // "Press(behavior=1)"
    std::string processors;     // "Invert,Scale(factor=3)"
    std::string groups;         // separated by ';'
    std::string action;         // its name
    bool isComposite = false, isPartOfComposite = false;

    // What the player has chosen in place of the document's texts.
    std::optional<std::string> overridePath, overrideInteractions, overrideProcessors;

    const std::string& EffectivePath() const { return overridePath ? *overridePath : path; }
    const std::string& EffectiveInteractions() const { return overrideInteractions ? *overrideInteractions : interactions; }
    const std::string& EffectiveProcessors() const { return overrideProcessors ? *overrideProcessors : processors; }

    // Whether a binding has all that this one names: any of its groups, its name, id, path and action.
    bool Matches(const InputBinding& binding) const;
    static InputBinding MaskByGroup(std::string group);
};

struct InputControlScheme {
    struct Device {
        std::string devicePath;  // "<Gamepad>"
        bool isOptional = false;
    };
    std::string name;
    std::string bindingGroup;
    List<Device> devices;
};
