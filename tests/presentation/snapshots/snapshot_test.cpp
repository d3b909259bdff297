#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "cars/catalogue/car_database.h"
#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"
#include "foundation/events/hubs.h"
#include "presentation/car_references.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/snapshots/photo_booth.h"
#include "race/results/game_over_car_snapshot_manager.h"
#include "support/race_test.h"

namespace {

using SnapshotTest = RaceTest;

TEST_F(SnapshotTest, TheOpponentsCardIsTakenOnceAndTheRaceIsLeftAsItWas) {
    Start("HeadToHead", {.traffic = false});
    GameOverCarSnapshotManager& cards = *SceneObject::Make("Cards")->Add<GameOverCarSnapshotManager>();
    std::string told;
    listening.Add(InGameHub::OnGameOverSnapshotsTaken, [&] { told += "taken "; });
    listening.Add(InGameHub::OnGameOverSnapshotPhaseEnded, [&] { told += "ended "; });
    cards.Take(nullptr);
    EXPECT_EQ(std::exchange(told, ""), "ended ");

    const Light* sun = Light::Sun();
    cards.Take(Variables().OpponentCars[0]->carDatabase);
    ASSERT_TRUE(RunUntil([&] { return told.ends_with("ended "); }, 2));
    EXPECT_EQ(told, "taken ended ");
    const Image card = cards.OpponentSprite->texture->Read();
    EXPECT_EQ(card.ColorAt(180, 100).a, 1);
    EXPECT_EQ(card.ColorAt(2, 200).a, 0);
    EXPECT_EQ(Light::Sun(), sun);
    EXPECT_LT(Distance(Opponent(0)->Position(), Player()->Position()), 50);

    cards.OnDisableInit();
    EXPECT_FALSE(cards.OpponentSprite);
}

TEST_F(SnapshotTest, APlainSnapshotShowsTheCarAndPutsWheelsAndDriverBack) {
    Start("TimeTrial", {.traffic = false});
    GeneralShapshotManager& plain = *SceneObject::Make("Snapshots")->Add<GeneralShapshotManager>();
    plain.Setup();
    const CarReferenceHolderOnCarPrefab& car = *Player()->Get<CarReferenceHolderOnCarPrefab>();
    const Transform &spot = *car.frontLeftCameraPosition, &wheel = *Player()->Find("Wheel Models/Pivot Wheel FL");
    const Vector3 rolls = wheel.Forward();
    const Image picture = CarSnapshotHelper::TakeSnapshotOfCar(*car.object, *plain.snapshotCamera, spot.Position(),
                                                               spot.Rotation(), plain.renderTexture)
                              ->Read();
    EXPECT_EQ(picture.ColorAt(128, 60).a, 1);
    EXPECT_EQ(picture.ColorAt(2, 125).a, 0);
    EXPECT_LT(Angle(wheel.Forward(), rolls), 0.1f);
    EXPECT_TRUE(car.driverSeat->object->IsActive());
    plain.CleanUp();
    RunFrames(1);
    EXPECT_FALSE(Scenes::FindObject("Snapshot Camera"));
}

TEST_F(SnapshotTest, WhatCannotMakeACardIsRefused) {
    const Ref<SceneObject> box = SceneObject::Make("Box");
    std::string missing;
    EXPECT_FALSE(CarSnapshotHelper::HasSnapshotRig(*box->transform, &missing));
    EXPECT_EQ(missing, "CarReferenceHolderOnCarPrefab");

    const Ref<Material> resolve = New<Material>(Shader::Needed("Card Resolve"));
    EXPECT_THROW(CarCardCapture(nullptr, 2), std::invalid_argument);
    EXPECT_THROW(CarCardCapture(resolve, 0), std::invalid_argument);
    EXPECT_THAT([&] { CarCardCapture(resolve, 2).Capture(*box, *New<Texture>(256, 128)); },
                testing::ThrowsMessage<std::invalid_argument>("Card texture must be 360x204, got 256x128"));
}

}  // namespace
