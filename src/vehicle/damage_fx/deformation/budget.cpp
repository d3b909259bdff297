/*
 * Shares a limited solve time and a limited amount of memory among the registered deformation
 * solvers by giving each a tier. Once per time step, RecomputeNow scores the solvers, lets
 * Allocate choose tiers, stores these with their reasons and then frees or gives back island
 * memory. The solvers feed it with solve times, from which the cost model learns, and ask it for
 * their tier and for build slots. All of this lives in one static state, and the figures that can
 * be queried come from the last recompute.
 */
#include "vehicle/damage_fx/deformation/budget.h"

#include "engine/app/loop.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/damage_fx/deformation/solve_cost_model.h"
#include "vehicle/damage_fx/deformation/solver.h"

DESCRIBE_ENUM(Torvex_DeformationTier, Full, Softened, Legacy, Dormant);

namespace {

using Budget = Torvex_DeformationBudget;
using Tier = Torvex_DeformationTier;

// On screen at 9 m scores 1000 + 1000 / 10 = 1100; off screen at 1 m and just hit scores 500 + 10
// = 510. Recency is worth so little that it matters only between nearly equal scores.
constexpr float kOnScreenScoreBonus = 1000, kProximityScoreScale = 1000, kMaxRecencyBonus = 10;
constexpr float kRecencyWindowSeconds = 2;
constexpr float kVehicleBoundsExtent = 3;        // m around a car's middle that count as the car being seen
constexpr double kDormantDwellSeconds = 5;       // at Legacy before its memory is taken, and without it before it comes back
// With a cap of 100 MB, memory is given back only while the total stays within 75 MB. The gap
// keeps a car from being released and restored in turn.
constexpr double kMemoryReleaseFraction = 0.75;  // of the cap that may be in use after one has come back
constexpr double kMemoryReleaseIntervalSeconds = 1;
constexpr double kSceneManagerProbeIntervalSeconds = 1;

struct TierState {
    Tier tier = Tier::Full;
    // When the tier last changed. Both dwell times are counted from here.
    double since = 0;
    TierReasonKind reason = TierReasonKind::Disabled;
    int rank = 0, rankTotal = 0;  // among all but the player's, from 1
    float lastImpactEnergy = 0;
    double lastImpactTime = 0;
    int64_t releasedBytes = 0;  // while it is Dormant
};

struct Registered {
    Ref<Torvex_DeformationSolver> solver;
    std::optional<TierState> state;  // from its first recompute on
};

// What a recompute has found.
struct Tally {
    // Emptied at the start of each recompute and filled by its steps in turn.
    int awakeIslands = 0, awakeParticles = 0;
    std::array<int, 4> tierCounts{};
    int64_t totalIslandBytes = 0;
    bool overBudgetWithNothingToDemote = false, exemptCostExceedsBudget = false;
};

struct Viewpoint {
    Vector3 position;
    std::array<Plane, 6> frustum;
};

struct BudgetState {
    std::optional<float> budgetOverrideMs, memoryCapOverrideMB;
    std::optional<bool> enabledOverride;
    SolveCostModel costs;
    float lastMeasuredSolveMs = 0;

    std::vector<Registered> registered;
    // The indices match only within a recompute, after GatherCandidates has run; Register and
    // Deregister change just the list of solvers.
    std::vector<Torvex_DeformationCandidate> candidates;  // these two are ordered as the registered ones
    std::vector<Tier> results;
    Tally tally;
    int buildSlotsRemaining = 0;

