// What a definition must be, and what each event means for it.
#include "challenges/definitions/definition_content.h"
#include "challenges/progress/runtime.h"
#include "support/engine_test.h"

namespace {

using Outcome = RaceFinishedChallengeEvent::Outcome;

std::string RefusalOf(const List<ChallengeDefinition>& definitions) {
    try {
        ChallengeCompositionRoot::Create(definitions);
    } catch (const std::exception& error) {
        return error.what();
    }
    return {};
}

TEST(ChallengeDefinitions, AreRefusedWithAllThatIsWrong) {
    const struct {
        ChallengeDefinition definition;
        const char* refusal;
    } cases[] = {
        {{"a", 1, "race.stat.total", 1, {{"stat", "nearMiss"}, {"deliverySubType", "Pizza"}}}, ""},
        {{"a", 1, "race.stat.best", 1, {{"stat", "topSpeedKmh"}, {"targetSource", "bestCarTopSpeed"}, {"targetRatio", " 9e-1 "}}},
         ""},
        {{"", 0, "race.fly"}, "Unknown challenge type 'race.fly'."},
        {{" ", 1, "race.win", NAN, {}, ChallengeRewardDefinition{"", "CASH", 0}},
         "Definition id is required. Target value must be a finite number greater than zero. Reward type id is required. "
         "Reward amount must be a finite number greater than zero."},
        {{"a", 1, "race.finish", 1, {{"deliverySubType", "Pizza"}, {"carId", " "}}},
         "Parameter 'deliverySubType' is not supported by challenge type 'race.finish'. Parameter 'carId' cannot be empty."},
        {{"a", 1, "race.stat.total", 1, {{"stat", "topSpeedKmh"}}},
         "Parameter 'stat' of challenge type 'race.stat.total' must be one of: nearMiss, tradingPaint, draftSeconds."},
        {{"a", 1, "race.stat.best", 1, {{"stat", "topSpeedKmh"}, {"targetRatio", "0.9"}}},
         "Parameter 'targetRatio' requires 'targetSource'."},
        {{"a", 1, "race.stat.best", 1, {{"stat", "topSpeedKmh"}, {"targetSource", "moon"}, {"targetRatio", "1,000"}}},
         "Parameter 'targetSource' must be one of: bestCarTopSpeed. Parameter 'targetRatio' of challenge 'a' must be a positive "
         "invariant number."},
        {{"a", 1, "race.condition", 1, {{"condition", "winWithCalmPatient"}}},
         "Parameter 'maxPatientBpm' is required by challenge 'a'."},
        {{"a", 1, "race.condition", 1, {{"condition", "finishWithoutBust"}, {"maxPatientBpm", "90"}}},
         "Parameter 'maxPatientBpm' is only used by condition 'winWithCalmPatient'."},
    };
    for (const auto& one : cases) EXPECT_EQ(RefusalOf({one.definition}), one.refusal);
    EXPECT_EQ(RefusalOf({{"x", 1, "race.win"}, {"x", 2, "race.win"}, {"x", 1, "race.finish"}}),
              "Challenge definition 'x' version 1 is already registered.");
    EXPECT_THROW((ChallengeDefinitionContent{.id = "a", .parameters = {{"carId", "a"}, {"carId", "b"}}}.ToDefinition()),
                 std::logic_error);
}

class ChallengeEngineTest : public testing::Test {
protected:
    Ref<ChallengeProgress> Begin(const ChallengeDefinition& definition, double value = 0) {
        runtime = ChallengeCompositionRoot::Create({definition});
        const Ref<ChallengeProgress> progress = New<ChallengeProgress>("one", definition, "today");
        progress->CurrentValue = value;
        EXPECT_EQ(Activate(progress), ChallengeActivationStatus::Activated);
        return progress;
    }
    ChallengeActivationStatus Activate(const Ref<ChallengeProgress>& progress) {
        return runtime->Engine.Activate(*runtime->DefinitionCatalog.TryGet({"a", 1}), progress).Status;
    }
    RaceFinishedChallengeEvent Race(Outcome outcome, RaceChallengeStats stats = {}) {
        RaceFinishedChallengeEvent race;
        race.EventId = std::to_string(++events);
        race.outcome = outcome;
        race.GameModeId = "TimeTrial";
        race.Stats = stats;
        return race;
    }

