/*
 * Builds one tween sequence that shows the digits down to 1, then switches its object off and
 * calls the handler. It runs on unscaled time, so a stopped game does not hold it up. If it is
 * killed on the way, the handler is not called.
 */
#include "ui/race/pause/resume_countdown_ui.h"

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_source.h"
#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"

DESCRIBE(ResumeCountdownUI) {
    FIELD(countText);
    FIELD(countFrom);
    FIELD(popScale);
    FIELD(popInRatio);
    FIELD(fadeOutRatio);
    FIELD(audioSource).MayBeEmpty();
    FIELD(stepClip).MayBeEmpty();
    FIELD(lastStepClip).MayBeEmpty();
}

void ResumeCountdownUI::Play(float stepSeconds, Handler<> onFinished) {
    // A new Play replaces a running one, whose handler is then dropped.
    Kill();
    object->SetActive(true);
    countText->SetAlpha(0);
    const float popIn = popInRatio * stepSeconds, fadeOut = fadeOutRatio * stepSeconds;
    sequence = NewSequence();
    for (int digit = Clamp(countFrom, 1, 9); digit >= 1; --digit) {
        sequence->AppendCall([this, digit] { ShowDigit(digit); });
        sequence->Append(
            TweenScale(countText->transform, 1, popIn)->From(Vector3::One() * popScale, false)->SetEase(Ease::OutBack));
        sequence->Join(TweenFade(countText, 1, popIn)->From(0, false));
        // A step of 1 s with both ratios at 0.25 holds the digit for 0.5 s. Ratios that add up to
        // more than 1 leave no hold and make the step longer.
        sequence->AppendInterval(std::max(stepSeconds - popIn - fadeOut, 0.f));
        sequence->Append(TweenFade(countText, 0, fadeOut)->From(1, false));
    }
    sequence->SetUnscaled()->BindTo(this)->Then([this, onFinished] {
        // Cleared before the object goes off, since OnDisable calls Kill, which would otherwise
        // kill the sequence inside its own ending.
        sequence = nullptr;
        object->SetActive(false);
        onFinished();
    });
}

void ResumeCountdownUI::ShowDigit(int digit) {
    countText->SetText(std::to_string(digit));
    const Ref<AudioClip>& clip = digit == 1 && lastStepClip ? lastStepClip : stepClip;
    if (audioSource && clip) audioSource->PlayOneShot(clip);
}

void ResumeCountdownUI::Kill() {
    if (sequence) std::exchange(sequence, nullptr)->Kill();
}