    double lastRecomputeTime = -1, nextMemoryReleaseTime = -1, nextSceneManagerProbeTime = -1;
    Ref<Torvex_SceneManager> sceneManager;
};
BudgetState& budget = *new BudgetState;  // it outlives the solvers that end with the program

const AtStart resetBudget(StartMoment::ResetStatics, &Budget::ResetStatics);

const Torvex_Settings& BudgetSettings() { return *Torvex_Shared::TorvexSettings(); }

// Null for a null solver, for one that is not registered and for one that has not been through a
// recompute yet.
const TierState* StateOf(const Torvex_DeformationSolver* solver) {
    for (const Registered& entry : budget.registered)
        if (solver && entry.solver == solver && entry.state) return &*entry.state;
    return nullptr;
}

TierReasonKind RankedReason(const Torvex_DeformationCandidate& candidate) {
    return candidate.onScreen ? TierReasonKind::RankedOnScreen : TierReasonKind::RankedOffScreen;
}

void MoveTo(TierState& state, Tier tier, TierReasonKind reason, double now) {
    // The time restarts only when the tier really changes. Storing the same tier again at each
    // recompute must not reset the dwell.
    if (std::exchange(state.tier, tier) != tier) state.since = now;
    state.reason = reason;
}

// --- time ---

// Cars that are seen come first, near ones before far ones; a fresh hit decides between equals.
Torvex_DeformationCandidate Nominate(Registered& entry, const std::optional<Viewpoint>& view, Torvex_CarController* player,
                                     double now) {
    Torvex_DeformationSolver& solver = *entry.solver;
    // A solver seen for the first time starts at Full and counts as just hit.
    TierState& state = entry.state ? *entry.state : entry.state.emplace(TierState{.since = now, .lastImpactTime = now});
    // A changed energy is how a new hit is noticed; the solver isn't asked for a time.
    if (std::exchange(state.lastImpactEnergy, solver.LastImpactEnergy()) != solver.LastImpactEnergy()) state.lastImpactTime = now;

    Torvex_CarController* car = solver.CarController().Get();
    const Vector3 center = car && car->Rigid() ? car->Rigid()->WorldCenterOfMass() : solver.transform->Position();
    // Without a camera each car counts as seen at distance 0, so they all have the same 2000
    // points and only the freshness of a hit separates them.
    const bool onScreen = !view || Touches(view->frustum, {center, Vector3::One() * kVehicleBoundsExtent});
    const float distance = view ? Distance(view->position, center) : 0;
    // Falls from 1 to 0 over two seconds: 0.5 s after a hit it is 0.75, worth 7.5 points.
    const float freshness = 1 - Clamp01(static_cast<float>(now - state.lastImpactTime) / kRecencyWindowSeconds);
    return {.score = (onScreen ? kOnScreenScoreBonus : 0) + kProximityScoreScale / (distance + 1) + kMaxRecencyBonus * freshness,
            .awakeParticles = solver.AwakeParticleCount(),
            .currentTier = state.tier,
            .exempt = car && car == player,
            .onScreen = onScreen,
            .secondsAtCurrentTier = static_cast<float>(now - state.since)};
}

void GatherCandidates(double now) {
    const Ref<Torvex_SceneManager> scene = Budget::ResolveSceneManager(now);
    std::optional<Viewpoint> view;
    if (scene && scene->activeMainCamera)
        view = {scene->activeMainCamera->transform->Position(), scene->activeMainCamera->Frustum()};
    budget.candidates.clear();
    for (Registered& entry : budget.registered) {
        // One candidate for each registered solver, in the same order, which the later steps rely
        // on when they use one index for both.
        budget.candidates.push_back(Nominate(entry, view, scene ? scene->activePlayerVehicle.Get() : nullptr, now));
        budget.tally.awakeParticles += budget.candidates.back().awakeParticles;
        budget.tally.awakeIslands += entry.solver->AwakeIslandCount();
    }
}

int RankedAbove(float score) {
    // Only a strictly higher score counts, so equal cars share a rank. StoreTiers passes minus
    // infinity to count all that aren't exempt.
    const auto isAbove = [&](const Torvex_DeformationCandidate& other) { return !other.exempt && other.score > score; };
    return static_cast<int>(std::ranges::count_if(budget.candidates, isAbove));
}

// A repair that is under way has to be solved to its end.
Tier FloorOf(const Torvex_DeformationSolver& solver) { return solver.IsRepairing() ? Tier::Softened : Tier::Legacy; }

void StoreTiers(double now) {
    for (size_t i = 0; i < budget.registered.size(); ++i) {
        auto& [solver, state] = budget.registered[i];
        const Torvex_DeformationCandidate& candidate = budget.candidates[i];
        // The comparison relies on the order of the tiers, from Full to Dormant. Lifting a
        // repairing car to Softened happens after the allocation, so the total cost may exceed
        // what was allotted.
        if (solver->IsRepairing() && budget.results[i] >= Tier::Legacy)
            MoveTo(*state, Tier::Softened, TierReasonKind::RepairFloored, now);
        else MoveTo(*state, budget.results[i], candidate.exempt ? TierReasonKind::ExemptPlayer : RankedReason(candidate), now);
        state->rank = candidate.exempt ? 0 : 1 + RankedAbove(candidate.score);
        state->rankTotal = RankedAbove(-INFINITY);
    }
}

// Works on the stored tiers, so it includes repairs that StoreTiers has lifted. Cars without awake
// particles add to the total cost but aren't counted as ranked, since demoting them wouldn't help.
void Diagnose(float budgetMs) {
    float exemptMs = 0, totalMs = 0;
    int ranked = 0, atFloor = 0;
    for (size_t i = 0; i < budget.registered.size(); ++i) {
        const auto& [solver, state] = budget.registered[i];
        const Torvex_DeformationCandidate& candidate = budget.candidates[i];
        const auto cost = [&](Tier tier) {
            return Budget::CandidateCostMs(candidate.awakeParticles, tier, Budget::FixedOverheadMs(),
                                           Budget::MarginalCostPerParticleMs());
        };
        totalMs += cost(state->tier);
        // The player's cost is taken at Full whatever tier is stored, to tell whether that car
        // alone is more than the budget allows.
        if (candidate.exempt) exemptMs += cost(Tier::Full);
        if (candidate.exempt || candidate.awakeParticles == 0) continue;
        ++ranked;
        // Adds one when the car can't go lower: at Softened during a repair, otherwise at Legacy
        // or below.
        atFloor += state->tier >= FloorOf(*solver);
    }
    budget.tally.exemptCostExceedsBudget = exemptMs > budgetMs;
    budget.tally.overBudgetWithNothingToDemote = ranked > 0 && atFloor == ranked && totalMs > budgetMs;
}

// --- memory ---

bool HasDwelt(const TierState& state, Tier tier, double now) {
    return state.tier == tier && now - state.since >= kDormantDwellSeconds;
}

// The one that has been idle for the longest; those with parts that have come off last.
Registered* ChooseVictim(double now) {
    const auto order = [](const Registered& entry) {
        // False sorts before true, so a car without frozen islands goes first even if it has been
        // idle for less time. Among equals the earlier start wins.
        return std::pair(entry.solver->FrozenIslandCount() > 0, entry.state->since);
    };
    Registered* victim = nullptr;
    for (size_t i = 0; i < budget.registered.size(); ++i) {
        Registered& entry = budget.registered[i];
        // The player's car and cars on screen are never chosen, nor is one that reached Legacy
        // less than five seconds ago.
        if (budget.candidates[i].exempt || budget.candidates[i].onScreen || !HasDwelt(*entry.state, Tier::Legacy, now)) continue;
        // A solver with nothing to free would be made Dormant without lowering the total.
        if (!entry.solver->IslandsBuilt() || entry.solver->EstimatedIslandBytes() <= 0) continue;
        if (!victim || order(entry) < order(*victim)) victim = &entry;
    }
    return victim;
}

// Lets at most one car out of Dormant, the one that has waited longest among those whose memory
// would fit.
void RestoreOne(int64_t total, int64_t cap, double now) {
    const auto threshold = static_cast<int64_t>(kMemoryReleaseFraction * static_cast<double>(cap));
    std::optional<size_t> longest;
    for (size_t i = 0; i < budget.registered.size(); ++i) {
        const TierState& state = *budget.registered[i].state;
        // The bytes it gave up stand for what it will need again. With a cap of 100 and a total of
        // 60, a car that released 20 would make 80, above 75, and has to wait. A cap of 0 means no
        // limit.
        if (!HasDwelt(state, Tier::Dormant, now) || (cap > 0 && total + state.releasedBytes > threshold)) continue;
        if (!longest || state.since < budget.registered[*longest].state->since) longest = i;
    }
    if (!longest) return;
    TierState& state = *budget.registered[*longest].state;
    // It comes back at Legacy, and its dwell starts afresh there, so it can't be released again
    // for five seconds. A later recompute may raise it further.
    MoveTo(state, Tier::Legacy, RankedReason(budget.candidates[*longest]), now);
    state.releasedBytes = 0;
    budget.nextMemoryReleaseTime = now + kMemoryReleaseIntervalSeconds;
}

void RunMemoryPass(double now) {
    const int64_t cap = Budget::MemoryCapBytes();
    // A reference into the tally, so the total that TotalIslandBytes reports already includes what
    // is released below.
    int64_t& total = budget.tally.totalIslandBytes;
    for (const Registered& entry : budget.registered) total += entry.solver->EstimatedIslandBytes();
    // Ends even when the cap can't be met: each victim becomes Dormant, ChooseVictim takes only
    // cars at Legacy, and when none is left the loop stops.
    while (cap > 0 && total > cap) {
        Registered* victim = ChooseVictim(now);
        if (!victim) break;
        // Noted before the release, since the estimate is read again afterwards.
        victim->state->releasedBytes = victim->solver->EstimatedIslandBytes();
        victim->solver->ReleaseIslandsForMemoryBudget();
        MoveTo(*victim->state, Tier::Dormant, TierReasonKind::MemoryCap, now);
        // Counts only what was really freed: 30 before and 5 after lowers the total by 25.
        total += victim->solver->EstimatedIslandBytes() - victim->state->releasedBytes;
    }
    if (now >= budget.nextMemoryReleaseTime) RestoreOne(total, cap, now);
}

}  // namespace

