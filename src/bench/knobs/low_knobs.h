// Single values of the picture that a run turns: "mip1+shDist40" and so on.
#pragma once

#include "engine/core.h"

class LowKnobs {
public:
    static std::string Apply(const std::string& spec);  // answers Readback
    static std::string Readback();
    static std::optional<List<std::pair<std::string, float>>> TryParse(std::string_view spec);
    static std::string SplitCarPaint(const std::string& spec, std::optional<std::string>& carPaint);  // the rest
    static inline std::function<void(bool)> TrafficSetter;

    static inline int SandbagMode = -1;  // lighted signs as a load: -1 never set, 0 off, 1 as built, 2 more
    static std::string SandbagLine();
    static std::string SandbagArmText();
    static void SetSandbags(int mode, bool keepGroups);
    static void SampleSandbags();
    static void ReleaseSandbags();

    class Snapshot {
    public:
        static Snapshot Capture();
        void Restore() const;
    };
};
