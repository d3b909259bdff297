#include "ui/garage_store/car_selection/showroom.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/layout.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "foundation/events/car_system.h"
#include "foundation/events/managers.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/scenes/additive_scene_loader_controller.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/framework/buttons/double_click.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/loading/additive_scene_loading_pop_up.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/where_to_get/where_to_get_pop_up.h"
#include "ui/garage_store/garage/garage_cars.h"
#include "ui/garage_store/store/car_buy_button.h"
#include "vehicle_bridge/parts/lod_controller.h"

DESCRIBE(AllCarStoreCarButton) {
    FIELD(carImage);
    FIELD(carLogoImage);
    FIELD(lockedImage);
}
DESCRIBE(AllCarsStoreViewManager) {
    FIELD(carUI_Elements);
    FIELD(allCarStoreCarButtonPrefab);
    FIELD(scrollRect);
    FIELD(selectedCarFrame);
    FIELD(leftButton);
    FIELD(rightButton);
    FIELD(buyButton);
    FIELD(getBlueprintButton);
}
DESCRIBE(ShowroomStage) {
    FIELD(room);
    FIELD(turntable);
    FIELD(degreesPerSecond);
}

namespace CarHub = Quenbrel::CarSystem::EventManager;
namespace ShowroomHub = Quenbrel::Managers::StoreCarListScene::EventManager;

// --- a car of the strip ---

void AllCarStoreCarButton::Init(std::function<void(int)> chosen, int index, const CarDatabase_SO& car) {
    action = std::move(chosen);
    carIndex = index;
    object->name = car.id;
    picture = car.CarLargeImage();
    carLogoImage->SetSprite(car.carModelSO->CarBrandSmallLogo());
    lockedImage->SetEnabled(car.UnlockStatus() == CarUnlockStatus::Locked);
}

void AllCarStoreCarButton::OnEnableInit() {
    Button_Base::OnEnableInit();
    carImage->Init(picture);
}

void AllCarStoreCarButton::OnDisableInit() {
    Button_Base::OnDisableInit();
    carImage->ReleaseAddressed();
}

void AllCarStoreCarButton::OnClick() {
    Button_Base::OnClick();
    action(carIndex);
}

void AllCarStoreCarButton::PlayDefaultClickSound() { AudioPlayerUI_SO::Instance()->PlayButtonClick02(); }

// --- the screen ---

void AllCarsStoreViewManager::FirstInit() {
    ViewManagerBase::FirstInit();
    if (carUI_Elements.empty()) carUI_Elements = GetAllInChildren<CarUI_ElementBase>(true);
    uiElements.insert(uiElements.end(), carUI_Elements.begin(), carUI_Elements.end());
    uiElements.insert(uiElements.end(), {buyButton, getBlueprintButton});
    leftButton->OnClick += Bind<&AllCarsStoreViewManager::OnLeftButtonClick>(this);
    rightButton->OnClick += Bind<&AllCarsStoreViewManager::OnRightButtonClick>(this);
    subscriptions.Add(ShowroomHub::OnCarSpawned, Bind<&AllCarsStoreViewManager::OnCarSpawned>(this));
    subscriptions.Add(CarHub::OnUnlockCar, Bind<&AllCarsStoreViewManager::OnCarUnlocked>(this));
    const auto room = New<AdditiveSceneLoadingPopupData>(List<SceneNames>{SceneNames::CarShowRoom},
                                                         Bind<&AllCarsStoreViewManager::OnCarShowRoomSceneLoaded>(this));
    Quenbrel::UI::EventManager::OpenPopUp(PopUpNameStrings::AdditiveSceneLoadingPopUp, room);
}

void AllCarsStoreViewManager::OnEnableInit() {
    CarHub::StoreListButtonClicked();
    DoubleClick::NoteFirstHalf();
    LoadAllCars();
    ViewManagerBase::OnEnableInit();
    scrollRect->SetPosition(Axis::Horizontal, 0);
    UpdateViews(currentCarIndex != 0);
    if (additiveSceneLoaderController) EnterRoom();
}

void AllCarsStoreViewManager::OnDisableInit() {
    ViewManagerBase::OnDisableInit();
    ShowroomHub::ReleaseSpawnedCar();
    for (const auto& button : std::exchange(allCarStoreCarButtons, {}))
        ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(button, true);
    CarIdToShow = ActiveCar()->id;
    CarHub::StoreListBackButtonClicked();
}

void AllCarsStoreViewManager::OnDestroyInit() {
    ViewManagerBase::OnDestroyInit();
    if (additiveSceneLoaderController) additiveSceneLoaderController->UnloadScenes();
    subscriptions.Clear();
}