// --- each physics step ---

void Budget::TickIfNeeded() {
    // The first call at a given time does the work and later ones return at once. The time is
    // stored before the recompute starts.
    if (std::exchange(budget.lastRecomputeTime, Time::Now()) != Time::Now()) RecomputeNow();
}

void Budget::RecomputeNow() {
    const double now = Time::Now();
    // Refilled before the early return, so build slots can be claimed even while no solver is
    // registered.
    budget.buildSlotsRemaining = BudgetSettings().deformationBuildBudget;
    budget.tally = {};
    // Solvers that no longer exist have to go first, because the steps below dereference each
    // entry.
    std::erase_if(budget.registered, [](const Registered& entry) { return !entry.solver; });
    if (budget.registered.empty()) return;

    GatherCandidates(now);
    budget.results.resize(budget.candidates.size());
    // The order from here on is fixed: StoreTiers reads the results, Diagnose reads the stored
    // tiers, and the memory pass needs their dwell times.
    Allocate(budget.candidates, EffectiveBudgetMs(), FixedOverheadMs(), MarginalCostPerParticleMs(), budget.results);
    StoreTiers(now);
    Diagnose(EffectiveBudgetMs());
    if (IsEnabled()) RunMemoryPass(now);
    // Counted last, because the memory pass may have moved cars to or from Dormant.
    for (const Registered& entry : budget.registered) ++budget.tally.tierCounts[static_cast<size_t>(entry.state->tier)];
}

