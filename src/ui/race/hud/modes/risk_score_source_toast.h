#pragma once

#include "foundation/types/races.h"
#include "ui/framework/core/element_base.h"

class CanvasGroup;
class Label;

// One line that names the bonus which has just scored. Its points add up; another bonus waits until it has been read.
class RiskScoreSourceToast : public ElementBaseUpdate {
public:
    Ref<Label> sourceText;  // both empty: those of its own object
    Ref<CanvasGroup> sourceGroup;
    Color sourcePointsColor{0.698f, 0.996f, 0, 1};
    float sourceHoldSeconds = 1.2f;  // after its points last grew
    float sourceMinShowSeconds = 1;  // before another one takes its place
    float sourceSlideOffset = 30;    // units to the left
    float sourceInDuration = 0.25f, sourceOutDuration = 0.3f;  // s

    void OnSourceHit(InGameBonusType source, int gained);
    Vector2 EndOfText() const;  // as an anchored position beside its own

    void FirstInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    struct Hit {
        InGameBonusType source;
        int points;
        int frame;
    };
    static bool IsHigherPriority(const Hit& a, const Hit& b);
    bool HasBeenRead() const;
    void ShowSource(Hit hit);
    void WriteSource();
    void KillSourceTweens();

    std::optional<Hit> shown;  // none while it fades out too
    std::optional<Hit> pending;
    double shownSourceTime = 0, lastSourceUpdateTime = 0;
    Vector2 sourceBasePosition;
};
