/*
 * Drives a toggle that offers one customization option, with its lock, price and marks. Init binds
 * it to an item, and the small view in customizationItemUIBase draws that item. A click goes
 * through OnToggleClicked, which may unlock the item and then hands it to the handler given to
 * Init. Disabling takes the toggle out of its group and switches it off, so it can be given
 * another item.
 */
#include "ui/garage_store/customization/customization_toggle.h"

#include "cars/looks/customization_group.h"
#include "economy/spending/prices.h"
#include "engine/ui/toggle.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/garage_store/customization/customization_item_ui.h"
#include "ui/garage_store/store/price_ui.h"

DESCRIBE(CustomizationToggle) {
    FIELD(toggle);
    FIELD(lockImage);
    FIELD(priceUI);
    FIELD(customizationItemUIBase);
    FIELD(defaultOverlay).MayBeEmpty();
    FIELD(defaultSelectedMark).MayBeEmpty();
    FIELD(selectedMark).MayBeEmpty();
}

void CustomizationToggle::Init(const Ref<CustomizationItem>& item, const Ref<ToggleGroup>& group,
                               Handler<Ref<CustomizationItem>> chosen, bool selected, bool isDefault) {
    // The item and isDefaultItem are set first, because the calls below read them. The selection
    // is set silently, so filling a list doesn't apply anything.
    customizationItem = item;
    OnApplyCustomizationItem = std::move(chosen);
    isDefaultItem = isDefault;
    object->name = item->ID();
    toggle->SetGroup(group);
    if (defaultOverlay) defaultOverlay->SetActive(isDefault);
    SetCustomizationItemUI();
    SetToggleSelectedStatusWithoutCallback(selected);
    ShowOwnership();
}

bool CustomizationToggle::isItemUnlocked() const { return customizationItem->lockStatus == LockStatus::Unlocked; }
bool CustomizationToggle::CanShow(const Ref<CustomizationItem>& item) const { return customizationItemUIBase->CanShow(item); }
void CustomizationToggle::SetCustomizationItemUI() { customizationItemUIBase->Init(customizationItem); }
void CustomizationToggle::SetLockImage() { lockImage->SetActive(!isItemUnlocked()); }
// An owned item passes no price at all, rather than a price of zero.
void CustomizationToggle::SetPriceText() { priceUI->Init(isItemUnlocked() ? nullptr : customizationItem->Price()); }

void CustomizationToggle::ShowOwnership() {
    SetLockImage();
    SetPriceText();
    RefreshDefaultSelectedMark();
}

void CustomizationToggle::SetToggleSelectedStatus(bool on) {
    toggle->SetOn(on);
    RefreshDefaultSelectedMark();
}

void CustomizationToggle::SetToggleSelectedStatusWithoutCallback(bool on) {
    toggle->SetOnSilently(on);
    RefreshDefaultSelectedMark();
}

// At most one of the two marks shows: defaultSelectedMark for the default item, selectedMark for
// the others. It runs after every switch, as the silent one doesn't reach OnToggleClicked.
void CustomizationToggle::RefreshDefaultSelectedMark() {
    toggle->focusFirst = toggle->IsOn();
    if (defaultSelectedMark) defaultSelectedMark->SetActive(toggle->IsOn() && isDefaultItem);
    if (selectedMark) selectedMark->SetActive(toggle->IsOn() && !isDefaultItem);
}

void CustomizationToggle::OnToggleClicked(bool on) {
    RefreshDefaultSelectedMark();
    // Switching off only renews the marks; the option is applied by the toggle that goes on.
    if (!on) return;
    const auto event = customizationItem->Price().As<RaceEventCurrency>();
    // An item priced in event currency is unlocked on the click if that currency is available.
    // This comes before the handler is called, so it already gets an unlocked item.
    if (!isItemUnlocked() && event && event->IsCurrencyAvailable()) {
        customizationItem->lockStatus = LockStatus::Unlocked;
        ShowOwnership();
    }
    OnApplyCustomizationItem(customizationItem);
    AudioPlayerUI_SO::Instance()->PlayButtonClick02();
}

void CustomizationToggle::FirstInit() {
    ElementBase::FirstInit();
    // Added once here rather than in Init, which may run again for another item and would add a
    // second call per click.
    toggle->OnChanged += Bind<&CustomizationToggle::OnToggleClicked>(this);
}

void CustomizationToggle::OnEnableInit() {
    ElementBase::OnEnableInit();
    customizationItemUIBase->OnEnableInit();
}

void CustomizationToggle::OnDisableInit() {
    ElementBase::OnDisableInit();
    customizationItemUIBase->OnDisableInit();
    // The toggle leaves the group before it is switched off, so the group has no part in that
    // change.
    toggle->SetGroup(nullptr);
    SetToggleSelectedStatusWithoutCallback(false);
}
