// Single values of the picture that a run turns: "mip1+shDist40" and so on. They stay turned until a snapshot is restored, or
// the game ends.
#pragma once

#include "engine/core.h"

class LodGroup;

class LowKnobs {
public:
    static std::string Apply(const std::string& spec);  // answers Readback
    static std::string Readback();
    static std::optional<List<std::pair<std::string, float>>> TryParse(std::string_view spec);
    static std::string SplitCarPaint(const std::string& spec, std::optional<std::string>& carPaint);  // the rest
    static inline std::function<void(bool)> TrafficSetter;

    // The road works' lighted signs as a load.
    static inline int SandbagMode = -1;  // -1 never set, 0 hidden, 1 as built, 2 hidden while they are small
    static std::string SandbagLine();
    static std::string SandbagArmText();
    static void SetSandbags(int mode, bool keepGroups);
    static void SampleSandbags();
    static void ReleaseSandbags();

    static bool IsCarLod(const LodGroup& group);
    static void SetReflectionGlassOff(bool off);  // the player's car mirrors in its windows as others do
    static void RenderReflectionCube();           // all of what it mirrors, at once

    // All that knobs turn, as it was.
    class Snapshot {
    public:
        static Snapshot Capture();
        void Restore() const;

    private:
        List<std::function<void()>> steps;
    };
};
