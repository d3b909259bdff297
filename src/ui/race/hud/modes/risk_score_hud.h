#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "ui/framework/core/element_base.h"

class Label;
class RectTransform;
class RiskScoreComboBadge;
class RiskScoreObjective;
class RiskScoreSourceToast;
class Sequence;
class Slider;

// The score of a risk race against its target. Each hit that raises the multiplier sends an icon from the toast that names it
// to the combo's badge.
class RiskScoreHudController : public ElementBaseUpdate {
public:
    Ref<Slider> scoreSlider;
    Ref<Label> currentScoreText, targetScoreText;
    Ref<RiskScoreComboBadge> badge;
    Ref<RiskScoreSourceToast> toast;

    Ref<RectTransform> comboFlyIcon;  // the first of the pool; none: the badge steps at once
    int comboFlyPoolSize = 3;
    float comboFlyGap = 8;  // units behind the toast's text
    float comboFlyPopDuration = 0.35f, comboFlyHoldDuration = 0.15f, comboFlyDuration = 0.35f;  // s

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    struct FlyIcon {
        Ref<RectTransform> rect;
        Ref<Sequence> sequence;
        double StartTime = 0;

        bool IsFlying() const { return sequence && !sequence->HasEnded(); }
        void Stop();
    };
    void SetScore(float score);
    void SetTargetScore(float target);
    void OnRiskScoreComboHit(InGameBonusType source, int gained, bool drivesCombo);
    void CreateFlyIconPool();
    void FlyComboIcon();

    Ref<RiskScoreObjective> riskScoreObjective;
    int shownCurrentScore = -1, shownTargetScore = -1;
    List<FlyIcon> flyIcons;
    Subscriptions subscriptions{this};
};
