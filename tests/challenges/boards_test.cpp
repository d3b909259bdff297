// Sessions, their saves, and boards from period to period.
#include "challenges/boards/schedule_service.h"
#include "challenges/definitions/definition_content.h"
#include "support/engine_test.h"

namespace {

using Activation = ChallengeBoardActivationStatus;
using State = ChallengeProgressState;

struct CountingGranter : IChallengeRewardGranter {
    int grants = 0;
    bool fails = false;
    void Grant(const ChallengeRewardGrant&) override {
        if (fails) throw std::runtime_error("no wallet");
        ++grants;
    }
};

class ChallengeBoardTest : public testing::Test {
protected:
    ChallengeBoardTest() { Start(nullptr); }
    void Start(const Ref<ChallengeSaveData>& saved) {
        List<ChallengeDefinition> definitions;
        for (const char* id : {"a", "b", "c", "d"})
            definitions.push_back({id, 1, "race.win", 2, {}, ChallengeRewardDefinition{"localCurrency", "CASH", 5}});
        session.emplace(definitions, saved);
        boards.emplace(*session);
    }
    void Restart() { Start(ChallengeSaveJson::Deserialize(ChallengeSaveJson::Serialize(*session->SaveData))); }
    ChallengeViewData Slot(const std::string& period, size_t index) {
        return boards->Activate(board, period).Board.value().Slots[index].Challenge;
    }
    std::string Ready(const std::string& period, size_t index) {
        const std::string id = Slot(period, index).InstanceId;
        session->Runtime->Engine.DebugForceReady(id);
        return id;
    }

