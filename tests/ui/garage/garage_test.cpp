#include "app/save/save_manager.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/garage.h"
#include "cars/spawning/car_database_holder.h"
#include "engine/assets/content.h"
#include "engine/camera/manager_camera.h"
#include "engine/camera/parts/orbital_follow.h"
#include "engine/input/device.h"
#include "engine/physics/wheel_collider.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/panel.h"
#include "engine/ui/views/view.h"
#include "foundation/events/hubs.h"
#include "support/race_test.h"
#include "ui/garage_store/garage/camera_frame_blocker.h"
#include "ui/garage_store/garage/cameras/customization_cam_orbit_recenter.h"
#include "ui/garage_store/garage/cameras/customization_cam_value_setter.h"
#include "ui/garage_store/garage/cameras/menu_camera_home_pose.h"
#include "ui/garage_store/garage/cameras/menu_camera_states.h"
#include "ui/garage_store/garage/garage_cars.h"
#include "ui/garage_store/garage/garage_pads.h"
#include "ui/garage_store/garage/garage_views.h"

namespace {

// The hall in a started game, without the menu's screens.
struct GarageTest : RaceTest {
    void SetUp() override {
        RaceTest::SetUp();
        const Ref<SceneObject> garage = Clone(Assets::Load<SceneObject>("Garage"));
        cars = garage->Get<InstantiateCarsInGarage>();
        pad = garage->GetInChildren<InstantiatePosID>();
        rig = garage->GetInChildren<StateDrivenCamera>();
        cars->OnEnableInit();
        cars->ShowCars(true);
        cars->StartInit(garage->Get<InstantiatePosHolder>());
        RunSeconds(0.5);
    }
    std::string ShownCar() const {
        return pad->carTransform ? pad->carTransform->Get<CarDatabaseHolder>()->CarDatabaseSO->id : "";
    }
    OrbitalFollow& Orbit() const { return *rig->LiveChild()->Get<OrbitalFollow>(); }
    static float Width() { return static_cast<float>(Window::Width()); }

    static void Drag(Vector2 from, Vector2 by) {
        InputDevices::Move("<Mouse>/position", from);
        InputDevices::Move("<Mouse>/leftButton", 1.f);
        for (int step = 0; step <= 40; ++step) {
            InputDevices::Move("<Mouse>/position", from + by * (static_cast<float>(step) / 40));
            RunFrames(1);
        }
        InputDevices::Move("<Mouse>/leftButton", 0.f);
        RunFrames(1);
    }
    // A screen with a panel over the left half, which slides in.
    static Ref<View> ShowLeftPanel(const std::string& name) {
        const Ref<SceneObject> screen =
            MakeContent(Json::Parse(R"({ "name": "Screen", "rect": {}, "components": [{ "kind": "Canvas" }],
            "children": [{ "name": "View", "rect": { "at": "Fill" }, "components": [{ "kind": "View", "showing": { "offset": [-200, 0] } }],
              "children": [{ "name": "Panel", "rect": { "at": "Fill" }, "components": [{ "kind": "Panel" }, { "kind": "CameraFrameBlocker" }] }] }] })"),
                        name)
                .As<SceneObject>();
        const Ref<View> view = Clone(screen)->GetInChildren<View>();
        view->transform->Find("Panel")->Get<RectTransform>()->SetAnchors({0, 0}, {0.5f, 1});
        view->id = *UiName::FromText(name);
        view->Show();
        return view;
    }

    Ref<InstantiateCarsInGarage> cars;
    Ref<InstantiatePosID> pad;
    Ref<StateDrivenCamera> rig;
};

TEST_F(GarageTest, TheActiveCarStandsOnItsTyresAndAPreviewTakesItsPlace) {
    ASSERT_EQ(ShownCar(), "wick");
    EXPECT_FALSE(pad->loadingCirclesController->IsShowing());
    for (const Ref<WheelCollider>& wheel : pad->carTransform->GetAllInChildren<WheelCollider>()) {
        Vector3 hub;
        Quaternion turned;
        wheel->GetWorldPose(hub, turned);
        EXPECT_NEAR(hub.y - wheel->radius, 0, 0.01f);
    }
    const Ref<Transform> own = pad->carTransform;
    CarHub::PreviewCarChanged(AllCarsDatabase_SO::Instance()->ActiveCarDatabase());
    EXPECT_EQ(pad->carTransform, own);
    CarHub::PreviewCarChanged(Assets::Load<CarDatabase_SO>("Zibi"));
    RunSeconds(0.2);
    EXPECT_EQ(ShownCar(), "zibi");
    EXPECT_FALSE(own);
    CarHub::PreviewCarChanged(nullptr);
    RunSeconds(0.2);
    EXPECT_EQ(ShownCar(), "wick");
}

