#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "bench/run/arm_cycle.h"
#include "bench/run/graphics_bench_auto_run.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/looks/customization_group.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/app/program.h"
#include "engine/storage/files.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "support/progress_test.h"

namespace {

using Bench = CameraMotionBlurBench;

class BenchRun : public EngineTest {};

std::string Arms(const std::string& spec, int blocks) {
    const LogCapture log;
    ArmCycle cycle(spec, 4, 0, 0, 0);
    std::string labels;
    for (int i = 0; i < blocks; ++i, cycle.Tick(i * 4)) labels += Bench::CurrentArm + " ";
    cycle.End();
    return labels;
}

TEST_F(BenchRun, EachArmFollowsTheBaselineAndEveryOtherRoundGoesBackwards) {
    EXPECT_EQ(Arms("mip1", 5), "base#1 mip1#2 base#3 mip1#4 base#5 ");
    EXPECT_EQ(Arms("mip1|lodBias1|mip2", 13),
              "base#1 mip1#2 base#3 lodBias1#4 base#5 mip2#6 base#7 mip2#8 base#9 lodBias1#10 base#11 mip1#12 base#13 ");
    EXPECT_EQ(Bench::CurrentArm, "");
}

TEST_F(BenchRun, ABlockCountsOnlyOnceItHasSettled) {
    const LogCapture log;
    ArmCycle cycle("mip1", 10, 2, 3, 100);
    cycle.Tick(102.5);
    EXPECT_EQ(Bench::CurrentArm, "settle#1") << "three frames have not passed";
    RunFrames(3);
    cycle.Tick(101.9);
    EXPECT_EQ(Bench::CurrentArm, "settle#1") << "two seconds have not passed";
    cycle.Tick(102);
    EXPECT_EQ(Bench::CurrentArm, "base#1");
    cycle.End();
}

void Break(const BenchConfig&, GraphicsBenchAutoDrive*) { throw std::runtime_error("the probe broke"); }
const GameplayProbe broken(GameplayProbe::Slots, {.begin = Break});

class BenchRaces : public ProgressTest {
protected:
    std::string Choose(const std::string& race, const std::string& track, const std::string& car) {
        const auto run = SceneObject::Make("run")->Add<GraphicsBenchAutoRun>();
        run->config.Race = race;
        run->config.Track = track;
        run->config.Car = car;
        std::string text;
        const std::string problem = run->SelectFreeRide(text);
        return problem.empty() ? text : problem;
    }
};

TEST_F(BenchRaces, TheFileChoosesRaceTrackAndCar) {
    struct Case {
        std::string race, track, car, answer;
    };
    for (const Case& each : {
             Case{"freeride", "CINDER", "wick", "race=ch1_free_R1 track=CinderLong0 car=Wick"},
             Case{"freeride", "moon", "", "track 'moon' not in ch1_free_R1"},
             Case{"freeride", "", "rocket", "car 'rocket' not found"},
             Case{"escape", "", "wick", "race=ch1_tests_R2 track=CinderShort1 car=Wick"},
             Case{"speedtrap", "", "wick", "race=ch1_tests_R3 track=HollowpineShort0 car=Wick"},
             Case{"h2h", "", "wick", "race=ch1_tests_R1 track=GullwashShort0 car=Wick"},
         })
        EXPECT_EQ(Choose(each.race, each.track, each.car), each.answer);
}

TEST_F(BenchRaces, WhatThePlayerDidToHisCarsChangesNoMeasurement) {
    for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->items) {
        const auto& paint = car->customizationGroupDict.At(CustomizationType::BodyColor);
        paint->savedItemId = paint->itemList.back()->ID();
        car->carUpgradeVariablesHolder->GetUpgradeVariableByType(CarUpgradeType::TopSpeed)->SetStageLevel(3);
    }
    EXPECT_EQ(Choose("h2h", "", "wick"), "race=ch1_tests_R1 track=GullwashShort0 car=Wick");
    const List<Ref<AICarHolder>>& cars = ActiveRaceVariablesHolder_SO::Instance()->CarList;
    ASSERT_EQ(cars.Count(), 5);
    for (const Ref<AICarHolder>& holder : cars) {
        const CarDatabase_SO& car = *holder->carDatabase;
        EXPECT_TRUE(car.customizationGroupDict.At(CustomizationType::BodyColor)->IsDefault()) << car.name;
        EXPECT_TRUE(car.carUpgradeVariablesHolder->IsDefault()) << car.name;
    }
    EXPECT_FALSE(Car("wick")->carUpgradeVariablesHolder->IsDefault()) << "he keeps what he has";
}

TEST_F(BenchRaces, AnErrorEndsTheRunAndThePlayerHasHisSettings) {
    const SettingsVariablesHolder_SO& settings = *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO;
    const QualitySettings before = settings.qualitySettings;
    ASSERT_NE(before, QualitySettings::LOW);
    const auto run = SceneObject::Make("run")->Add<GraphicsBenchAutoRun>();
    run->config.Scene = "garage";
    run->config.ApplyAtMenu = true;
    run->config.GameTier = "Low";
    run->config.ManualSeconds = 100;

    LogCapture log;
    GlobalVariablesHolder_SO::Instance()->CurrentSceneName = "MainMenu";
    CommonHub::SceneReadyToPlay();
    ASSERT_TRUE(RunUntil([&] { return settings.qualitySettings == QualitySettings::LOW; }));
    ASSERT_TRUE(RunUntil([&] { return log.Has("autorun abort the probe broke"); }));
    EXPECT_EQ(settings.qualitySettings, before);
    run->Abort("once more");
    RunSeconds(3);
    EXPECT_TRUE(log.Has("quit requested"));
    EXPECT_FALSE(log.Has("once more")) << "a run ends once";
}

TEST_F(BenchRun, AWrongFileIsPutAsideAndRefusedInOneLine) {
    const std::string file = Files::PersistentFolder() + "/graphicsbench.cfg";
    Files::Write(file, "drive=sideways\n");
    LogCapture log;
    EXPECT_THROW(GraphicsBenchAutoRun::Bootstrap(), StartError) << "without a window nobody could leave the game";
    ASSERT_EQ(log.messages.size(), 1);
    EXPECT_TRUE(log.messages[0].starts_with("DEVEDU autorun abort cfg ")) << log.messages[0];
    EXPECT_FALSE(Files::Read(file));
    EXPECT_TRUE(Files::Read(file + ".used"));
    EXPECT_FALSE(Scenes::FindFirst<GraphicsBenchAutoRun>());
}

}  // namespace
