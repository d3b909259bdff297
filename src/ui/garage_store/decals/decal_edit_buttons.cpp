/*
 * Applies the one-click edits to the decal selected in the list of layers. Flip, side sync and
 * colour change that decal in place and then report it dirty through UiHub, while duplicate and
 * mirror hand a new copy to the manage view. In the other direction, a change of selection is
 * copied into the toggle and the sliders. The colour panel and the list share one place, so they
 * are switched together.
 */
#include "ui/garage_store/decals/decal_edit_buttons.h"

#include "cars/paint/decals.h"
#include "engine/ui/toggle.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/customization/paint/color_editor.h"
#include "ui/garage_store/decals/decal_cart_state.h"
#include "ui/garage_store/decals/decal_list.h"
#include "ui/garage_store/decals/decal_views.h"

DESCRIBE(DecalEditButtonsController) {
    FIELD(decalListManager);
    FIELD(decalColorEditController);
    FIELD(manageDecalSubViewManager);
    FIELD(colorToggle);
    FIELD(xSyncToggle);
    FIELD(xSyncBox).MayBeEmpty();
    FIELD(xSyncOnColor);
    FIELD(xSyncOffColor);
    Operation("OnFlipButtonClick", &Self::OnFlipButtonClick);
    Operation("OnReplaceButtonClick", &Self::OnReplaceButtonClick);
    Operation("OnDuplicateButtonClick", &Self::OnDuplicateButtonClick);
    Operation("OnMirrorButtonClick", &Self::OnMirrorButtonClick);
}

void DecalEditButtonsController::FirstInit() {
    ElementBase::FirstInit();
    decalColorEditController->DealWithFirstInit();
    // These handlers are bound once and stay, unlike the UiHub subscription, which is added on
    // each enable and cleared on each disable.
    decalColorEditController->OnHSVColorDataChanged += Bind<&DecalEditButtonsController::OnHSVColorDataChanged>(this);
    colorToggle->OnChanged += Bind<&DecalEditButtonsController::OnColorButtonClick>(this);
    xSyncToggle->OnChanged += Bind<&DecalEditButtonsController::XSyncButtonClick>(this);
}

void DecalEditButtonsController::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(UiHub::OnSelectedDecalChanged, Bind<&DecalEditButtonsController::UpdateXSyncToggleState>(this));
    // The selection may have been made before the subscription existed, so the current one is read
    // by hand.
    UpdateXSyncToggleState(decalListManager->SelectedDecal());
    HideColorPanel();
}

void DecalEditButtonsController::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    HideColorPanel();
}

void DecalEditButtonsController::UpdateXSyncToggleState(Ref<DecalData> decal) {
    if (decal) {
        // Set silently, because OnChanged would run XSyncButtonClick, with its click sound and a
        // needless dirty report. With no decal the toggle keeps its last state.
        xSyncToggle->SetOnSilently(decal->isXSyncActive);
        decalColorEditController->SyncValues(decal->hsvColorData);
    }
    RefreshXSyncBox();
}

void DecalEditButtonsController::RefreshXSyncBox() {
    if (xSyncBox) xSyncBox->SetColor(xSyncToggle->IsOn() ? xSyncOnColor : xSyncOffColor);
}

void DecalEditButtonsController::HideColorPanel() {
    // The silent change does not reach OnColorButtonClick, so the two panels have to be switched
    // here as well.
    colorToggle->SetOnSilently(false);
    decalColorEditController->Show(false);
    decalListManager->Show(true);
}

void DecalEditButtonsController::OnColorButtonClick(bool on) {
    decalListManager->Show(!on);
    decalColorEditController->Show(on);
    AudioPlayerUI_SO::Instance()->PlayButtonClick01();
}

void DecalEditButtonsController::OnHSVColorDataChanged(HSVColorData color) {
    const Ref<DecalData> decal = decalListManager->SelectedDecal();
    if (!decal) return;
    decal->hsvColorData = color;
    UiHub::SelectedDecalDirtied();
}

void DecalEditButtonsController::XSyncButtonClick(bool on) {
    AudioPlayerUI_SO::Instance()->PlayButtonClick01();
    // Done before the check for a decal, so the box matches the toggle even when nothing is
    // selected.
    RefreshXSyncBox();
    const Ref<DecalData> decal = decalListManager->SelectedDecal();
    if (!decal) return;
    decal->isXSyncActive = on;
    UiHub::SelectedDecalDirtied();
}

void DecalEditButtonsController::OnFlipButtonClick() {
    const Ref<DecalData> decal = decalListManager->SelectedDecal();
    if (!decal) return;
    // A second click restores the first state.
    decal->isFlippedOnXAxis = !decal->isFlippedOnXAxis;
    UiHub::SelectedDecalDirtied();
}

void DecalEditButtonsController::OnReplaceButtonClick() {
    if (decalListManager->SelectedDecal()) manageDecalSubViewManager->Replace();
}

void DecalEditButtonsController::OnDuplicateButtonClick() { AddCopy(false); }
void DecalEditButtonsController::OnMirrorButtonClick() { AddCopy(true); }

void DecalEditButtonsController::AddCopy(bool mirrored) {
    const Ref<DecalData> decal = decalListManager->SelectedDecal();
    // A full livery takes no more copies, and the click then leaves the colour panel as it was.
    if (!decal || EditedLivery::IsFull()) return;
    // Brings the list of layers back before the new decal is added.
    HideColorPanel();
    manageDecalSubViewManager->AddDecal(mirrored ? Mirrored(*decal) : decal->GetClone());
}

Ref<DecalData> DecalEditButtonsController::Mirrored(const DecalData& decal) {
    const Ref<DecalData> copy = decal.GetClone();
    DecalCameraData& projector = copy->decalCameraData;
    projector.Position.x = -projector.Position.x;
    projector.Rotation = Quaternion::Euler(projector.Rotation.EulerAngles() * Vector3{1, -1, 1});
    projector.decalRotation = -projector.decalRotation;
    // Moving the projector alone would leave the picture the same way round; the flip makes it a
    // mirror image too.
    copy->isFlippedOnXAxis = !copy->isFlippedOnXAxis;
    return copy;
}
