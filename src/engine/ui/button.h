#pragma once

#include "engine/events/stored_event.h"
#include "engine/ui/selectable.h"

class Button : public Selectable, public PointerClickHandler {
public:
    StoredEvent<> OnClick;

    void Click();                     // as if it had been clicked; not while it does not answer
    // Every click of any button, before its own listeners: sounds, figures.
    static Event<Button&> OnAnyClick;

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;
};
