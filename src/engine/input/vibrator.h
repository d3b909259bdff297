#pragma once

#include <array>

// What shakes in the player's hands.
class Vibrator {
public:
    static constexpr int kUsualAmplitude = -1;
    struct Step {
        int milliseconds = 0;
        int amplitude = 0;  // 1 to 255; 0 is a pause
        bool operator==(const Step&) const = default;
    };
    using Pattern = std::array<Step, 3>;  // played once

    static Vibrator& OfPad();  // the motors of the pad that was used last

    virtual ~Vibrator() = default;
    virtual bool Exists() const = 0;
    virtual bool HasAmplitudeControl() const = 0;  // otherwise it is on or off
    // Both end what it plays now. False: the device has failed.
    virtual bool Vibrate(const Pattern& pattern) = 0;
    virtual bool Cancel() = 0;
};
