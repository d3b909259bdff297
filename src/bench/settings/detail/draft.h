// A switch file while it is read.
#pragma once

#include "bench/camera_motion_blur_bench.h"

// What becomes the segments of a flight.
struct ScheduleDraft {
    List<std::string> tiers{"Medium"};
    List<ResMode> modes{ResMode::A, ResMode::B, ResMode::C};
    List<std::string> arms{""}, states{""};
    List<std::string> blocks;                                // of every state ...
    std::map<std::string, List<std::string>> blocksOfState;  // ... but these
    int rounds = 3;
    float laps = 1, seconds = 0;
    float warmupSeconds = 60;
    int mbLevel = 3;
    bool traffic = false;
    List<std::string> poses, poseTiers{"High", "Ultra"};
    std::string drive = "bench";

    const List<std::string>& BlocksFor(const std::string& state) const;
    std::string Preset() const { return "L" + ToText(mbLevel); }
};

// What becomes the settings of the flying camera, once all of the file is understood.
struct CameraDraft {
    float speed = 55, tierSettle = 5, maxTempRise = 2, maxCooldown = 300;
    int targetFps = 120, thermalGate = 1;
    void Use() const;
};

struct SwitchFileDraft : BenchConfig, ScheduleDraft, CameraDraft {
    std::string unknownKeys;

    // Each answers what is wrong, or nothing.
    std::string ReadLines(std::string_view text);
    std::string Check() const;

    void ChooseDrive();
    void AddSegments();
    std::string Summary() const;

private:
    List<std::pair<std::string, Vector2>> poseDirections;
    bool ReadNamed(const std::string& key, std::string_view value);
    std::string TurnPoses();
};
