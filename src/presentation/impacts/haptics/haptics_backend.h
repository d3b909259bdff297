#pragma once

#include "presentation/impacts/haptics/impact_haptics_settings.h"

class Vibrator;

// Where pulses go.
class IHapticsBackend {
public:
    virtual ~IHapticsBackend() = default;
    virtual bool Available() const = 0;
    virtual void Pulse(const HapticPulse& pulse) = 0;
    virtual void Stop() = 0;
};

// Plays them on a vibrator. Once that has failed it is left alone.
class VibratorHapticsBackend : public IHapticsBackend {
public:
    VibratorHapticsBackend(Vibrator& vibrator, float noAmplitudeFloor) : vibrator(vibrator), noAmplitudeFloor(noAmplitudeFloor) {}

    bool Available() const override;
    void Pulse(const HapticPulse& pulse) override;
    void Stop() override;

private:
    int Duration(int milliseconds, float amplitude) const;  // an on-off motor makes a weak pulse short
    static int Amplitude(float amplitude);
    void Fail();

    Vibrator& vibrator;
    float noAmplitudeFloor;
    bool failed = false;
};

// Wherever no hardware is wanted.
class CountingHapticsBackend : public IHapticsBackend {
public:
    int pulses = 0, stops = 0;
    HapticPulse last;
    bool available = true;

    bool Available() const override { return available; }
    void Pulse(const HapticPulse& pulse) override { ++pulses, last = pulse; }
    void Stop() override { ++stops; }
};
