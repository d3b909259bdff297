// Which of the engine's quality levels is which tier, and what a custom selection changes in one.
#pragma once

#include "engine/standard.h"

struct ResolvedGraphicsSettings;

class GraphicsQualityLevels {
public:
    static constexpr const char *AndroidPrefix = "Android", *IosPrefix = "iOS", *PlatformPrefix = AndroidPrefix;
    static constexpr std::array<const char*, 5> TierNames = {"Very Low", "Low", "Medium", "High", "Ultra"};

    static std::string LevelName(std::string_view prefix, int tier);  // "Android - High"; empty for no tier

    // Each answers -1 for none.
    static int FindLevel(int tier);
    static int FindLevel(const std::vector<std::string>& names, int tier, std::string_view prefix);
    static int TierOf(std::string_view levelName);
    static int CurrentTier();
};

// Presets are drawn with their level as it is authored. What a custom selection writes into one is always taken back.
class PipelineOverride {
public:
    static void Apply(const ResolvedGraphicsSettings& resolved);
    static void Restore();
    static void Reset();  // forgets without restoring
};
