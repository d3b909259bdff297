#pragma once

#include "ui/tutorial/references/tutorial_reference.h"

// A text for the player, whose values are looked up when it is read.
struct TutorialLocalizedMessage {
    struct Parameter {
        std::string Key;
        TutorialReference<std::string> Value;
    };
    std::string key;
    List<Parameter> localizationParams;

    std::string Localized() const;
};