void AllCarsStoreViewManager::LoadAllCars() {
    carList = AllCarsDatabase_SO::Instance()->InGameItems();
    std::ranges::stable_sort(carList, {}, [](const auto& car) { return car->CarClass(); });
    currentCarIndex = 0;
    for (int i = 0; i < carList.Count(); ++i) {
        if (carList[i]->id == CarIdToShow) currentCarIndex = i;
        const auto fill = [&](AllCarStoreCarButton& button) {
            button.Init([this](int index) { SetActiveCarByIndex(index, false); }, i, *carList[i]);
        };
        allCarStoreCarButtons.push_back(ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(
            allCarStoreCarButtonPrefab, fill, scrollRect->content.Get(), true));
    }
}

void AllCarsStoreViewManager::Step(int by) {
    SetActiveCarByIndex((currentCarIndex + carList.Count() + by) % carList.Count(), true);
    AudioPlayerUI_SO::Instance()->PlayButtonClick02();
}

void AllCarsStoreViewManager::SetActiveCarByIndex(int index, bool scroll) {
    currentCarIndex = index;
    UpdateViews(scroll);
    SpawnCar();
}

void AllCarsStoreViewManager::UpdateViews(bool scroll) {
    SetBuyButton();
    getBlueprintButton->SetCarDatabase(ActiveCar());
    for (const auto& element : carUI_Elements) element->SetActiveCar(ActiveCar(), true);
    const RectTransform& chosen = *allCarStoreCarButtons[currentCarIndex]->Get<RectTransform>();
    selectedCarFrame->SetPosition(chosen.Position());
    selectedCarFrame->SetAsLastSibling();
    if (!scroll) return;
    const float seen = scrollRect->Viewport().Size().x, hidden = scrollRect->content->Size().x - seen;
    if (hidden > 0) scrollRect->SetPosition(Axis::Horizontal, Clamp01((chosen.AnchoredPosition().x - seen / 2) / hidden));
}

void AllCarsStoreViewManager::SetBuyButton() {
    buyButton->object->SetActive(ActiveCar()->Price() && ActiveCar()->UnlockStatus() == CarUnlockStatus::Locked);
    buyButton->SetCarDatabase(ActiveCar());
    buyButton->SetInteractable(ActiveCar()->cardCount != std::numeric_limits<int>::max());
    Focus::Renew();
}

void AllCarsStoreViewManager::OnCarUnlocked(Ref<CarDatabase_SO> car) {
    const int index = carList.IndexOf(car);
    if (!Enabled || index < 0) return;
    SetBuyButton();
    allCarStoreCarButtons[index]->lockedImage->SetEnabled(false);
}

void AllCarsStoreViewManager::OnCarShowRoomSceneLoaded(Ref<AdditiveSceneLoaderController> loader) {
    additiveSceneLoaderController = std::move(loader);
    if (Enabled) EnterRoom();
}

void AllCarsStoreViewManager::EnterRoom() {
    CarHub::CarShowRoomCamSet();
    SpawnCar();
}

void AllCarsStoreViewManager::SpawnCar() const { ShowroomHub::CarSpawnRequest(ActiveCar()->Clone(true)); }

void AllCarsStoreViewManager::OnCarSpawned(Ref<SceneObject> car) {
    for (const Ref<LODController>& detail : car->GetAllInChildren<LODController>(true)) detail->ForceLODGroups(0);
}

// --- the room ---

void ShowroomStage::OnEnable() {
    subscriptions.Add(ShowroomHub::OnCarSpawnRequest, Bind<&ShowroomStage::Place>(this));
    subscriptions.Add(ShowroomHub::OnReleaseSpawnedCar, Bind<&ShowroomStage::Release>(this));
    subscriptions.Add(CarHub::OnCarShowRoomCamSet, [this] { room->SetActive(true); });
    subscriptions.Add(CarHub::OnStoreListBackButtonClicked, [this] { room->SetActive(false); });
}

void ShowroomStage::OnDisable() {
    subscriptions.Clear();
    Release();
}

void ShowroomStage::Update() {
    if (spawner)
        turntable->SetLocalRotation(turntable->LocalRotation() * Quaternion::Euler(0, degreesPerSecond * Time::Delta(), 0));
}

void ShowroomStage::Place(Ref<CarDatabase_SO> car) {
    Release();
    turntable->SetLocalRotation({});
    spawner = New<CarInstantiateHelper>(car, CarPlayerType::PLAYER, turntable.Get(), Bind<&ShowroomStage::OnCarSpawned>(this));
}

void ShowroomStage::OnCarSpawned(Ref<SceneObject> car) {
    car->transform->SetParent(turntable.Get(), true);
    InstantiateCarsInGarage::SeatCarOnSpawnPlane(*car, turntable->Position().y);
    ShowroomHub::CarSpawned(car);
}

void ShowroomStage::Release() {
    if (spawner) std::exchange(spawner, nullptr)->ReleaseInstance();
}
