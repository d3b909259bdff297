#pragma once

#include "engine/core.h"

class Sequence;

// How a part of a screen comes in: one sequence, built on first use, played forward to come and backward to go.
class TweenAnimationBase : public Component {
public:
    bool isIndependentUpdate = false;  // it also moves while the game stands still
    bool isLooped = false;
    float loopWaitTime = 0;            // s at the end of each loop
    float animationSpeed = 0.3f;       // s

    virtual void CreateTween(Sequence& sequence) = 0;
    virtual void ComeInAnimation();
    virtual void GoAnimation();

    Ref<Sequence> GetEmptySequence() const;  // paused and reusable
    const Ref<Sequence>& CreatedSequence();
    bool HasSequenceCreated() const { return static_cast<bool>(comeSequence); }
    const Ref<Sequence>& CreateSequenceAnew();  // in place of the one that it has

    // These move the outermost sequence that this one is part of.
    void FirstFrame();             // to where everything starts
    void FastForward();            // to the end, with all calls on the way
    void UnPauseParentSequence();  // on from where it was stopped

    void AddActionOnComplete(Handler<> action);

    void OnDestroy();

private:
    Ref<Sequence> comeSequence;
};
