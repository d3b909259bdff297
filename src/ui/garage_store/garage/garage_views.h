// The managers of the main menu's own screens.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_manager_base.h"

class Button;
class CarDatabase_SO;
class MainMenuVariables_SO;

// The home screen: steps through the player's cars, sees to it that the active one is his, and tells him of new ones.
class MainMenuViewManager : public ViewManagerIuPdate {
public:
    Ref<MainMenuVariables_SO> mainMenuVariablesSO;
    Ref<Button> previousCarButton, nextCarButton;
    List<Ref<SceneObject>> previousCarButtonElements, nextCarButtonElements;  // shown and hidden with them
    float carNavigationClickCooldown = 0.2f;                                  // s

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    static void FixActiveCarIfNotUnlocked();
    static void CheckNewCarIsAvailable();
    static void AnnounceNewCars();
    void BindCarNavigationButtons();
    void SetCarNavigationButtonVisibility();
    void OnActiveCarChanged(Ref<CarDatabase_SO>) { SetCarNavigationButtonVisibility(); }
    void OnPreviousCarButtonClick();
    void OnNextCarButtonClick();
    void StepTo(const std::string& carId);
    bool TryConsumeCarNavigationClick();
    void SetFlags(bool carCanBeChanged);

    double nextCarNavigationAllowedTime = 0;
    Subscriptions subscriptions{this};
};

// While it is shown, the car stands on its pad.
class GarageCarsViewManager : public ViewManagerBase {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;
};

class QuitViewManager : public ViewManagerBase {};
