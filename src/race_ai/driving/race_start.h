// Races begin rolling. Whatever its car can do, the driver is beside the player at the start and keeps up for the first seconds.
#pragma once

#include "race_ai/core/driver_part.h"

class Torvex_Engine;

namespace RaceAI {

// km/h that hold a rival at its lead: it closes the error at 0.8 of it a second. `playerLead` is negative when he is behind.
float StartPhaseCapKmh(float playerKmh, float playerLead, float wantedLead, bool raceStarted);

class RaceStart : public DriverPart {
public:
    using DriverPart::DriverPart;

    std::optional<double> startTime;  // at which this car first saw the race running

    void Reset();
    static bool HasRaceStarted();
    bool IsBeforeStart() const;
    bool IsLaunching(float duration);  // until so long after the start
    bool IsLaunching() { return IsLaunching(tuning.raceStartLaunchDuration); }
    bool IsBoosted() const { return std::abs(torqueBoost - 1) > 0.01f; }
    float SpeedCapKmh();

    void SyncWithPlayer();
    void SyncPoliceWithPlayer();
    void BoostTorque();
    void ApplyLaunchAssist(float seconds);

    void ApplyEngineTorque();  // the factors of launch, difficulty or police profile
    void RestoreEngineTorque();

private:
    void SyncOncePlayerRolls();

    bool synced = false;
    float torqueBoost = 1;
    Ref<Torvex_Engine> engine;
    float ownTorque = 0, writtenTorque = 0;  // N·m
};

}  // namespace RaceAI
