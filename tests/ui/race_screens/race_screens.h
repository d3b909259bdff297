// A race with its screens, and a player who works them.
#pragma once

#include "engine/input/device.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/pop_up.h"
#include "engine/ui/views/view.h"
#include "support/race_test.h"

class RaceScreensTest : public RaceTest {
protected:
    static inline const RaceOptions kEmptyRoad{.traffic = false, .screens = true};

    static bool Shows(const std::string& view) { return View::Find({"Race", view})[0]->IsShown(); }
    static bool ShowsPopUp(std::string_view name) {
        return std::ranges::any_of(PopUps::Visible(), [&](const Ref<PopUp>& popUp) { return popUp->popUpName == name; });
    }
    static bool ShowsText(std::string_view part) {
        return std::ranges::any_of(Scenes::FindAll<Label>(), [&](const Ref<Label>& label) {
            return label->IsActiveAndEnabled() && label->Text().find(part) != std::string::npos;
        });
    }
    // Of that object's name; empty while it is hidden.
    static Ref<Button> Control(std::string_view name) {
        for (const Ref<Button>& button : Scenes::FindAll<Button>())
            if (button->object->name == name && button->IsActiveAndEnabled()) return button;
        return nullptr;
    }
    static void Back() {
        BackButton::Execute();
        RunFrames(2);
    }
    static void Press(std::string_view key) {
        for (const float value : {1.f, 0.f}) {
            InputDevices::Move(key, value);
            RunFrames(2);
        }
    }
};
