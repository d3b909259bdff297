// What cameras beside the main one draw, and whether both ways to draw them give the same picture.
#pragma once

#include "engine/core.h"

class Camera;
struct Image;

class SecondaryCameraProbe {
public:
    static void Install();
    static void Uninstall();
    static void RunEquivalence();
    static void LogSummary();
    static void LogSummary(const std::string& memory, const std::string& regions);
    static std::string Compare(const Image& a, const Image& b);  // of the same size

private:
    struct Renders {
        int all = 0, mismatched = 0;  // drawn with another number of pixels than the target has
        void Add(bool matches) { ++all, mismatched += !matches; }
    };
    static void AfterCamera(Camera& camera);
    static void CompareReflection(const std::string& setting);
    static void CompareMirror(const std::string& setting);
    static void LogMemory(const std::string& fields);
    static void LogCameras();

    [[clang::no_destroy]] static inline List<std::pair<std::string, Renders>> stats;  // by name, in the order of their coming
    static inline bool installed = false;
    static inline std::optional<Renders> equivalence;  // while both ways are compared: those that were drawn as the game's own
};
