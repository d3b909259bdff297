#pragma once

#include "engine/tween/ease.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Label;
class Sequence;

// The number in the label beside it counts to each new value, with a punch.
class TextNumberAnimator : public ElementBase {
public:
    float counterDuration = 0.5f;  // s
    float scale = 0.5f;            // that the punch adds
    float scalingDuration = 0.5f;  // s
    Ease scalingEase = Ease::OutQuad;
    bool isHeard = false;  // coins rattle while it counts

    const Ref<Label>& Text();
    // The first value is written at once. The first prefix that it is given stays.
    void Play(int value, const std::string& currencyPrefix = {});
    // After so many seconds; while a pop-up is open then, once the reward cards have been seen.
    void PlayOnEnable(int value, float delayTime, std::function<void()> then = {});

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroy() { Rattle(false); }

private:
    Routine PlayLater(int value, float delayTime, std::function<void()> then);
    void OnHidePackRewardsPopup();
    void WriteFinal(int value);
    void Rattle(bool on) const;

    Ref<Label> _text;
    std::string currencyString;
    int _previousValue = -1;  // nothing is shown yet
    Ref<Sequence> _textSequence;
    std::optional<int> tempValueForWhenEnabled;
    std::function<void()> action;
    Subscriptions subscriptions{this};
};
