/*
 * Checks race rules and records with hand-made input, so that the expected results can be worked
 * out on paper. Crash classing, delivery damage and run telemetry carry state from call to call,
 * so the order of the calls and the times given to them are part of each such case. The daily car
 * choice and the lane detector are instead asked about many separate days and places. The
 * remaining tests cover what leaves the race: the packed ghost run, the analytics report and the
 * playtest sheet.
 */
#include "career/constants/race_rules.h"
#include "engine/storage/encoding.h"
#include "race/ghost/general_race_telemetry.h"
#include "race/objectives/delivery_objective.h"
#include "race/police/emergency_lane_detector.h"
#include "race/scoring/crash_classifier.h"
#include "race/telemetry/playtest_rows.h"
#include "race/telemetry/race_run_telemetry.h"
#include "services/analytics/analytics_event.h"
#include "support/engine_test.h"

namespace {

using enum CrashClassifier::Result;
constexpr float kMass = 1500;

// Turns a speed change in km/h into an impulse: 20 km/h is 5.56 m/s, times 1500 kg about 8333.
float ImpulseOf(float deltaVKmh) { return deltaVKmh / 3.6f * kMass; }

TEST(Crashes, TapsCrashesAndScrapesAreToldApart) {
    const CrashSettings settings;
    CrashClassifier classifier(settings);
    const auto hit = [&](float deltaV, double time) {
        return classifier.Enter(ImpulseOf(deltaV), kMass, CrashSource::Wall, 100, time);
    };
    const auto press = [&](float deltaV, double time) {
        // Ten steps of 0.02 s carry a tenth of the impulse each, so the window closed at 0.2 s
        // holds the whole deltaV.
        for (int step = 0; step < 10; ++step)
            classifier.AddStayStep(ImpulseOf(deltaV) / 10, CrashSource::Wall, time + step * 0.02);
        return classifier.CloseStayWindow(kMass, 100, time + 0.2, 0.02f);
    };
    // A tap of 3 km/h is too little alone, but the press that starts at the same time brings the
    // sum to 6, which is a crash. One second later the same press stands alone and is a scrape.
    EXPECT_EQ(hit(3, 0).result, Ignored);
    EXPECT_EQ(press(3, 0).result, Crash) << "together with the tap before";
    EXPECT_EQ(press(3, 1).result, Scrape);
    // Ten steps of 0.02 s make 0.2 s; the scrape at second 1 is not added to it.
    EXPECT_FLOAT_EQ(press(3, 2).scrapeSeconds, 0.2f);
    EXPECT_TRUE(press(15, 3).info.FromScrape);
    // The hit at 5.4 follows the crash at 5 by 0.4 s and is merged. The one at 5.6 is only 0.2 s
    // after that follow-up but 0.6 s after the crash itself, and it counts as new, so the time
    // runs from the first hit.
    EXPECT_FALSE(hit(20, 5).info.IsMergedFollowUp);
    EXPECT_TRUE(hit(20, 5.4).info.IsMergedFollowUp);
    EXPECT_FALSE(hit(20, 5.6).info.IsMergedFollowUp) << "a follow-up does not prolong the crash";
}

TEST(Delivery, TheBudgetIsInHeavyCrashesAndEachCostsItsWorstReport) {
    const CrashSettings settings;
    const auto cargo = New<DeliveryObjective>();
    cargo->ResetDamageState(2.5f);
    const auto crash = [&](float deltaV, bool followsUp, CrashSource source = CrashSource::Traffic) {
        return cargo->ApplyCrash({.ImpactDeltaVKmh = deltaV, .MassKg = kMass, .Source = source, .IsMergedFollowUp = followsUp},
                                 settings);
    };
    // Three reports of one crash cost only as much as the worst, the 40, which takes one whole
    // crash: 2.5 becomes 1.5. The later, milder 30 adds nothing.
    crash(20, false), crash(40, true), crash(30, true);
    EXPECT_NEAR(cargo->RemainingCrashes(), 1.5, 1e-4);
    EXPECT_EQ(cargo->crashCount, 1);
    // A prop costs half a crash even at 90 km/h, so 1.5 becomes 1.
    crash(90, false, CrashSource::Prop);
    EXPECT_NEAR(cargo->RemainingCrashes(), 1, 1e-4);
    // ApplyCrash returns true only for the crash that uses up the budget. With 1 left, a 20 costs
    // less than that and the cargo survives; the 40 after it costs a full crash and ends the
    // delivery.
    EXPECT_FALSE(crash(20, false));
    EXPECT_TRUE(crash(40, false));
    EXPECT_FALSE(crash(40, false)) << "it fails once";
    // Continuing gives back a budget of 1 after the failure, whatever was overspent.
    cargo->RestoreAfterContinue(1);
    EXPECT_NEAR(cargo->RemainingCrashes(), 1, 1e-4);
}

TEST(Delivery, APatientCalmsDownAfterAWhile) {
    const auto patient = New<DeliveryObjective>();
    patient->subType = DeliverySubType::Ambulance;
    patient->ResetDamageState(2);
    patient->DrainCondition(0.45f, DeliveryDamageCause::Crash);
    for (int second = 1; second <= 6; ++second) {
        patient->TickRecovery(1);
        // The pulse holds at 130 for four seconds and then falls by 3 a second: 127 at second 5,
        // 124 at second 6.
        EXPECT_NEAR(patient->CurrentBpm(), 130 - 3 * std::max(0, second - 4), 0.01);
    }
    // The peak keeps the highest pulse although the current one has fallen to 124.
    EXPECT_NEAR(patient->PeakBpm(), 130, 0.01);
}

TEST(Delivery, EachDailyCarComesOnceARoundAndNeverTwiceInARow) {
    // Each count is tried over 40 rounds, each starting on a day divisible by the count, since
    // that is where a round begins.
    for (const int count : {3, 4, 7})
        for (int64_t first = 100000 * count; first < 100040 * count; first += count) {
            std::set<int> round;
            for (int64_t day = first; day < first + count; ++day) {
                round.insert(DailyCandidate(count, day));
                // On the first day of a round, the day before belongs to the previous round, so a
                // repeat across the border is caught too.
                ASSERT_NE(DailyCandidate(count, day), DailyCandidate(count, day - 1));
            }
            // The set holds as many cars as the round has days only if none came twice.
            ASSERT_EQ(std::ssize(round), count);
        }
}

TEST(EmergencyLane, LiesRightOfAllLanesThatRunTheCarsWay) {
    // Two lanes run towards +z at x 2 and 5, one runs back at x -2. For a car heading +z the cases
    // put the strip between 2.6 and 7 beyond the outermost lane: 7.5 is short of 7.6, 7.7 is in,
    // 12.5 is past 12. The place at x 5 lies 3 right of the inner lane and still must not count. A
    // car heading back has its right side towards -x, so -5 is in for it and 8 is not. At z 110
    // the lanes have ended.
    EmergencyLaneDetector detector({{{2, 0}, {2, 50}, {2, 100}}, {{5, 0}, {5, 100}}, {{-2, 100}, {-2, 0}}}, 2.6f, 7);
    const struct {
        Vector3 place;
        float heading;
        bool is;
    } cases[] = {{{5, 0, 40}, 1, false},  {{7.5f, 0, 55}, 1, false}, {{7.7f, 0, 60}, 1, true}, {{12.5f, 0, 60}, 1, false},
                 {{8, 0, 60}, -1, false}, {{-5, 0, 60}, -1, true},   {{-5, 0, 60}, 1, false},  {{8, 0, 110}, 1, false}};
    for (const auto& it : cases) EXPECT_EQ(detector.IsInEmergencyLane(it.place, {0, 0, it.heading}), it.is) << it.place.x;
}

TEST(GhostRun, ComesBackAsItWasAndNeverInPart) {
    const GeneralRaceTelemetry run{
        "Gullwash", 1, {0, 0.25f}, {{{1, 2, 3}, {0, 90, 0}}, {{9, 2, 3}, {0, 91, 0}}}, {0, 1}, {{0, 0}, {5, 0}}, {0, -4}};
    GeneralRaceTelemetry::Bytes bytes = run.GetBytes();
    GeneralRaceTelemetry read;
    ASSERT_TRUE(GeneralRaceTelemetry::FromBytes(bytes, read));
    EXPECT_EQ(read, run);

    LogCapture log;
    // Cuts one byte after another off the end, down to nothing. The target still holds the
    // complete run from above, so the first failed reading must also clear it.
    while (!bytes.empty()) {
        bytes.pop_back();
        ASSERT_FALSE(GeneralRaceTelemetry::FromBytes(bytes, read)) << bytes.size();
        ASSERT_EQ(read, GeneralRaceTelemetry());
    }
}

TEST(GhostRun, IsWrittenInItsKnownFormAndNoOtherIsRead) {
    const GeneralRaceTelemetry::Bytes empty = GeneralRaceTelemetry().GetBytes();
    const std::string stream = Gunzip(std::string(empty.begin(), empty.end()), 1000);
    // An empty run is 200 bytes: the version, 12, and then zeros. A change of the layout shows
    // here and makes runs already stored unreadable unless the version is handled.
    EXPECT_EQ(stream, '\x0C' + std::string(199, '\0'));

    const auto isReadWith = [&](size_t place, char value) {
        // The byte is changed in the unpacked stream, which is then packed anew. The gzip checksum
        // therefore fits, and a refusal comes from the reader's own checks.
        std::string changed = stream;
        changed[place] = value;
        const std::string packed = Gzip(changed);
        GeneralRaceTelemetry read;
        return GeneralRaceTelemetry::FromBytes({packed.begin(), packed.end()}, read);
    };
    EXPECT_TRUE(isReadWith(150, 1)) << "what follows the lists";
    EXPECT_FALSE(isReadWith(0, 11)) << "the version before";
    EXPECT_FALSE(isReadWith(9, 0x7F)) << "more samples than there are bytes";
}

TEST(RunTelemetry, SplitsTheRouteIntoTenPartsAsFarAsEachCarCame) {
    RaceRunTelemetry::Start start{.checkpointCount = 9, .rival = Vector2{}};
    // Eleven points 100 m apart stand for the start, nine checkpoints and the finish, which bound
    // ten parts.
    for (int i = 0; i <= 10; ++i) start.route.push_back({0, 100.f * static_cast<float>(i)});
    RaceRunTelemetry run(start);
    for (int i = 0; i < 9; ++i) {
        run.Tick({.DeltaTime = 0.02f, .UnscaledDeltaTime = 0.02f, .SpeedKmh = 180});
        if (i == 2) run.OnNearMiss();
        run.Segments->OnPlayerCheckpoint(i, 2.f * static_cast<float>(i + 1), i < 4 ? 2 : 1);
    }
    // Checkpoint 4 was passed already, so this second report, with its time of 99 and place 5,
    // must leave no trace in the lists below.
    run.Segments->OnPlayerCheckpoint(4, 99, 5);
    // The ninth checkpoint was passed at 18 s, so ending at 21 s gives the last part 3.00.
    run.Segments->OnPlayerEnd({0, 990}, 21, 1);
    // 250 m in 10 s is 4 s for each 100 m. The rival completed two parts, and the begun third
    // stays empty.
    run.Segments->OnRivalEnd({0, 250}, 10);

    const AnalyticsEvent report = run.Segments->BuildSegments("id");
    EXPECT_EQ(report.TextOf("time"), "2.00|2.00|2.00|2.00|2.00|2.00|2.00|2.00|2.00|3.00");
    EXPECT_EQ(report.TextOf("opp_time"), "4.00|4.00||||||||");
    EXPECT_EQ(report.TextOf("pos"), "2|2|2|2|1|1|1|1|1|1");
    // The near miss was reported before checkpoint index 2 was passed, so it belongs to the third
    // part.
    EXPECT_EQ(report.TextOf("near_miss"), "0|0|1|0|0|0|0|0|0|");

    // Ten checkpoints would need twelve points, but the route has eleven. Segments are then left
    // out, and RouteError names both numbers.
    ++start.checkpointCount;
    EXPECT_FALSE(RaceRunTelemetry(start).HasSegments());
    EXPECT_THAT(RaceRunTelemetry(start).RouteError, testing::StartsWith("rota 11 nokta, checkpoint 10"));
}

TEST(PlaytestSheet, HasOnlyTheColumnsOfTheRun) {
    using Value = PlaytestSheetRow::Value;
    PlaytestRaceRow row{.Event = "bitti", .Mode = "TimeTrial", .Seconds = 61.25f, .ModelTrackSeconds = 60};
    // Tells two kinds of nothing apart: nullopt means the sheet has no such column, an empty Value
    // means the column is there without content. The row is captured by reference, so later
    // changes to it are seen.
    const auto cell = [&](const std::string& column) -> std::optional<Value> {
        const PlaytestSheetRow sheet = PlaytestSheetRow::Build(row).value();
        return sheet.Columns.Contains(column) ? std::optional(sheet.Values[sheet.Columns.IndexOf(column)]) : std::nullopt;
    };
    EXPECT_EQ(PlaytestSheetRow::Build(row)->Columns.Count(), 32 + 7);
    // 61.25 s driven against the model's 60 s is a loss of 1.25. Once the run counts as not
    // finished, the column stays but is empty.
    EXPECT_EQ(cell("kayip_s"), Value(1.25));
    row.Dnf = PlaytestRaceRow::TimeEnded;
    EXPECT_EQ(cell("kayip_s"), Value());

    row.OpponentCar = "Wick";
    row.CrashBudget = 3;
    row.CrashDamage = 1;
    EXPECT_EQ(cell("rakip_araba"), Value("Wick"));
    // One of three crashes used, rounded to three decimals.
    EXPECT_EQ(cell("kaza_orani"), Value(0.333));
    row.Mode = "EscapeFromPolice";
    // The rival's car is still set in the row, but the mode decides the columns.
    EXPECT_EQ(cell("rakip_araba"), std::nullopt);
    for (const char* mode : {"FreeRide", "Chess"}) EXPECT_FALSE(PlaytestSheetRow::Build({.Mode = mode})) << mode;
    EXPECT_EQ(std::ranges::count(PlaytestRaceRow::HeaderLine(), ';'), 51);
}

TEST(RunTelemetry, MeasuresDistanceFramesAndBonuses) {
    RaceRunTelemetry run({});
    for (int frame = 0; frame < 100; ++frame)
        run.Tick({.DeltaTime = 0.02f, .UnscaledDeltaTime = frame < 5 ? 0.0995f : 0.0195f, .SpeedKmh = 180});
    run.OnBackgrounded();
    // The first tick after the pause would add 15 m and 600 s; both must be left out.
    run.Tick({.DeltaTime = 0.3f, .UnscaledDeltaTime = 600, .SpeedKmh = 180});
    EXPECT_NEAR(run.DrivenKm(), 0.1, 1e-4);
    EXPECT_NEAR(run.AverageFps(), 100 / 2.35, 0.01);
    // The worst five of the hundred frames last 0.0995 s, about 10.05 frames a second, reported as
    // 10.
    EXPECT_EQ(run.WorstFivePercentFps(), 10);

    run.OnBonus(InGameBonusType::TradingPaint, 250);
    for (int i = 0; i < 2; ++i) run.OnBonus(InGameBonusType::NearMiss, 150);
    // The two near misses are summed to 300 and stand before the bonus that was earned first.
    EXPECT_EQ(run.PackBonus(), "NM:300|TP:250");
    // A field with a separator or quote is wrapped in quotes and its inner quotes are doubled.
    EXPECT_EQ(PlaytestRaceRow::Escape("a;\"b\""), "\"a;\"\"b\"\"\"");
}

}  // namespace
