#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Canvas;
class ObjectiveBarUI;
class RaceStartGoAnimationUI;
class RectTransform;
class Sequence;

// What the race asks: its bars slide in during the intro, and out after the start.
class ObjectiveManagerInGameUI : public ElementBase {
public:
    List<Ref<ObjectiveBarUI>> objectiveBars;  // the race's objectives, then one for each mastery tier
    Ref<Canvas> introCanvas;                  // without it nothing slides
    Ref<RaceStartGoAnimationUI> goAnimation;  // they leave when it ends; without it at the start
    float slideDuration = 0.35f, slideStagger = 0.12f;  // s
    float offscreenMargin = 60;                         // units

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;

private:
    struct IntroBar {
        Ref<RectTransform> rect;
        float shownX = 0, hiddenX = 0;
    };
    void BindBars();
    void CollectIntroBars();
    void PlayIntro();
    void PlayOutro();
    void Slide(bool in);

    List<IntroBar> introBars;  // in the order in which they slide
    Ref<Sequence> introSequence;
    bool introPlayed = false, outroPlayed = false;
    Subscriptions subscriptions{this};
};
