#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/gameplay_probe.h"
#include "bench/loading/object_inventories.h"
#include "bench/probes/rival_stand_ins.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/track.h"
#include "engine/render/lod_group.h"
#include "support/race_test.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"

namespace {

using ProbesInARace = RaceTest;

TEST_F(ProbesInARace, TellHowThePoliceComeAndWhoseCarIsThePlayers) {
    Start("StandardStreetRace", {.car = "wick", .traffic = false});
    const Ref<GraphicsBenchAutoDrive> driver = GraphicsBenchAutoDrive::Install(false, 0, 0, 1, "", -1, false);
    BenchConfig config;
    config.Elp = 1;
    LogCapture log;
    GameplayProbe::BeginAll(config, driver.Get());
    EXPECT_TRUE(log.Has("ELP armed at=1.0"));
    EXPECT_TRUE(log.Has("SLOT at=start slotIs=player slot=WickCar:player:never=0 "));

    Torvex_SceneManager& cars = *Torvex_SceneManager::Instance();
    const Ref<Torvex_CarController> own = std::exchange(cars.activePlayerVehicle, nullptr);
    RunFrames(2);
    cars.activePlayerVehicle = own;
    RunSeconds(4);
    GameplayProbe::EndAll("end");
    for (const char* line :
         {"ELP trigger t=1.0", "ELP prof start", "ELP prof stop", "ELP end status=done baseMed=16.7 baseMax=16.7 max=16.7@0 ",
          "ELPF dt=16.7,", "SLOT change t=", "SLOT at=end slotIs=player"})
        EXPECT_TRUE(log.Has(line)) << line;
    EXPECT_FALSE(log.Has(" spawn=-1") || log.Has(" placed=-1")) << "nobody came";
    GraphicsBenchAutoDrive::Uninstall();
}

TEST_F(ProbesInARace, CopiesOfACarShowNoMoreThanItself) {
    Start("StandardStreetRace", {.car = "wick", .traffic = false});
    const List<Ref<LodGroup>> its = Player()->object->GetAllInChildren<LodGroup>(true);
    RivalStandIns::Spawn(1);
    const Transform* copy = Player()->Find("__bench rival stand-in 1");
    ASSERT_TRUE(copy);
    const List<Ref<LodGroup>> copies = copy->object->GetAllInChildren<LodGroup>(true);
    ASSERT_EQ(copies.Count(), its.Count());
    for (int i = 0; i < its.Count(); ++i) {
        const auto heights = [](const LodGroup::Level& level) { return std::pair(level.height, level.plainHeight); };
        EXPECT_TRUE(std::ranges::equal(copies[i]->Levels(), its[i]->Levels(), {}, heights, heights)) << its[i]->object->name;
    }
    RivalStandIns::Despawn();
}

TEST_F(ProbesInARace, TheMenusInventoryNamesTheRoadsThatAreStillThere) {
    Start("StandardStreetRace", {.car = "wick", .traffic = false});
    LogCapture log;
    ObjectInventories().LogMenu(1, "menu");
    EXPECT_TRUE(log.Has("," + Variables().trackSo->name + "]"));
}

}  // namespace