int Budget::TryClaimBuildSlots(int requested) {
    if (requested < 1) return 0;
    // A setting below 1 means no limit, and the request is granted in full.
    if (BudgetSettings().deformationBuildBudget < 1) return requested;
    TickIfNeeded();
    // With 4 slots left, a first request for 3 gets 3, a second gets 1 and a third gets 0, until
    // the next recompute.
    const int granted = std::min(requested, budget.buildSlotsRemaining);
    budget.buildSlotsRemaining -= granted;
    return granted;
}

void Budget::SubmitSolveSample(float milliseconds, int awakeParticles, Tier tier) {
    budget.lastMeasuredSolveMs = milliseconds;
    // Only samples at Full teach the cost model; the other tiers would give it times for a
    // different amount of work.
    if (tier == Tier::Full) budget.costs.Learn(milliseconds, awakeParticles);
}

Ref<Torvex_SceneManager> Budget::ResolveSceneManager(double now) {
    // While none is known the scene is searched at most once a second. One that has been found is
    // kept until its reference goes empty.
    if (!budget.sceneManager && now >= budget.nextSceneManagerProbeTime) {
        budget.nextSceneManagerProbeTime = now + kSceneManagerProbeIntervalSeconds;
        budget.sceneManager = Scenes::FindFirst<Torvex_SceneManager>();
    }
    return budget.sceneManager;
}

// --- the solvers ---

void Budget::Register(Solver solver) {
    // A null or already registered solver is ignored, so calling this twice does no harm.
    if (solver && std::ranges::count(budget.registered, solver, &Registered::solver) == 0) budget.registered.push_back({solver});
}

