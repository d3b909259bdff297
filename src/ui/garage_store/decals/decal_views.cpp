#include "ui/garage_store/decals/decal_views.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "cars/looks/lettering_managers.h"
#include "cars/paint/car_decal_manager.h"
#include "cars/paint/decals.h"
#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/view.h"
#include "foundation/currency/currency.h"
#include "foundation/holders/main_menu_variables.h"
#include "foundation/save/variables.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/garage_store/customization/cart.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/decals/decal_camera.h"
#include "ui/garage_store/decals/decal_edit_buttons.h"
#include "ui/garage_store/decals/decal_cart_state.h"
#include "ui/garage_store/decals/decal_handles.h"
#include "ui/garage_store/decals/decal_list.h"
#include "ui/garage_store/decals/decal_slots.h"

DESCRIBE(DecalViewManager) { FIELD(_mainMenuVariablesSo); }
DESCRIBE(DecalSubViewManager) {}
DESCRIBE(SlotDecalSubViewManager) {
    FIELD(decalSlotUIManager);
    FIELD(editButton);
    Operation("StayNextTime", &Self::StayNextTime);
}
DESCRIBE(ManageDecalSubViewManager) {
    FIELD(decalListManager);
    FIELD(cart).MayBeEmpty();
    Operation("SaveOrBuy", &Self::SaveOrBuy);
}
DESCRIBE(ManageAddDecalSubViewManager) {
    FIELD(decalListManager);
    FIELD(addButton);
}
DESCRIBE(ManageApplyDecalSubViewManager) {
    FIELD(decalListManager);
    FIELD(tools);
    FIELD(applyButton);
}

namespace {

void ClickSilently(Button& button) {
    AudioPlayerUI_SO::SilenceFlowSound = true;
    button.Click();
    AudioPlayerUI_SO::SilenceFlowSound = false;
}

}  // namespace

// --- the page ---

void DecalViewManager::OnEnableInit() {
    CustomizationSubViewManager::OnEnableInit();
    _mainMenuVariablesSo->isRotateCameraAllowed->Value = false;
}

void DecalViewManager::OnDisableInit() {
    CustomizationSubViewManager::OnDisableInit();
    TryBackToSaved();
}

void DecalViewManager::TryBackToSaved() {
    if (EditedCar::ShowSaved(customizationApplyManager)) SlotDecalSubViewManager::ShowPendingLivery();
}
void DecalViewManager::ShowSavedSlot() { EditedLivery::Show(EditedLivery::Saved()); }

void DecalViewManager::OnCustomizationPanelClosed() {
    CustomizationSubViewManager::OnCustomizationPanelClosed();
    if (DecalCartState::HasPending() || DecalCartState::IsEditorOpen) ShowSavedSlot();
    DecalCartState::Clear();
    DecalCartState::ReturnToHub = DecalCartState::IsEditorOpen = false;
    DecalCartState::EditedItem = nullptr;
    TryBackToSaved();
}

// A copy is saved: an editor that is still open must not write into what was paid for.
void DecalViewManager::SetCustomizationItemToSavedItemFromPurchase(Ref<CustomizationItem> item) {
    if (item != DecalCartState::CartItem) return CustomizationSubViewManager::SetCustomizationItemToSavedItemFromPurchase(item);
    for (const auto& placed : DecalCartState::Slot->decalList)
        if (placed->decalSo->IsBuyable() && !EditedLivery::Owns(*placed->decalSo))
            activeCar->unlockedDecals.push_back(placed->DecalId());
    EditedLivery::Keep(DecalCartState::Slot->GetClone());
    DecalCartState::Clear();
}

void DecalViewManager::SetCustomizationItemToSavedItemByCustomizationType(CustomizationType type) {
    if (type != CustomizationType::Decal || DecalCartState::IsEditorOpen) return;
    if (!DecalCartState::HasPending())
        return CustomizationSubViewManager::SetCustomizationItemToSavedItemByCustomizationType(type);
    DecalCartState::Clear();
    ShowSavedSlot();
}

// --- the liveries ---

void SlotDecalSubViewManager::OnEnableInit() {
    DecalSubViewManager::OnEnableInit();
    decalSlotUIManager->OnEnableInit();
    DecalCameraController::LookAtCar(false);
    CarHub::SetSelectedCustomizationFromMenuForCamera(CustomizationCamState::Decal);
    forwardRoutine.Stop();
    if (std::exchange(stays, false)) DecalCartState::ReturnToHub = false;
    else forwardRoutine = StartRoutine(Forward());
}

