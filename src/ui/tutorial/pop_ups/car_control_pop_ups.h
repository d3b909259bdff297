// The pop-ups that settle how the player drives. Each applies that when it begins to hide.
#pragma once

#include "foundation/types/settings.h"
#include "ui/tutorial/pop_ups/tutorial_pop_up.h"

class FlowController;
class Toggle;
class ToggleGroup;

// A choice among the controls on the screen.
class TutorialPopup_CustomTemplate_SelectCarControl : public TutorialPopup_CustomTemplate {
public:
    struct Choice {
        Ref<Toggle> toggle;
        CarControlSettingType type{};
    };
    List<Choice> carControlSettingToggles;
    Ref<ToggleGroup> toggleGroup;

    void OnDisableInit() override;
};

// Shows the keys, or the pad's buttons where there is one.
class TutorialPopup_CustomTemplate_StandaloneCarControl : public TutorialPopup_CustomTemplate {
public:
    Ref<FlowController> graphController;  // with a node "Controller"

    static bool IsAnyControllerConnected();

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    Routine ToggleControllerView();
};
