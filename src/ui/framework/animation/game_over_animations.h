// How the parts of the results come in.
#pragma once

#include "ui/framework/animation/generic_animations.h"

// Entrances for the parts of the results, each a class that only adds its own tweens to the
// sequence its base builds and plays. Their slides end at the position found at build time, so the
// layout must be settled before the first use.
class CanvasGroup;
class Graphic;
class RectTransform;
class Sequence;

class GameOverBonusDetailUIAnimation : public TweenAnimationBase {
public:
    void CreateTween(Sequence& sequence) override;
};

class GameOverCarImageAnimation : public TweenAnimationBase {
public:
    // Slides while carImage brightens over the same time.
    Ref<RectTransform> carRT;
    Ref<Graphic> carImage;
    bool isLeft = false;  // the side from which it comes
    // A distance without sign; isLeft gives the direction.
    float xOffset = 20;   // units

    void CreateTween(Sequence& sequence) override;
};

class GameOverFastForwardButtonAnimation : public AGenericMoveAnimation {
public:
    Ref<Graphic> invisibleSkipButton;  // takes no touches during the move

    void CreateTween(Sequence& sequence) override;
};

class GameOverObjectiveDetailAnimation : public TweenAnimationBase {
public:
    // Bounces in once the text has arrived.
    Ref<RectTransform> checkIconRT;
    Ref<CanvasGroup> textCanvasGroup;

    void CreateTween(Sequence& sequence) override;
};

class MultipleOpponentInfoAnimation : public TweenAnimationBase {
public:
    // They bounce in in this order, and the timer follows last.
    Ref<RectTransform> pilotIconRT, racerNameRT, positionRT;
    Ref<CanvasGroup> timerCanvasGroup;

    void CreateTween(Sequence& sequence) override;
};

class WinPanelAnimations : public TweenAnimationBase {
public:
    Ref<RectTransform> carInfoRT;

    void CreateTween(Sequence& sequence) override;
};
