/*
 * Switches buttons between a usable and an unusable look. Two of the types do it through SetGroup,
 * which changes input, raycasts and alpha of a canvas group together; the third swaps two scene
 * objects by the answer of IsUnlocked, asked anew at each enable.
 */
#include "ui/framework/buttons/button_states.h"

#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"

DESCRIBE(ButtonInactiveAlpha) { FIELD(inactiveAlpha); }
DESCRIBE(LockableButtonBehaviour) {
    FIELD(lockedSceneObject);
    FIELD(unlockedSceneObject).MayBeEmpty();
    Operation("OnButtonClicked", &Self::OnButtonClicked);
}
DESCRIBE(ButtonIntearactibleExtention) {
    FIELD(button);
    FIELD(canvasGroup);
    FIELD(buttonImage);
    FIELD(text);
    FIELD(anyExtraText);
    FIELD(extraText).MayBeEmpty();
    FIELD(lensImage).MayBeEmpty();
    FIELD(disableLensIfNonInteractible);
    FIELD(activeColor);
    FIELD(inactiveColor);
    FIELD(activeTextColor);
    FIELD(inactiveTextColor);
    FIELD(inactiveCanvasAlpha);
}

namespace {
void SetGroup(CanvasGroup& group, bool usable, float unusableAlpha) {
    group.SetInteractable(usable);
    group.SetBlocksRaycasts(usable);
    group.SetAlpha(usable ? 1 : unusableAlpha);
}
}  // namespace

void ButtonInactiveAlpha::Cache() {
    // The colours are copied only once, before SetInteractable first changes them. A later copy
    // could take the replaced disabled colour for the original.
    if (button) return;
    button = Get<Button>();
    colors = button->colors;
    group = object->GetOrAdd<CanvasGroup>();
}

void ButtonInactiveAlpha::SetInteractable(bool value) {
    Cache();
    IsInactive = !value;
    // The found colours go back first, which undoes an earlier replacement. When unusable, the
    // disabled colour then equals the normal one, so the dimming comes from the group's alpha
    // alone.
    button->colors = colors;
    if (!value) button->colors.disabled = colors.normal;
    SetGroup(*group, value, inactiveAlpha);
}

void LockableButtonBehaviour::OnEnableInit() {
    ElementBase::OnEnableInit();
    UpdateButtonState();
}

void LockableButtonBehaviour::SetUnlockedState(bool value) {
    lockedSceneObject->SetActive(!value);
    if (unlockedSceneObject) unlockedSceneObject->SetActive(value);
}

void ButtonIntearactibleExtention::SetInteractable(bool value) const {
    SetGroup(*canvasGroup, value, inactiveCanvasAlpha);
    button->SetInteractable(value);
    buttonImage->SetColor(value ? activeColor : inactiveColor);
    text->SetColor(value ? activeTextColor : inactiveTextColor);
    // Follows the main text, so that one must be coloured first. The flag decides, not the
    // reference: with it set, extraText must be filled.
    if (anyExtraText) extraText->SetColor(text->GetColor());
    // Hidden only when the button is unusable and the flag asks for it.
    if (lensImage) lensImage->object->SetActive(value || !disableLensIfNonInteractible);
}

void ButtonIntearactibleExtention::AddListener(Handler<> action) const { button->OnClick += std::move(action); }
void ButtonIntearactibleExtention::RemoveListener(const Handler<>& action) const { button->OnClick -= action; }
void ButtonIntearactibleExtention::ShowButton(bool value) const { button->object->SetActive(value); }
