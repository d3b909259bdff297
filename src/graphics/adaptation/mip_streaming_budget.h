// For the length of a race, streams textures within a budget that fits it: first they settle without a limit, then the budget
// is what they want and a margin. From there it only rises, until something changes what they want.
#pragma once

#include "foundation/graphics/graphics_log.h"

class Component;

class MipStreamingBudget {
public:
    static constexpr float KUnderBrake = 1;  // while memory is short
    static constexpr float MinHeadroomMB = 16;
    static constexpr double CheckSeconds = 0.5, IntroTimeoutSeconds = 30;
    static constexpr int MinSettleFrames = 8, StableFrames = 10, MaxSettleFrames = 300;

    static inline bool Enabled = true;
    static inline int MinTier = 2;
    static inline float K = 1.3f;                    // on what the streaming textures want
    static inline float MipBias = -1;                // of the main camera; negative: sharper
    static inline bool PinReflectionSources = true;  // the sky and the probes keep all their copies
    static inline GraphicsLogSink Sink;

    static void Install(Component& host);  // on which it runs
    static void Uninstall(Component& host);
    static void BeginRace();
    static void EndRace();

    // For the benchmark.
    static void SetEnabled(bool on, const std::string& reason);
    static void Configure(bool on, float k, float bias, const std::string& reason);
    static void SetPin(bool on, const std::string& reason);

    static bool InRace();
    static bool RaceRunning();  // its intro is over
    static bool Settling();
    static const std::string& LastReason();  // for which the budget last changed

    static bool OnAtTier(int tier) { return tier >= 0 && tier >= MinTier; }
    static float CurrentK();
    static float TargetMB();
    static float BudgetMB(float nonStreamingMB, float desiredMB, float totalMB, float k, float minHeadroomMB);
    static void ResetStatics();
};
