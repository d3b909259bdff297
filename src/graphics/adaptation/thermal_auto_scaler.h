// Keeps the game playable on a hot device: it lowers the render scale and caps the frame rate, on top of the settings.
#pragma once

#include "engine/events/event.h"

class ThermalAutoScaler {
public:
    enum class Mode { Off, Lock, Auto };
    static constexpr double SampleSeconds = 2, AndroidSignalSeconds = 5;  // between two looks, and two readings of the device
    static constexpr float BudgetRatio = 0.9f;  // of the wanted frame rate; below it the budget is missed

    static inline bool AutoEnabled = false;  // the player's choice
    static inline bool IosLock = true;       // what the makers say from afar

    // For the benchmark.
    static inline std::optional<Mode> ModeOverride;
    static inline std::function<int()> SignalOverride;
    static inline int BudgetFpsOverride = 0;
    static inline std::function<void(const std::string&)> Log;

    [[clang::no_destroy]] static inline constinit Event<> ScaleChanged;

    static Mode CurrentMode();
    static int Signal();  // as DeviceThermal reads it
    static int Level();   // of the ladder
    static float Multiplier();
    static int FpsCap();        // 0: none
    static float AverageFps();  // 0 until it is known
    static bool BudgetMissed();
    static std::string StatusText();

    static int EffectiveFps(int requested);  // what to give the engine; the request holds again when the cap is gone
    // Whoever writes the quality level's render scale restores it first, and applies it afterwards.
    static void RestoreScale();
    static void ApplyScale();

    static void ResetStatics();
};
