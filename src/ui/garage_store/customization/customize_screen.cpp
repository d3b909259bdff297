#include "ui/garage_store/customization/customize_screen.h"

#include "cars/catalogue/car_database.h"
#include "engine/ui/views/back_button.h"
#include "engine/ui/views/game_event.h"
#include "engine/ui/views/view.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/holders/main_menu_variables.h"
#include "foundation/save/variables.h"
#include "ui/garage_store/customization/cart.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/customization/sub_view.h"

DESCRIBE(CustomizeViewManager) {
    FIELD(customizationSnapshotManager).MayBeEmpty();
    FIELD(mainMenuVariables_SO);
}
DESCRIBE(TabbedCustomizationDefaultGroupViewManager) { FIELD(customizationCartManager); }
DESCRIBE(TabbedCustomizationsViewManager) {}
DESCRIBE(TabbedCustomizationsLicensePlateGroupViewManager) {}
DESCRIBE(LicensePlateGroupButtonSetter) {}

namespace {

void AskBeforeLeaving(const Ref<CustomizationCartManager>& cart, std::function<void()> leave) {
    const auto onYes = [cart, leave = std::move(leave)] {
        if (cart) cart->ClearCart();
        leave();
    };
    UiHub::ShowYesNoPopUpWithLocalizeKey(onYes, "CUSTOMIZATION/CART_NOT_EMPTY_EXIT");
}

}  // namespace

void CustomizeViewManager::FirstInit() {
    ViewManagerBase::FirstInit();
    cart = GetInChildren<CustomizationCartManager>();
    customizationSubViewManagerList = GetAllInChildren<CustomizationSubViewManager>();
    UIView()->mayExit = [this](const std::function<void()>& retry) { return MayExit(retry); };
}

bool CustomizeViewManager::MayExit(const std::function<void()>& retry) const {
    if (cart->IsCartEmpty()) return true;
    AskBeforeLeaving(cart, retry);
    return false;
}

void CustomizeViewManager::OnEnableInit() {
    ViewManagerBase::OnEnableInit();
    cart->OnEnableInit();
    mainMenuVariables_SO->isRotateCameraAllowed->Value = true;
    if (customizationSnapshotManager) customizationSnapshotManager->OnEnableInit();
}

void CustomizeViewManager::OnDisableInit() {
    DestroyAllToggleButtonsInSubViews();
    ViewManagerBase::OnDisableInit();
    cart->OnDisableInit();
    mainMenuVariables_SO->isRotateCameraAllowed->Value = false;
    if (customizationSnapshotManager) customizationSnapshotManager->OnDisableInit();
    CarHub::CustomizationPanelClosed();
}

void CustomizeViewManager::DestroyAllToggleButtonsInSubViews() {
    for (const auto& page : customizationSubViewManagerList) page->OnCustomizationPanelClosed();
}

void TabbedCustomizationDefaultGroupViewManager::OnEnableInit() {
    ViewManagerIuPdate::OnEnableInit();
    customizationCartManager->CloseCartList();
    CarHub::SetSelectedCustomizationFromMenuForCamera(CustomizationCamState::CustomizationMain);
    subscriptions.Add(ButtonMessage::OnSent, Bind<&TabbedCustomizationDefaultGroupViewManager::BackControl>(this));
}

void TabbedCustomizationDefaultGroupViewManager::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    subscriptions.Clear();
    customizationCartManager->CloseCartList();  // on the next page it would hide half of the car
}

void TabbedCustomizationDefaultGroupViewManager::BackControl(const ButtonMessage& message) {
    if (message.id.name != BackButton::kName) return;
    if (customizationCartManager->IsCartEmpty()) BackFromCustomization();
    else AskBeforeLeaving(customizationCartManager, &BackFromCustomization);
}

void TabbedCustomizationDefaultGroupViewManager::BackFromCustomization() {
    GameEvents::Send(GameEventNameStrings::BackFromCustomization);
}

void LicensePlateGroupButtonSetter::OnEnableInit() {
    ElementBase::OnEnableInit();
    CheckCarLicensePlate();
}

void LicensePlateGroupButtonSetter::CheckCarLicensePlate() {
    object->SetActive(EditedCar::Data()->customizationGroupDict.Contains(CustomizationType::LicensePlateBackground));
}
