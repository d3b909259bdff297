// Plays the game for the benchmark: from the main menu into the race that the switch file asks for, through the measurement, and
// out of the game. An error on the way ends the run.
#pragma once

#include "bench/camera_motion_blur_bench.h"
#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"

class AssetLoad;
class RaceCameraDirector;

class GraphicsBenchAutoRun : public Component {
public:
    static constexpr const char* ConfigFileName = "graphicsbench.cfg";  // the switch file, in the data folder

    // Seconds of real time
    static constexpr double MenuSettleSeconds = 4, TutorialTimeout = 30;
    static constexpr double RaceStartTimeout = 90, RaceSettleSeconds = 3;
    static constexpr double BootTimeout = 300;  // until something is measured
    static constexpr double LoadLegTimeout = 180, LoadSettleSeconds = 5;

    BenchConfig config;
    bool raceRequested = false;
    bool raceStarted = false;
    bool benchStarted = false;  // something is measured
    double raceEndAt = -1;      // s of real time

    static void Bootstrap();

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }
    void Start();

    // Both ways out of a run. The first call counts.
    void Abort(const std::string& reason);
    void OnBenchDone();

    // --- race_entry.cpp ---
    std::string SelectFreeRide(std::string& text) const;  // answers what is wrong; the text tells what was chosen
    Routine WaitGarage(std::string at) const;
    static void SetTraffic(bool active);
    static void SetTrafficAnchor(Transform* anchor);  // null: the player's car again

    // --- state_lines.cpp ---
    static std::string RenderStateText();
    static void LogResident(const std::string& at);  // the largest textures and meshes
    static std::string LogCostLine();
    static Ref<RaceCameraDirector> RaceDirector();

private:
    static void ApplyStartOptions(const BenchConfig& config);
    void Run(Routine routine);  // an error in it ends the run
    Routine Guard(Routine routine);
    Routine Watchdog();
    Routine Quit();
    void OnSceneReadyToPlay();
    void OnRaceStarted();
    void OnRaceEnd();

    static void WarmUp(const std::string& fileName);
    static void BeginTrace();
    void SaveTrace() const;     // ends it
    void SaveTracePre() const;  // it goes on

    Routine EnterRace();
    Routine ApplyAtMenu();
    Routine StartBenchWhenRaceStarts();
    Routine WarmUpDrawing();
    void ApplyGameSettings() const;
    std::string FirstLaunchTier() const;
    void RestoreSettings() const;

    class Drive;
    Routine GameplayDrive();

    Routine LoadCycles();
    Routine PreloadTrack(int cycle);
    void ReleasePreload();

    bool WantsSnapshot(const std::string& at) const { return config.MemSnap.Contains(at); }
    Routine TierSwitch(double seconds) const;  // since the drive began
    void TakeSnapshot(const std::string& at) const;
    Routine LogRegionsAfter(std::string at, double seconds) const;

    static inline std::string traceQuality;  // the quality level that was drawn while states were recorded
    List<Ref<AssetLoad>> preloads;           // of the next race's track
    bool isOver = false;
    Subscriptions subscriptions{this};
};