void SlotDecalSubViewManager::OnDisableInit() {
    DecalSubViewManager::OnDisableInit();
    decalSlotUIManager->OnDisableInit();
    forwardRoutine.Stop();
}

void SlotDecalSubViewManager::ShowPendingLivery() {
    if (DecalCartState::HasPending()) EditedLivery::Show(DecalCartState::Slot);
}

Routine SlotDecalSubViewManager::Forward() {
    constexpr double kPatience = 2;  // s
    co_await NextFrame();
    if (!std::exchange(DecalCartState::ReturnToHub, false)) {
        if (decalSlotUIManager->SelectFirstEditableSlot()) ClickSilently(*editButton);
        co_return;
    }
    const double deadline = Time::UnscaledNow() + kPatience;
    while (!BackButton::CanExecute() && Time::UnscaledNow() < deadline) co_await NextFrame();
    BackButton::Execute();
}

// --- the editor ---

void ManageDecalSubViewManager::OnEnableInit() {
    using Self = ManageDecalSubViewManager;
    DecalSubViewManager::OnEnableInit();
    decalListManager->OnEnableInit();
    UIView()->mayExit = [this](const auto&) { return BackControl(); };
    EditedLivery::Painter()->EnableEditMode();
    Edit(DecalCartState::HasPending() ? DecalCartState::Slot : EditedLivery::CopyToEdit());
    DecalCartState::IsEditorOpen = true;
    subscriptions.Add(UiHub::OnDecalSelected, Bind<&Self::OnDecalSelected>(this));
    subscriptions.Add(UiHub::OnSelectedDecalViewClosed, Bind<&Self::OnSelectedDecalViewClosed>(this));
    subscriptions.Add(UiHub::OnSetCustomizationItemToSavedItemByCustomizationType, Bind<&Self::OnCartRowRemoved>(this));
    subscriptions.Add(UiHub::OnSetCustomizationItemToSavedItemFromPurchase, Bind<&Self::OnPurchased>(this));
    OpenDecalEditorMeshCollider(true);
}

void ManageDecalSubViewManager::OnDisableInit() {
    DecalSubViewManager::OnDisableInit();
    decalListManager->OnDisableInit();
    UIView()->mayExit = nullptr;
    subscriptions.Clear();
    OpenDecalEditorMeshCollider(false);
}

void ManageDecalSubViewManager::OpenDecalEditorMeshCollider(bool on) {
    if (const Ref<SceneObject> colliders = DecalSurface::Holder()) colliders->SetActive(on);
}

void ManageDecalSubViewManager::Edit(const Ref<DecalSlotCustomizationItemProperties>& livery) {
    workingSlot = livery;
    EditedLivery::Show(livery);
    decalListManager->SetSlot(livery);
}

// A new decal lands where the player looks at the body.
void ManageDecalSubViewManager::OnDecalSelected(Ref<Decal_SO> picked) {
    if (std::exchange(isReplaceActive, false)) return ReplaceSelected(picked);
    const Transform &eye = *Camera::Main()->transform, &car = *EditedCar::Place();
    const Vector3 spot = DecalSurface::Under({eye.Position(), eye.Forward()}, eye.Forward(), car.Position());
    const Vector3 projector = spot - eye.Forward() * DecalCameraData::DecalProjectDistance;
    AddDecal(New<DecalData>(picked, car.ToLocal(projector), car.Rotation().Inverse() * eye.Rotation()));
}

void ManageDecalSubViewManager::ReplaceSelected(const Ref<Decal_SO>& picked) {
    const Ref<DecalListItem> row = decalListManager->LastSelectedDecalListItem;
    EditedLivery::Painter()->RemoveDecal(row->decalData);
    decalListManager->SetSelectedDecalListItem(row);
    row->decalData->decalSo = picked;
    EditedLivery::Painter()->AddDecal(row->decalData);
    UiHub::DecalDecalSOChanged(row->decalData);
    UiHub::SelectedDecalDirtied();
    decalListManager->ShowTotals();
    UpdateCart();
}

void ManageDecalSubViewManager::AddDecal(const Ref<DecalData>& decal) {
    workingSlot->decalList.push_back(decal);
    EditedLivery::Painter()->AddDecal(decal);
    decalListManager->AddDecalToList(decal);
    UpdateCart();
}

