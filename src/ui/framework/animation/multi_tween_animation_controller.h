#pragma once

#include "ui/framework/animation/tween_animation_base.h"

class Sequence;

enum class AnimationIncludeType { Insert, Join, Append };

struct TweenAnimationInfo {
    Ref<::TweenAnimationBase> TweenAnimationBase;
    AnimationIncludeType IncludeType = AnimationIncludeType::Insert;
    float insertPosition = 0;       // s
    bool Reverse = false;           // it goes instead of coming
    bool PauseAfterComeIn = false;  // the whole timeline waits there, until UnPauseParentSequence
    float delayAtEnd = 0;           // s
};

// Several animations on one timeline. Those that are switched off when it is built stay out of it.
class MultiTweenAnimationController : public TweenAnimationBase {
public:
    List<TweenAnimationInfo> tweenAnimationInfos;

    void AddInfo(TweenAnimationInfo info) { tweenAnimationInfos.push_back(std::move(info)); }
    void CreateTween(Sequence& sequence) override;
};
