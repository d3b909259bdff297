#include "app/audio/audio_thread_fader.h"

#include "engine/audio/audio_output.h"
#include "engine/audio/audio_source.h"

DESCRIBE(AudioThreadFader) {}

void AudioThreadFader::FadeTo(float target, float seconds, float delay, Handler<> onReached) {
    if (target >= 1 && !IsEnabled()) {
        if (onReached != Handler<>()) onReached();
        return;
    }
    constexpr float rate = AudioOutput::kSampleRate;
    shared->cmdTarget.store(Clamp01(target), std::memory_order_relaxed);
    shared->cmdStep.store(seconds > 0 ? 1 / (rate * seconds) : 1, std::memory_order_relaxed);
    shared->cmdDelayFrames.store(delay > 0 ? RoundToInt(rate * delay) : 0, std::memory_order_relaxed);
    onSettled = std::move(onReached);
    shared->cmdVersion.fetch_add(1, std::memory_order_release);
    SetEnabled(true);
}

bool AudioThreadFader::IsSettled() const {
    return shared->settledVersion.load(std::memory_order_acquire) == shared->cmdVersion.load(std::memory_order_relaxed);
}

bool AudioThreadFader::IsSilent() const { return shared->cmdTarget.load(std::memory_order_relaxed) <= 0 && IsSettled(); }

void AudioThreadFader::Gain::Process(float* samples, int frames, int channels) {
    const int version = cmdVersion.load(std::memory_order_acquire);
    if (version != appliedVersion) {
        target = cmdTarget.load(std::memory_order_relaxed);
        step = cmdStep.load(std::memory_order_relaxed);
        delayFrames = cmdDelayFrames.load(std::memory_order_relaxed);
        appliedVersion = version;
    }
    for (int frame = 0; frame < frames; ++frame) {
        if (delayFrames > 0) --delayFrames;
        else gain = MoveTowards(gain, target, step);
        for (int channel = 0; channel < channels; ++channel) *samples++ *= gain;
    }
    if (gain == target && delayFrames == 0) settledVersion.store(version, std::memory_order_release);
}

void AudioThreadFader::Awake() { SetEnabled(false); }

void AudioThreadFader::OnEnable() {
    if (Ref<AudioSource> source = Get<AudioSource>()) source->SetFilter(shared);
}

void AudioThreadFader::OnDisable() {
    if (Ref<AudioSource> source = Get<AudioSource>()) source->SetFilter(nullptr);
}

void AudioThreadFader::Update() {
    if (!IsSettled()) return;
    const Handler<> reached = std::exchange(onSettled, {});
    if (shared->cmdTarget.load(std::memory_order_relaxed) >= 1) SetEnabled(false);
    if (reached != Handler<>()) reached();
}
