DESCRIBE(AGenericAlphaAnimation) {
    Field("rectTransform", &AGenericAlphaAnimation::rectTransform).MayBeEmpty();
    Field("canvasGroup", &AGenericAlphaAnimation::canvasGroup).MayBeEmpty();
    Field("speed", &AGenericAlphaAnimation::speed);
    Field("fromAlpha", &AGenericAlphaAnimation::fromAlpha);
    Field("toAlpha", &AGenericAlphaAnimation::toAlpha);
    Field("ease", &AGenericAlphaAnimation::ease);
}
DESCRIBE(AGenericMoveAnimation) {
    Field("rectTransform", &AGenericMoveAnimation::rectTransform).MayBeEmpty();
    Field("direction", &AGenericMoveAnimation::direction);
    Field("speed", &AGenericMoveAnimation::speed);
    Field("fromOffset", &AGenericMoveAnimation::fromOffset);
    Field("ease", &AGenericMoveAnimation::ease);
}
DESCRIBE(AGenericScaleAnimation) {
    Field("rectTransform", &AGenericScaleAnimation::rectTransform).MayBeEmpty();
    Field("speed", &AGenericScaleAnimation::speed);
    Field("fromScale", &AGenericScaleAnimation::fromScale);
    Field("toScale", &AGenericScaleAnimation::toScale);
    Field("ease", &AGenericScaleAnimation::ease);
}
DESCRIBE(SimpleRotateAnimation) {
    Field("time", &SimpleRotateAnimation::time);
    Field("clockwise", &SimpleRotateAnimation::clockwise);
}

void AGenericAlphaAnimation::CreateTween(Sequence& sequence) {
    if (!canvasGroup) canvasGroup = object->GetOrAdd<CanvasGroup>();
    sequence.Append(TweenFade(canvasGroup, toAlpha, speed)->From(fromAlpha)->SetEase(ease));
}

// By the anchored position, so that the part keeps to its edge when the window changes its shape.
void AGenericMoveAnimation::CreateTween(Sequence& sequence) {
    if (!rectTransform) rectTransform = Get<RectTransform>();
    Ref<ValueTween<Vector2>> move = TweenAnchoredPosition(rectTransform, rectTransform->AnchoredPosition(), speed);
    sequence.Append(move->FromOffset(direction * fromOffset)->SetEase(ease));
    if (isLooped) sequence.AppendInterval(loopWaitTime)->SetLoops(Tween::kEndless);
}

void AGenericScaleAnimation::CreateTween(Sequence& sequence) {
    if (!rectTransform) rectTransform = Get<RectTransform>();
    sequence.Append(TweenScale(rectTransform.Get(), toScale, speed)->From(Vector3::One() * fromScale)->SetEase(ease));
}

void SimpleRotateAnimation::Start() {
    TweenLocalAngles(transform, {0, 0, clockwise ? 360.f : -360.f}, time)
        ->Relative()
        ->SetEase(Ease::Linear)
        ->SetLoops(Tween::kEndless);
}
