#include "ui/garage_store/store/store_screens.h"

#include "engine/tween/shorthands.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui_tweens.h"
#include "ui/garage_store/store/store_item_lister.h"

DESCRIBE(StoreViewManager::Tab) {
    FIELD(button);
    FIELD(lister);
}
DESCRIBE(StoreViewManager) { FIELD(optionalTabs); }
DESCRIBE(StoreOffersViewManager) {}
DESCRIBE(StoreCosmeticsViewManager) {}
DESCRIBE(StoreMiscViewManager) {}
DESCRIBE(CashAndGoldStoreViewManager) {
    FIELD(scrollRect);
    FIELD(cashContainer);
    FIELD(goldContainer);
    FIELD(cashButton);
    FIELD(goldButton);
    FIELD(cashText).MayBeEmpty();
    FIELD(goldText).MayBeEmpty();
    FIELD(cashUnselectedStroke).MayBeEmpty();
    FIELD(goldUnselectedStroke).MayBeEmpty();
    FIELD(selectedTextColor);
    FIELD(unselectedTextColor);
}

void StoreViewManager::OnEnableInit() {
    ViewManagerBase::OnEnableInit();
    for (const Tab& tab : optionalTabs) tab.button->SetActive(!tab.lister->GetStoreItems().empty());
}

void CashAndGoldStoreViewManager::OnEnableInit() {
    constexpr float kOpeningSeconds = 1;
    ViewManagerIuPdate::OnEnableInit();
    Layout::RebuildNow(*scrollRect->content);
    const float cashTargetX = GetScrollTargetX(*cashContainer), goldTargetX = GetScrollTargetX(*goldContainer);
    zoneThresholdX = (cashTargetX + goldTargetX) / 2;
    _inertiaBackup = scrollRect->inertia;
    subscriptions.Add(scrollRect->OnMoved, Bind<&CashAndGoldStoreViewManager::OnScrollChanged>(this));
    subscriptions.Add(cashButton->OnClick, [this, cashTargetX] { ScrollToTargetX(cashTargetX); });
    subscriptions.Add(goldButton->OnClick, [this, goldTargetX] { ScrollToTargetX(goldTargetX); });

    // It opens at its far end and slides back, which shows that there is more.
    scrollRect->SetPosition(Axis::Horizontal, 1);
    TweenAnchoredX(scrollRect->content, 0, kOpeningSeconds);
    isInGoldZone = false;
    SetActiveButton();
}

void CashAndGoldStoreViewManager::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    subscriptions.Clear();
    KillTweens(scrollRect->content);
    scrollRect->inertia = _inertiaBackup;
}

float CashAndGoldStoreViewManager::GetScrollTargetX(const RectTransform& section) const {
    const RectTransform &viewport = scrollRect->Viewport(), &content = *scrollRect->content;
    const float start = viewport.ToLocal(section.ToWorld({section.GetRect().x, 0, 0})).x;
    const Ref<HorizontalLayoutGroup> layout = content.Get<HorizontalLayoutGroup>();
    const float x = content.AnchoredPosition().x - (start - viewport.GetRect().x - (layout ? layout->padding.left : 0));
    return Clamp(x, -std::max(0.f, content.Size().x - viewport.Size().x), 0.f);
}

void CashAndGoldStoreViewManager::ScrollToTargetX(float x) {
    constexpr float kSeconds = 0.2f;
    scrollRect->Stop();
    KillTweens(scrollRect->content);
    scrollRect->inertia = false;
    const auto arrived = [this] { scrollRect->inertia = _inertiaBackup; };
    TweenAnchoredX(scrollRect->content, x, kSeconds)->SetEase(Ease::OutCubic)->Then({this, arrived});
}

void CashAndGoldStoreViewManager::OnScrollChanged(Vector2) {
    const bool gold = scrollRect->content->AnchoredPosition().x <= zoneThresholdX;
    if (std::exchange(isInGoldZone, gold) != gold) SetActiveButton();
}

void CashAndGoldStoreViewManager::SetActiveButton() {
    cashButton->SetInteractable(isInGoldZone);
    goldButton->SetInteractable(!isInGoldZone);
    SetTabVisual(cashText, cashUnselectedStroke, !isInGoldZone);
    SetTabVisual(goldText, goldUnselectedStroke, isInGoldZone);
}

void CashAndGoldStoreViewManager::SetTabVisual(const Ref<Label>& label, const Ref<SceneObject>& unselectedMark,
                                               bool selected) const {
    if (label) label->SetColor(selected ? selectedTextColor : unselectedTextColor);
    if (unselectedMark) unselectedMark->SetActive(!selected);
}
