// What the parts of the benchmark share: its settings and their small languages, its log, the tiers that it sets, and the state
// of the flying camera.
#pragma once

#include "bench/config.h"

struct CustomSpec {
    bool Post = false, Flare = false, Aa = false, Bloom = false, Mb = false, Refl = false, Mirror = false;
    int Res = 1, Tex = 1, Dist = 1, Sh = 1;  // levels, 0 to 4
};

class CameraMotionBlurBench {
public:
    using Config = BenchConfig;
    using Segment = BenchSegment;

    // --- settings/ ---
    static bool TryParseConfig(std::string_view text, Config& config, std::string& summary);  // or what is wrong with it
    static List<Segment> DefaultSegments();
    static List<std::string> SplitList(std::string_view text);
    static std::optional<bool> TryBool(std::string_view text);
    static std::optional<int> TryInt(std::string_view text);
    static std::optional<float> TryFloat(std::string_view text);
    static std::string F(double number, std::string_view pattern);
    static std::optional<CustomSpec> TryParseCustom(std::string_view text);
    static bool IsValidState(std::string_view state);
    static bool IsLoadPolicy(std::string_view policy);
    static bool IsGameOverArm(std::string_view arm);
    static bool ValidConeArm(std::string_view arm);
    static constexpr const char* TierNames[] = {"VeryLow", "Low", "Medium", "High", "Ultra"};
    static constexpr int TierTargetFps[] = {30, 60, 60, 60, 60};
    static constexpr std::string_view ConeArmMods[] = {"nopen",   "asleep", "nogf",   "ts33", "fix60", "ccdspec", "ccdcont",
                                                       "ccddisc", "wake",   "ccdmod", "fix0", "fix1",  "shots"};

    // One line: "DEVEDU text t=12.3".
    static void Log(std::string_view text, std::string_view tag = "DEVEDU");
    static std::string SafeName(std::string_view text);  // as a part of a file's name

    // --- tiers/ ---
    static void ApplyTier(const std::string& name, bool benchRate = false);
    static void ApplyTierLikeSettingsScreen(const std::string& name);
    static std::string TierName(int index);
    static int ApplyCustom(const std::string& spec);  // answers the tier that it stands on
    static void ApplyCameraMode(const std::string& name);

    // --- flight/ ---
    static void Begin(const Config& config, std::function<void(const std::string& tier)> setTier,
                      std::function<void(bool)> setTraffic, std::function<void(Transform*)> setTrafficAnchor,
                      std::function<void()> onDone);
    static void Begin(const Config& config, std::function<void(const std::string&)> setTier, std::function<void(bool)> setTraffic,
                      std::function<void()> onDone) {
        Begin(config, setTier, setTraffic, {}, onDone);
    }
    static void Begin(const List<Segment>& segments, std::function<void(const std::string&)> setTier,
                      std::function<void(bool)> setTraffic) {
        Config config;
        config.Segments = segments;
        Begin(config, setTier, setTraffic, {}, {});
    }
    static void Stop();
    static bool Running();
    static inline std::string LastStatus = "idle";
    static bool CoolingDown() { return LastStatus == "cooldown"; }
    static inline int CurrentSegment = 0, CurrentRound = 0;
    static inline std::string CurrentRole = "-";
    static inline std::string CurrentArm;  // what is compared just now; probes file their readings under it
    static float CurrentDistance();        // m along the path; -1 when no camera flies

    static inline float SegmentSeconds = 40, TierSettleSeconds = 5;
    static inline float Speed = 55;  // m/s
    static inline float HeightAboveLane = 1.75f, PitchDown = 8;
    static inline int LaneIndex = 1;
    static inline int TargetFrameRate = 120;
    static inline float MaxTemperatureRise = 2, MaxCooldownSeconds = 300;
    static inline int ThermalGate = 1;

    static std::string PlatformText();
    static int ThermalState();  // -1: the machine does not tell
    static float ReadBatteryTemperature();
    static std::string VistaGroundText();
};

template <class... Values>
void BenchLog(std::string_view text, const Values&... values) {
    CameraMotionBlurBench::Log(Format(text, values...));
}
template <class... Values>
void BenchLog(const Culture& culture, std::string_view text, const Values&... values) {
    CameraMotionBlurBench::Log(Format(culture, text, values...));
}
