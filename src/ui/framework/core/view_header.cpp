#include "ui/framework/core/view_header.h"

#include "engine/tween/shorthands.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/core/ui_events.h"

DESCRIBE(ViewHeaderAndBackButtonDataComponent) {
    FIELD(showBackButton);
    FIELD(showHeader);
    FIELD(headerIcon).MayBeEmpty();
    FIELD(LocalizeKey);
    FIELD(LocalizeKeys);
}
DESCRIBE(ViewHeaderAndBackButtonController) {
    FIELD(backButton);
    FIELD(headerText).MayBeEmpty();
    FIELD(slideAnchor).MayBeEmpty();
    FIELD(slideTargets);
    FIELD(slideDuration);
    FIELD(slideEase);
}

std::string ViewHeaderAndBackButtonDataComponent::Title() const {
    if (!showHeader) return {};
    std::string title = LocalizationHelper::GetTranslation(LocalizeKey);
    for (const std::string& key : LocalizeKeys) title += (title.empty() ? "" : " / ") + LocalizationHelper::GetTranslation(key);
    return title;
}

void ViewHeaderAndBackButtonDataComponent::OnEnableInit() {
    ViewComponent::OnEnableInit();
    Active.Remove(this);
    Active.emplace_back(this);
    Quenbrel::UI::EventManager::ViewHeaderAndBackButtonComponenetTriggered(this, true);
}

void ViewHeaderAndBackButtonDataComponent::OnDisableInit() {
    ViewComponent::OnDisableInit();
    Active.Remove(this);
    Quenbrel::UI::EventManager::ViewHeaderAndBackButtonComponenetTriggered(this, false);
}

void ViewHeaderAndBackButtonController::FirstInit() {
    ElementBase::FirstInit();
    CacheSlide();
    backButton->SetActive(false);
}

void ViewHeaderAndBackButtonController::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(Quenbrel::UI::EventManager::OnViewHeaderAndBackButtonComponenetTriggered,
                      Bind<&ViewHeaderAndBackButtonController::OnTriggered>(this));
    ApplyCurrent(false);
}

void ViewHeaderAndBackButtonController::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    PlaceTargets(false);
}

void ViewHeaderAndBackButtonController::ApplyCurrent(bool animate) {
    const Ref<ViewHeaderAndBackButtonDataComponent> current = ViewHeaderAndBackButtonDataComponent::Current();
    backButton->SetActive(current && current->showBackButton);
    if (headerText) headerText->SetText(current ? current->Title() : "");
    Slide(backButton->IsActiveSelf(), animate);
}

void ViewHeaderAndBackButtonController::CacheSlide() {
    if (!slideAnchor) return;
    for (const auto& target : slideTargets) slideOriginX.push_back(target->AnchoredPosition().x);
    slideOffsetX = backButton->Get<RectTransform>()->AnchoredPosition().x - slideAnchor->AnchoredPosition().x;
}

void ViewHeaderAndBackButtonController::Slide(bool backShown, bool animate) {
    if (slidShown == backShown) return;
    const bool placedBefore = std::exchange(slidShown, backShown).has_value();
    PlaceTargets(animate && placedBefore);
}

void ViewHeaderAndBackButtonController::PlaceTargets(bool animate) {
    for (size_t i = 0; i < slideOriginX.size(); ++i) {
        const Ref<RectTransform> target = slideTargets[i];
        const float x = slideOriginX[i] + (slidShown == false ? slideOffsetX : 0);
        auto place = [target](float at) { target->SetAnchoredPosition({at, target->AnchoredPosition().y}); };
        KillTweens(target);
        if (!animate) place(x);
        else
            TweenValue<float>(target->AnchoredPosition().x, x, slideDuration, place)
                ->SetEase(slideEase)
                ->SetUnscaled()
                ->SetTarget(target);
    }
}
