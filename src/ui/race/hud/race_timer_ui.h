#pragma once

#include "foundation/helpers/string_helper.h"
#include "ui/framework/core/element_base.h"

class AudioClip;
class AudioSource;
class Label;
class RaceTimeManager;
class Sequence;

namespace Quenbrel::UI {

// The race's clock. Where it counts down, its last seconds turn red, pulse and beep.
class RaceTimerUI : public ElementBaseUpdate {
public:
    Ref<Label> timerMinText, timerSecText, timerMiliText;
    List<Ref<Transform>> otherRelatedTransformsToShow, miliGroupTransforms;
    bool isTimerCountsToZero = false;  // whatever the race's time says
    float tabularDigitWidthEm = 0;     // 0: digits of their own widths

    float countDownBeepSoundTreshold = 6;  // s
    Ref<AudioSource> lastSecondsTimerAudioSource;
    Ref<AudioClip> lastSecondsBeepClip;
    Color lastSecondsColor{1, 0, 0, 1};
    float lastSecondsPulseScale = 1.3f;
    float lastSecondsPulseDuration = 0.35f;  // s

    void SetTimerText(float currentTime);
    void SetMinuteGroupVisible(bool value);  // without minutes, seconds and hundredths move up by a text

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    std::string_view DoubleDigit(int value);  // it holds until the next call
    void CacheTintedTexts();
    void SetTintedTextColors(bool lastSeconds);
    void DealWithLastSeconds(int seconds);
    void ResetLastSeconds();
    void PulseSeconds();
    void StopSecondsPulse();
    void EnableRelatedElements(bool value);

    Ref<RaceTimeManager> raceTimeManager;
    std::optional<TabularDigitStrings> tabularDigits;
    bool isMinuteHidden = false;
    int secondsLeft = -1;                            // of the last seconds; -1 before them
    List<std::pair<Ref<Label>, Color>> tintedTexts;  // with their own colours
    Ref<Sequence> secondsPulse;
};

}  // namespace Quenbrel::UI
