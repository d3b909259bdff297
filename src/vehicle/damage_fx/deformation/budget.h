#pragma once

#include "engine/core/object.h"
#include "vehicle/damage_fx/deformation/tier.h"

class Torvex_DeformationSolver;
class Torvex_SceneManager;

enum class TierReasonKind { Disabled, ExemptPlayer, RepairFloored, RankedOnScreen, RankedOffScreen, MemoryCap };

// A car as it asks for its share of a step.
struct Torvex_DeformationCandidate {
    float score = 0;  // the highest is served first
    int awakeParticles = 0;
    Torvex_DeformationTier currentTier = Torvex_DeformationTier::Full;
    bool exempt = false;  // the player's
    bool onScreen = false;
    float secondsAtCurrentTier = 0;
};

// Shares out what soft bodies may cost in a scene: the time of a physics step, memory, and the building of islands. The
// player's car always gets all that it wants. The limits stand in Torvex_Settings. For the main thread.
class Torvex_DeformationBudget {
public:
    using Solver = const Ref<Torvex_DeformationSolver>&;
    using Tier = Torvex_DeformationTier;

    static void Register(Solver solver);
    static void Deregister(Solver solver);
    static Tier GetTier(const Torvex_DeformationSolver* solver);  // Full for one that it doesn't know
    static std::string GetTierReason(const Torvex_DeformationSolver* solver);

    static void TickIfNeeded();  // once a physics step, whoever calls first
    static void RecomputeNow();
    static int TryClaimBuildSlots(int requested);  // how many islands may be finished now
    static void SubmitSolveSample(float milliseconds, int awakeParticles, Tier tier);  // it learns what solving costs

    static float CandidateCostMs(int awakeParticles, Tier tier, float fixedMs, float marginalMs);
    // Tiers fall at once, and rise by one step after a while, when there is room to spare.
    static void Allocate(std::span<const Torvex_DeformationCandidate> candidates, float budgetMs, float fixedMs, float marginalMs,
                         std::span<Tier> results);

    // In place of the settings; a negative number, or nothing, takes that back.
    static void SetBudgetOverride(float milliseconds);
    static void SetMemoryCapOverride(float megabytes);
    static void SetEnabledOverride(std::optional<bool> enabled);
    static void ResetStatics();

    static bool IsEnabled();
    static float EffectiveBudgetMs();
    static int64_t MemoryCapBytes();  // 0: none
    static int RegisteredCount();
    static int TrackedTierEntryCount();
    static float LastMeasuredSolveMs();
    static float FixedOverheadMs();  // of each car that is solved
    static float MarginalCostPerParticleMs();

    // As of the last recompute.
    static int AwakeIslandCount();
    static int AwakeParticleCount();
    static int64_t TotalIslandBytes();
    static int TierCount(Tier tier);
    static bool OverBudgetWithNothingToDemote();
    static bool ExemptCostExceedsBudget();
    static bool OverMemoryCapWithNothingToRelease();

    static Ref<Torvex_SceneManager> ResolveSceneManager(double now);  // it looks for one at most once a second
};
