#include "ui/garage_store/customization/paint/custom_paint_sub_view.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/paint/car_paint_presets.h"
#include "cars/paint/custom_color.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/framework/buttons/tab_buttons.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/customization/paint/color_editor.h"

using PaintPage = CustomBodyColorCustomizationSubViewManager;

DESCRIBE(CustomBodyColorCustomizationSubViewManager::PaintTarget) {
    FIELD(type);
    FIELD(customItemId);
    FIELD(camState);
    FIELD(tabButton);
    FIELD(tabColor).MayBeEmpty();
}
DESCRIBE(CustomBodyColorCustomizationSubViewManager) {
    FIELD(paintTargets);
    FIELD(hsvColorEditController);
    FIELD(colorSlots);
    FIELD(materialTypeToggles);
    FIELD(previewControllers);
    FIELD(dualColorIsOnToggle);
    FIELD(flakeColorIsOnToggle);
    FIELD(checkBoxOnColor);
    FIELD(checkBoxOffColor);
    FIELD(disabledChipAlpha);
    FIELD(dualCheckBox).MayBeEmpty();
    FIELD(flakeCheckBox).MayBeEmpty();
    FIELD(dualChipGroup).MayBeEmpty();
    FIELD(flakeChipGroup).MayBeEmpty();
    FIELD(swapColorsButton).MayBeEmpty();
    FIELD(lockedButton).MayBeEmpty();
    FIELD(resetButton).MayBeEmpty();
    FIELD(glossSlider).MayBeEmpty();
    FIELD(flakeAmountSlider).MayBeEmpty();
    FIELD(cartButton).MayBeEmpty();
    FIELD(cartButtonSlot).MayBeEmpty();
}

namespace {

constexpr HSVColorData kSilverFlakes{0, 0, 1, 1};  // a new paint's are black, and would not be seen

HSVColorData& ChannelOf(Mixture::Paint& paint, ColorChannel channel) {
    if (channel == ColorChannel::Flake) return paint.flakeColor;
    return channel == ColorChannel::Secondary ? paint.secondaryColor : paint.mainColor;
}

// As far as a screen can show.
bool SameColor(HSVColorData first, HSVColorData second) {
    const Color a = first.GetRGBColor(), b = second.GetRGBColor();
    return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b), std::abs(a.a - b.a)}) < 0.5f / 255;
}

}  // namespace

// --- coming and going ---

void PaintPage::FirstInit() {
    CustomizationSubViewManager::FirstInit();
    dualColorIsOnToggle->OnChanged += Bind<&PaintPage::OnDualColorIsOnValueChanged>(this);
    flakeColorIsOnToggle->OnChanged += Bind<&PaintPage::OnFlakeIsOnValueChanged>(this);
    if (glossSlider) glossSlider->OnChanged += Bind<&PaintPage::OnGlossSliderChanged>(this);
    if (flakeAmountSlider) flakeAmountSlider->OnChanged += Bind<&PaintPage::OnFlakeAmountSliderChanged>(this);
    if (swapColorsButton) swapColorsButton->OnClick += Bind<&PaintPage::SwapColors>(this);
    if (resetButton) resetButton->OnClick += Bind<&PaintPage::ResetColorToSaved>(this);
    hsvColorEditController->OnHSVColorDataChanged += Bind<&PaintPage::OnHSVColorDataChanged>(this);
    for (const auto& entry : materialTypeToggles) {
        const auto choose = [this, finish = entry->bodyColorMaterialType](bool on) {
            if (on) ChangeBodyMaterialType(finish);
        };
        entry->toggle->OnChanged += {this, choose};
    }
    for (PaintTarget& target : paintTargets) {
        const auto choose = [this, &target] {
            SelectTarget(target);
            AudioPlayerUI_SO::Instance()->Play(UiSound::Paint);
        };
        target.tabButton->OnClick += {this, choose};
    }
    for (const CustomColorSlot& slot : colorSlots) {
        const auto choose = [this, next = slot.channel](bool on) {
            if (on && current) Select(next);
        };
        slot.toggle->OnChanged += {this, choose};
    }
}

void PaintPage::OnEnableInit() {
    for (const auto& badge : previewControllers) {
        badge->Init(EditedCar::Data());
        badge->OnEnableInit();
    }
    CustomizationSubViewManager::OnEnableInit();
    if (PaintTarget* body = TargetOf(CustomizationType::BodyColor)) SelectTarget(*body);
    MoveCartButton(true);
}

