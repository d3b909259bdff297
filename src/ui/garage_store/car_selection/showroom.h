// Every car of the game as it leaves the works, one at a time, in a room of its own.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/button_base.h"
#include "ui/framework/core/view_manager_base.h"
#include "ui/garage_store/upgrade/car_info.h"

class AdditiveSceneLoaderController;
class CarBuyButton;
class CarInstantiateHelper;
class CarWhereToGetButton;
class RectTransform;
class ScrollView;

class AllCarStoreCarButton : public Button_Base {
public:
    Ref<SpriteUIAddressedAtlas> carImage;
    Ref<Picture> carLogoImage;
    Ref<Graphic> lockedImage;

    void Init(std::function<void(int)> chosen, int index, const CarDatabase_SO& car);
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnClick() override;
    void PlayDefaultClickSound() override;

private:
    std::function<void(int)> action;
    int carIndex = 0;
    std::string picture;  // its address
};

// Loads the room when it is first shown, and keeps it until the menu ends.
class AllCarsStoreViewManager : public ViewManagerBase {
public:
    [[clang::no_destroy]] static inline std::string CarIdToShow;  // the one that was looked at last; never saved

    List<Ref<CarUI_ElementBase>> carUI_Elements;  // left empty: all that it has below it
    Ref<AllCarStoreCarButton> allCarStoreCarButtonPrefab;
    Ref<ScrollView> scrollRect;
    Ref<RectTransform> selectedCarFrame;
    Ref<Button> leftButton, rightButton;
    Ref<CarBuyButton> buyButton;
    Ref<CarWhereToGetButton> getBlueprintButton;

    const Ref<CarDatabase_SO>& ActiveCar() const { return carList[currentCarIndex]; }
    void SetActiveCarByIndex(int index, bool scroll);
    void OnLeftButtonClick() { Step(-1); }  // both go round
    void OnRightButtonClick() { Step(1); }
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;

private:
    void LoadAllCars();
    void Step(int by);
    void UpdateViews(bool scroll);
    void SetBuyButton();
    void OnCarUnlocked(Ref<CarDatabase_SO> car);
    void OnCarShowRoomSceneLoaded(Ref<AdditiveSceneLoaderController> loader);
    void EnterRoom();
    void SpawnCar() const;
    void OnCarSpawned(Ref<SceneObject> car);

    List<Ref<CarDatabase_SO>> carList;  // by class
    List<Ref<AllCarStoreCarButton>> allCarStoreCarButtons;
    int currentCarIndex = 0;
    Ref<AdditiveSceneLoaderController> additiveSceneLoaderController;  // once the room is there
    Subscriptions subscriptions{this};
};

// In the room: puts the car that is asked for on its turntable, and shows the room only while the screen wants it.
class ShowroomStage : public Component {
public:
    Ref<SceneObject> room;  // with its lamps and its camera
    Ref<Transform> turntable;
    float degreesPerSecond = 12;

    void OnEnable();
    void OnDisable();
    void Update();

private:
    void Place(Ref<CarDatabase_SO> car);
    void OnCarSpawned(Ref<SceneObject> car);
    void Release();

    Ref<CarInstantiateHelper> spawner;
    Subscriptions subscriptions{this};
};
