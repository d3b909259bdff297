// The player of the device file's "script": steps that happen one after the other, through the controls that a person has.
// content/device.json describes them. Whoever knows more of the game adds a step of his own:
//
//     static const ScriptStep::Kind honk("honk", [](ScriptStep& step) -> Routine { co_await Hands::Tap("<Keyboard>/h"); });
#pragma once

#include "engine/json/json.h"
#include "engine/routines/routine.h"

struct ScriptStep {
    Json json;
    std::string name;      // of its kind
    std::string place;     // file and line
    double deadline = 0;   // s of unscaled time; then it has failed
    std::string obstacle;  // why it has not come about so far

    const Json& Value() const { return json[name]; }
    const std::string& Text() const { return Value().AsText(); }
    float Number() const { return static_cast<float>(Value().AsNumber()); }

    struct Kind {
        using Run = Routine (*)(ScriptStep&);
        // `options` are the other members that a step of this kind may have.
        Kind(std::string name, Run run, std::vector<std::string> options = {});
    };
};
