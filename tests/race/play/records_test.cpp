#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/track.h"
#include "foundation/events/hubs.h"
#include "race/core/race_shortcut.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/ghost/ghost_telemetry_save_manager.h"
#include "race/telemetry/playtest_rows.h"
#include "race/telemetry/race_run_recorder.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_manager.h"
#include "support/race_test.h"

namespace {

using testing::ElementsAre;
using RecordsTest = RaceTest;

TEST_F(RecordsTest, AGhostDrivesWhereThePlayerDid) {
    Start("TimeTrial", {.traffic = false});
    Registry().ghostTelemetryManager->CoroutineStarter();
    RunSeconds(2.1);
    const Vector3 was = Player()->Position();
    RunSeconds(1);
    const GeneralRaceTelemetry run = Registry().ghostTelemetryManager->generalRaceTelemetryManager;

    Choose("TimeTrial");
    RaceShortcut::RaceAgainstGhost(run.GetBytes());
    Load({.traffic = false});
    RunIntro();
    RunSeconds(2.1);
    EXPECT_GT(Distance(was, run.telemetries[0].carPosition), 40);
    EXPECT_LT(Distance(Opponent(0)->Position(), was), 2);
}

TEST_F(RecordsTest, AGhostsRunEndsAfterTwoMinutesAndOnlyAWholeOneIsWorthSending) {
    Start("TimeTrial", {.traffic = false});
    GhostTelemetrySaveManager& recorder = *Registry().ghostTelemetryManager;
    GeneralRaceTelemetry& run = recorder.generalRaceTelemetryManager;
    Registry().raceTimeManager->AddTime(200);
    recorder.CoroutineStarter();
    RunUntil([] { return Place(Player(), CheckPoint(1)->Position(), CheckPoint(1)->Rotation(), 0), false; }, 135);
    EXPECT_EQ(run.sampleTimes.Count(), 481);
    EXPECT_TRUE(recorder.IsTelemetryRecording());

    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    ASSERT_TRUE(RunUntil([&] { return !recorder.IsTelemetryRecording(); }, 4));
    EXPECT_EQ(run.trackName, Variables().PlayedRace->Track()->name);
    for (const auto [samples, isSent] : {std::pair{481, false}, {480, false}, {479, true}, {40, true}, {39, false}}) {
        run.telemetries.resize(samples);
        EXPECT_EQ(recorder.ShouldSendRecordedTelemetry(), isSent) << samples;
    }
}

TEST_F(RecordsTest, EveryRunIsReportedOnceHoweverItEnds) {
    List<std::string> rows, events;
    listening.Add(RaceRunRecorder::RowReady, [&](const PlaytestRaceRow& row) {
        rows.push_back(row.Event + " " + row.Result);
        EXPECT_EQ(std::ranges::count(row.ToCsvLine(), ';'), std::ranges::count(PlaytestRaceRow::HeaderLine(), ';'));
    });
    listening.Add(AnalyticsManager::SchemaEventLogged, [&](const AnalyticsEvent& event) {
        if (event.Name().starts_with("race_")) events.emplace_back(event.Name());
    });

    Start("TimeTrial", {.traffic = false});
    CarryToFinish();
    ASSERT_TRUE(RunUntilResults());
    EXPECT_THAT(events, ElementsAre("race_start", "race_result", "race_detail", "race_segments", "race_tech"));

    Start("HeadToHead", {.traffic = false});
    RaceHub::QuitRace();
    Start("Delivery", {.traffic = false});
    Leave();
    EXPECT_THAT(rows, ElementsAre("bitti kazandi", "cikti ", "terk "));
}

}  // namespace
