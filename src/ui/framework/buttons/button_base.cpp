/*
 * Ties the click of a button to the virtual OnClick from enable to disable, so that a derived
 * class changes what a click does by overriding and needs no wiring of its own.
 */
#include "ui/framework/buttons/button_base.h"

#include "engine/ui/button.h"
#include "foundation/sounds/audio_player_ui.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(Button_Base) { FIELD(button).MayBeEmpty(); }

void Button_Base::GetButtonComponent() {
    if (!button) button = Get<Button>();
}

void Button_Base::FirstInit() {
    ElementBase::FirstInit();
    GetButtonComponent();
}

void Button_Base::OnEnableInit() {
    ElementBase::OnEnableInit();
    button->OnClick -= Bind<&Button_Base::OnClick>(this);  // enabled twice, it still acts once
    button->OnClick += Bind<&Button_Base::OnClick>(this);
}

void Button_Base::OnDisableInit() {
    ElementBase::OnDisableInit();
    // Enabling needs a button; disabling puts up with an empty one.
    if (button) button->OnClick -= Bind<&Button_Base::OnClick>(this);
}

void Button_Base::OnClick() {
    PlayDefaultClickSound();
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogButtonClick(object->name);
}

void Button_Base::PlayDefaultClickSound() { AudioPlayerUI_SO::Instance()->PlayButtonClick01(); }

void Button_Base::SetInteractable(bool value) {
    // Looked up here too, so that a caller may come before FirstInit has run.
    GetButtonComponent();
    button->SetInteractable(value);
}
