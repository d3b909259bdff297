/*
 * Counts a label from its last value to a new one while it is punched, then writes the final text
 * with prefix and currency format. PlayOnEnable waits, then parks the value and its callback.
 * OnHidePackRewardsPopup plays them, either at once when no pop-up is open or when the reward
 * pop-up's event arrives.
 */
#include "ui/framework/widgets/text_number_animator.h"

#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/label.h"
#include "foundation/currency/currency.h"
#include "foundation/events/common.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/framework/core/ui_events.h"

DESCRIBE(TextNumberAnimator) {
    FIELD(counterDuration);
    FIELD(scale);
    FIELD(scalingDuration);
    FIELD(scalingEase);
    FIELD(isHeard);
}

const Ref<Label>& TextNumberAnimator::Text() {
    if (!_text) _text = Get<Label>();
    return _text;
}

void TextNumberAnimator::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(Quenbrel::UI::EventManager::OnHidePackRewardsPopup,
                      Bind<&TextNumberAnimator::OnHidePackRewardsPopup>(this));
}

void TextNumberAnimator::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void TextNumberAnimator::Play(int value, const std::string& currencyPrefix) {
    if (currencyString.empty()) currencyString = currencyPrefix;
    if (value == _previousValue) return;
    // The new value is stored before the count begins, so a Play in mid-count starts from the
    // number this one aims at.
    const int from = std::exchange(_previousValue, value);
    tempValueForWhenEnabled.reset();
    if (from == -1) return WriteFinal(value);

    // Otherwise two counts would write to the same label.
    if (_textSequence) _textSequence->Complete();
    _textSequence = NewSequence();
    // Both tweens start at 0 and run side by side. The prefix is left out while counting and comes
    // back with WriteFinal.
    _textSequence->Insert(
        0, TweenValue(from, value, counterDuration, [this](int now) { Text()->SetText(StringHelper::Score(now)); }));
    _textSequence->Insert(
        0, TweenPunchScale(transform, Vector3::One() * scale, scalingDuration, {.vibrato = 1})->SetEase(scalingEase));
    _textSequence->SetUnscaled()->BindTo(this)->Then([this, value] {
        transform->SetLocalScale(Vector3::One());
        WriteFinal(value);
        Rattle(false);
    });
    // Stays behind the Complete above: should the old ending stop the sound, this starts it again.
    Rattle(true);
}

void TextNumberAnimator::Rattle(bool on) const {
    if (isHeard) AudioPlayerUI_SO::Instance()->PlayMoneyCounterLoop(on);
}

void TextNumberAnimator::WriteFinal(int value) { Text()->SetText(currencyString + CurrencyStringConverter::ToCurrency(value)); }

void TextNumberAnimator::PlayOnEnable(int value, float delayTime, std::function<void()> then) {
    StartRoutine(PlayLater(value, delayTime, std::move(then)));
}

Routine TextNumberAnimator::PlayLater(int value, float delayTime, std::function<void()> then) {
    co_await Seconds(delayTime);
    tempValueForWhenEnabled = value;
    action = std::move(then);
    if (!Quenbrel::Common::EventManager::HasCurrentPopUp()) OnHidePackRewardsPopup();
}

void TextNumberAnimator::OnHidePackRewardsPopup() {
    if (!tempValueForWhenEnabled) return;
    Play(*std::exchange(tempValueForWhenEnabled, std::nullopt));
    // Taken out before the call, so the callback can park a new one.
    if (std::function<void()> then = std::exchange(action, nullptr)) then();
}
