#pragma once

#include "ui/framework/core/element_base.h"

class CanvasGroup;
struct InGameBonusUIElements;
class InRaceBonusController_Base;
class Label;
class Picture;
class RectTransform;
class Sequence;

// The banner that names a bonus and counts its points: how it comes, swaps its content, and goes.
class InRaceBonusAnimationTweens : public ElementBase {
public:
    Ref<Picture> icon;
    Ref<RectTransform> iconBgColorRectTransform, valueTextBgRT, headerTextBgRT;
    Ref<Label> headerText, valueText, valueUnitText;
    Ref<CanvasGroup> valueParentCanvasGroup;
    float xOffset = 20;  // units from which the texts come

    void DoComeInAnimation(const Ref<InRaceBonusController_Base>& controller, const InGameBonusUIElements& look);
    // Of several that are asked for during one swap, the last is shown.
    void DoSwapAnimation(const Ref<InRaceBonusController_Base>& controller, const InGameBonusUIElements& look);
    void DoGoOutAnimation();

    void FirstInit() override;
    void UpdateInit();
    void OnDestroyInit() override;

private:
    enum class SwapState { NotStarted, Hiding, Showing };
    struct ActiveControllerWithUI {
        Ref<InRaceBonusController_Base> Controller;
        const InGameBonusUIElements* UIConstants = nullptr;
        float Points = 0;  // when it was asked for: the bonus may end before it is shown
    };
    void BuildComeAndGo();
    void BuildSwap();
    void SetUI(const ActiveControllerWithUI& bonus);
    void SwapToLastRequest();
    void OnSwapHidden();
    void OnSwapShown();

    Ref<Sequence> tweenSequenceComeAndGo, tweenSequenceSwap;
    ActiveControllerWithUI activeControllerInUI, lastShowRequest;
    int shownScore = -1;
    SwapState currentSwapState = SwapState::NotStarted;
};
