/*
 * Turns clicks into navigation, scene loads, pop-ups and other actions of the app. The handlers
 * that derive from Button_Base run its OnClick first and then send their request, mostly through
 * UI::EventManager. InputActionButtonTrigger works from the other end: it turns an input action
 * into a click, so that whatever listens to the button need not know of keys.
 * SpoilerCategoryButton handles no click here and only follows the active car.
 */
#include "ui/framework/buttons/action_buttons.h"

#include "app/boot/reference_manager_global.h"
#include "cars/catalogue/all_cars_database.h"
#include "engine/input/action_asset.h"
#include "engine/input/control.h"
#include "engine/services/device.h"
#include "engine/ui/button.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/events/car_system.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/buttons/button_states.h"
#include "ui/framework/navigation/scene_state_controller.h"
#include "ui/framework/pop_ups/pop_up_base.h"
#include "ui/framework/pop_ups/pop_up_reference.h"

using namespace Quenbrel;

DESCRIBE(GoToViewButton) {
    FIELD(button).MayBeEmpty();
    FIELD(buttonCategory);
    FIELD(buttonName);
    FIELD(nextSceneName);
    FIELD(returnToScene);
    FIELD(returnOnBack);
    FIELD(delay1Frame);
}
DESCRIBE(LoadSceneOnClickButton) {
    FIELD(reloadCurrentScene);
    FIELD(sceneName);
    FIELD(returnCurrentSceneOnBack);
    FIELD(returnCurrentNodeOnBack);
}
DESCRIBE(OpenUrlButton) { FIELD(url); }
DESCRIBE(QuitGameButton) {}
DESCRIBE(OpenSettingsPopUpButton) {}
DESCRIBE(OpenAvatarSelectionPopUpButton) {}
DESCRIBE(CarVotePopUpButton) {}
DESCRIBE(PopupCloseButton) { FIELD(popUpToClose).MayBeEmpty(); }
DESCRIBE(InputActionButtonTrigger) {
    FIELD(button).MayBeEmpty();
    FIELD(inputActionReference);
    FIELD(dontOpenPopupExist);
    FIELD(sparesSubmit);
}
DESCRIBE(SpoilerCategoryButton) {}

void GoToViewButton::Awake() {
    if (!button) button = Get<Button>();
    button->OnClick += Bind<&GoToViewButton::OnClick>(this);
}

// Navigate reads both when it runs, so a change counts from the next navigation on.
void GoToViewButton::SetButtonCategoryAndName(std::string category, std::string name) {
    buttonCategory = std::move(category);
    buttonName = std::move(name);
}

Routine GoToViewButton::Navigate() {
    if (delay1Frame) co_await NextFrame();
    // Asked after the wait, so that it tells of the scene at the moment of leaving.
    const bool isHere = GlobalVariablesHolder_SO::Instance()->IsCurrentScene(nextSceneName);
    const SceneState state{NameOfScene(nextSceneName), New<FlowResolveNodeByInputButton>(buttonCategory, buttonName),
                           returnOnBack};
    // A return to the scene makes sense only when another one is opened: with returnToScene set
    // but the target already current, false is passed.
    UI::EventManager::GoToSceneState(state, returnToScene && !isHere, true, false, false);
}

void LoadSceneOnClickButton::OnClick() {
    Button_Base::OnClick();
    // A reload passes false for both returns, whatever the two fields say.
    if (reloadCurrentScene) UI::EventManager::LoadScene(GlobalVariablesHolder_SO::Instance()->CurrentSceneName, false, false);
    else UI::EventManager::LoadScene(NameOfScene(sceneName), returnCurrentSceneOnBack, returnCurrentNodeOnBack);
}

void OpenUrlButton::OnClick() {
    Button_Base::OnClick();
    // Without an address only the base's part of the click happens.
    if (!url.empty()) Device::Get().OpenAddress(url);
}

void QuitGameButton::OnClick() {
    Button_Base::OnClick();
    ReferenceManager_Global::Instance()->ExitGame();
}

