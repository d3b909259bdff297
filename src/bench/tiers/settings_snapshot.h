// The player's own graphics settings: what they were, and how they come back.
#pragma once

#include "engine/core.h"

class BenchSettingsSnapshot {
public:
    static BenchSettingsSnapshot Capture();
    void Apply() const;  // announces them, and saves at the end of the frame
    std::string ToText() const;
};

// What the player had before a run changed anything: in memory, and in a file of the data folder for a run that is killed.
// Whatever changes his settings calls Keep first; every way out of a run calls GiveBack.
class PlayersSettings {
public:
    static void Keep();      // the first call counts
    static void GiveBack();  // nothing when none were kept
    static bool AreKept();
};
