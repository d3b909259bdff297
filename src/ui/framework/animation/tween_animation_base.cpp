/*
 * Keeps one sequence for an animation, has the derived class fill it through CreateTween, and
 * plays it both ways. Whatever needs the sequence goes through CreatedSequence, which builds it
 * when there is none. Once it is nested in another timeline, the jumps and the unpausing act on
 * the outermost one.
 */
#include "ui/framework/animation/tween_animation_base.h"

#include "engine/tween/sequence.h"
#include "engine/tween/tween.h"
#include "foundation/helpers/tween_helper.h"

DESCRIBE(TweenAnimationBase) {
    FIELD(isIndependentUpdate);
    FIELD(isLooped);
    FIELD(loopWaitTime);
    FIELD(animationSpeed);
    Operation("ComeInAnimation", &Self::ComeInAnimation);
    Operation("GoAnimation", &Self::GoAnimation);
    Operation("FastForward", &Self::FastForward);
    Operation("UnPauseParentSequence", &Self::UnPauseParentSequence);
}

Ref<Sequence> TweenAnimationBase::GetEmptySequence() const {
    Ref<Sequence> sequence = NewSequence();
    // Reusable, so that it can be played back after it has ended, and paused, so that building it
    // moves nothing yet.
    sequence->SetReusable()->SetUnscaled(isIndependentUpdate)->Pause();
    return sequence;
}

const Ref<Sequence>& TweenAnimationBase::CreatedSequence() { return comeSequence ? comeSequence : CreateSequenceAnew(); }

const Ref<Sequence>& TweenAnimationBase::CreateSequenceAnew() {
    // One with a parent is part of a timeline, which must not lose it; it is only let go here.
    if (comeSequence && !comeSequence->Parent()) {
        // What it has moved must stand at rest again: the next one ends where it finds it.
        comeSequence->JumpTo(comeSequence->Duration());
        comeSequence->Kill();
    }
    comeSequence = GetEmptySequence();
    comeSequence->BindTo(this);
    CreateTween(*comeSequence);
    return comeSequence;
}

void TweenAnimationBase::ComeInAnimation() { CreatedSequence()->PlayForward(); }
void TweenAnimationBase::GoAnimation() { CreatedSequence()->PlayBackward(); }

void TweenAnimationBase::FirstFrame() {
    Tween* root = TweenHelper::GetRootTween(CreatedSequence().Get());
    // By way of the end, so that every tween has been passed before all are wound back.
    root->JumpTo(root->Duration());
    root->JumpTo(0);
}

void TweenAnimationBase::FastForward() {
    Tween* root = TweenHelper::GetRootTween(CreatedSequence().Get());
    root->JumpTo(root->Duration(), true);
}

void TweenAnimationBase::UnPauseParentSequence() { TweenHelper::GetRootTween(CreatedSequence().Get())->Play(); }
// The action hangs on the present sequence; CreateSequenceAnew does not carry it over to the next.
void TweenAnimationBase::AddActionOnComplete(Handler<> action) { CreatedSequence()->Then(std::move(action)); }

void TweenAnimationBase::OnDestroy() {
    // Asks for the field itself, because CreatedSequence would build one just to kill it.
    if (comeSequence) comeSequence->Kill();
}
