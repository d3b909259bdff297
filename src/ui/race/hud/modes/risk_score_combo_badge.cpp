#include "ui/race/hud/modes/risk_score_combo_badge.h"

#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/sounds/audio_player_ui.h"
#include "foundation/types/sounds.h"
#include "race/scoring/risk_score_controller.h"

DESCRIBE(RiskScoreComboBadge) {
    FIELD(multiplierText);
    FIELD(comboTimerFill);
    FIELD(multiplierColor);
    FIELD(punchTarget).MayBeEmpty();
    FIELD(punchScale);
    FIELD(punchDuration);
    FIELD(comboStepInterval);
    FIELD(comboBreakColor);
    FIELD(comboBreakDuration);
}

void RiskScoreComboBadge::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    comboShown = false;
    comboTimerFill->SetFillAmount(0);
    // A combo outlasts a pause.
    const Ref<RiskScoreController> score = RiskScoreController::Instance();
    SetMultiplier(score && score->IsComboActive() ? score->CurrentMultiplier() : 1);
}

void RiskScoreComboBadge::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    if (punchTarget) KillTweens(punchTarget, true);
    if (comboStepTween) comboStepTween->Kill();
    StopComboBreak();
}

void RiskScoreComboBadge::UpdateInit(float) {
    const Ref<RiskScoreController> score = RiskScoreController::Instance();
    if (!score) return;
    if (score->IsComboActive()) {
        if (StopComboBreak()) SetMultiplier(1);
        comboShown = true;
        comboTimerFill->SetFillAmount(score->ComboTimeNormalized());
    } else if (comboShown) {
        PlayComboBreak();
    }
}

Color RiskScoreComboBadge::GetMultiplierColor(int multiplier) const {
    const Ref<RiskScoreController> score = RiskScoreController::Instance();
    const int highest = std::max(score ? score->maxMultiplier : multiplier, 1);
    return multiplierColor.At(InverseLerp(1, static_cast<float>(highest), static_cast<float>(multiplier)));
}

Color RiskScoreComboBadge::NextColor() const {
    const Ref<RiskScoreController> score = RiskScoreController::Instance();
    return GetMultiplierColor(score ? std::min(displayedMultiplier + 1, score->CurrentMultiplier()) : 1);
}

void RiskScoreComboBadge::SetMultiplier(int multiplier) {
    displayedMultiplier = multiplier;
    multiplierText->SetText(Format("x{0}", multiplier));
    multiplierText->SetColor(GetMultiplierColor(multiplier));
    comboTimerFill->SetColor(GetMultiplierColor(multiplier));
}

void RiskScoreComboBadge::StepComboBadge() {
    if (comboStepTween) comboStepTween->Kill();
    const Ref<RiskScoreController> score = RiskScoreController::Instance();
    if (!score || !score->IsComboActive()) return;
    StopComboBreak();
    const int target = score->CurrentMultiplier(), before = displayedMultiplier;
    SetMultiplier(std::min(before + 1, target));
    comboShown = true;

    if (displayedMultiplier >= before) AudioPlayerUI_SO::Instance()->Play(UiSound::RiskScoreMultiplier);
    if (displayedMultiplier < target) {
        comboStepTween = DelayedCall(comboStepInterval, [this] { StepComboBadge(); });
        comboStepTween->BindTo(this);
    }
    if (!punchTarget) return;
    KillTweens(punchTarget, true);
    TweenPunchScale(punchTarget.Get(), Vector3::One() * punchScale, punchDuration, {.vibrato = 6});
}

void RiskScoreComboBadge::PlayComboBreak() {
    StopComboBreak();
    if (comboStepTween) comboStepTween->Kill();
    comboShown = false;
    SetMultiplier(1);

    comboBreakSequence = NewSequence();
    comboBreakSequence->BindTo(this);
    comboBreakSequence->Insert(0, TweenFill(comboTimerFill, 0, comboBreakDuration)->SetEase(Ease::OutQuad));
    for (const Ref<Graphic>& part : {Ref<Graphic>(comboTimerFill), Ref<Graphic>(multiplierText)})
        comboBreakSequence->Insert(
            0, TweenColor(part, part->GetColor(), comboBreakDuration)->From(comboBreakColor)->SetEase(Ease::InQuad));
}

bool RiskScoreComboBadge::StopComboBreak() {
    if (!comboBreakSequence || comboBreakSequence->HasEnded()) return false;
    comboBreakSequence->Kill();
    return true;
}
