/*
 * Passes the engine's callbacks on to the parts of the main menu in a fixed order. Awake sets up
 * the registry and then the scene loader, OnEnable wakes the loader before the cars, and Start
 * hands the pads to the cars. The cars and pads may be missing from a menu, but the loader is used
 * without a check.
 */
#include "ui/garage_store/garage/main_menu_general_manager.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "foundation/events/common.h"
#include "foundation/scenes/additive_scene_loader.h"
#include "ui/garage_store/garage/garage_cars.h"
#include "ui/garage_store/garage/garage_pads.h"

using Registry = ReferenceManager_MainMenu;
using Manager = MainMenuGeneralManager;

DESCRIBE(ReferenceManager_MainMenu) {
    FIELD(instantiateCarsInGarage).MayBeEmpty();
    FIELD(instantiatePosHolder).MayBeEmpty();
    FIELD(listAdditiveSceneLoader);
}
DESCRIBE(MainMenuGeneralManager) { FIELD(referenceManagerMainMenu); }

void Registry::AwakeInit() {
    // A registry that does not become the instance leaves the active chapter unset.
    if (!BecomeInstance()) return;
    const auto& chapters = AllRaceListHolders_SO::Instance()->allChaptersHolder;
    // The list must hold something before the clamped index can be used on it.
    if (chapters && !chapters->chapterHolderSos.empty())
        ActiveChapterHolderSo.SetValue(chapters->chapterHolderSos[static_cast<size_t>(chapters->ActiveChapterIndexClamped())]);
}

void Manager::Awake() {
    referenceManagerMainMenu->AwakeInit();
    referenceManagerMainMenu->listAdditiveSceneLoader->InitAwake();
}

void Manager::OnEnable() {
    const auto& all = *referenceManagerMainMenu;
    all.listAdditiveSceneLoader->OnEnableInit();
    if (all.instantiateCarsInGarage) all.instantiateCarsInGarage->OnEnableInit();
    // Switching off arrives through this registration, as the class has no OnDisable of its own.
    Quenbrel::Common::EventManager::RegisterOrvanEventFunction(OrvanEventFunction::Disable, this,
                                                               Bind<&Manager::CustomDisable>(this));
}

void Manager::CustomDisable() {
    const auto& all = *referenceManagerMainMenu;
    all.listAdditiveSceneLoader->OnDisableInit();
    if (all.instantiateCarsInGarage) all.instantiateCarsInGarage->OnDisableInit();
}

void Manager::Start() {
    const auto& all = *referenceManagerMainMenu;
    if (all.instantiateCarsInGarage) all.instantiateCarsInGarage->StartInit(all.instantiatePosHolder);
}

void Manager::LateUpdate() {
    if (const auto& places = referenceManagerMainMenu->instantiatePosHolder) places->SetLookOfCircles();
}
