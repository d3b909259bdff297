/*
 * Keeps a bar of tabs in step with its views, and colours tabs and toggles. At enable the bar
 * reads the state of the views, afterwards it follows their messages; both ways end in
 * SetButtonProperties, which sets whether the button can be pressed and passes the state to the
 * colour components beside it. Toggles colour themselves apart from this, through the graphic that
 * Colored names.
 */
#include "ui/framework/buttons/tab_buttons.h"

#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "engine/ui/views/view.h"

DESCRIBE(TabButtons::Tab) {
    FIELD(view);
    FIELD(button);
}
DESCRIBE(TabButtons) { FIELD(viewButtons); }
DESCRIBE(TabButtonColorExtention) {
    FIELD(text).MayBeEmpty();
    FIELD(image).MayBeEmpty();
    FIELD(normalImageColor);
    FIELD(selectedImageColor);
    FIELD(normalTextColor);
    FIELD(selectedTextColor);
}
DESCRIBE(ToggleColor) {
    FIELD(normalColor);
    FIELD(selectedColor);
}
DESCRIBE(TabButtonColorAndImageExtention) { FIELD(text); }
DESCRIBE(TabButtonColorAndImageExtentionNoTextExtraImage) { FIELD(extraImage); }
DESCRIBE(SpriteArrayHolder) { FIELD(SpriteArray); }

void TabButtons::FirstInit() {
    ElementBase::FirstInit();
    for (const Tab& tab : viewButtons) tab.button->allowMultipleClicks = true;
}

void TabButtons::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(View::OnMessage, Bind<&TabButtons::OnViewShow>(this));
    // Messages tell only of changes, so what happened while the bar was disabled has to be read
    // here.
    DealWithCurrentView();
}

void TabButtons::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void TabButtons::DealWithCurrentView() {
    // One matching view that will be shown is enough to light the tab; if none is found, it stays
    // normal and can be pressed.
    for (const Tab& tab : viewButtons)
        SetButtonProperties(*tab.button,
                            std::ranges::any_of(View::Find(tab.view), [](auto& view) { return view->WillBeShown(); }));
}

void TabButtons::OnViewShow(View& view, ViewBehavior behavior) {
    // Other behaviours leave the tabs as they are.
    if (behavior != ViewBehavior::Show && behavior != ViewBehavior::Hide) return;
    // Goes on after a match, so several buttons may lead to the same view.
    for (const Tab& tab : viewButtons)
        if (tab.view == view.id) SetButtonProperties(*tab.button, behavior == ViewBehavior::Show);
}

void TabButtons::SetButtonProperties(Button& button, bool isActive) {
    button.SetInteractable(!isActive);
    for (const auto& colors : button.GetAll<TabButtonColorExtention>()) {
        if (isActive) colors->SetSelectedColor();
        else colors->SetNormalColor();
    }
}

void TabButtonColorExtention::Paint(Color ofText, Color ofImage) {
    if (text) text->SetColor(ofText);
    if (image) image->SetColor(ofImage);
}

void ToggleColor::Start() {
    const Ref<Toggle> toggle = Get<Toggle>();
    toggle->OnChanged += Bind<&ToggleColor::SetColor>(this);
    // The handler hears later changes; the state at the start has to be painted by hand.
    SetColor(toggle->IsOn());
}

void ToggleColor::SetColor(bool isOn) { Colored().SetColor(isOn ? selectedColor : normalColor); }
