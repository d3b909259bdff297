/*
 * Runs the home screen of the main menu and the screens that show the car on its pad. An arrow
 * click goes through StepTo, which sets the active car and plays the sound but leaves the arrows
 * alone. They are refreshed when CarHub reports a change of the active car. The saved garage
 * decides which neighbours exist, and nothing about the list of cars is kept here.
 */
#include "ui/garage_store/garage/garage_views.h"

#include "app/save/save_manager.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/garage.h"
#include "engine/ui/button.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/main_menu_variables.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/framework/core/ui_events.h"
#include "ui/garage_store/garage/garage_cars.h"
#include "ui/garage_store/garage/main_menu_general_manager.h"

DESCRIBE(MainMenuViewManager) {
    FIELD(mainMenuVariablesSO);
    FIELD(previousCarButton);
    FIELD(nextCarButton);
    FIELD(previousCarButtonElements);
    FIELD(nextCarButtonElements);
    FIELD(carNavigationClickCooldown);
}

DESCRIBE(GarageCarsViewManager) {}
DESCRIBE(QuitViewManager) {}

namespace {

Garage_SO& SavedGarage() { return *SaveManager::Instance()->garageSO; }

void ShowCarsInGarage(bool show) {
    // Both the registry and its car spawner may be absent, in which case the request is dropped.
    const Ref<ReferenceManager_MainMenu> menu = ReferenceManager_MainMenu::Instance();
    if (menu && menu->instantiateCarsInGarage) menu->instantiateCarsInGarage->ShowCars(show);
}

}  // namespace

// --- opening and closing ---

void MainMenuViewManager::OnEnableInit() {
    // The active car is put right first, because the check for a new car compares against it. Both
    // run before the subscription, so the arrows are set once by hand below.
    FixActiveCarIfNotUnlocked();
    CheckNewCarIsAvailable();
    ViewManagerIuPdate::OnEnableInit();
    SetFlags(true);
    subscriptions.Add(CarHub::OnActiveCarChanged, Bind<&MainMenuViewManager::OnActiveCarChanged>(this));
    BindCarNavigationButtons();
    SetCarNavigationButtonVisibility();
    AnnounceNewCars();
}

void MainMenuViewManager::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    SetFlags(false);
    subscriptions.Clear();
    CommonHub::MainMenuCameraBackFromIdleMovement();
}

// Only the click on a car follows the argument. Cinematic and camera rotation are switched off on
// opening and on closing alike.
void MainMenuViewManager::SetFlags(bool carCanBeChanged) {
    mainMenuVariablesSO->isChangeCarWithClickOnCarAllowed->Value = carCanBeChanged;
    mainMenuVariablesSO->isCinematicAllowed->Value = false;
    mainMenuVariablesSO->isRotateCameraAllowed->Value = false;
}

void MainMenuViewManager::FixActiveCarIfNotUnlocked() {
    const Ref<CarDatabase_SO> active = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    // An unlocked car is still replaced if it has no index in the garage.
    if (active && active->IsUnlocked() && SavedGarage().GetActiveCarIndex() >= 0) return;
    // An empty id means that there is no first car, and the active one then stays as it is.
    if (const std::string first = SavedGarage().GetCarIdInActiveGarage(0); !first.empty())
        AllCarsDatabase_SO::Instance()->SetActiveCar(first);
}

// The car that he is looking at is no news.
void MainMenuViewManager::CheckNewCarIsAvailable() {
    Garage_SO& garage = SavedGarage();
    // With fewer than two unlocked cars the mark stays, even on the active car.
    if (garage.GetUnlockedCarCount() >= 2 && garage.NewCar == AllCarsDatabase_SO::Instance()->ActiveCarDatabase())
        garage.NewCar = nullptr;
}

void MainMenuViewManager::AnnounceNewCars() {
    // Reads and clears the flag in one step, so reopening the screen does not repeat the message.
    if (!std::exchange(AllCarsDatabase_SO::Instance()->IsCarsUpdated, false)) return;
    Quenbrel::UI::EventManager::ShowInfoPopUpLarge(LocalizationHelper::GetTranslation("NEW_CAR_UPDATE_HEADER"),
                                                   LocalizationHelper::GetTranslation("NEW_CAR_UPDATE_MESSAGE"));
}

// --- from car to car ---

void MainMenuViewManager::BindCarNavigationButtons() {
    // OnDisableInit leaves these handlers bound, so each is removed before it is added. Without
    // that, a second opening would make one click step twice.
    const auto bindOnce = [](Button& button, const Handler<>& click) {
        button.OnClick -= click;
        button.OnClick += click;
    };
    bindOnce(*previousCarButton, Bind<&MainMenuViewManager::OnPreviousCarButtonClick>(this));
    bindOnce(*nextCarButton, Bind<&MainMenuViewManager::OnNextCarButtonClick>(this));
}

void MainMenuViewManager::SetCarNavigationButtonVisibility() {
    const auto show = [](Button& button, const List<Ref<SceneObject>>& decorations, bool shown) {
        button.object->SetActive(shown);
        for (const Ref<SceneObject>& decoration : decorations) decoration->SetActive(shown);
    };
    show(*previousCarButton, previousCarButtonElements, SavedGarage().IsPreviousCarExist());
    show(*nextCarButton, nextCarButtonElements, SavedGarage().IsNextCarExist());
}

void MainMenuViewManager::OnPreviousCarButtonClick() {
    if (SavedGarage().IsPreviousCarExist()) StepTo(SavedGarage().GetPreviousCarIdInGarageByActiveCar());
}

void MainMenuViewManager::OnNextCarButtonClick() {
    if (SavedGarage().IsNextCarExist()) StepTo(SavedGarage().GetNextCarIdInGarageByActiveCar());
}

void MainMenuViewManager::StepTo(const std::string& carId) {
    // The id is tested before the cooldown, so a step that leads nowhere does not use up the
    // click.
    if (carId.empty() || !TryConsumeCarNavigationClick()) return;
    AllCarsDatabase_SO::Instance()->SetActiveCar(carId);
    AudioPlayerUI_SO::Instance()->Play(UiSound::ButtonClick01);
}

// Both arrows share one cooldown in unscaled time. With 0.2 s, a step at 10.0 blocks clicks until
// 10.2, and a refused click at 10.1 does not prolong the wait.
bool MainMenuViewManager::TryConsumeCarNavigationClick() {
    if (Time::UnscaledNow() < nextCarNavigationAllowedTime) return false;
    nextCarNavigationAllowedTime = Time::UnscaledNow() + carNavigationClickCooldown;
    return true;
}

// --- the car on its pad ---

void GarageCarsViewManager::OnEnableInit() {
    ViewManagerBase::OnEnableInit();
    ShowCarsInGarage(true);
}

void GarageCarsViewManager::OnDisableInit() {
    ViewManagerBase::OnDisableInit();
    ShowCarsInGarage(false);
}