void PaintPage::OnDisableInit() {
    CustomizationSubViewManager::OnDisableInit();
    for (const auto& badge : previewControllers) badge->OnDisableInit();
    MoveCartButton(false);
}

void PaintPage::OnActiveCarChanged() {
    current = nullptr;
    for (PaintTarget& target : paintTargets) {
        target.mixture.Begin(target.type, target.customItemId);
        target.tabButton->object->SetActive(static_cast<bool>(target.mixture));
    }
    if (PaintTarget* body = TargetOf(CustomizationType::BodyColor)) SelectTarget(*body);
}

void PaintPage::OnCustomizationPanelClosed() {
    CustomizationSubViewManager::OnCustomizationPanelClosed();
    for (PaintTarget& target : paintTargets) target.mixture.End();
    current = nullptr;
    activeCar = nullptr;
}

void PaintPage::MoveCartButton(bool toSlot) {
    if (!cartButton || !cartButtonSlot || cartHome.has_value() == toSlot) return;
    const auto placementOf = [](const RectTransform& of) {
        return Placement{of.AnchorMin(), of.AnchorMax(), of.Pivot(), of.AnchoredPosition()};
    };
    const Placement next = toSlot ? placementOf(*cartButtonSlot) : *cartHome;
    cartHome = toSlot ? std::optional(placementOf(*cartButton)) : std::nullopt;
    cartButton->SetAnchors(next.anchorMin, next.anchorMax);
    cartButton->SetPivot(next.pivot);
    cartButton->SetAnchoredPosition(next.position);
}

// --- the cart ---

PaintPage::PaintTarget* PaintPage::TargetOf(CustomizationType type) {
    const auto found = std::ranges::find(paintTargets, type, &PaintTarget::type);
    return found != paintTargets.end() && found->mixture ? &*found : nullptr;
}

void PaintPage::SetCustomizationItemToSavedItemFromPurchase(Ref<CustomizationItem> item) {
    PaintTarget* target = TargetOf(item->customizationItemProperties->customizationType);
    if (!target) return;
    if (item == target->mixture.tmpItem) target->mixture.Keep();
    else target->mixture.saved->CopyFrom(*target->mixture.tmp);  // a preset, which its own page sees to
    if (target == current) UpdateDoneButtonVisibilities();
}

void PaintPage::SetCustomizationItemToSavedItemByCustomizationType(CustomizationType type) {
    PaintTarget* target = TargetOf(type);
    if (!target) return;
    target->mixture.FollowCar();
    target->mixture.Revert();
    if (target == current && Enabled) SelectTarget(*target);
}

// --- what the player does ---

void PaintPage::SelectTarget(PaintTarget& target) {
    if (!target.mixture) return;
    current = &target;
    target.mixture.FollowCar();
    CarHub::SetSelectedCustomizationFromMenuForCamera(target.camState);
    for (const PaintTarget& tab : paintTargets) {
        if (tab.tabColor && &tab == current) tab.tabColor->SetSelectedColor();
        else if (tab.tabColor) tab.tabColor->SetNormalColor();
    }
    playerDualChoice = Paint().isDualColorOn;
    playerFlakeChoice = Paint().isFlakeOn;
    Select(ColorChannel::Main);
}

void PaintPage::Select(ColorChannel next) {
    channel = next;
    hsvColorEditController->SyncValues(ChannelOf(Paint(), channel));
    Refresh();
}

// The sliders' values are kept as they are: by way of red, green and blue a grey would lose its hue.
void PaintPage::OnHSVColorDataChanged(HSVColorData color) {
    if (!current) return;
    ChannelOf(Paint(), channel) = color;
    OnTmpChanged();
}

void PaintPage::ChangeBodyMaterialType(BodyColorMaterialType finish) {
    if (!current) return;
    Paint().bodyColorMaterialType = finish;
    Paint().gloss = Paint().flakeAmount = -1;
    SetFeatures();
}

void PaintPage::OnDualColorIsOnValueChanged(bool on) {
    playerDualChoice = on;
    if (current) SetFeatures();
}

void PaintPage::OnFlakeIsOnValueChanged(bool on) {
    playerFlakeChoice = on;
    if (current) SetFeatures();
}

