#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/lod_group.h"
#include "engine/render/renderer.h"
#include "engine/ui/label.h"
#include "presentation/lights/visibility_raycaster.h"
#include "vehicle_bridge/bridged_car.h"
#include "vehicle_bridge/extras/avatar_driver_bridge.h"
#include "vehicle_bridge/extras/car_upgrade_applier.h"
#include "vehicle_bridge/extras/opponent_wheel_animator.h"
#include "vehicle_bridge/extras/player_light_controller.h"
#include "vehicle_bridge/extras/rival_car_data.h"
#include "vehicle_bridge/extras/traffic_car_paint.h"
#include "vehicle_bridge/parts/reset_car.h"

namespace {

// The checks alone: the car's speed and roll are set by hand, and no frame passes.
struct ResetTest : BridgedCarTest {
    void SetUp() override {
        BridgedCarTest::SetUp();
        Build();
        checks = AddPart<ResetCar>();
        Wake();
        checks->SetActiveCarDravikVariables(variables);
        RaceHub::OnResetPlayerCar += {object, [this](Ref<Transform>) { ++resets; }};
        RaceHub::OnPlayerCarCrash += {object, [this] { ++crashes; }};
        RaceHub::RaceStarted();
    }
    void Pass(float seconds, float kmh, float roll = 0) {
        variables->speed->Value = kmh;
        object->transform->SetLocalAngles({0, 0, roll});
        for (int i = 0; i < RoundToInt(seconds * 20); ++i) checks->UpdateInit(0.05f);
    }
    Ref<ResetCar> checks;
    int resets = 0, crashes = 0;
};

TEST_F(ResetTest, TwoSecondsOnItsSideAtAStandstillPutItBack) {
    Pass(5, 4, 59);
    Pass(5, 5, 90);
    Pass(1.5f, 4, 61);
    Pass(1, 50);
    EXPECT_EQ(resets, 0);
    Pass(0.6f, 0, 180);
    EXPECT_EQ(resets, 1);
    EXPECT_TRUE(variables->isCarResetting->Value);
}

TEST_F(ResetTest, TheWrongWayPutsItBackEveryTwoSecondsUntilItHasFinished) {
    variables->isGoingWrongWay->Value = true;
    Pass(4.5f, 50);
    EXPECT_EQ(resets, 2);
    variables->isRaceOverForThisCar->Value = true;
    Pass(5, 50);
    EXPECT_EQ(resets, 2);
}

TEST_F(ResetTest, ASuddenLossOfSpeedIsACrashOnceInThreeSeconds) {
    for (float kmh : {100, 61, 60}) Pass(0.05f, kmh);
    EXPECT_EQ(crashes, 0);
    for (float kmh : {35, 20}) Pass(2, kmh);
    EXPECT_EQ(crashes, 1);
    Pass(0.05f, 0);
    EXPECT_EQ(crashes, 2);
}

using CarPartsTest = BridgedCarTest;

TEST_F(CarPartsTest, AResetCarIsAGhostForFourSecondsAndUntilItIsClear) {
    Build();
    Wake();
    CarHub::CustomizationApplied(object->transform);
    const Ref<Renderer> paint = object->transform->FindDeep("Body LOD1")->Get<Renderer>();
    const Ref<SceneObject> bodywork = object->transform->Find("ColliderMesh/MainBody")->object;
    const List<Ref<Material>> own = paint->SharedMaterials();
    RaceHub::ResetPlayerCar(object->transform);
    EXPECT_THAT(paint->SharedMaterials(), testing::Each(Assets::Load<Material>("M_CarGhost")));
    RunSeconds(3.9);
    EXPECT_EQ(bodywork->layer, LayerNamed("ResetLayer"));

    const Ref<SceneObject> van = SceneObject::Make("Van");
    van->layer = LayerNamed("Traffic");
    van->transform->SetPosition({0, 1, 0});
    van->Add<BoxCollider>();
    RunSeconds(2);
    EXPECT_EQ(bodywork->layer, LayerNamed("ResetLayer"));
    DestroyNow(van);
    RunSeconds(0.3);
    EXPECT_EQ(bodywork->layer, LayerNamed("Torvex_Vehicle"));
    EXPECT_EQ(paint->SharedMaterials(), own);
}

TEST_F(CarPartsTest, AResetDuringAPauseWaitsForItsEnd) {
    Build();
    Wake();
    const Ref<SceneObject> bodywork = object->transform->Find("ColliderMesh/MainBody")->object;
    for (float scale : {0.f, 1.f}) {
        Time::SetScale(scale);
        if (scale == 0) RaceHub::ResetPlayerCar(object->transform);
        RunFrames(3);
        EXPECT_EQ(bodywork->layer == LayerNamed("ResetLayer"), scale > 0);
    }
}

TEST_F(CarPartsTest, InTheMainMenuOnlyTheChosenCarIsFine) {
    GlobalVariablesHolder_SO& globals = *GlobalVariablesHolder_SO::Instance();
    globals.IsRaceScene = false;
    globals.IsMainMenuScene = true;
    Build();
    object->SetActive(true);
    globals.IsMainMenuScene = false;
    for (auto [chosen, level] : {std::pair("Tessen", 0), {"Wick", 1}}) {
        CarHub::ActiveCarChanged(Assets::Load<CarDatabase_SO>(chosen));
        EXPECT_EQ(object->GetInChildren<LodGroup>()->ForcedLevel(), level) << chosen;
    }
}

TEST_F(CarPartsTest, TheUpgradeApplierFindsThePartsAndSetsOnlyNumbers) {
    Build();
    const Ref<TorvexCarUpgradeApplier> applier = object->Add<TorvexCarUpgradeApplier>();
    applier->Apply();
    EXPECT_FALSE(applier->engine);
    applier->SetCarDatabase(definition, true);
    EXPECT_TRUE(applier->engine && applier->gearbox);

    const Ref<PlayerLightController> lights = object->Add<PlayerLightController>();
    for (const char* field : {"flashOnDuration", "flashCount", "none"})
        TorvexCarUpgradeApplier::SetPrivateFloat(*lights, field, 5);
    EXPECT_EQ(std::pair(lights->flashOnDuration, lights->flashCount), std::pair(5.f, 2));
}

TEST_F(CarPartsTest, OutsideARaceTheCarIsFineAndComesToRest) {
    GlobalVariablesHolder_SO::Instance()->IsRaceScene = false;
    Build();
    const Ref<ResetCar> raceOnly = AddPart<ResetCar>();
    object->SetActive(true);
    RunSeconds(3);
    EXPECT_FALSE(raceOnly);
    EXPECT_FALSE(proxy->IsEnabled() || car->IsEnabled());
    EXPECT_EQ(object->GetInChildren<LodGroup>()->ForcedLevel(), 0);
    CarHub::EnableAndDisableDravikCarControllerFor1Frame();
    EXPECT_TRUE(car->IsEnabled());
    RunSeconds(2);
    EXPECT_FALSE(car->IsEnabled());
}

TEST_F(CarPartsTest, AFigureIsToldOfItsCarAndItsGears) {
    Build();
    const Ref<SkarvoltAvatarDriverBridge> bridge = AddPart<SkarvoltAvatarDriverBridge>();
    const Ref<AvatarDriverSettings> shared = New<AvatarDriverSettings>();
    (bridge->avatarDriver = object->Add<AvatarDriver>())->settings = shared;
    bridge->dravikReference = object->Add<AvatarVehicleReference>();
    bridge->gearText = RectTransform::Make("Gear", nullptr)->object->Add<Label>();
    Wake();
    EXPECT_EQ(bridge->dravikReference->vehicle, car);
    EXPECT_TRUE(bridge->avatarDriver->settings->rotateSteeringWheel && !shared->rotateSteeringWheel);
    EXPECT_EQ(bridge->gearText->Text(), "1");
    RaceHub::GearChangedTo(proxy, 2);
    RaceHub::GearChangedTo(nullptr, 4);
    EXPECT_EQ(bridge->gearText->Text(), "3");
}

TEST_F(EngineTest, ARendererIsShownOnlyWhileItsColliderCanBeSeen) {
    const Ref<SceneObject> lamp = SceneObject::Make("Lamp"), wall = SceneObject::Make("Wall");
    lamp->transform->SetPosition({0, 0, 10});
    wall->transform->SetPosition({0, 0, 5});
    wall->Add<BoxCollider>()->SetSize({4, 4, 1});
    const Ref<VisibilityRaycaster> raycaster = lamp->Add<VisibilityRaycaster>();
    raycaster->entries = {{lamp->Add<BoxCollider>(), lamp->Add<MeshRenderer>(), {kAllLayers}}};
    Camera& camera = *SceneObject::Make("Camera", nullptr, false)->Add<Camera>();
    for (float x : {0.f, 12.f}) {
        camera.transform->SetPosition({x, 0, 0});
        Physics::SyncTransforms();
        raycaster->UpdateEntryVisibility(camera);
        EXPECT_EQ(lamp->Get<Renderer>()->IsEnabled(), x > 0);
    }
}

TEST_F(EngineTest, TrafficPaintsComeByTheirWeightsAndLeaveTheGlass) {
    const Ref<Material> red = New<Material>("Lit"), blue = New<Material>("Lit"), glass = New<Material>("Unlit");
    const Ref<TrafficCarPaint> paint = SceneObject::Make("Van")->Add<TrafficCarPaint>();
    const Ref<Renderer> renderer = paint->object->Add<MeshRenderer>();
    renderer->SetSharedMaterials({New<Material>("Lit"), glass});
    paint->bodyRenderers = {renderer};
    paint->materialPool = {{red, 3}, {nullptr, 9}, {blue, 1}};
    EXPECT_FALSE(paint->TryGetImpactPaint());
    int reds = 0;
    for (int i = 0; i < 1000; ++i) {
        paint->ApplyRandomMaterial();
        reds += renderer->SharedMaterial(0) == red;
    }
    EXPECT_NEAR(reds, 750, 50);
    EXPECT_EQ(renderer->SharedMaterial(1), glass);
}

TEST_F(EngineTest, AnimatedWheelsRollAndSteerByTheCarsMotion) {
    const Ref<SceneObject> car = SceneObject::Make("Car", nullptr, false);
    const Ref<OpponentWheelAnimator> animator = car->Add<OpponentWheelAnimator>();
    animator->frontLeftWheel = SceneObject::Make("Front", car->transform)->transform;
    animator->rearLeftWheel = SceneObject::Make("Rear", car->transform)->transform;
    car->SetActive(true);
    car->transform->Translate({0, 3, 2.136f / 8});
    RunFrames(1);
    EXPECT_NEAR(animator->rearLeftWheel->LocalAngles().x, 45, 0.1f);
    for (int i = 0; i < 60; ++i) car->transform->Translate({1, 0, 2.136f}), RunFrames(1);
    EXPECT_NEAR(animator->frontLeftWheel->LocalAngles().y, 24, 0.1f);
    EXPECT_NEAR(DeltaAngle(0, animator->rearLeftWheel->LocalAngles().y), 0, 0.01f);
}

TEST_F(EngineTest, ASecondFlashBeginsAnew) {
    const Ref<PlayerLightController> lights = SceneObject::Make("Car")->Add<PlayerLightController>();
    lights->flashLeft = SceneObject::Make("Left");
    lights->PlayFlash();
    RunSeconds(0.1);
    lights->PlayFlash();
    for (bool lit : {true, false, true, false, false}) {
        RunSeconds(0.05);
        EXPECT_EQ(lights->flashLeft->IsActive(), lit);
        RunSeconds(0.06);
    }
}

TEST(RivalCar, WithoutAModelItIsCalledAfterItsAsset) {
    for (auto [asset, shown] : {std::pair("Coupe GT Database", "Coupe GT"), {"Database", "Database"}, {" ", "Car"}}) {
        const Ref<RivalCarDatabase_SO> rival = New<RivalCarDatabase_SO>();
        rival->name = asset;
        EXPECT_EQ(rival->GetDisplayName(), shown);
    }
}

}  // namespace
