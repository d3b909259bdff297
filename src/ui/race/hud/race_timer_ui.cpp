#include "ui/race/hud/race_timer_ui.h"

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_source.h"
#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/label.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"

DESCRIBE(Quenbrel::UI::RaceTimerUI) {
    FIELD(timerMinText);
    FIELD(timerSecText);
    FIELD(timerMiliText);
    FIELD(otherRelatedTransformsToShow);
    FIELD(miliGroupTransforms);
    FIELD(isTimerCountsToZero);
    FIELD(tabularDigitWidthEm);
    FIELD(countDownBeepSoundTreshold);
    FIELD(lastSecondsTimerAudioSource).MayBeEmpty();
    FIELD(lastSecondsBeepClip).MayBeEmpty();
    FIELD(lastSecondsColor);
    FIELD(lastSecondsPulseScale);
    FIELD(lastSecondsPulseDuration);
}

namespace Quenbrel::UI {

void RaceTimerUI::FirstInit() {
    ElementBaseUpdate::FirstInit();
    if (const auto registry = ReferenceManager_RacingSystem::Instance()) raceTimeManager = registry->raceTimeManager;
    if (tabularDigitWidthEm > 0) tabularDigits.emplace(tabularDigitWidthEm, 101, "00");
    CacheTintedTexts();
    UpdateInit(0);
}

void RaceTimerUI::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    EnableRelatedElements(true);
}

void RaceTimerUI::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    StopSecondsPulse();
    EnableRelatedElements(false);
}

void RaceTimerUI::UpdateInit(float) {
    if (raceTimeManager) SetTimerText(raceTimeManager->CurrentTime());
}

void RaceTimerUI::SetTimerText(float currentTime) {
    const int whole = ToInt(currentTime), seconds = whole % 60, hundredths = ToInt(currentTime * 100) % 100;
    timerMinText->SetText(DoubleDigit(isMinuteHidden ? seconds : whole / 60));
    timerSecText->SetText(DoubleDigit(isMinuteHidden ? hundredths : seconds));
    if (!isMinuteHidden) timerMiliText->SetText(DoubleDigit(hundredths));

    if (!isTimerCountsToZero && !(raceTimeManager && raceTimeManager->IsCountingDown())) return;
    if (currentTime >= countDownBeepSoundTreshold) ResetLastSeconds();
    else if (currentTime >= 0 && Enabled) DealWithLastSeconds(seconds);
}

std::string_view RaceTimerUI::DoubleDigit(int value) {
    if (!tabularDigits) return StringHelper::NumberDoubleDigit(value);
    return tabularDigits->Get(value >= 0 && value <= 100 ? value : 0);
}

void RaceTimerUI::SetMinuteGroupVisible(bool value) {
    isMinuteHidden = !value;
    timerMiliText->object->SetActive(value);
    for (const Ref<Transform>& part : miliGroupTransforms) part->object->SetActive(value);
}

void RaceTimerUI::EnableRelatedElements(bool value) {
    timerMinText->object->SetActive(value);
    timerSecText->object->SetActive(value);
    for (const Ref<Transform>& part : otherRelatedTransformsToShow) part->object->SetActive(value);
    SetMinuteGroupVisible(value);
}

void RaceTimerUI::CacheTintedTexts() {
    List<Ref<Label>> labels{timerMinText, timerSecText, timerMiliText};
    for (const auto* parts : {&otherRelatedTransformsToShow, &miliGroupTransforms})
        for (const Ref<Transform>& part : *parts)
            if (Ref<Label> label = part->Get<Label>()) labels.push_back(label);
    for (const Ref<Label>& label : labels) tintedTexts.emplace_back(label, label->GetColor());
}

void RaceTimerUI::SetTintedTextColors(bool lastSeconds) {
    for (const auto& [label, own] : tintedTexts) label->SetColor(lastSeconds ? lastSecondsColor : own);
}

void RaceTimerUI::DealWithLastSeconds(int seconds) {
    if (std::exchange(secondsLeft, seconds) == seconds) return;
    if (lastSecondsTimerAudioSource && lastSecondsBeepClip) lastSecondsTimerAudioSource->PlayOneShot(lastSecondsBeepClip);
    PulseSeconds();
    SetTintedTextColors(true);
}

void RaceTimerUI::ResetLastSeconds() {
    if (std::exchange(secondsLeft, -1) == -1) return;
    StopSecondsPulse();
    SetTintedTextColors(false);
}

void RaceTimerUI::PulseSeconds() {
    StopSecondsPulse();
    Transform* text = (isMinuteHidden ? timerMinText : timerSecText)->transform;
    secondsPulse = NewSequence();
    secondsPulse->Append(TweenScale(text, lastSecondsPulseScale, lastSecondsPulseDuration * 0.35f)->SetEase(Ease::OutQuad));
    secondsPulse->Append(TweenScale(text, 1, lastSecondsPulseDuration * 0.65f)->SetEase(Ease::InQuad));
    secondsPulse->BindTo(object);
}

void RaceTimerUI::StopSecondsPulse() {
    if (secondsPulse) std::exchange(secondsPulse, nullptr)->Kill(true);
}

}  // namespace Quenbrel::UI
