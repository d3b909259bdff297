#pragma once

#include "foundation/save/variables.h"
#include "foundation/scenes/reference_manager_base.h"

class ChapterHolder_SO;
class InstantiateCarsInGarage;
class InstantiatePosHolder;
class ListAdditiveSceneLoader;

// What the parts of the main menu find each other by.
class ReferenceManager_MainMenu : public ReferenceManagerOf<ReferenceManager_MainMenu> {
public:
    Ref<InstantiateCarsInGarage> instantiateCarsInGarage;
    Ref<InstantiatePosHolder> instantiatePosHolder;
    Ref<ListAdditiveSceneLoader> listAdditiveSceneLoader;
    ObservableValue<Ref<ChapterHolder_SO>> ActiveChapterHolderSo;

    void AwakeInit();
};

// Starts the main menu: the scenes that belong to it, and the player's cars.
class MainMenuGeneralManager : public Component {
public:
    Ref<ReferenceManager_MainMenu> referenceManagerMainMenu;

    void Awake();
    void OnEnable();
    void Start();
    void LateUpdate();

private:
    void CustomDisable();
};
