#include "ui/race/results/rewarded_game_over_controller.h"

#include "economy/cards/card.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/views/back_button.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/currency/game_over_rewarded.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/sounds/audio_player_ui.h"
#include "foundation/types/economy.h"
#include "race/core/reference_manager_racing_system.h"
#include "ui/framework/animation/tween_animation_base.h"
#include "ui/framework/buttons/game_over_rewarded_analytic_logger.h"
#include "ui/framework/buttons/spend_currency_button.h"
#include "ui/framework/widgets/text_number_animator.h"
#include "ui/race/results/rewarded_spin_wheel_controller.h"
#include "ui/race/rewards/ui_reward_handler_helper.h"

DESCRIBE(RewardedGameOverController) {
    FIELD(rewardedButton);
    FIELD(rewardedVideoRewardAmountText).MayBeEmpty();
    FIELD(missOutButton);
    FIELD(originalRaceCashTextNumberAnimator).MayBeEmpty();
    FIELD(tweenAnimation);
    FIELD(missOutTweenAnimation);
    FIELD(gameOverRewardedAnalyticLogger);
    FIELD(rewardedSpinWheelController).MayBeEmpty();
    FIELD(countDownAnimationFinished);
}

Ref<GameOverRewardedRemoteData> RewardedGameOverController::SpinRemoteData() {
    const GlobalVariablesHolder_SO& global = *GlobalVariablesHolder_SO::Instance();
    constexpr const char* kKey = "gameoverrewarded_spin";
    if (!global.GetRemoteVariable<RemoteConfig_GameOverRewardedRemoteData_SO>(kKey)) return nullptr;
    return global.GetRemoteValue<GameOverRewardedRemoteData>(kKey);
}

void RewardedGameOverController::Init(bool show, int rewardedCash, int originalCash) {
    rewardedCashReward = rewardedCash;
    originalCashReward = originalCash;
    isOffered = show;
    object->SetActive(show);
    if (!show) return;

    if (rewardedSpinWheelController) rewardedSpinWheelController->Init(originalCash, SpinRemoteData());
    rewardedButton->SetBeforeAction([this] { OnWatch(); });
    rewardedButton->Init([self = Ref<RewardedGameOverController>(this)] {
        if (self) self->OnWatched();
    }, {.AnalyticItem = AnalyticItem{AnalyticItemType::race_end, "game_over_rewarded"}});
    if (rewardedVideoRewardAmountText) rewardedVideoRewardAmountText->SetText(StringHelper::Score(rewardedCash + originalCash));
    missOutTweenAnimation->FirstFrame();
    StartRoutine(WaitForEntry());
}

// In the next frame its animation has joined the timeline of the results.
Routine RewardedGameOverController::WaitForEntry() {
    co_await NextFrame();
    tweenAnimation->AddActionOnComplete(Bind<&RewardedGameOverController::OnTweenComplete>(this));
}

void RewardedGameOverController::OnTweenComplete() { missOutTweenAnimation->ComeInAnimation(); }

void RewardedGameOverController::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    if (!isOffered) return;
    rewardedButton->OnEnableInit();
    gameOverRewardedAnalyticLogger->OnEnableInit();
    if (rewardedSpinWheelController) rewardedSpinWheelController->OnEnableInit();
    missOutButton->OnClick += Bind<&RewardedGameOverController::OnMissOut>(this);
    subscriptions.Add(ButtonMessage::OnSent, Bind<&RewardedGameOverController::OnButtonMessage>(this));
}

void RewardedGameOverController::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    if (!rewardedButton->Enabled) return;
    rewardedButton->OnDisableInit();
    gameOverRewardedAnalyticLogger->OnDisableInit();
    if (rewardedSpinWheelController) rewardedSpinWheelController->OnDisableInit();
    missOutButton->OnClick -= Bind<&RewardedGameOverController::OnMissOut>(this);
    subscriptions.Clear();
}

void RewardedGameOverController::UpdateInit(float deltaTime) {
    if (isOffered && rewardedSpinWheelController) rewardedSpinWheelController->UpdateInit(deltaTime);
}

void RewardedGameOverController::RewardedOrMissOutButtonClicked() {
    tweenAnimation->UnPauseParentSequence();
    tweenAnimation->GoAnimation();
    object->SetActive(false);
    Focus::Renew();
}

void RewardedGameOverController::OnMissOut() {
    if (!std::exchange(isOffered, false)) return;
    RewardedOrMissOutButtonClicked();
    AudioPlayerUI_SO::Instance()->PlayButtonClick01();
}

void RewardedGameOverController::OnButtonMessage(const ButtonMessage& message) {
    if (message.id.name == BackButton::kName && countDownAnimationFinished) OnMissOut();
}

// A video needs memory: the race's world goes first.
void RewardedGameOverController::OnWatch() {
    if (!std::exchange(isOffered, false)) return;
    if (rewardedSpinWheelController) {
        rewardedSpinWheelController->Stop();
        rewardedCashReward =
            RewardedSpinWheelController::ExtraCash(originalCashReward, rewardedSpinWheelController->Multiplier());
    }
    ReferenceManager_RacingSystem::Instance()->GameOverWorldReleaser->Request(
        Bind<&RewardedGameOverController::OnWorldReleased>(this));
}

void RewardedGameOverController::OnWorldReleased() {
    RewardedOrMissOutButtonClicked();
    if (Enabled) rewardedButton->TrySpend();
}

void RewardedGameOverController::OnWatched() {
    const int extra = std::exchange(rewardedCashReward, 0);
    if (extra <= 0) return;
    if (originalRaceCashTextNumberAnimator) originalRaceCashTextNumberAnimator->PlayOnEnable(originalCashReward + extra, 1);
    AddCashReward(extra);
}

void RewardedGameOverController::AddCashReward(int amount) {
    LocalCurrencyManager_SO::Instance()->Add(LocalCurrencyType::CASH, amount,
                                             {AnalyticItemSourceCategory::ads, "race_win_rewarded"});
    UIRewardHandlerHelper::ShowReward({}, {New<LocalCurrencyCard>(amount, LocalCurrencyType::CASH)}, false);
}
