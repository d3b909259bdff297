// The player's own graphics settings: what they were, and how they come back.
#pragma once

#include "engine/core.h"
#include "foundation/types/settings.h"

class BenchSettingsSnapshot {
public:
    static BenchSettingsSnapshot Capture();
    void Apply() const;  // announces them, and saves at the end of the frame
    std::string ToText() const;

private:
    friend struct SettingsSnapshotFields;

    QualitySettings quality{};
    bool custom = false;
    int resolution = 0, texture = 0, distance = 0, shadows = 0, post = 0, fps = 0;
    bool reflections = false, blur = false;
    int reflectionQuality = 0, blurQuality = 0;
    bool postMaster = false, antiAliasing = false, bloom = false, lensFlare = false, rearMirror = false;
    int bloomQuality = 0, lensFlareQuality = 0, mirrorQuality = 0;
    int cameraMode = 0;
    bool shadowsOn = false, upscaler = false, colorCorrection = false, vignette = false, chromaticAberration = false;
};

// What the player had before a run changed anything: in memory, and among the preferences for a run that is killed.
// Whatever changes his settings calls Keep first; every way out of a run calls GiveBack.
class PlayersSettings {
public:
    static void Keep();      // the first call counts
    static void GiveBack();  // nothing when none were kept
    static bool AreKept();
};
