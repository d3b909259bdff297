/*
 * Entrances by alpha, position or scale, each adding one eased tween to the sequence of its base,
 * and an endless turn that stands apart from that base and starts by itself. An empty target is
 * looked up on the first build and kept in its field for later ones.
 */
#include "ui/framework/animation/generic_animations.h"

#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/tween/tween.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui_tweens.h"

DESCRIBE(AGenericAlphaAnimation) {
    FIELD(rectTransform).MayBeEmpty();
    FIELD(canvasGroup).MayBeEmpty();
    FIELD(speed);
    FIELD(fromAlpha);
    FIELD(toAlpha);
    FIELD(ease);
}
DESCRIBE(AGenericMoveAnimation) {
    FIELD(rectTransform).MayBeEmpty();
    FIELD(direction);
    FIELD(speed);
    FIELD(fromOffset);
    FIELD(ease);
}
DESCRIBE(AGenericScaleAnimation) {
    FIELD(rectTransform).MayBeEmpty();
    FIELD(speed);
    FIELD(fromScale);
    FIELD(toScale);
    FIELD(ease);
}
DESCRIBE(SimpleRotateAnimation) {
    FIELD(time);
    FIELD(clockwise);
}

void AGenericAlphaAnimation::CreateTween(Sequence& sequence) {
    // An object without a CanvasGroup gets one here.
    if (!canvasGroup) canvasGroup = object->GetOrAdd<CanvasGroup>();
    sequence.Append(TweenFade(canvasGroup, toAlpha, speed)->From(fromAlpha)->SetEase(ease));
}

// By the anchored position, so that the part keeps to its edge when the window changes its shape.
void AGenericMoveAnimation::CreateTween(Sequence& sequence) {
    if (!rectTransform) rectTransform = Get<RectTransform>();
    Ref<ValueTween<Vector2>> move = TweenAnchoredPosition(rectTransform, rectTransform->AnchoredPosition(), speed);
    // A direction of (0, 1) and an offset of 50 start it (0, 50) away from its place.
    sequence.Append(move->FromOffset(direction * fromOffset)->SetEase(ease));
    // The wait is part of what is repeated: a move of 0.5 s and a wait of 2 s make a loop of 2.5
    // s.
    if (isLooped) sequence.AppendInterval(loopWaitTime)->SetLoops(Tween::kEndless);
}

void AGenericScaleAnimation::CreateTween(Sequence& sequence) {
    if (!rectTransform) rectTransform = Get<RectTransform>();
    sequence.Append(TweenScale(rectTransform.Get(), toScale, speed)->From(Vector3::One() * fromScale)->SetEase(ease));
}

void SimpleRotateAnimation::Start() {
    // A whole turn ends at the angle where it began, so the loop has no jump, and the linear ease
    // keeps the speed even across the seam.
    TweenLocalAngles(transform, {0, 0, clockwise ? 360.f : -360.f}, time)
        ->Relative()
        ->SetEase(Ease::Linear)
        ->SetLoops(Tween::kEndless)
        ->SetUnscaled();
}
