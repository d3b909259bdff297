/*
 * Builds one timeline out of the sequences of other animations, in the order of the list. Each
 * member then has this timeline as its root, so FirstFrame, FastForward or UnPauseParentSequence
 * called on a member moves the whole.
 */
#include "ui/framework/animation/multi_tween_animation_controller.h"

#include "engine/tween/sequence.h"
#include "engine/tween/tween.h"
#include "foundation/helpers/tween_helper.h"

DESCRIBE_ENUM(AnimationIncludeType, Insert, Join, Append);
DESCRIBE(TweenAnimationInfo) {
    FIELD(TweenAnimationBase);
    FIELD(IncludeType);
    FIELD(insertPosition);
    FIELD(Reverse);
    FIELD(PauseAfterComeIn);
    FIELD(delayAtEnd);
}
DESCRIBE(MultiTweenAnimationController) { FIELD(tweenAnimationInfos); }

namespace {

void StopTimelineAt(Sequence& sequence, float second) {
    sequence.InsertCall(second, [&sequence, second] {
        constexpr float kPast = 0.01f;  // s, so that this call is not met again when it goes on
        // The root's clock counts, not this sequence's: one that starts at 2 s with a stop at 1.5
        // s sends the root to 3.51 s.
        Tween* root = TweenHelper::GetRootTween(&sequence);
        // A jump to the end, which passes here too, is not to be held up.
        if (root->IsPlaying()) root->JumpTo(TweenHelper::GetTweenSequencedPosition(&sequence) + second + kPast);
    });
}

}  // namespace

void MultiTweenAnimationController::CreateTween(Sequence& sequence) {
    for (const TweenAnimationInfo& info : tweenAnimationInfos) {
        if (!info.TweenAnimationBase || !info.TweenAnimationBase->IsActiveAndEnabled()) continue;
        // Always a new one, since the last may still belong to an earlier timeline.
        const Ref<Sequence> member = info.TweenAnimationBase->CreateSequenceAnew();
        if (info.Reverse) member->SetInverted();
        if (info.delayAtEnd > 0) member->AppendInterval(info.delayAtEnd);
        switch (info.IncludeType) {
            case AnimationIncludeType::Insert: sequence.Insert(info.insertPosition, member); break;
            case AnimationIncludeType::Join: sequence.Join(member); break;
            case AnimationIncludeType::Append: sequence.Append(member); break;
        }
        // The stop comes before the delay: a first member of 0.5 s with a delay of 1 s gives a
        // length of 1.5 s and a stop at 0.5 s.
        if (info.PauseAfterComeIn) StopTimelineAt(sequence, static_cast<float>(sequence.Duration()) - info.delayAtEnd);
    }
    // The sequence is still paused here, so the stops let this pass through.
    sequence.JumpTo(sequence.Duration());
    sequence.JumpTo(0);
}
