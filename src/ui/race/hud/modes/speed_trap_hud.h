#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/helpers/string_helper.h"
#include "ui/framework/core/element_base.h"

class Label;
class RectTransform;
class Sequence;
class SpeedTrapObjective;

// The average speed through the traps so far. It slides in at the first one.
class SpeedTrapHudController : public ElementBase {
public:
    Ref<Label> averageValueText, averageUnitText, trapCounterText;
    Ref<Transform> punchTarget;
    Color aboveTargetColor{0.3f, 0.9f, 0.4f, 1}, belowTargetColor{1, 0.35f, 0.3f, 1};
    float tabularDigitWidthEm = 0;   // 0: digits of their own widths
    Ref<RectTransform> slideTarget;  // none: it is there from the start
    float hiddenOffsetY = 80;        // units
    float slideDuration = 0.45f;     // s

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Refresh();
    void OnSpeedTrapGatePassed(int trapIndex, float speedKmh, float targetKmh, float averageKmh);

    Ref<SpeedTrapObjective> objective;
    Color defaultValueColor;
    std::optional<TabularDigitStrings> tabularDigits;
    Vector2 shownPosition;
    bool isShown = false;
    Ref<Sequence> gateSequence;
    Subscriptions subscriptions{this};
};
