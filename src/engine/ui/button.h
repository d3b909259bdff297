#pragma once

#include "engine/events/stored_event.h"
#include "engine/ui/selectable.h"
#include "engine/ui/ui_name.h"

class Button : public Selectable, public PointerClickHandler {
public:
    StoredEvent<> OnClick;
    UiName id;                        // by which flows know it (views/flow_graph.h)
    std::string sound;                // of its clicks
    bool allowMultipleClicks = false; // with a name: otherwise it takes no second click for a moment

    void Click();                     // as if it had been clicked; not while it does not answer
    // Every click of any button, before its own listeners: sounds, figures.
    static Event<Button&> OnAnyClick;

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

private:
    double lastClick = -1;
};
