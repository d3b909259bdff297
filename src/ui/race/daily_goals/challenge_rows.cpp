#include "ui/race/daily_goals/challenge_rows.h"

#include "challenges/game/challenge_system_service.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/currency/currency.h"
#include "ui/race/daily_goals/challenge_description_formatter.h"

DESCRIBE(ChallengeProgressRowBase) {
    FIELD(nameText);
    FIELD(progressText);
    FIELD(slider);
    FIELD(bgImage);
    FIELD(completedPanel);
}
DESCRIBE(DailyGoalProgressRow) {
    FIELD(rewardText);
    FIELD(buttonIntearactibleExtention);
    FIELD(claimedText);
}

void ChallengeProgressRowBase::Init(ChallengeViewData shown, Color color) {
    challenge = std::move(shown);
    SetRowColor(color);
}

void ChallengeProgressRowBase::SetRowColor(Color color) { bgImage->SetColor(color); }

void ChallengeProgressRowBase::OnEnableInit() {
    ElementBase::OnEnableInit();
    Refresh(challenge);
}

void ChallengeProgressRowBase::Refresh(ChallengeViewData shown) {
    challenge = std::move(shown);
    SetChallengeName();
    slider->SetFillAmount(static_cast<float>(challenge.NormalizedProgress));
    progressText->SetText(ChallengeDescriptionFormatter::GetProgress(challenge));
    UpdateCompleteState();
}

void ChallengeProgressRowBase::SetChallengeName() { nameText->SetText(ChallengeDescriptionFormatter::GetDescription(challenge)); }
void ChallengeProgressRowBase::UpdateCompleteState() { completedPanel->SetActive(IsPaid()); }

// What had been reached when the clock went back is paid without a claim.
bool ChallengeProgressRowBase::IsPaid() const {
    return challenge.State == ChallengeProgressState::Completed ||
           (challenge.State == ChallengeProgressState::Invalidated && challenge.NormalizedProgress >= 1);
}

void DailyGoalProgressRow::OnEnableInit() {
    ChallengeProgressRowBase::OnEnableInit();
    UpdateRewardText();
    subscriptions.Add(ChallengeSystemService::Changed, Bind<&DailyGoalProgressRow::OnChallengeChanged>(this));
    buttonIntearactibleExtention.AddListener(Bind<&DailyGoalProgressRow::OnClickClaim>(this));
}

void DailyGoalProgressRow::OnDisableInit() {
    ChallengeProgressRowBase::OnDisableInit();
    subscriptions.Clear();
    buttonIntearactibleExtention.RemoveListener(Bind<&DailyGoalProgressRow::OnClickClaim>(this));
}

void DailyGoalProgressRow::UpdateRewardText() {
    const auto type = challenge.HasReward() ? EnumValue<LocalCurrencyType>(challenge.RewardAssetId) : std::nullopt;
    rewardText->SetText(type ? CurrencyStringConverter::ToCurrencyWithIcon(std::trunc(challenge.RewardAmount), *type) : "");
}

void DailyGoalProgressRow::UpdateCompleteState() {
    ChallengeProgressRowBase::UpdateCompleteState();
    buttonIntearactibleExtention.ShowButton(!IsPaid());
    buttonIntearactibleExtention.SetInteractable(challenge.State == ChallengeProgressState::ReadyToComplete);
    claimedText->SetActive(IsPaid());
}

void DailyGoalProgressRow::OnClickClaim() {
    if (challenge.State == ChallengeProgressState::ReadyToComplete) Claim(std::string(challenge.InstanceId));
}

void DailyGoalProgressRow::Claim(const std::string& instanceId) {
    const ChallengeClaimResult result = ChallengeSystemService::Claim(instanceId);
    if (result.Status == ChallengeClaimStatus::GrantFailed)
        LogError("Daily challenge reward could not be granted (" + instanceId + "): " + result.Error);
}

void DailyGoalProgressRow::OnChallengeChanged(const ChallengeSessionChange& change) {
    if (change.Challenge.InstanceId == challenge.InstanceId) Refresh(change.Challenge);
}
