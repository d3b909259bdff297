// Clicks on buttons that have a name, and the Back button: the device's own (Escape, the pad's B) or one on the screen that is
// called "Back". Both close the topmost pop-up that allows it; otherwise the flow of the screens hears of them.
#pragma once

#include "engine/events/event.h"
#include "engine/ui/ui_name.h"

class Button;

struct ButtonMessage {
    UiName id;
    Ref<Button> button;  // none: the device's Back button

    static Event<const ButtonMessage&> OnSent;  // after the button's own listeners
    static void Send(const ButtonMessage& message);
};

class BackButton {
public:
    static constexpr std::string_view kName = "Back";

    static inline bool disabledByPopUpManager = false;
    static bool CanExecute();  // not while it is switched off, and not twice at once
    static void Execute();
};