void Budget::Deregister(Solver solver) {
    std::erase_if(budget.registered, [&](const Registered& entry) { return entry.solver == solver; });
}

Tier Budget::GetTier(const Torvex_DeformationSolver* solver) {
    const TierState* state = StateOf(solver);
    // A solver without a state runs at Full until its first recompute.
    return state ? state->tier : Tier::Full;
}

std::string Budget::GetTierReason(const Torvex_DeformationSolver* solver) {
    const TierState* state = StateOf(solver);
    if (IsEnabled() && !state) return "not registered";
    // The state may be null when the budget is disabled, so it is read only in the enabled case,
    // where the line above has already dealt with null.
    switch (IsEnabled() ? state->reason : TierReasonKind::Disabled) {
        case TierReasonKind::ExemptPlayer: return "player vehicle — never degraded";
        case TierReasonKind::RepairFloored: return "repair in flight — floored at softened";
        case TierReasonKind::RankedOnScreen: return Format("rank {0} of {1}, on screen", state->rank, state->rankTotal);
        case TierReasonKind::RankedOffScreen: return Format("rank {0} of {1}, off screen", state->rank, state->rankTotal);
        case TierReasonKind::MemoryCap: return "memory cap — islands released";
        case TierReasonKind::Disabled: break;
    }
    return "budget disabled";
}

// --- limits and figures ---

void Budget::SetBudgetOverride(float milliseconds) {
    // A negative value takes the override away, and the setting counts again. Zero is a real
    // override.
    budget.budgetOverrideMs = milliseconds >= 0 ? std::optional(milliseconds) : std::nullopt;
}
void Budget::SetMemoryCapOverride(float megabytes) {
    budget.memoryCapOverrideMB = megabytes >= 0 ? std::optional(megabytes) : std::nullopt;
}
void Budget::SetEnabledOverride(std::optional<bool> enabled) { budget.enabledOverride = enabled; }
// Drops everything, including the registered solvers, the overrides and what the cost model has
// learnt.
void Budget::ResetStatics() { budget = {}; }

bool Budget::IsEnabled() { return budget.enabledOverride.value_or(BudgetSettings().deformationBudgetEnabled); }
float Budget::EffectiveBudgetMs() { return budget.budgetOverrideMs.value_or(BudgetSettings().deformationBudgetMs); }
int64_t Budget::MemoryCapBytes() {
    // A negative cap becomes 0, which means no cap. The product is formed in double, which keeps
    // large caps exact enough for bytes.
    return ToInt64(std::max(budget.memoryCapOverrideMB.value_or(BudgetSettings().deformationMemoryCapMB), 0.f) * 1024.0 * 1024);
}

int Budget::RegisteredCount() { return static_cast<int>(budget.registered.size()); }
int Budget::TrackedTierEntryCount() {
    return static_cast<int>(
        std::ranges::count_if(budget.registered, [](const Registered& entry) { return entry.state.has_value(); }));
}
float Budget::LastMeasuredSolveMs() { return budget.lastMeasuredSolveMs; }
float Budget::FixedOverheadMs() { return budget.costs.fixedOverheadMs; }
float Budget::MarginalCostPerParticleMs() { return budget.costs.marginalCostPerParticleMs; }
int Budget::AwakeIslandCount() { return budget.tally.awakeIslands; }
int Budget::AwakeParticleCount() { return budget.tally.awakeParticles; }
int64_t Budget::TotalIslandBytes() { return budget.tally.totalIslandBytes; }
int Budget::TierCount(Tier tier) {
    const auto row = static_cast<size_t>(tier);
    // A tier outside the four counts as 0 instead of reading past the array.
    return row < budget.tally.tierCounts.size() ? budget.tally.tierCounts[row] : 0;
}
bool Budget::OverBudgetWithNothingToDemote() { return budget.tally.overBudgetWithNothingToDemote; }
bool Budget::ExemptCostExceedsBudget() { return budget.tally.exemptCostExceedsBudget; }
// Read after the memory pass, a total still above the cap means that no further victim was found.
// With the budget disabled no total is added up, so this is false.
bool Budget::OverMemoryCapWithNothingToRelease() { return MemoryCapBytes() > 0 && TotalIslandBytes() > MemoryCapBytes(); }
