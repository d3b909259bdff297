/*
 * Checks the record of marks made while loading, the decision whether a build runs for the first
 * time, and the time rules for covered steps and for waiting on consent. The record and the launch
 * decision are static, so the fixture resets them before each of its tests. The last two tests
 * call plain functions and need no engine.
 */
#include "foundation/scenes/load_timeline.h"

#include "app/boot/boot_consent_hold.h"
#include "engine/services/device_file.h"
#include "engine/storage/preferences.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "support/engine_test.h"

namespace {

using Stage = LoadTimeline::Stage;

class LoadTimelineTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        LoadTimeline::ResetStatics();
    }
    void TearDown() override {
        // Takes the replaced device data away again, so that it does not reach later tests.
        DeviceFile::Use({});
        EngineTest::TearDown();
    }
    static bool IsFirstLaunch() {
        // Acts as a new start of the program. Without this, ResolveLaunch would keep its earlier
        // decision.
        LoadTimeline::LaunchResolved = false;
        LoadTimeline::ResolveLaunch();
        return LoadTimeline::Cold;
    }
};

TEST_F(LoadTimelineTest, KeepsTheNewestMarks) {
    std::vector<Stage> heard;
    LoadTimeline::Sink = [&](Stage stage) { heard.push_back(stage); };
    // The reset has already made the Engine mark, so one less than the capacity fills the record.
    for (int i = 1; i < LoadTimeline::Capacity; ++i) LoadTimeline::Mark(Stage::Cars);
    EXPECT_EQ(LoadTimeline::Stages[0], Stage::Engine);
    // Lets time pass, so that the next mark is really later than its neighbour.
    RunFrames(3);
    LoadTimeline::Begin("Racing");
    // Count goes on past the capacity of 64, while the 65th mark takes the place of the oldest at
    // index 0.
    EXPECT_EQ(LoadTimeline::Count, 65);
    EXPECT_EQ(LoadTimeline::Stages[0], Stage::Begin);
    EXPECT_GT(LoadTimeline::Times[0], LoadTimeline::Times[1]);
    EXPECT_EQ(LoadTimeline::Target, "Racing");
    EXPECT_EQ(heard.size(), 64u);
    LoadTimeline::Sink = nullptr;
}

TEST_F(LoadTimelineTest, EventsOfOthersAreMarkedOnce) {
    // A second reset must not subscribe twice: the Engine mark and three events make 4, doubled
    // events would make 7.
    LoadTimeline::ResetStatics();
    Quenbrel::Common::EventManager::AdditiveScenesLoaded();
    Quenbrel::CarSystem::EventManager::AllCarsInRaceAreSpawned();
    Quenbrel::CarSystem::EventManager::AllCarsInGarageAreInstantiated();
    EXPECT_EQ(LoadTimeline::Count, 4);
    EXPECT_EQ(LoadTimeline::Stages[3], Stage::Garage);
}

TEST_F(LoadTimelineTest, ABuildIsNewOnlyOnce) {
    DeviceFile::Use(Json::Parse(R"({"device":{"version":"1.2.0","build":"a1"}})"));
    EXPECT_TRUE(IsFirstLaunch());
    EXPECT_EQ(Preferences::GetText("quenbrel.launchStamp"), "1.2.0|a1");
    EXPECT_FALSE(IsFirstLaunch());
    Preferences::Delete(LoadTimeline::LaunchStampKey);
    LoadTimeline::ResolveLaunch();  // this run has decided already
    EXPECT_FALSE(LoadTimeline::Cold);
    EXPECT_TRUE(IsFirstLaunch());
    DeviceFile::Use(Json::Parse(R"({"device":{"version":"1.2.0","build":"a2"}})"));
    // The version is the same, but the other build alone changes the stamp.
    EXPECT_TRUE(IsFirstLaunch());
}

TEST(UncoveredTimeTest, LongStepsCountHalfASecond) {
    EXPECT_EQ(UncoveredTime::Add(2, 0.25f, false), 2.25f);
    // A step of 3 seconds is cut to 0.5, and a negative one counts as 0.
    EXPECT_EQ(UncoveredTime::Add(2, 3, false), 2.5f);
    EXPECT_EQ(UncoveredTime::Add(2, -1, false), 2);
    EXPECT_EQ(UncoveredTime::Add(2, 0.25f, true), 2);
}

TEST(BootConsentHoldTest, WaitsForAnAnswerButNotForEver) {
    EXPECT_TRUE(BootConsentHold::ConsentPending(true, false, true));
    EXPECT_FALSE(BootConsentHold::ConsentPending(true, false, false));
    EXPECT_FALSE(BootConsentHold::ConsentPending(false, true, true));
    EXPECT_TRUE(BootConsentHold::HoldReady(true, 59.9f));
    // The limit of 60 seconds is itself no longer part of the wait.
    EXPECT_FALSE(BootConsentHold::HoldReady(true, 60));

    int asked = 0;
    auto visible = [&] { return ++asked > 0; };
    EXPECT_FALSE(BootConsentHold::HoldHeavyStep(true, false, visible, 0));
    // Visibility is passed as a function and not asked for when the other conditions already rule
    // out a hold.
    EXPECT_EQ(asked, 0);
    EXPECT_TRUE(BootConsentHold::HoldHeavyStep(true, true, visible, 0));
}

}  // namespace
