#include "ui/race/hud/bonuses/bonus_banner.h"

#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/currency/currency.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "race/scoring/in_race_bonus_controller_base.h"

DESCRIBE(InRaceBonusAnimationTweens) {
    FIELD(icon).MayBeEmpty();
    FIELD(iconBgColorRectTransform).MayBeEmpty();
    FIELD(valueTextBgRT);
    FIELD(headerTextBgRT);
    FIELD(headerText);
    FIELD(valueText);
    FIELD(valueUnitText).MayBeEmpty();
    FIELD(valueParentCanvasGroup);
    FIELD(xOffset);
}

void InRaceBonusAnimationTweens::FirstInit() {
    ElementBase::FirstInit();
    BuildSwap();
    BuildComeAndGo();
}

void InRaceBonusAnimationTweens::OnDestroyInit() {
    ElementBase::OnDestroyInit();
    if (!isInited) return;
    tweenSequenceComeAndGo->Kill();
    tweenSequenceSwap->Kill();
}

void InRaceBonusAnimationTweens::BuildComeAndGo() {
    tweenSequenceComeAndGo = NewSequence();
    Sequence& sequence = *tweenSequenceComeAndGo;
    sequence.SetReusable()->BindTo(this)->Pause();
    if (iconBgColorRectTransform)
        sequence.Insert(0, TweenScale(iconBgColorRectTransform.Get(), 1, 0.5f)->From(Vector3::Zero())->SetEase(Ease::OutBounce));
    for (const Ref<RectTransform>& ground : {valueTextBgRT, headerTextBgRT})
        sequence.Insert(0.2f, TweenScale(ground.Get(), 1, 0.3f)->From(Vector3::Zero()));

    RectTransform& header = headerText->Place();
    RectTransform& value = valueParentCanvasGroup->Place();
    sequence.Insert(0.4f, TweenAnchoredX(&header, header.AnchoredPosition().x, 0.3f)->FromOffset(xOffset));
    sequence.Insert(0.4f, TweenFade(headerText, 1, 0.3f)->From(0));
    sequence.Insert(0.4f, TweenAnchoredX(&value, value.AnchoredPosition().x, 0.3f)->FromOffset(-xOffset));
    sequence.Insert(0.4f, TweenFade(valueParentCanvasGroup, 1, 0.3f)->From(0));
}

void InRaceBonusAnimationTweens::BuildSwap() {
    tweenSequenceSwap = NewSequence();
    Sequence& sequence = *tweenSequenceSwap;
    sequence.SetReusable()->BindTo(this)->Pause();
    for (RectTransform* text : {&headerText->Place(), &valueParentCanvasGroup->Place()}) {
        const float y = text->AnchoredPosition().y;
        sequence.Insert(0, TweenAnchoredY(text, y - 15, 0.2f)->From(y, false));
    }
    sequence.Insert(0, TweenFade(headerText, 0, 0.2f)->From(1, false));
    sequence.Insert(0, TweenFade(valueParentCanvasGroup, 0, 0.2f)->From(1, false));
    if (icon) sequence.Insert(0, TweenScale(icon->transform, 0, 0.4f)->From(Vector3::One(), false)->SetEase(Ease::InBounce));
    sequence.OnComplete += Bind<&InRaceBonusAnimationTweens::OnSwapHidden>(this);
    sequence.OnRewind += Bind<&InRaceBonusAnimationTweens::OnSwapShown>(this);
}

void InRaceBonusAnimationTweens::DoComeInAnimation(const Ref<InRaceBonusController_Base>& controller,
                                                   const InGameBonusUIElements& look) {
    lastShowRequest = {controller, &look, controller->currentValue};
    SetUI(lastShowRequest);
    tweenSequenceComeAndGo->PlayForward();
}

void InRaceBonusAnimationTweens::DoSwapAnimation(const Ref<InRaceBonusController_Base>& controller,
                                                 const InGameBonusUIElements& look) {
    lastShowRequest = {controller, &look, controller->currentValue};
    SwapToLastRequest();
}

void InRaceBonusAnimationTweens::SwapToLastRequest() {
    activeControllerInUI = {};
    if (currentSwapState != SwapState::NotStarted) return;
    currentSwapState = SwapState::Hiding;
    tweenSequenceSwap->PlayForward();
}

void InRaceBonusAnimationTweens::OnSwapHidden() {
    currentSwapState = SwapState::Showing;
    SetUI(lastShowRequest);
    tweenSequenceSwap->PlayBackward();
}

void InRaceBonusAnimationTweens::OnSwapShown() {
    currentSwapState = SwapState::NotStarted;
    if (lastShowRequest.Controller != activeControllerInUI.Controller) SwapToLastRequest();
}

void InRaceBonusAnimationTweens::DoGoOutAnimation() {
    activeControllerInUI = lastShowRequest = {};
    // A swap that stayed half done would leave the next banner out of place, and never swap again.
    if (std::exchange(currentSwapState, SwapState::NotStarted) != SwapState::NotStarted) tweenSequenceSwap->Rewind();
    tweenSequenceComeAndGo->PlayBackward();
}

void InRaceBonusAnimationTweens::SetUI(const ActiveControllerWithUI& bonus) {
    activeControllerInUI = bonus;
    const InGameBonusUIElements& look = *bonus.UIConstants;
    headerText->SetText(look.HeaderLocalizationKey());
    if (icon) icon->SetSprite(look.icon);
    if (iconBgColorRectTransform) iconBgColorRectTransform->Get<Graphic>()->SetColor(look.iconBgColor);
    if (valueUnitText) valueUnitText->SetText(look.UnitText());
    shownScore = -1;
    UpdateInit();
}

void InRaceBonusAnimationTweens::UpdateInit() {
    if (!activeControllerInUI.Controller) return;
    const int score = ToInt(std::max(activeControllerInUI.Controller->currentValue, activeControllerInUI.Points));
    if (std::exchange(shownScore, score) != score) valueText->SetText(CurrencyStringConverter::ToCurrency(score));
}