void OpenSettingsPopUpButton::OnClick() {
    Button_Base::OnClick();
    // Read once, so that the choice of pop-up and the step back after it agree.
    const bool inRace = GlobalVariablesHolder_SO::Instance()->IsRaceScene;
    const Ref<PopUpReference> settings =
        UI::EventManager::AddPopUpToQueue(inRace ? PopUpNameStrings::SettingsInGamePopUp : PopUpNameStrings::SettingsPopUp);
    // In a race, closing the settings also executes Back on the node. The pop-up may not have been
    // given, hence the test.
    if (inRace && settings) settings->OnDestory += +[] { SceneStateController::OnExecuteBackOnNode(); };
}

void OpenAvatarSelectionPopUpButton::OnClick() {
    Button_Base::OnClick();
    UI::EventManager::AddPopUpToQueue(PopUpNameStrings::AvatarSelectionPopup);
}

void CarVotePopUpButton::OnClick() {
    Button_Base::OnClick();
    UI::EventManager::AddPopUpToQueue(PopUpNameStrings::CarVotePopUp);
}

void PopupCloseButton::Awake() {
    // Without a button on the same object nothing is bound, and OnClick has to be called from
    // elsewhere.
    if (const Ref<Button> button = Get<Button>()) button->OnClick += Bind<&PopupCloseButton::OnClick>(this);
}

void PopupCloseButton::OnClick() {
    // A pop-up set by hand goes before the one found among the parents; with neither, the click
    // does nothing.
    if (const Ref<PopUpBase> popUp = popUpToClose ? popUpToClose : GetInParents<PopUpBase>()) popUp->HideWithEvent();
}

void InputActionButtonTrigger::FirstInit() {
    ElementBase::FirstInit();
    // One asset for all triggers, made by the first that is initialised and never destroyed, so
    // that nothing reaches for it after its end when the program closes.
    [[clang::no_destroy]] static const Ref<InputActionAsset> controls = InputActionAsset::Make("InputCarController");
    action = controls->FindAction(inputActionReference);
    if (!button) button = Get<Button>();
}

void InputActionButtonTrigger::OnEnableInit() {
    ElementBase::OnEnableInit();
    // The action may be shared with other triggers and already be on.
    if (!action->IsEnabled()) action->Enable();
    action->OnPerformed += Bind<&InputActionButtonTrigger::OnPerformed>(this);
}

void InputActionButtonTrigger::OnDisableInit() {
    ElementBase::OnDisableInit();
    // Only the handler is taken off. The action stays enabled, since another trigger may still be
    // listening to it.
    if (action) action->OnPerformed -= Bind<&InputActionButtonTrigger::OnPerformed>(this);
}

void InputActionButtonTrigger::OnPerformed(const InputContext& context) {
    // With sparesSubmit, a press from a control with the usage Submit is dropped. When the context
    // names no control, the press goes on.
    if (sparesSubmit && context.control && std::ranges::count(context.control->usages, "Submit")) return;
    // With dontOpenPopupExist set, one visible pop-up is enough to block the click.
    if (!dontOpenPopupExist || PopUps::Visible().empty()) button->Click();
}

void SpoilerCategoryButton::OnEnable() {
    subscriptions.Add(CarSystem::EventManager::OnActiveCarChanged, Bind<&SpoilerCategoryButton::Apply>(this));
    // The event tells only of later changes, so the present car is applied by hand.
    Apply(AllCarsDatabase_SO::Instance()->ActiveCarDatabase());
}

void SpoilerCategoryButton::OnDisable() { subscriptions.Clear(); }

void SpoilerCategoryButton::Apply(Ref<CarDatabase_SO> car) {
    // With no car the button stays usable; it is switched off only for a car known to have no
    // spoiler catalogue.
    Get<ButtonInactiveAlpha>()->SetInteractable(!car || car->HasSpoilerCatalogue());
}