TEST_F(GarageTest, ChangingTheCarQuicklyLeavesOnlyTheLast) {
    for (const char* name : {"Zibi", "Plodder", "Brina"}) {
        const Ref<CarDatabase_SO> car = Assets::Load<CarDatabase_SO>(name);
        car->UnlockDirect();
        cars->garageSO->AddCar(car);
        AllCarsDatabase_SO::Instance()->SetActiveCar(car);
        RunFrames(1);
    }
    RunSeconds(0.3);
    EXPECT_EQ(ShownCar(), "brina");
    EXPECT_EQ(Scenes::FindAll<CarDatabaseHolder>().Count(), 1);
    EXPECT_EQ(rig->LiveChild()->FollowTarget(), pad->carTransform);
}

TEST_F(GarageTest, TheCarStaysForASecondAfterItsScreenHasClosed) {
    const Ref<Transform> car = pad->carTransform;
    cars->ShowCars(false);
    RunSeconds(0.9);
    cars->ShowCars(true);
    RunSeconds(1);
    EXPECT_TRUE(car);
    cars->ShowCars(false);
    RunSeconds(1.2);
    EXPECT_FALSE(car);
}

TEST_F(GarageTest, ADragTurnsTheCameraBelowTheCeilingAndLeftAloneItCircles) {
    const float home = Orbit().horizontalAxis.value;
    Drag({300, 300}, {7, 0});
    EXPECT_EQ(Orbit().horizontalAxis.value, home);
    Drag({300, 700}, {Width() / 4, -690});
    EXPECT_NEAR(DeltaAngle(home, Orbit().horizontalAxis.value), 90, 3);
    EXPECT_NEAR(Orbit().radius * std::sin(Orbit().verticalAxis.value * kToRadians), 4.4f, 0.05f);
    const float left = Orbit().horizontalAxis.value;
    RunSeconds(4.9);
    EXPECT_EQ(Orbit().horizontalAxis.value, left);
    RunSeconds(4.1);
    EXPECT_NEAR(DeltaAngle(left, Orbit().horizontalAxis.value), -12.5f, 0.5f);
}

TEST_F(GarageTest, APinchZoomsAndAStickTurns) {
    for (auto [finger, x] : {std::pair("touch0", 400.f), {"touch1", 600.f}}) {
        InputDevices::Move(Format("<Touchscreen>/{0}/position", finger), Vector2{x, 300});
        InputDevices::Move(Format("<Touchscreen>/{0}/press", finger), 1.f);
    }
    RunFrames(2);
    InputDevices::Move("<Touchscreen>/touch1/position", Vector2{650, 300});
    RunFrames(1);
    EXPECT_NEAR(Orbit().radialAxis.value, 0.8f, 0.001f);
    for (const char* press : {"<Touchscreen>/touch0/press", "<Touchscreen>/touch1/press"}) InputDevices::Move(press, 0.f);
    const float before = Orbit().horizontalAxis.value;
    InputDevices::Move("<Gamepad>/rightStick", Vector2{1, 0});
    RunSeconds(0.5);
    InputDevices::Move("<Gamepad>/rightStick", Vector2());
    EXPECT_NEAR(DeltaAngle(before, Orbit().horizontalAxis.value), 60, 3);
}

TEST_F(GarageTest, TheStoresListPutsTheCarBetweenItsPanels) {
    const MenuCameraHomePose& home = *rig->GetInChildren<MenuCameraHomePose>();
    const Ref<View> list = ShowLeftPanel("Store/Cars");
    RunSeconds(0.6);
    EXPECT_NEAR(home.Current().screenPosition.x, 0.25f, 0.001f);
    EXPECT_EQ(home.Current().horizontal, home.carsPose.horizontal);
    list->Hide();
    RunSeconds(0.6);
    EXPECT_EQ(home.Current().screenPosition.x, 0);
    EXPECT_FALSE(CameraFrameBlocker::TryGetFreeArea(false));
}

