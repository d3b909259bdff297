#include "ui/race/hud/bonuses/bonus_feedback.h"

#include "foundation/events/hubs.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "race/scoring/in_race_bonus_controller_base.h"
#include "ui/race/hud/bonuses/bonus_banner.h"

DESCRIBE(InRaceUIFeedbackController) { FIELD(inRaceBonusAnimationTweens); }

void InRaceUIFeedbackController::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    inRaceBonusAnimationTweens->OnEnableInit();
    subscriptions.Add(InGameHub::OnInRaceBonusActivationStateChanged,
                      Bind<&InRaceUIFeedbackController::OnInRaceBonusActivationStateChanged>(this));
}

void InRaceUIFeedbackController::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    inRaceBonusAnimationTweens->OnDisableInit();
    subscriptions.Clear();
}

void InRaceUIFeedbackController::OnDestroyInit() {
    ElementBaseUpdate::OnDestroyInit();
    inRaceBonusAnimationTweens->OnDestroyInit();
}

void InRaceUIFeedbackController::OnInRaceBonusActivationStateChanged(Ref<InRaceBonusController_Base> controller, bool activated) {
    bonusShowList.Remove(controller);
    if (activated) {
        InsertByPriority(controller);
        const bool outranks =
            lastShowFrame == Time::Frame() && activeController && controller->Priority() < activeController->Priority();
        if (!isShowing) Show(controller, true);
        else if (outranks) Show(controller, lastShowFromEmpty);
    } else if (activeController == controller) {
        activeController = nullptr;
        if (controller->EndedImmediately && bonusShowList.empty()) Hide();
    }
}

// Of those that began in one frame, the most important comes last.
void InRaceUIFeedbackController::InsertByPriority(const Ref<InRaceBonusController_Base>& controller) {
    auto at = bonusShowList.end();
    while (at != bonusShowList.begin() && at[-1]->NotifyStartFrame == controller->NotifyStartFrame &&
           at[-1]->Priority() < controller->Priority())
        --at;
    bonusShowList.insert(at, controller);
}

void InRaceUIFeedbackController::UpdateInit(float deltaTime) {
    if (!isShowing) return;
    minShowTimer += deltaTime;
    if (minShowTimer > kLeastShowSeconds && !bonusShowList.empty() && bonusShowList.back() != activeController)
        Show(bonusShowList.back(), false);
    if (activeController) return inRaceBonusAnimationTweens->UpdateInit();
    completelyHideTimer += deltaTime;
    if (completelyHideTimer > kLingerSeconds) Hide();
}

void InRaceUIFeedbackController::Show(Ref<InRaceBonusController_Base> controller, bool fromEmpty) {
    activeController = controller;
    minShowTimer = completelyHideTimer = 0;
    isShowing = true;
    lastShowFromEmpty = fromEmpty;
    lastShowFrame = Time::Frame();
    const InGameBonusUIElements& look = UIElementsConstantsHolder_SO::Instance()->inGameBonusTypeDict.At(controller->BonusType());
    if (fromEmpty) inRaceBonusAnimationTweens->DoComeInAnimation(controller, look);
    else inRaceBonusAnimationTweens->DoSwapAnimation(controller, look);
}

void InRaceUIFeedbackController::Hide() {
    isShowing = false;
    inRaceBonusAnimationTweens->DoGoOutAnimation();
}
