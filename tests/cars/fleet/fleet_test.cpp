// What must hold for every car of the game.
#include "car_tools/proving_ground.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/customization_options.h"
#include "cars/paint/decals.h"
#include "cars/performance/performance_profile.h"
#include "cars/performance/profile_validator.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/assets/content.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"
#include "support/engine_test.h"

namespace {

// Owned cars come first and the extra ones after them. Tests that loop over `owned` instead do not
// see the extra cars.
List<Ref<CarDatabase_SO>> WholeFleet() {
    List<Ref<CarDatabase_SO>> cars = AllCarsDatabase_SO::Instance()->items;
    for (const auto& service : AllCarsDatabase_SO::Instance()->extraCars) cars.push_back(service);
    return cars;
}

struct FleetTest : EngineTest {
    // The task is taken by value, so the coroutine keeps it for as long as it waits. The result
    // goes out through a pointer, which must stay valid until then; Outcome sees to that by not
    // returning before the value is there.
    template <class T>
    static Routine Keep(Task<T> task, std::optional<T>* result) {
        *result = co_await task;
    }
    // Turns a task into a plain value by running one frame at a time until Keep has filled the
    // optional. There is no limit on the frames, so pass only tasks that come to an end.
    template <class T>
    static T Outcome(Task<T> task) {
        std::optional<T> result;
        StartRoutine(Keep(std::move(task), &result));
        while (!result) RunFrames(1);
        return *result;
    }
    const CarStatTable_SO& table = *CarStatTable_SO::Instance();
    const List<Ref<CarDatabase_SO>>& owned = AllCarsDatabase_SO::Instance()->items;
};

TEST_F(FleetTest, EveryCarIsWholeAndLightEnoughForARace) {
    EXPECT_TRUE(CarPerformanceProfileValidator::ValidateDatabase(AllCarsDatabase_SO::Instance()).empty());
    for (const auto& definition : WholeFleet()) {
        SCOPED_TRACE(definition->name);
        for (const auto& issue : CarPerformanceProfileValidator::Validate(definition->carModelSO->performanceProfile))
            ADD_FAILURE() << issue.ToText();
        EXPECT_TRUE(Assets::Load<Sprite>(definition->CarLargeImage()));

        Ref<SceneObject> car;
        // The callback writes into `car`, which is declared first and held by reference. It is
        // filled during the frames that follow, not necessarily by this line.
        const auto spawner =
            New<CarInstantiateHelper>(definition, CarPlayerType::PLAYER, nullptr, [&](Ref<SceneObject> made) { car = made; });
        // Spawning and dressing the car are given eight frames. The assertion after them leaves
        // the whole test at the first car that is not ready, because the triangle count needs a
        // car.
        RunFrames(8);
        ASSERT_TRUE(car && car->Get<CarCustomizationManager>()->IsCustomizationApplied());
        int triangles = 0;
        for (const auto& renderer : car->GetAllInChildren<MeshRenderer>()) {
            // Only a LOD0 mesh inside a LOD group is left out of the count. Lower levels count,
            // and so does a mesh named LOD0 without a group above it. Three indices make a
            // triangle, so a part with 36 indices adds 12.
            const bool isForShow = renderer->GetInParents<LodGroup>() && renderer->object->name.ends_with("LOD0");
            if (!isForShow)
                for (const Mesh::Part& part : renderer->DrawnMesh()->Parts())
                    triangles += static_cast<int>(part.indices.size()) / 3;
        }
        EXPECT_LT(triangles, 12000);
        spawner->ReleaseInstance();
    }
}

TEST_F(FleetTest, EveryOptionAndDecalHasWhatItShows) {
    // Options are read from the first owned car's catalogue alone, whereas the default items
    // further down are checked for each owned car.
    for (const auto& [type, options] : owned[0]->customizationCatalogue->options)
        for (const auto& option : options) {
            // Material options are excused from having a thumbnail; the other kinds must have one
            // that loads.
            if (!option.As<MaterialBaseCustomizationItemProperties>())
                EXPECT_TRUE(Assets::Load<Sprite>(option->ThumbnailImage())) << option->id;
            Ref<CustomizationModel_SO> model;
            // The front left model stands for the whole set of rims. An option that changes no
            // model leaves `model` null and skips the check below, which loads only the first
            // reference of the list.
            if (const auto rim = option.As<ChangeRimModelCustomizationItemProperties>()) model = rim->frontLeftModelSO;
            if (const auto piece = option.As<ChangeModelCustomizationItemProperties>()) model = piece->modelSO;
            if (model) EXPECT_TRUE(Assets::Load<SceneObject>(model->modelReferenceList[0])) << option->id;
        }
    for (const auto& car : owned)
        for (const auto& [type, group] : car->customizationGroupDict) EXPECT_TRUE(group->DefaultCustomizationItem()) << car->name;
    for (const auto& decal : All_Decals_SO::Instance()->items)
        EXPECT_TRUE(Assets::Load<Texture>(decal->decalTextureAssetRef) && Assets::Load<Sprite>(decal->thumbnailImage))
            << decal->id;
}

TEST_F(FleetTest, EveryCarReachesItsTopSpeedAsTheTableSays) {
    // The ground has to be there before the first sprint and serves all the runs of this test.
    ProvingGround::LayAsphalt();
    for (const auto& car : owned) {
        SCOPED_TRACE(car->name);
        const auto& profile = car->carModelSO->performanceProfile;
        const auto stock = Outcome(ProvingGround::RunSprint(car->carModelSO, {}));
        // Driven speed is compared with the car's profile, but the time to 100 with the stored
        // table. If only the time fails, the table no longer matches how the car drives.
        EXPECT_NEAR(stock.topSpeedKmh, profile->topSpeedStockKmh, 3);
        EXPECT_NEAR(stock.zeroTo100, table.GetEntry(profile).ZeroTo100Seconds({}), 0.15f) << "the cars must be measured anew";
        EXPECT_NEAR(Outcome(ProvingGround::RunSprint(car->carModelSO, CarUpgradeLevels::Max())).topSpeedKmh,
                    profile->topSpeedMaxKmh, 3);
    }
}

TEST_F(FleetTest, EveryUpgradeMakesItsOwnFigureBetter) {
    for (const auto& entry : table.entries)
        for (CarStatType stat : EnumValues<CarStatType>()) {
            // Starting from 0 means the stock score only has to be positive. Each later level must
            // then beat the one before it.
            float before = 0;
            // One upgrade climbs from 0 to 5 while the others stay at stock. The casts rely on
            // CarStatType and CarUpgradeType listing their values in the same order.
            for (CarUpgradeLevels levels; levels[static_cast<CarUpgradeType>(stat)] <= 5;
                 ++levels[static_cast<CarUpgradeType>(stat)]) {
                const float score = table.GetStatScore(entry.profile, levels, stat);
                // The exchange hands over the previous score and stores the new one in the same
                // step. Scores of 1000 and 1020 would be checked as 1000 > 0 and then 1020 > 1000.
                EXPECT_GT(score, std::exchange(before, score)) << entry.profile->name << " " << levels.ToText();
            }
        }
}

TEST_F(FleetTest, EachPrizeIsAboutAsGoodAsTheCarThatWonIt) {
    const auto points = [&](const char* id, float level) {
        return AllCarsDatabase_SO::Instance()->GetCarSOByID(id)->carUpgradeVariablesHolder->GetVehiclePointAtLevels(
            CarUpgradeLevels::Uniform(level));
    };
    EXPECT_NEAR(points("plodder", 0), 905, 25);
    const char* chain[] = {"wick", "fennet", "tessen", "faldra", "orrery", "umbrel"};
    // A stock prize is held against the previous car of the chain at level 4. If that one has 1000
    // points, the prize must have between 950 and 1030. The order of the names is therefore the
    // order in which the cars are won.
    for (size_t i = 1; i < std::size(chain); ++i)
        EXPECT_NEAR(points(chain[i], 0) / points(chain[i - 1], 4), 0.99f, 0.04f) << chain[i];
}

}  // namespace
