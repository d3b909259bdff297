#include "ui/race/daily_goals/daily_goals_view_manager.h"

#include "challenges/game/challenge_system_service.h"
#include "challenges/game/daily_challenge_service.h"
#include "challenges/game/daily_goals_rewards.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "foundation/time/unbiased_timer.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/widgets/countdown_text.h"
#include "ui/race/daily_goals/challenge_rows.h"

DESCRIBE(DailyGoalsViewManager) {
    FIELD(dailyGoalsRewardsSo);
    FIELD(mainRewardImage);
    FIELD(completionRewardIcon);
    FIELD(completionRewardText);
    FIELD(completionClaimed).MayBeEmpty();
    FIELD(infoTextParams);
    FIELD(infoHighlightColor);
    FIELD(counterTimeTextSetter);
    FIELD(spawnTransform);
    FIELD(dailyGoalProgressRowPrefab);
    FIELD(rowColors);
    FIELD(claimAllButton);
}
DESCRIBE(DailyGoalsNotificationUI) {}

namespace {
int PlaceInList(const ChallengeViewData& goal) {
    return goal.State == ChallengeProgressState::ReadyToComplete ? -1 : static_cast<int>(goal.State);
}
}  // namespace

void DailyGoalsViewManager::FirstInit() {
    ViewManagerIuPdate::FirstInit();
    for (Transform* child : spawnTransform->Children())
        if (const auto row = child->Get<DailyGoalProgressRow>()) authoredRows.push_back(row);
    for (const auto& row : authoredRows) row->object->SetActive(false);
    claimAllButton.AddListener(Bind<&DailyGoalsViewManager::OnClickClaimAll>(this));
}

void DailyGoalsViewManager::OnEnableInit() {
    ViewManagerIuPdate::OnEnableInit();
    OnBoardRefreshed(DailyChallengeService::IsInitialized() ? DailyChallengeService::Refresh() : ChallengeBoardRefreshResult());
    if (boardInstanceIds.empty()) return;
    subscriptions.Add(DailyChallengeService::Refreshed, Bind<&DailyGoalsViewManager::OnBoardRefreshed>(this));
    subscriptions.Add(ChallengeSystemService::Changed, Bind<&DailyGoalsViewManager::OnChallengeChanged>(this));
}

void DailyGoalsViewManager::OnDisableInit() {
    ViewManagerIuPdate::OnDisableInit();
    subscriptions.Clear();
    ClearBoardView();
}

void DailyGoalsViewManager::ShowAnew() {
    OnDisableInit();
    OnEnableInit();
}

void DailyGoalsViewManager::UpdateInit(float deltaTime) {
    ViewManagerIuPdate::UpdateInit(deltaTime);
    if (counterTimeTextSetter->Enabled) counterTimeTextSetter->UpdateInit(deltaTime);
}

// --- the board ---

void DailyGoalsViewManager::OnBoardRefreshed(const ChallengeBoardRefreshResult& result) {
    ClearBoardView();
    ShowCompletionReward();
    RenderBoard(result);
    UpdateClaims();
}

void DailyGoalsViewManager::RenderBoard(const ChallengeBoardRefreshResult& result) {
    constexpr int kExpected = DailyChallengeService::RequiredChallengeCount;
    const ChallengeBoardViewData* board = result.Board();
    if (!board || !result.Period) return LogError("Daily challenge board could not be opened.");
    if (board->Slots.Count() != kExpected)
        return LogError(
            Format("Daily challenge board returned {0} challenges; {1} were expected.", board->Slots.Count(), kExpected));

    const bool isClosed = result.Status == ChallengeBoardRefreshStatus::ActivationFailed;  // the clock has gone back into it
    infoTextParams->SetTerm(isClosed ? "DAILY_GOALS/CLOSED" : "DAILY_GOALS/INFO");
    counterTimeTextSetter->Init(
        UnbiasedTimerObject::CreateTimerObject("daily-board:" + board->PeriodId, result.Period->EndsAtUtc));
    counterTimeTextSetter->OnEnableInit();
    List<ChallengeViewData> goals;
    for (const ChallengeBoardSlotViewData& slot : board->Slots) {
        boardInstanceIds.push_back(slot.Challenge.InstanceId);
        goals.push_back(slot.Challenge);
    }
    std::ranges::stable_sort(goals, {}, PlaceInList);
    for (const ChallengeViewData& goal : goals) AddRow(goal);
}

