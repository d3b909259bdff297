#pragma once

#include "engine/audio/audio_source.h"

// What happens to sound in a frame: all sources are placed around the listener, and what has changed goes to the mixer.
class SoundFrame {
public:
    static void List(AudioSource& source);  // something of it plays
    static void Unlist(AudioSource& source);
    static void Run();

private:
    static void HearFrom(AudioSource& source, float seconds);
};
