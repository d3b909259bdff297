// How the lines call the stages of a load, and which ones a whole load has.
#pragma once

#include "foundation/scenes/load_timeline.h"

class LoadStages {
public:
    static const char* NameOf(LoadTimeline::Stage stage) { return Names[static_cast<size_t>(stage)]; }
    // Of a "boot", a "menu" or a "race"; of anything else nobody expects any.
    static std::span<const LoadTimeline::Stage> ExpectedOf(std::string_view kind);

    static constexpr const char* Names[] = {
        "engine",     "splash",      "firstLoaded",  "singletons", "prefabs",     "init",       "firstActive", "begin",
        "shown",      "unloaded",    "unloadUnused", "loadStart",  "sceneLoaded", "activated",  "additive",    "cars",
        "closeStart", "closeUnused", "ready",        "readyCb",    "garage",      "warmup",     "timeFetched", "saveLoaded",
        "globalInit", "trackScene",  "trackPrefab",  "drawWarm",   "preReady",    "consentHeld"};
};