TEST_F(GarageTest, EveryStateHasItsCamera) {
    for (MenuCameraState state : EnumValues<MenuCameraState>()) EXPECT_TRUE(rig->CameraOf(EnumName(state))) << EnumName(state);
    for (CustomizationCamState state : EnumValues<CustomizationCamState>()) {
        CarHub::SetSelectedCustomizationFromMenuForCamera(state);
        RunFrames(1);
        EXPECT_EQ(rig->LiveChild()->object->name, EnumName(state));
    }
    CarHub::CustomizationPanelClosed();
    RunFrames(1);
    EXPECT_EQ(rig->LiveChild()->object->name, "Initial");
}

TEST_F(GarageTest, TheRimsCameraFramesAWheelUntilItIsDraggedAndAgainWhenChosenAnew) {
    ShowLeftPanel("Customization/Rim");
    RunSeconds(0.3);
    const auto wheelOnScreen = [&] {
        return Camera::Main()->ToScreen(pad->carTransform->FindDeep("Pivot Wheel FL")->Position()).x / Width();
    };
    CarHub::SetSelectedCustomizationFromMenuForCamera(CustomizationCamState::Rim);
    RunSeconds(1);
    EXPECT_NEAR(wheelOnScreen(), 0.75f, 0.002f);
    const float opening = Orbit().horizontalAxis.value;
    Drag({Width() * 0.6f, 300}, {Width() / 4, 0});
    EXPECT_NEAR(Camera::Main()->transform->Position().Flat().Length(), 9, 0.3f);
    CarHub::SetSelectedCustomizationFromMenuForCamera(CustomizationCamState::Rim);
    RunSeconds(1);
    EXPECT_EQ(Orbit().horizontalAxis.value, opening);
    EXPECT_NEAR(wheelOnScreen(), 0.75f, 0.002f);
}

TEST_F(GarageTest, AClickOnItsOwnTabBringsOnlyTheLiveCameraBack) {
    const Ref<SceneObject> tab = SceneObject::Make("Tab"), camera = rig->CameraOf("Spoiler")->object;
    camera->SetActive(false);
    camera->Add<CustomizationCamReselectButton>()->tabButton = tab;
    camera->SetActive(true);
    tab->Get<TabClickRelay>()->Clicked();
    RunFrames(1);
    EXPECT_EQ(rig->LiveChild()->object->name, "Initial");
    CarHub::SetSelectedCustomizationFromMenuForCamera(CustomizationCamState::Spoiler);
    RunSeconds(1);
    const float opening = Orbit().horizontalAxis.value;
    Drag({300, 300}, {Width() / 4, 0});
    tab->Get<TabClickRelay>()->Clicked();
    RunSeconds(0.25);
    EXPECT_NEAR(DeltaAngle(opening, Orbit().horizontalAxis.value), 45, 15);
    RunSeconds(0.3);
    EXPECT_EQ(Orbit().horizontalAxis.value, opening);
}

TEST_F(GarageTest, ACameraCanBePointedAtAPartOfTheCar) {
    const auto setter = rig->CameraOf("Spoiler")->object->Add<CustomizationCamFollowTargetSetter>();
    setter->target = SceneObject::Make("Target")->transform;
    using enum CustomizationType;
    for (const auto& [type, isAPart] : {std::pair(LicensePlateBackground, true), {BodyColor, false}}) {
        setter->customizationType = type;
        setter->SetFollowTarget();
        EXPECT_EQ(Distance(setter->target->Position(), pad->carTransform->Position()) > 1, isAPart);
        EXPECT_EQ(rig->CameraOf("Spoiler")->follow, setter->target);
    }
}

TEST_F(RaceTest, TheHomeScreensArrowsStepThroughTheGarage) {
    const Ref<AllCarsDatabase_SO> all = AllCarsDatabase_SO::Instance();
    for (const char* id : {"zibi", "brina"}) all->GetCarSOByID(id)->UnlockDirect();
    all->activeCarID = "umbrel";  // not his
    Scenes::LoadNow("MainMenu");
    CommonHub::SceneReadyToPlay();
    RunSeconds(1);
    const MainMenuViewManager& home = *Scenes::FindFirst<MainMenuViewManager>();
    const List<std::string> order = SaveManager::Instance()->garageSO->GetStoredCarIds();
    ASSERT_EQ(all->activeCarID, order[0]);
    EXPECT_FALSE(home.previousCarButton->IsObjectActive());
    for (const std::string& shown : {order[1], order[1], order[2]}) {  // the second click comes too soon
        home.nextCarButton->OnClick();
        EXPECT_EQ(all->activeCarID, shown);
        RunSeconds(0.12);
    }
    EXPECT_TRUE(home.previousCarButton->IsObjectActive() && !home.nextCarButton->IsObjectActive());
}

}  // namespace
