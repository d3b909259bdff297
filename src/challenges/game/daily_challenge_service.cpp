#include "challenges/game/daily_challenge_service.h"

#include "challenges/game/refresh_timer.h"
#include "engine/text/format.h"

namespace {

constexpr const char* kDailyGoals = "daily-goals";
constexpr const char* kNoDailyBoard = "Daily board hazır değil.";

[[clang::no_destroy]] std::optional<ChallengeBoardDefinition> dailyGoalsBoard;
[[clang::no_destroy]] std::optional<ChallengeBoardRefreshResult> dailyGoalsResult;
[[clang::no_destroy]] ChallengeRefreshTimer dailyGoalsTimer("Daily", [] { DailyChallengeService::Refresh(); });

bool IsInState(const ChallengeBoardSlotViewData& slot, ChallengeProgressState state) {
    const std::optional<ChallengeViewData> now = ChallengeSystemService::TryGetChallenge(slot.Challenge.InstanceId);
    return now && now->State == state;
}

ChallengeBoardState* SavedStateOf(const ChallengeBoardViewData& board) {
    List<ChallengeBoardState>& boards = ChallengeSystemService::Session().SaveData->Boards;
    const auto found = std::ranges::find_if(boards, [&](const ChallengeBoardState& saved) {
        return saved.BoardId == board.BoardId && saved.BoardVersion == board.BoardVersion && saved.PeriodId == board.PeriodId;
    });
    return found == boards.end() ? nullptr : &*found;
}

bool IsMarkedAsPaid(const ChallengeBoardViewData& board) {
    const ChallengeBoardState* saved = SavedStateOf(board);
    return saved && saved->CompletionPaid;
}

const ChallengeDefinitionKey* CandidateOf(const ChallengeBoardSlotViewData& slot, const std::string& definitionId) {
    const List<ChallengeDefinitionKey>& candidates = dailyGoalsBoard->FindSlot(slot.SlotId)->Candidates;
    const auto found = std::ranges::find(candidates, definitionId, &ChallengeDefinitionKey::Id);
    return found == candidates.end() ? nullptr : &*found;
}

// From the cursor on, in the first slot that can take it and shows none of the wanted ones.
void PlaceGoal(const std::string& id, const List<std::string>& wanted, const ChallengeBoardViewData& board, size_t& cursor,
               List<std::string>& report) {
    if (std::ranges::any_of(board.Slots, [&](const auto& slot) { return slot.Challenge.DefinitionId == id; }))
        return report.push_back(id + ": zaten board'da");
    while (cursor < board.Slots.size()) {
        const ChallengeBoardSlotViewData& slot = board.Slots[cursor++];
        const ChallengeDefinitionKey* candidate = CandidateOf(slot, id);
        if (!candidate || wanted.Contains(slot.Challenge.DefinitionId) || !IsInState(slot, ChallengeProgressState::InProgress))
            continue;
        std::string error;
        if (ChallengeSystemService::TryReplaceBoardAssignment(*dailyGoalsBoard, board.PeriodId, slot.SlotId, *candidate, error))
            return report.push_back(Format("{0}: {1} ({2} yerine)", id, slot.SlotId, slot.Challenge.DefinitionId));
        report.push_back(Format("{0}: {1} olmadı ({2})", id, slot.SlotId, error));
    }
    report.push_back(id + ": uygun slot yok");
}

}  // namespace

Event<const ChallengeBoardRefreshResult&> DailyChallengeService::Refreshed;

ChallengeBoardRefreshResult DailyChallengeService::Initialize() {
    const Ref<ChallengeBoardDefinitionAsset> asset = Assets::Load<ChallengeBoardDefinitionAsset>(BoardResourceName);
    if (!asset) throw std::logic_error(Format("Daily challenge board resource '{0}' was not found.", BoardResourceName));
    ChallengeBoardDefinition board = asset->BuildDefinition();
    if (board.Slots.Count() != RequiredChallengeCount)
        throw std::logic_error(Format("Daily challenge board must contain exactly {0} slots, but contains {1}.",
                                      RequiredChallengeCount, board.Slots.Count()));
    dailyGoalsBoard = std::move(board);
    return Refresh();
}

void DailyChallengeService::Shutdown() {
    dailyGoalsTimer.Remove();
    dailyGoalsBoard.reset();
    dailyGoalsResult.reset();
    Refreshed.Clear();
}

