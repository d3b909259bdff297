// Fades the source beside it, sample by sample on the audio thread. At full volume it is switched off and costs nothing.
#pragma once

#include "engine/audio/audio_filter.h"
#include "engine/core/object.h"
#include "engine/events/event.h"
#include "engine/objects/component.h"

class AudioThreadFader : public Component {
public:
    // To a gain of 0 to 1, in so many seconds for the whole way from 0 to 1, after a delay; then the callback is called.
    void FadeTo(float target, float seconds, float delay = 0, Handler<> onReached = {});
    void SetGain(float target) { FadeTo(target, 0); }
    bool IsSettled() const;
    bool IsSilent() const;  // it has faded out

    void Awake();
    void OnEnable();
    void OnDisable();
    void Update();

private:
    // One command at a time travels to the audio thread. A new version tells that the fields before it have changed.
    class Gain : public AudioFilter {
    public:
        std::atomic<float> cmdTarget{1}, cmdStep{1};  // step: change of the gain a frame
        std::atomic<int> cmdDelayFrames{0}, cmdVersion{0};
        std::atomic<int> settledVersion{0};  // the command whose target has been reached
        void Process(float* samples, int frames, int channels) override;
        void Pass(int frames) override { Process(nullptr, frames, 0); }

    private:  // the audio thread's
        int appliedVersion = 0, delayFrames = 0;
        float gain = 1, target = 1, step = 1;
    };

    std::shared_ptr<Gain> shared = std::make_shared<Gain>();
    Handler<> onSettled;
};
