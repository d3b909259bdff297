#pragma once

#include "engine/core/fatal_error.h"

// Developers' tools belong to a build: the benchmark, longer logs. A build for players sets SKARVOLT_RELEASE.
#ifdef SKARVOLT_RELEASE
constexpr bool kDebugBuild = false;
#else
constexpr bool kDebugBuild = true;
#endif

// How the program was started. ./play --help tells what each means.
struct Options {
    bool headless = false;
    bool fast = false;
    double seconds = 0;             // 0: until it is left
    int width = 1280, height = 720;
    std::string data;               // the folder of preferences and saved files
    std::string device;             // the device file
    std::string date;  // empty: now
    std::string scene, preview, picture, sound;
};

// What is wrong with how the program was started or with what it needs; one line.
class StartError : public FatalError {
public:
    using FatalError::FatalError;
};

class Program {
public:
    static const Options& GetOptions();
    static const std::string& DataFolder();      // exists and is writable
    static const std::string& ContentFolder();

    // Two games on one folder would overwrite each other's progress. False when it is claimed already, also by this one. Another
    // folder may come to stand in its place, and is claimed anew.
    static bool ClaimDataFolder();

    // The whole run; answers the exit status.
    static int Main(int count, char** arguments);

    // For tests: the content folders, no window, clocks driven by hand, and an empty data folder that nobody else uses.
    static void PrepareTests();
};
