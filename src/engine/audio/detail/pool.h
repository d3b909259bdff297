// Where strips and playbacks come from and go to. The main thread's.
#pragma once

#include "engine/audio/detail/mixer.h"

namespace audio {

class Pool {
public:
    static Strip* TakeStrip();
    static void GiveBack(Strip* strip);  // it stays until its last playback is over
    static Playback* Add(Strip& strip);
    static void Stop(Strip& strip, Playback* playback);  // may fade for a moment; nobody may use it any more
    // Lets go of the playbacks that are over.
    static void Collect(Strip& strip);
    static void CollectLeft();  // those of strips that were given back
};

}  // namespace audio
