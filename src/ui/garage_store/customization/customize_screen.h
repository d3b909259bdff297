// The screen on which the player restyles his car, and its first page.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_manager_base.h"

class CustomizationCartManager;
class CustomizationSubViewManager;
class MainMenuVariables_SO;
class MonoInit_Base;
struct ButtonMessage;

// Stays while its pages, which stand below it, come and go. When it closes, the car loses all that was not bought,
// so whatever leads away from it while the cart holds something asks first.
class CustomizeViewManager : public ViewManagerBase {
public:
    Ref<MonoInit_Base> customizationSnapshotManager;  // is enabled with it; may be empty
    Ref<MainMenuVariables_SO> mainMenuVariables_SO;

    void DestroyAllToggleButtonsInSubViews();

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    bool MayExit(const std::function<void()>& retry) const;

    Ref<CustomizationCartManager> cart;
    List<Ref<CustomizationSubViewManager>> customizationSubViewManagerList;
};

// The page with a tile for each type. Back leaves the screen from here; with a full cart the player is asked first.
class TabbedCustomizationDefaultGroupViewManager : public ViewManagerIuPdate {
public:
    Ref<CustomizationCartManager> customizationCartManager;

    static void BackFromCustomization();

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void BackControl(const ButtonMessage& message);

    Subscriptions subscriptions{this};
};

class TabbedCustomizationsViewManager : public ViewManagerIuPdate {};
class TabbedCustomizationsLicensePlateGroupViewManager : public ViewManagerIuPdate {};

// Hides its tile for a car without plates.
class LicensePlateGroupButtonSetter : public ElementBase {
public:
    void CheckCarLicensePlate();
    void OnEnableInit() override;
};