bool DailyChallengeService::IsInitialized() { return dailyGoalsBoard.has_value(); }
const std::optional<ChallengeBoardRefreshResult>& DailyChallengeService::Current() { return dailyGoalsResult; }

ChallengeBoardRefreshResult DailyChallengeService::Refresh() {
    if (!dailyGoalsBoard) throw std::logic_error("Daily challenge service has not been initialized.");
    const ChallengeBoardRefreshResult result =
        ChallengeSystemService::RefreshBoard(*dailyGoalsBoard, DailyChallengePeriodPolicy(kDailyGoals), ChallengeClock::UtcNow());
    dailyGoalsResult = result;
    if (result.Status == ChallengeBoardRefreshStatus::ActivationFailed) {  // no button will claim today's goals
        const ChallengeBoardState today{dailyGoalsBoard->Id, dailyGoalsBoard->Version, result.Period->Id};
        ChallengeSystemService::ClaimEarned(today.ProgressPeriodId());
    }
    dailyGoalsTimer.Set("daily-challenges:" + result.Period->Id, result.Period->EndsAtUtc);
    Refreshed(result);
    return result;
}

ChallengeClaimResult DailyChallengeService::TryClaimCompletionReward(const ChallengeRewardDefinition& reward) {
    const ChallengeBoardViewData* board = CurrentBoard();
    if (!board || board->Slots.empty() ||
        !std::ranges::all_of(board->Slots, [](const auto& slot) { return IsInState(slot, ChallengeProgressState::Completed); }))
        return {ChallengeClaimStatus::NotReady};
    const std::string sourceId = ChallengeSession::CompletionSourceId(kDailyGoals, board->PeriodId);
    const std::string transactionId = ChallengeSession::TransactionIdOf(sourceId);
    if (IsMarkedAsPaid(*board) && !ChallengeSystemService::HasRewardReceipt(transactionId))
        return {ChallengeClaimStatus::AlreadyClaimed};

    const ChallengeBoardViewData claimed = *board;  // who hears of the grant may refresh
    const ChallengeClaimResult result = ChallengeSystemService::ClaimRewardOnce(transactionId, sourceId, reward);
    if (ChallengeBoardState* saved = SavedStateOf(claimed); saved && result.Receipt) saved->CompletionPaid = true;
    return result;
}

bool DailyChallengeService::IsCompletionRewardClaimed() {
    const ChallengeBoardViewData* board = CurrentBoard();
    if (!board) return false;
    const std::string sourceId = ChallengeSession::CompletionSourceId(kDailyGoals, board->PeriodId);
    return IsMarkedAsPaid(*board) || ChallengeSystemService::HasRewardReceipt(ChallengeSession::TransactionIdOf(sourceId));
}

std::string DailyChallengeService::DebugPlaceOnCurrentBoard(const List<std::string>& definitionIds) {
    if (!CurrentBoard()) return kNoDailyBoard;
    const ChallengeBoardViewData board = *CurrentBoard();
    List<std::string> report;
    size_t cursor = 0;
    for (const std::string& id : definitionIds) PlaceGoal(id, definitionIds, board, cursor, report);
    Refresh();
    return Join(report, "\n");
}

std::string DailyChallengeService::DebugCompleteAllOnCurrentBoard() {
    if (!CurrentBoard() || !ChallengeSystemService::IsInitialized()) return kNoDailyBoard;
    const List<ChallengeBoardSlotViewData> slots = CurrentBoard()->Slots;
    int forced = 0;
    for (const ChallengeBoardSlotViewData& slot : slots)
        forced += ChallengeSystemService::Session().Runtime->Engine.DebugForceReady(slot.Challenge.InstanceId);
    Refresh();
    return Format("{0} görev tamamlandı (claim edilmedi), {1} görev zaten bitmiş/aktif değil.", forced, slots.Count() - forced);
}

std::string DailyChallengeService::DebugRerollCurrentBoard() {
    if (!CurrentBoard()) return kNoDailyBoard;
    std::string error;
    const bool rerolled =
        ChallengeSystemService::DebugRerollBoard(*dailyGoalsBoard, std::string(CurrentBoard()->PeriodId), error);
    Refresh();
    if (!rerolled || !CurrentBoard()) return "Yeni görevler konamadı: " + error;
    std::string report = "Yeni görevler (sıfırlandı):";
    for (const ChallengeBoardSlotViewData& slot : CurrentBoard()->Slots)
        report += '\n' + slot.SlotId + ": " + slot.Challenge.DefinitionId;
    return report;
}
