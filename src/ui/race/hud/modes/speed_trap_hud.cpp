/*
 * Shows the average speed, its unit and the count of passed traps, and colours the value after
 * each gate. FirstInit looks up the objective and switches the object off if the race has none.
 * OnEnableInit subscribes, writes the texts and puts the panel in its shown or hidden place. Each
 * gate then rewrites the texts and plays one sequence: the slide if the panel is still hidden, a
 * punch, and the return to the default colour.
 */
#include "ui/race/hud/modes/speed_trap_hud.h"

#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/unit_helper.h"
#include "race/objectives/objectives.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(SpeedTrapHudController) {
    FIELD(averageValueText);
    FIELD(averageUnitText);
    FIELD(trapCounterText);
    FIELD(punchTarget);
    FIELD(aboveTargetColor);
    FIELD(belowTargetColor);
    FIELD(tabularDigitWidthEm);
    FIELD(slideTarget).MayBeEmpty();
    FIELD(hiddenOffsetY);
    FIELD(slideDuration);
}

void SpeedTrapHudController::FirstInit() {
    ElementBase::FirstInit();
    objective = PlayedObjective<SpeedTrapObjective>();
    if (!objective) return object->SetActive(false);
    defaultValueColor = averageValueText->GetColor();
    if (tabularDigitWidthEm > 0) tabularDigits.emplace(tabularDigitWidthEm, 1000);
    if (slideTarget) shownPosition = slideTarget->AnchoredPosition();
}

void SpeedTrapHudController::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (!objective) return;
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&SpeedTrapHudController::Refresh>(this));
    subscriptions.Add(RaceHub::OnSpeedTrapGatePassed, Bind<&SpeedTrapHudController::OnSpeedTrapGatePassed>(this));
    Refresh();
    // A panel enabled again after a gate is there at once. Without a slide target it counts as
    // shown, so the gate handler does not tween an empty reference.
    isShown = !slideTarget || objective->PassedCount > 0;
    if (slideTarget) slideTarget->SetAnchoredPosition(shownPosition + Vector2{0, isShown ? 0 : hiddenOffsetY});
}

void SpeedTrapHudController::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    if (gateSequence) gateSequence->Kill(true);
}

void SpeedTrapHudController::Refresh() {
    const int average = UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(objective->CurrentAverageKmh());
    // Before the first gate there is no average to format, so the objective supplies the text
    // itself.
    const bool isTabular = tabularDigits && objective->PassedCount > 0;
    averageValueText->SetText(isTabular ? std::string(tabularDigits->Get(average)) : objective->CurrentAverageValueText());
    averageUnitText->SetText(UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings());
    trapCounterText->SetText(Format("{0}/{1}", objective->PassedCount, objective->TrapCount));
}

void SpeedTrapHudController::OnSpeedTrapGatePassed(int, float speedKmh, float targetKmh, float) {
    // The old sequence must end first: its last step sets the default colour and would otherwise
    // wipe out the colour chosen below.
    if (gateSequence) gateSequence->Kill(true);
    Refresh();
    // This judges the speed at this gate, not the average, and a speed equal to the target counts
    // as above.
    averageValueText->SetColor(speedKmh >= targetKmh ? aboveTargetColor : belowTargetColor);

    gateSequence = NewSequence();
    // The exchange marks the panel as shown, so later gates go straight to the punch.
    if (!std::exchange(isShown, true))
        gateSequence->Append(TweenAnchoredPosition(slideTarget, shownPosition, slideDuration)->SetEase(Ease::OutBack));
    gateSequence->Append(TweenPunchScale(punchTarget.Get(), Vector3::One() * 0.15f, 0.35f, {.vibrato = 6}));
    gateSequence->BindTo(this)->Then([this] { averageValueText->SetColor(defaultValueColor); });
}
