// Where all sound comes together: the device's speakers, and the file of --sound.
#pragma once

#include "engine/standard.h"

class AudioOutput {
public:
    static constexpr int kSampleRate = 48000;  // frames a second; a frame is one sample of every channel
    static constexpr int kChannels = 2;
    static constexpr int kBlock = 400;  // frames that are mixed at once, and that a filter gets in one call
    static constexpr int kVoices = 64;  // sources that are heard at the same time; the rest goes on unheard

    // The clock of scheduled starts: seconds of sound that have been mixed since the program began.
    static double Now();
};