    std::unique_ptr<ChallengeRuntime> runtime;
    int events = 0;
};

TEST_F(ChallengeEngineTest, ARaceMovesEachTypeInItsOwnWay) {
    const ChallengeParameters calm{{"condition", "winWithCalmPatient"}, {"maxPatientBpm", "90"}},
        escape{{"condition", "escapeEmergencyLanePolice"}};
    const struct {
        const char* type;
        ChallengeParameters parameters;
        Outcome outcome;
        RaceChallengeStats stats;
        double after;  // from 2, with a target of 300
    } cases[] = {
        {"race.finish", {}, Outcome::Lost, {}, 3},
        {"race.finish", {}, Outcome::Abandoned, {}, 2},
        {"race.win", {}, Outcome::Lost, {}, 2},
        {"race.win", {{"gameMode", "TimeTrial"}}, Outcome::Won, {}, 3},
        {"race.win", {{"gameMode", "timetrial"}}, Outcome::Won, {}, 2},
        {"race.win.streak", {}, Outcome::Won, {}, 3},
        {"race.win.streak", {}, Outcome::Abandoned, {}, 0},
        {"race.win.streak", {{"gameMode", "Delivery"}}, Outcome::Lost, {}, 2},
        {"race.stat.total", {{"stat", "nearMiss"}}, Outcome::Abandoned, {.NearMissCount = 5}, 7},
        {"race.stat.best", {{"stat", "comboMultiplier"}}, Outcome::Lost, {.PeakComboMultiplier = 1}, 2},
        {"race.stat.best", {{"stat", "topSpeedKmh"}}, Outcome::Lost, {.TopSpeedKmh = 150}, 150},
        {"race.stat.best", {{"stat", "topSpeedKmh"}}, Outcome::Lost, {.TopSpeedKmh = 400}, 300},
        {"race.condition", calm, Outcome::Won, {.PeakPatientBpm = 90}, 3},
        {"race.condition", calm, Outcome::Won, {.PeakPatientBpm = 91}, 2},
        {"race.condition", calm, Outcome::Won, {}, 2},
        {"race.condition", escape, Outcome::Lost, {.ReachedFinish = true, .EmergencyLanePoliceTriggered = true}, 3},
        {"race.condition",
         escape,
         Outcome::Lost,
         {.ReachedFinish = true, .Busted = true, .EmergencyLanePoliceTriggered = true},
         2},
        {"currency.earn", {}, Outcome::Won, {}, 2},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        const Ref<ChallengeProgress> progress = Begin({"a", 1, one.type, 300, one.parameters}, 2);
        EXPECT_EQ(runtime->Process(Race(one.outcome, one.stats)).Transitions.size(), one.after != 2);
        EXPECT_EQ(progress->CurrentValue, one.after);
        EXPECT_EQ(progress->State == ChallengeProgressState::ReadyToComplete, one.after == 300);
        EXPECT_EQ(runtime->Engine.IsActive("one"), one.after != 300);
    }
}

TEST_F(ChallengeEngineTest, EarningsAndUpgradesCountThroughTheirFilters) {
    Ref<ChallengeProgress> progress = Begin({"a", 1, "currency.earn", 500, {{"currencyType", "GOLD"}}});
    for (const auto& [currency, amount] :
         {std::pair<const char*, double>("CASH", 100), {"GOLD", NAN}, {"GOLD", -3}, {"GOLD", 7}}) {
        CurrencyEarnedChallengeEvent earned;
        earned.EventId = std::to_string(++events);
        earned.CurrencyTypeId = currency;
        earned.Amount = amount;
        runtime->Process(earned);
    }
    EXPECT_EQ(progress->CurrentValue, 7);

    progress = Begin({"a", 1, "car.upgrade", 5, {{"carClass", "D"}, {"upgradeType", "Brakes"}}});
    for (const auto& [carClass, line] : {std::pair("D", "Brakes"), {"C", "Brakes"}, {"D", "Handling"}}) {
        CarUpgradedChallengeEvent upgraded;
        upgraded.EventId = std::to_string(++events);
        upgraded.CarClassId = carClass;
        upgraded.UpgradeTypeId = line;
        runtime->Process(upgraded);
    }
    EXPECT_EQ(progress->CurrentValue, 1);
}

TEST_F(ChallengeEngineTest, AnEventCountsOnceWhileItIsRemembered) {
    const Ref<ChallengeProgress> progress = Begin({"a", 1, "race.win", 10});
    const RaceFinishedChallengeEvent win = Race(Outcome::Won);
    runtime->Process(win);
    for (int i = 0; i < 511; ++i) runtime->Process(Race(Outcome::Lost));
    EXPECT_TRUE(runtime->Process(win).IsDuplicate);
    runtime->Process(Race(Outcome::Lost));
    EXPECT_FALSE(runtime->Process(win).IsDuplicate);
    EXPECT_EQ(progress->CurrentValue, 2);
}

TEST_F(ChallengeEngineTest, OnlySoundProgressBecomesActive) {
    using enum ChallengeActivationStatus;
    const ChallengeDefinition definition{"a", 1, "race.win", 10};
    const std::pair<std::function<void(ChallengeProgress&)>, ChallengeActivationStatus> cases[] = {
        {[](auto&) {}, AlreadyActive},
        {[](auto& other) { other.PeriodId = "tomorrow"; }, InstanceConflict},
        {[](auto& other) { other.SchemaVersion = 2; }, UnsupportedProgressSchema},
        {[](auto& other) { other.CurrentValue = -1; }, InvalidProgress},
        {[](auto& other) { other.DefinitionVersion = 2; }, ProgressMismatch},
        {[](auto& other) { other.Invalidate(); }, InactiveProgress},
    };
    const Ref<ChallengeProgress> active = Begin(definition);
    for (const auto& [change, status] : cases) {
        const Ref<ChallengeProgress> other = New<ChallengeProgress>("one", definition, "today");
        change(*other);
        EXPECT_EQ(Activate(other), status);
    }
    EXPECT_EQ(active->Add(NAN, 10).Status, ChallengeMutationStatus::InvalidValue);
    EXPECT_EQ(active->Complete().Status, ChallengeMutationStatus::InvalidTransition);
}

}  // namespace