void ManageDecalSubViewManager::RemoveDecal(const Ref<DecalData>& decal) {
    workingSlot->decalList.Remove(decal);
    EditedLivery::Painter()->RemoveDecal(decal);
    EditedLivery::Painter()->SetRenderState(CarDecalManager::DecalRenderState::FullDirty);
    UpdateCart();
}

void ManageDecalSubViewManager::UpdateCart() {
    const double price = decalListManager->UnboughtPrice();
    if (price <= 0) return DecalCartState::DropFromCart();
    const Ref<CustomizationItem> item = DecalCartState::GetCartItem(workingSlot, EditedCar::Data()->CarClass());
    item->priceOverride = New<CashCurrency>(price);
    UiHub::TryToAddCustomizationItemToCart(item);
}

void ManageDecalSubViewManager::SaveOrBuy() {
    UpdateCart();
    if (cart && DecalCartState::HasPending()) cart->ToggleCartList();
    else BackButton::Execute();
}

bool ManageDecalSubViewManager::BackControl() {
    EditedLivery::Painter()->SelectedDecalData = nullptr;
    UpdateCart();
    if (!DecalCartState::HasPending()) SaveFree();
    DecalCartState::IsEditorOpen = false;
    DecalCartState::ReturnToHub = true;
    return true;
}

void ManageDecalSubViewManager::SaveFree() {
    const auto describe = [](const auto& livery) { return ToJson(*livery, Dialect::Save); };
    if (describe(workingSlot) != describe(EditedLivery::CopyToEdit())) EditedLivery::Keep(workingSlot);
    DecalCartState::EditedItem = nullptr;
    EditedLivery::Show(EditedLivery::Saved());
}

void ManageDecalSubViewManager::OnCartRowRemoved(CustomizationType type) {
    if (type != CustomizationType::Decal) return;
    DecalCartState::Clear();
    decalListManager->EndSelection();
    Edit(EditedLivery::CopyToEdit());
}

void ManageDecalSubViewManager::OnPurchased(Ref<CustomizationItem>) { decalListManager->ShowTotals(); }

// --- its steps ---

void ManageAddDecalSubViewManager::OnEnableInit() {
    DecalSubViewManager::OnEnableInit();
    decalListManager->Show(true);
    decalListManager->OnDecalListSizeChanged += Bind<&ManageAddDecalSubViewManager::OnDecalListSizeChanged>(this);
    OnDecalListSizeChanged();
    DecalCameraController::LookAtCar(true);
}

void ManageAddDecalSubViewManager::OnDisableInit() {
    DecalSubViewManager::OnDisableInit();
    decalListManager->OnDecalListSizeChanged -= Bind<&ManageAddDecalSubViewManager::OnDecalListSizeChanged>(this);
}

void ManageAddDecalSubViewManager::OnDecalListSizeChanged() { addButton->SetInteractable(!EditedLivery::IsFull()); }

void ManageApplyDecalSubViewManager::OnEnableInit() {
    ViewManagerIuPdate::OnEnableInit();
    tools->OnEnableInit();
    subscriptions.Add(CarHub::OnChangeDecalCamera, Bind<&ManageApplyDecalSubViewManager::OnChangeDecalCamera>(this));
    if (!decalListManager->SelectedDecal()) decalListManager->SelectPreviousDecal();
}

void ManageApplyDecalSubViewManager::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    tools->OnDisableInit();
    subscriptions.Clear();
    decalListManager->SetSelectedDecalListItem(nullptr);
}

// Otherwise the decal would turn with the camera.
void ManageApplyDecalSubViewManager::OnChangeDecalCamera() {
    decalListManager->SetSelectedDecalListItem(nullptr);
    ClickSilently(*applyButton);
}

void ManageApplyDecalSubViewManager::LateUpdateInit(float) {
    const Ref<DecalData> decal = decalListManager->SelectedDecal();
    const Ref<Camera> camera = Camera::Main();  // off while the window is minimised
    if (!decal || !camera) return;
    const Quaternion view = camera->transform->Rotation();
    if (std::abs(Dot(view, oldRotation)) > 0.999999f) return;
    oldRotation = view;
    DecalCameraData& projector = decal->decalCameraData;
    const Vector3 pivot = projector.PivotPoint();
    projector.Rotation = EditedCar::Place()->Rotation().Inverse() * view;
    projector.Position = pivot - projector.Rotation * Vector3::Forward() * DecalCameraData::DecalProjectDistance;
    UiHub::SelectedDecalDirtied();
}
