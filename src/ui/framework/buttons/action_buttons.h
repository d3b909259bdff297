// Buttons whose whole job is one step: to another place, to a pop-up, out of the game.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/app.h"
#include "ui/framework/buttons/button_base.h"

class ButtonInactiveAlpha;
class CarDatabase_SO;
class InputAction;
class PopUpBase;
struct InputContext;

// Leads where a named button of another scene's flow leads.
class GoToViewButton : public Component {
public:
    Ref<Button> button;  // empty: the one beside it
    std::string buttonCategory, buttonName;
    SceneNames nextSceneName = SceneNames::Main_Menu;
    bool returnToScene = false;  // this place is remembered ...
    bool returnOnBack = false;   // ... and Back leads to it
    bool delay1Frame = false;

    void SetNextSceneName(SceneNames scene) { nextSceneName = scene; }
    void SetButtonCategoryAndName(std::string category, std::string name);
    void OnClick() { StartRoutine(Navigate()); }
    void Awake();

private:
    Routine Navigate();
};

class LoadSceneOnClickButton : public Button_Base {
public:
    bool reloadCurrentScene = false;  // or else:
    SceneNames sceneName = SceneNames::Main_Menu;
    bool returnCurrentSceneOnBack = false, returnCurrentNodeOnBack = false;

    void OnClick() override;
};

class OpenUrlButton : public Button_Base {
public:
    std::string url;

    void OnClick() override;
};

class QuitGameButton : public Button_Base {
public:
    void OnClick() override;
};

// In a race, the flow follows Back when the settings have closed.
class OpenSettingsPopUpButton : public Button_Base {
public:
    void OnClick() override;
};

class OpenAvatarSelectionPopUpButton : public Button_Base {
public:
    void OnClick() override;
};

class CarVotePopUpButton : public Button_Base {
public:
    void OnClick() override;
};

// Stands beside a button.
class PopupCloseButton : public Component {
public:
    Ref<PopUpBase> popUpToClose;  // empty: the one in which it stands

    void Awake();

private:
    void OnClick();
};

// Presses a button when a key or the pad does something.
class InputActionButtonTrigger : public ElementBase {
public:
    Ref<Button> button;                // empty: the one beside it
    std::string inputActionReference;  // of the game's controls: "Player/Change Camera"
    bool dontOpenPopupExist = false;   // not while a pop-up is seen
    bool sparesSubmit = false;         // not by a key that also presses what has the focus

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnPerformed(const InputContext& context);

    Ref<InputAction> action;
};

// Dims the button beside it while the active car has no spoilers to choose from.
class SpoilerCategoryButton : public Component {
public:
    void OnEnable();
    void OnDisable();

private:
    void Apply(Ref<CarDatabase_SO> car);

    Subscriptions subscriptions{this};
};