    ChallengeBoardDefinition board{"daily", 1, {{"one", {{"a"}, {"gone"}, {"b"}}}, {"two", {{"c"}, {"d"}}}}};
    std::optional<ChallengeSession> session;
    std::optional<ChallengeBoardService> boards;
    CountingGranter granter;
};

TEST_F(ChallengeBoardTest, APeriodIsFilledOnceAndFoundAgainAfterARestart) {
    EXPECT_EQ(boards->Activate(board, "p").Status, Activation::Activated);
    const std::string ready = Ready("p", 1);
    EXPECT_EQ(ready.size(), 42u);
    Restart();
    EXPECT_EQ(boards->Activate(board, "p").Status, Activation::Restored);
    EXPECT_EQ(Slot("p", 1).InstanceId, ready);
    EXPECT_EQ(Slot("p", 1).State, State::ReadyToComplete);
    EXPECT_EQ(session->Runtime->Engine.ActiveCount(), 1);

    board.Slots[1].Candidates = {{"a"}, {"b"}};
    EXPECT_THAT(boards->Activate(board, "p").Errors,
                testing::ElementsAre("Board 'daily' v1 changed without a version increment."));
    board.Version = 2;
    EXPECT_EQ(Slot("p", 0).PeriodId, "daily:v2:p");
}

TEST_F(ChallengeBoardTest, ARewardIsGrantedOnceAndAFailedGrantCanBeTriedAgain) {
    EXPECT_EQ(session->Claim(Slot("p", 0).InstanceId, granter).Status, ChallengeClaimStatus::NotReady);
    const std::string id = Ready("p", 0);
    EXPECT_EQ(session->TryComplete(id)->Status, ChallengeMutationStatus::InvalidTransition);
    granter.fails = true;
    EXPECT_EQ(session->Claim(id, granter).Error, "no wallet");
    EXPECT_TRUE(session->SaveData->RewardReceipts.empty());

    granter.fails = false;
    session->Changed += [](const ChallengeSessionChange&) { throw std::runtime_error("a screen has failed"); };
    LogCapture log;
    EXPECT_EQ(session->Claim(id, granter).Status, ChallengeClaimStatus::Claimed);
    Restart();
    EXPECT_EQ(session->Claim(id, granter).Receipt.value().TransactionId, "challenge:" + id + ":reward");
    EXPECT_EQ(granter.grants, 1);
}

TEST_F(ChallengeBoardTest, TheNextPeriodExpiresWhatWasNotClaimedAndOldOnesAreForgotten) {
    const std::string claimed = Ready("0", 0), unclaimed = Ready("0", 1);
    session->Claim(claimed, granter);
    session->ClaimRewardOnce("all", ChallengeSession::CompletionSourceId("daily", "0"), {"localCurrency", "GOLD", 20}, granter);
    boards->Activate(board, "1");
    EXPECT_EQ(session->TryGetChallenge(claimed)->State, State::Completed);
    EXPECT_EQ(session->TryGetChallenge(unclaimed)->State, State::Invalidated);
    EXPECT_EQ(boards->Activate(board, "0").Status, Activation::PeriodExpired);
    for (int period = 2; period <= 32; ++period) boards->Activate(board, std::to_string(period));
    EXPECT_EQ(session->SaveData->RewardReceipts.size(), 2u);
    boards->Activate(board, "33");
    EXPECT_EQ(session->SaveData->Boards.size(), 33u);
    EXPECT_EQ(session->GetChallenges().size(), 66u);
    EXPECT_TRUE(session->SaveData->RewardReceipts.empty());
}

TEST_F(ChallengeBoardTest, ABoardThatCannotBeFilledLeavesNothingBehind) {
    session->Assign({"c"}, "elsewhere", "daily:p");
    for (const auto& [second, status] : {std::pair("a", Activation::NoEligibleDefinition), {"c", Activation::AssignmentFailed}}) {
        board.Slots = {{"one", {{"a"}}}, {"two", {{second}}}};
        EXPECT_EQ(boards->Activate(board, "p").Status, status);
        EXPECT_EQ(session->GetChallenges().size(), 1u);
        EXPECT_TRUE(session->SaveData->Boards.empty());
    }
}

TEST_F(ChallengeBoardTest, APolicyMayRefuseCandidates) {
    struct Refusing : IChallengeEligibilityPolicy {
        std::set<std::string> refused{"a", "b"};
        bool IsEligible(const ChallengeDefinition& definition, const ChallengeAssignmentContext& context,
                        std::string& reason) const override {
            reason = "too early for " + context.SlotId;
            return !refused.contains(definition.Id);
        }
    } policy;
    const std::string first = Slot("p", 0).DefinitionId, other = first == "a" ? "b" : "a";
    Start(nullptr);
    boards.emplace(*session, policy);
    const ChallengeBoardActivationResult none = boards->Activate(board, "p");
    EXPECT_EQ(none.Status, Activation::NoEligibleDefinition);
    EXPECT_THAT(none.Errors, testing::Contains(testing::HasSubstr("too early for one")));
    EXPECT_TRUE(session->SaveData->Boards.empty() && session->SaveData->Progress.empty());
    policy.refused = {first};
    EXPECT_EQ(Slot("p", 0).DefinitionId, other);
}

TEST_F(ChallengeBoardTest, ARefusedReplacementLeavesTheBoardWhole) {
    const std::string first = Slot("p", 0).DefinitionId, other = first == "a" ? "b" : "a";
    std::string error;
    for (const std::string& refused : {std::string("gone"), std::string("c"), first}) {
        EXPECT_FALSE(boards->TryReplaceAssignment(board, "p", "one", {refused}, error));
        EXPECT_EQ(Slot("p", 0).DefinitionId, first) << error;
    }
    EXPECT_TRUE(boards->TryReplaceAssignment(board, "p", "one", {other}, error));
    EXPECT_EQ(Slot("p", 0).DefinitionId, other);
    Ready("p", 1);
    EXPECT_TRUE(boards->DebugRerollAll(
        board, "p", [](int) { return 0; }, error))
        << error;
    EXPECT_EQ(Slot("p", 0).DefinitionId, first);
    EXPECT_EQ(session->GetChallenges(ChallengeViewFilter::InProgress).size(), 2u);
    EXPECT_EQ(session->SaveData->Progress.size(), 2u);
}

TEST_F(ChallengeBoardTest, ARerollTakesNothingThatWouldBeRefused) {
    const std::string held = Slot("p", 1).DefinitionId;
    session->Assign({held == "c" ? "d" : "c"}, "elsewhere", "daily:p");
    std::string error;
    EXPECT_TRUE(boards->DebugRerollAll(
        board, "p", [](int) { return 0; }, error))
        << error;
    EXPECT_EQ(Slot("p", 1).DefinitionId, held);
}

TEST_F(ChallengeBoardTest, WhatWasEarnedCanBePaidOnceAfterItsPeriod) {
    const std::string earned = Ready("0", 0), unmet = Slot("0", 1).InstanceId;
    boards->Activate(board, "1");
    EXPECT_EQ(session->Claim(earned, granter).Status, ChallengeClaimStatus::NotReady);
    EXPECT_EQ(session->ClaimEarned(unmet, granter).Status, ChallengeClaimStatus::NotReady);
    EXPECT_EQ(session->ClaimEarned(earned, granter).Status, ChallengeClaimStatus::Claimed);
    Restart();
    EXPECT_EQ(session->ClaimEarned(earned, granter).Status, ChallengeClaimStatus::AlreadyClaimed);
    EXPECT_EQ(granter.grants, 1);
}

TEST_F(ChallengeBoardTest, AWrongBoardOrStateIsRefusedWithAllThatIsWrong) {
    board = {" ", 0, {{"", {{"a"}}}, {"s", {}}, {"s", {{"a"}, {"a"}, {"b", 0}}}}};
    const ChallengeBoardActivationResult result = boards->Activate(board, "");
    EXPECT_EQ(result.Status, Activation::InvalidBoard);
    EXPECT_THAT(result.Errors, testing::ElementsAre(
                                   "Board id is required.", "Board version must be greater than zero.",
                                   "Board slot at index 0 requires an id.", "Board slot 's' must contain at least one candidate.",
                                   "Duplicate board slot id 's'.", "Board slot 's' contains duplicate candidate 'a' v1.",
                                   "Board slot 's' contains an invalid definition reference.", "Board period id is required."));
    const ChallengeBoardState state{
        "daily", 1, "p", static_cast<ChallengeBoardStateStatus>(5), {{"s", "i", "a", 1}, {"s", "j", "b", 1}}};
    EXPECT_EQ(state.Validate().Text(), "Unknown board state status '5'. Duplicate board assignment slot 's'.");
}

TEST_F(ChallengeBoardTest, DamagedEntriesAreSetAsideAndKept) {
    const auto entry = [](const char* instance, const char* definition) {
        return New<ChallengeProgress>(instance, ChallengeDefinition{definition, 1, "race.win"}, "p");
    };
    Start(ChallengeSaveData::Restore(3, {entry("1", "a"), entry("1", "b"), entry("2", "a"), nullptr, entry("3", "gone")}));
    using enum ChallengeActivationStatus;
    EXPECT_EQ(session->RestoreIssues(), (List<ChallengeRestoreIssue>{{"1", AssignmentAlreadyExists},
                                                                     {"2", DefinitionAlreadyAssignedForPeriod},
                                                                     {"", AssignmentAlreadyExists},
                                                                     {"3", ProgressMismatch}}));
    EXPECT_EQ(session->GetChallenges().size(), 1u);
    EXPECT_EQ(session->SaveData->Progress.size(), 5u);
    session->RemoveHistoricalData({"2"}, "daily", "p");
    EXPECT_EQ(session->Assign({"a"}, "4", "p").Status, DefinitionAlreadyAssignedForPeriod) << "the first one still holds its key";
}

TEST(ChallengeSaves, HaveTheirFormAndAreMigrated) {
    const std::string text =
        R"({"schema":1,"progress":[{"schema":1,"instance":"i","definition":"a","definitionVersion":1}],"receipts":[],"boards":[]})";
    const Ref<ChallengeSaveData> data = ChallengeSaveJson::Deserialize(text);
    FromJson(*data, Json::Parse(text), Dialect::Save);  // a second load doubles nothing
    EXPECT_EQ(ChallengeSaveJson::Serialize(*data), text);
    EXPECT_THROW(ChallengeSession({}, data), std::logic_error);
    EXPECT_THROW(ChallengeSaveMigrator({ChallengeSaveMigrationV2ToV3}).MigrateTo(*data, 3), std::logic_error);
    ChallengeSaveMigrator({ChallengeSaveMigrationV1ToV2, ChallengeSaveMigrationV2ToV3}).MigrateTo(*data, 3);
    EXPECT_EQ(data->SchemaVersion, 3);

    for (const auto& [wrong, problem] :
         {std::pair("[]", "must be an object"),
          {R"({"schema":"3"})", "schema is missing or invalid"},
          {R"({"schema":3,"progress":[],"boards":null})", "board collection is missing"},
          {R"({"schema":3,"progress":[],"receipts":[{"tx":"t"}]})", "receipt at index 0 is invalid"}})
        EXPECT_THAT([&] { ChallengeSaveJson::Deserialize(wrong); },
                    testing::ThrowsMessage<JsonError>(testing::HasSubstr(problem)));
}

TEST(ChallengePeriods, BeginAndEndToTheTick) {
    const DailyChallengePeriodPolicy days("daily");
    EXPECT_EQ(days.TryResolve(DateTime(2025, 3, 10) - TimeSpan(1))->Id, "daily:2025-03-09");
    EXPECT_EQ(days.TryResolve(DateTime(2025, 3, 10))->EndsAtUtc, DateTime(2025, 3, 11));
    const AnchoredChallengePeriodPolicy weeks("week", DateTime(2025, 1, 1), TimeSpan::FromDays(7), DateTime(2025, 1, 20));
    EXPECT_EQ(weeks.TryResolve(DateTime(2025, 1, 8))->Id, "week:2");
    EXPECT_EQ(weeks.TryResolve(DateTime(2025, 1, 15, 12))->EndsAtUtc, DateTime(2025, 1, 20));
    EXPECT_FALSE(weeks.TryResolve(DateTime(2025, 1, 20)));
    EXPECT_FALSE(weeks.TryResolve(DateTime(2024, 12, 31)));
    EXPECT_EQ(ChallengeBoardService::StableIndex("a", 1'000'000), 0xE40C292Cu % 1'000'000);
}

TEST(ChallengeContent, EveryBoardCanBeFilledOnEveryDayOfTenYears) {
    ChallengeSession session(Assets::Load<ChallengeDefinitionCatalogAsset>("ChallengeDefinitionCatalog")->BuildDefinitions(),
                             nullptr);
    ChallengeBoardService boards(session);
    std::set<std::string> shown, differentBoards;
    for (const char* name : {"DailyChallengeBoard", "SeasonDailyChallengeBoard", "SeasonWeeklyChallengeBoard"}) {
        const ChallengeBoardDefinition board = Assets::Load<ChallengeBoardDefinitionAsset>(name)->BuildDefinition();
        for (DateTime day(2026, 1, 1); day.Year() < 2036; day = day.AddDays(1)) {
            const auto result = ChallengeBoardScheduleService(boards).Refresh(board, DailyChallengePeriodPolicy(board.Id), day);
            ASSERT_TRUE(result.Changed()) << name << ' ' << day.ToText();
            List<std::string> goals;
            for (const ChallengeBoardSlotViewData& slot : result.Board()->Slots) goals.push_back(slot.Challenge.DefinitionId);
            shown.insert(goals.begin(), goals.end());
            differentBoards.insert(Join(goals, " "));
        }
    }
    EXPECT_EQ(std::ssize(shown), session.Runtime->DefinitionCatalog.Count());
    EXPECT_GT(differentBoards.size(), 2000u) << "a day is seldom like another";
}

}  // namespace
