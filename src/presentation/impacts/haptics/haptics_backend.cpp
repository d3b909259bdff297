#include "presentation/impacts/haptics/haptics_backend.h"

#include "engine/input/vibrator.h"

bool VibratorHapticsBackend::Available() const { return !failed && vibrator.Exists(); }

void VibratorHapticsBackend::Pulse(const HapticPulse& pulse) {
    if (!Available()) return;
    Vibrator::Pattern pattern{{{Duration(pulse.durationMs, pulse.amplitude), Amplitude(pulse.amplitude)}}};
    if (pulse.echoDurationMs >= 1) {
        pattern[1] = {pulse.echoGapMs, 0};
        pattern[2] = {Duration(pulse.echoDurationMs, pulse.echoAmplitude), Amplitude(pulse.echoAmplitude)};
    } else if (!vibrator.HasAmplitudeControl()) {
        pattern[0].amplitude = Vibrator::kUsualAmplitude;
    }
    if (!vibrator.Vibrate(pattern)) Fail();
}

void VibratorHapticsBackend::Stop() {
    if (Available() && !vibrator.Cancel()) Fail();
}

int VibratorHapticsBackend::Duration(int milliseconds, float amplitude) const {
    if (vibrator.HasAmplitudeControl()) return milliseconds;
    return std::max(RoundToInt(static_cast<float>(milliseconds) * Lerp(noAmplitudeFloor, 1, amplitude)), 1);
}

int VibratorHapticsBackend::Amplitude(float amplitude) { return Clamp(RoundToInt(amplitude * 255), 1, 255); }

void VibratorHapticsBackend::Fail() {
    failed = true;
    LogWarning("[Haptics] The vibrator failed; haptics off for this race.");
}
