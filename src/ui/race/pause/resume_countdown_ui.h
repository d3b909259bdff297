#pragma once

#include "engine/core.h"

class AudioClip;
class AudioSource;
class Label;
class Sequence;

// 3, 2, 1 before a race goes on. It runs while the game stands still, and is over when its object is switched off.
class ResumeCountdownUI : public Component {
public:
    Ref<Label> countText;
    int countFrom = 3;  // 1 to 9
    float popScale = 1.6f;
    float popInRatio = 0.25f, fadeOutRatio = 0.25f;  // of a step
    Ref<AudioSource> audioSource;
    Ref<AudioClip> stepClip, lastStepClip;

    void Play(float stepSeconds, Handler<> onFinished);
    void Kill();

    void OnDisable() { Kill(); }

private:
    void ShowDigit(int digit);
    Ref<Sequence> sequence;
};
