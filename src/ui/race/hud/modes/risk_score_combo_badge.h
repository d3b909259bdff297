#pragma once

#include "engine/math/gradient.h"
#include "ui/framework/core/element_base.h"

class Label;
class Picture;
class Sequence;

// The multiplier of the running combo, in a ring that drains with its time. It climbs one step at a time.
class RiskScoreComboBadge : public ElementBaseUpdate {
public:
    Ref<Label> multiplierText;
    Ref<Picture> comboTimerFill;
    Gradient multiplierColor;  // from idle to the highest
    Ref<Transform> punchTarget;
    float punchScale = 0.3f;
    float punchDuration = 0.25f;     // s
    float comboStepInterval = 0.2f;  // s, while it catches up
    Color comboBreakColor{1, 0.23f, 0.19f, 1};
    float comboBreakDuration = 0.5f;  // s

    void StepComboBadge();
    Color NextColor() const;  // that it has after its next step

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    Color GetMultiplierColor(int multiplier) const;
    void SetMultiplier(int multiplier);
    void PlayComboBreak();
    bool StopComboBreak();  // whether one was playing

    int displayedMultiplier = 1;
    bool comboShown = false;
    Ref<Sequence> comboStepTween, comboBreakSequence;
};
