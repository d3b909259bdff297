#pragma once

#include "engine/ui/pointer_event.h"

class Label;

// Opens the links of a text in the browser.
class TextClickController : public Component, public PointerClickHandler {
public:
    Ref<Label> targetText;
    OrderedMap<std::string, std::string> urlById;

    void OnPointerClick(PointerEvent& event) override;
};
