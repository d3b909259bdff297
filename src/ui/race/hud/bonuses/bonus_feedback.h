#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class InRaceBonusAnimationTweens;
class InRaceBonusController_Base;

// Decides which bonus the banner shows: the newest, once the one before it has been read.
class InRaceUIFeedbackController : public ElementBaseUpdate {
public:
    static constexpr float kLeastShowSeconds = 1, kLingerSeconds = 2;

    Ref<InRaceBonusAnimationTweens> inRaceBonusAnimationTweens;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnInRaceBonusActivationStateChanged(Ref<InRaceBonusController_Base> controller, bool activated);
    void InsertByPriority(const Ref<InRaceBonusController_Base>& controller);
    void Show(Ref<InRaceBonusController_Base> controller, bool fromEmpty);
    void Hide();

    List<Ref<InRaceBonusController_Base>> bonusShowList;  // the last is the next to show
    Ref<InRaceBonusController_Base> activeController;     // none while the banner only lingers
    bool isShowing = false;
    float minShowTimer = 0, completelyHideTimer = 0;  // s
    int lastShowFrame = -1;
    bool lastShowFromEmpty = false;
    Subscriptions subscriptions{this};
};
