/*
 * Fills the sequences for the parts of the results from two shared moves, a slide and a bounce,
 * with some fades and a tint. Append puts a step after what is there and Join runs it beside the
 * last one, so the order of the calls is the order on screen. Each step lasts animationSpeed,
 * which is a time in seconds.
 */
#include "ui/framework/animation/game_over_animations.h"

#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui_tweens.h"

DESCRIBE(GameOverBonusDetailUIAnimation) {}
DESCRIBE(GameOverCarImageAnimation) {
    FIELD(carRT);
    FIELD(carImage);
    FIELD(isLeft);
    FIELD(xOffset);
}
DESCRIBE(GameOverFastForwardButtonAnimation) {
    FIELD(invisibleSkipButton);
}
DESCRIBE(GameOverObjectiveDetailAnimation) {
    FIELD(checkIconRT);
    FIELD(textCanvasGroup);
}
DESCRIBE(MultipleOpponentInfoAnimation) {
    FIELD(pilotIconRT);
    FIELD(racerNameRT);
    FIELD(positionRT);
    FIELD(timerCanvasGroup);
}
DESCRIBE(WinPanelAnimations) { FIELD(carInfoRT); }

namespace {

// The end is where the part stands when the sequence is built: one resting at x 100 with an offset
// of 370 starts at 470. A negative offset brings it from the left.
Ref<Tween> SlideIn(const Ref<RectTransform>& rect, float fromRight, float seconds) {
    return TweenAnchoredX(rect, rect->AnchoredPosition().x, seconds)->FromOffset(fromRight);
}

Ref<Tween> BounceIn(const Ref<RectTransform>& rect, float seconds) {
    return TweenScale(rect.Get(), 1, seconds)->From(Vector3::Zero())->SetEase(Ease::OutBounce);
}

}  // namespace

void GameOverBonusDetailUIAnimation::CreateTween(Sequence& sequence) {
    sequence.Append(SlideIn(Get<RectTransform>(), 370, animationSpeed));
}

void GameOverCarImageAnimation::CreateTween(Sequence& sequence) {
    sequence.Append(SlideIn(carRT, isLeft ? -xOffset : xOffset, animationSpeed));
    // The car starts dark and fully transparent and reaches its own colours as the slide ends.
    sequence.Join(TweenColor(carImage, Color::White(), animationSpeed)->From({0.3f, 0.3f, 0.3f, 0}));
}

void GameOverFastForwardButtonAnimation::CreateTween(Sequence& sequence) {
    // The two calls must enclose the base's move. When it is looped, the base has also appended
    // its wait, so touches come back only after that.
    sequence.InsertCall(0, [this] { invisibleSkipButton->raycastTarget = false; });
    AGenericMoveAnimation::CreateTween(sequence);
    sequence.AppendCall([this] { invisibleSkipButton->raycastTarget = true; });
}

void GameOverObjectiveDetailAnimation::CreateTween(Sequence& sequence) {
    sequence.Append(SlideIn(&textCanvasGroup->Place(), -50, animationSpeed));
    sequence.Join(TweenFade(textCanvasGroup, 1, animationSpeed)->From(0));
    // The check mark waits for the text: at 0.3 s a step it bounces from 0.3 to 0.6 s.
    sequence.Append(BounceIn(checkIconRT, animationSpeed));
}

void MultipleOpponentInfoAnimation::CreateTween(Sequence& sequence) {
    // One after the other, so at 0.3 s a step the timer begins to fade in at 0.9 s and is done at
    // 1.2 s.
    for (const Ref<RectTransform>& part : {pilotIconRT, racerNameRT, positionRT}) sequence.Append(BounceIn(part, animationSpeed));
    sequence.Append(TweenFade(timerCanvasGroup, 1, animationSpeed)->From(0));
}

void WinPanelAnimations::CreateTween(Sequence& sequence) { sequence.Append(SlideIn(carInfoRT, 200, animationSpeed)); }
