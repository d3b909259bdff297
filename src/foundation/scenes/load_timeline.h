// How far the start of the program and each change of scene got, and when. The newest 64 marks stay.
#pragma once

#include "engine/standard.h"

class LoadTimeline {
public:
    enum class Stage {
        Engine,        // the program runs
        Splash,        // its first scene is there
        FirstLoaded,   // the loading scene has been read
        Singletons,    // the shared holders are loaded
        Prefabs,       // the persistent objects exist
        Init,          // the managers are ready
        FirstActive,   // the loading scene is there
        Begin,         // a change of scene begins
        Shown,         // its loading screen covers everything
        Unloaded,      // the old scene is gone
        UnloadUnused,  // so are the assets that only it used
        LoadStart,
        SceneLoaded,
        Activated,
        Additive,    // the scenes that belong to it are there too
        Cars,        // so are all cars of the race
        CloseStart,  // the loading screen begins to go
        CloseUnused,
        Ready,           // it has gone
        ReadyCallbacks,  // everybody has heard that the scene can be played
        Garage,          // all cars of the garage are there
        Warmup,
        TimeFetched,  // of the managers: the time servers have answered, or are not waited for any more
        SaveLoaded,   // progress is loaded
        GlobalInit,
        TrackScene,
        TrackPrefab,
        DrawWarm,
        PreReady,
        ConsentHeld  // the loading screen waits for an answer about privacy
    };
    static constexpr int Capacity = 64;
    static constexpr const char* LaunchStampKey = "quenbrel.launchStamp";

    static void Mark(Stage stage);
    static void Begin(std::string target);  // a change to that scene
    static void ResolveLaunch();            // finds out, once, whether this build runs for the first time
    static void ResetStatics();             // at the start of the program

    static inline int Count = 0;  // of all marks; the next one stands at Count % Capacity
    static inline std::array<Stage, Capacity> Stages{};
    static inline std::array<float, Capacity> Times{};  // s since the program began
    static inline std::string Target;                   // the scene to which the last change led
    static inline bool Cold = false;                    // this build runs for the first time
    static inline bool LaunchResolved = false;
    static inline std::function<void(Stage)> Sink;  // hears each mark
};

// Adds up the seconds of loading during which the player sees the game, and no question about privacy.
class UncoveredTime {
public:
    static constexpr float MaxStepSeconds = 0.5f;  // of a long frame or a pause
    static float Add(float seconds, float stepSeconds, bool gameCovered) {
        return gameCovered ? seconds : seconds + std::clamp(stepSeconds, 0.f, MaxStepSeconds);
    }
};