void PaintPage::SetFeatures() {
    Mixture::Paint& paint = Paint();
    paint.isDualColorOn = Mixture::Paint::DualForcedBy(paint.bodyColorMaterialType).value_or(playerDualChoice);
    paint.isFlakeOn = Mixture::Paint::FlakeForcedBy(paint.bodyColorMaterialType).value_or(playerFlakeChoice);
    const Mixture::Paint& untouched = *current->mixture.defaults;
    if (paint.isDualColorOn && paint.secondaryColor == untouched.secondaryColor)
        paint.secondaryColor = Mixture::Paint::AutoSecondaryFrom(paint.mainColor);
    if (paint.isFlakeOn && paint.flakeColor == HSVColorData()) paint.flakeColor = kSilverFlakes;
    if (!IsSlotOn(channel)) Select(ColorChannel::Main);
    OnTmpChanged();
}

void PaintPage::OnGlossSliderChanged(float value) {
    if (!current) return;
    Paint().gloss = value;
    OnTmpChanged();
}

void PaintPage::OnFlakeAmountSliderChanged(float value) {
    if (!current) return;
    Paint().flakeAmount = value;
    OnTmpChanged();
}

void PaintPage::SwapColors() {
    if (!current) return;
    std::swap(Paint().mainColor, Paint().secondaryColor);
    Select(channel);
    OnTmpChanged();
}

void PaintPage::ResetColorToSaved() {
    if (!current) return;
    ChannelOf(Paint(), channel) = ChannelOf(*current->mixture.saved, channel);
    Select(channel);
    OnTmpChanged();
}

void PaintPage::OnTmpChanged() {
    current->mixture.Offer();
    Refresh();
}

// --- what he sees ---

bool PaintPage::IsSlotOn(ColorChannel of) const {
    return of == ColorChannel::Main || (of == ColorChannel::Secondary ? Paint().isDualColorOn : Paint().isFlakeOn);
}

void PaintPage::Refresh() {
    RefreshFinishUI();
    RefreshColorUIs();
    UpdateDoneButtonVisibilities();
}

void PaintPage::RefreshFinishUI() {
    const Mixture::Paint& paint = Paint();
    const BodyColorMaterialType finish = paint.bodyColorMaterialType;
    for (const auto& entry : materialTypeToggles) {
        entry->toggle->SetOnSilently(entry->bodyColorMaterialType == finish);
        entry->toggle->focusFirst = entry->toggle->IsOn();
    }
    RefreshChip(*dualColorIsOnToggle, paint.isDualColorOn, paint.DualForcedBy(finish).has_value(), dualCheckBox, dualChipGroup);
    RefreshChip(*flakeColorIsOnToggle, paint.isFlakeOn, paint.FlakeForcedBy(finish).has_value(), flakeCheckBox, flakeChipGroup);
    const float usualGloss = CarPaintPresets::GlossOf(CarPaintPresets::ForMaterialType(finish));
    if (glossSlider) glossSlider->Set(paint.GlossOverride().value_or(usualGloss), false);
    if (!flakeAmountSlider) return;
    flakeAmountSlider->Set(paint.FlakeAmountOverride().value_or(CarPaintPresets::FlakeAmountDefault), false);
    flakeAmountSlider->object->SetActive(paint.isFlakeOn);
}

void PaintPage::RefreshChip(Toggle& toggle, bool on, bool isForced, const Ref<Graphic>& box, const Ref<CanvasGroup>& chip) const {
    toggle.SetOnSilently(on);
    toggle.SetInteractable(!isForced);
    if (box) box->SetColor(on ? checkBoxOnColor : checkBoxOffColor);
    if (chip) chip->SetAlpha(isForced ? disabledChipAlpha : 1);
}

// With one colour there is nothing to choose from.
void PaintPage::RefreshColorUIs() {
    const bool hasSeveral = Paint().isDualColorOn || Paint().isFlakeOn;
    for (const CustomColorSlot& slot : colorSlots) {
        slot.toggle->object->SetActive(hasSeveral && IsSlotOn(slot.channel));
        slot.toggle->SetOnSilently(slot.channel == channel);
        if (!slot.ui) continue;
        slot.ui->Init(current->mixture.tmpItem);
        slot.ui->SetColor(ChannelOf(Paint(), slot.channel).GetRGBColor());
    }
    if (swapColorsButton) swapColorsButton->object->SetActive(Paint().isDualColorOn);
}

void PaintPage::UpdateDoneButtonVisibilities() {
    const auto isPreview = [](const auto& badge) { return badge->IsPreviewActive(); };
    if (lockedButton) lockedButton->object->SetActive(std::ranges::any_of(previewControllers, isPreview));
    if (resetButton)
        resetButton->object->SetActive(!SameColor(ChannelOf(Paint(), channel), ChannelOf(*current->mixture.saved, channel)));
}