void DailyGoalsViewManager::ShowCompletionReward() {
    const DailyGoalsRewards_SO& reward = *dailyGoalsRewardsSo;
    const bool isCash = reward.completionRewardCurrency == DailyCompletionRewardCurrency::Cash;
    const LocalCurrencyType type = isCash ? LocalCurrencyType::CASH : LocalCurrencyType::GOLD;
    const std::string usual =
        UIElementsConstantsHolder_SO::Instance()->GetLocalCurrencySprite(type, reward.completionRewardAmount);
    const std::string amount = StringHelper::Score(reward.completionRewardAmount);
    mainRewardImage->Init(reward.completionRewardSprite.empty() ? usual : reward.completionRewardSprite);
    completionRewardIcon->Init(reward.completionRewardIconSprite);
    completionRewardText->SetText(amount);
    infoTextParams->SetValue("color", "#" + infoHighlightColor.ToHex());
    infoTextParams->SetValue("reward", CurrencyStringConverter::CurrencyIcons[static_cast<size_t>(type)] + amount);
}

void DailyGoalsViewManager::AddRow(const ChallengeViewData& challenge) {
    const int place = instantiatedPrefabs.Count();
    const Ref<DailyGoalProgressRow> row = place < authoredRows.Count()
                                              ? authoredRows[place]
                                              : ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(
                                                    dailyGoalProgressRowPrefab, {}, spawnTransform.Get(), false);
    row->object->SetActive(true);
    row->Init(challenge, rowColors.empty() ? Color::White() : rowColors[place % rowColors.Count()]);
    row->OnEnableInit();
    instantiatedPrefabs.push_back(row);
}

void DailyGoalsViewManager::ClearBoardView() {
    counterTimeTextSetter->OnDisableInit();
    mainRewardImage->ReleaseAddressed();
    completionRewardIcon->ReleaseAddressed();
    for (const auto& row : std::exchange(instantiatedPrefabs, {})) {
        row->OnDisableInit();
        row->object->SetActive(false);
        if (!authoredRows.Contains(row)) ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(row, true);
    }
    boardInstanceIds.clear();
}

// --- claims ---

List<std::string> DailyGoalsViewManager::GetClaimableChallengeIds() const {
    List<std::string> ready = boardInstanceIds;
    std::erase_if(ready, [](const std::string& id) {
        const std::optional<ChallengeViewData> now = ChallengeSystemService::TryGetChallenge(id);
        return !now || now->State != ChallengeProgressState::ReadyToComplete;
    });
    return ready;
}

void DailyGoalsViewManager::OnClickClaimAll() {
    for (const std::string& id : GetClaimableChallengeIds()) DailyGoalProgressRow::Claim(id);
}

void DailyGoalsViewManager::OnChallengeChanged(const ChallengeSessionChange& change) {
    if (boardInstanceIds.Contains(change.Challenge.InstanceId)) UpdateClaims();
}

// The service pays for all ten only when they are claimed, and once a day.
void DailyGoalsViewManager::UpdateClaims() {
    claimAllButton.SetInteractable(!GetClaimableChallengeIds().empty());
    if (boardInstanceIds.empty()) return;
    const ChallengeClaimResult result =
        DailyChallengeService::TryClaimCompletionReward(dailyGoalsRewardsSo->BuildCompletionReward());
    if (result.Status == ChallengeClaimStatus::GrantFailed)
        LogError("Daily completion reward could not be granted: " + result.Error);
    if (completionClaimed) completionClaimed->SetActive(DailyChallengeService::IsCompletionRewardClaimed());
}

void DailyGoalsNotificationUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    Show(DailyChallengeService::IsInitialized() ? DailyChallengeService::Refresh() : ChallengeBoardRefreshResult());
    subscriptions.Add(DailyChallengeService::Refreshed, Bind<&DailyGoalsNotificationUI::Show>(this));
}

void DailyGoalsNotificationUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void DailyGoalsNotificationUI::Show(const ChallengeBoardRefreshResult& goals) {
    const auto waits = [](const ChallengeBoardSlotViewData& slot) {
        return slot.Challenge.State == ChallengeProgressState::ReadyToComplete;
    };
    object->SetActive(goals.Board() && std::ranges::any_of(goals.Board()->Slots, waits));
}
