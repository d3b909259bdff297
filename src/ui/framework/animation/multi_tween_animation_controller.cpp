DESCRIBE_ENUM(AnimationIncludeType, Insert, Join, Append);
DESCRIBE(TweenAnimationInfo) {
    Field("TweenAnimationBase", &TweenAnimationInfo::TweenAnimationBase);
    Field("IncludeType", &TweenAnimationInfo::IncludeType);
    Field("insertPosition", &TweenAnimationInfo::insertPosition);
    Field("Reverse", &TweenAnimationInfo::Reverse);
    Field("PauseAfterComeIn", &TweenAnimationInfo::PauseAfterComeIn);
    Field("delayAtEnd", &TweenAnimationInfo::delayAtEnd);
}
DESCRIBE(MultiTweenAnimationController) { Field("tweenAnimationInfos", &MultiTweenAnimationController::tweenAnimationInfos); }

namespace {

void StopTimelineAt(Sequence& sequence, float second) {
    sequence.InsertCall(second, [&sequence, second] {
        constexpr float kPast = 0.01f;  // s, so that this call is not met again when it goes on
        Tween* root = TweenHelper::GetRootTween(&sequence);
        // A jump to the end, which passes here too, is not to be held up.
        if (root->IsPlaying()) root->JumpTo(TweenHelper::GetTweenSequencedPosition(&sequence) + second + kPast);
    });
}

}  // namespace

void MultiTweenAnimationController::CreateTween(Sequence& sequence) {
    for (const TweenAnimationInfo& info : tweenAnimationInfos) {
        if (!info.TweenAnimationBase || !info.TweenAnimationBase->IsActiveAndEnabled()) continue;
        const Ref<Sequence> member = info.TweenAnimationBase->CreateSequenceAnew();
        if (info.Reverse) member->SetInverted();
        if (info.delayAtEnd > 0) member->AppendInterval(info.delayAtEnd);
        switch (info.IncludeType) {
            case AnimationIncludeType::Insert: sequence.Insert(info.insertPosition, member); break;
            case AnimationIncludeType::Join: sequence.Join(member); break;
            case AnimationIncludeType::Append: sequence.Append(member); break;
        }
        if (info.PauseAfterComeIn) StopTimelineAt(sequence, static_cast<float>(sequence.Duration()) - info.delayAtEnd);
    }
    sequence.JumpTo(sequence.Duration());
    sequence.JumpTo(0);
}
