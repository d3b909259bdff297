// Who gets which tier: the part of the budget that knows only numbers.
#include "vehicle/damage_fx/deformation/budget.h"

namespace {

// The tier's number is the index, so the order here must follow the enum. The last two tiers cost
// nothing.
constexpr std::array kTierCostMultiplier{1.f, 0.368f, 0.f, 0.f};
constexpr float kPromoteFraction = 0.75f;  // of the budget that may be in use after a promotion
constexpr float kPromoteDwellSeconds = 0.5f;

class Allocation {
public:
    using Candidate = Torvex_DeformationCandidate;
    using Tier = Torvex_DeformationTier;

    Allocation(float budgetMs, float fixedMs, float marginalMs) : budgetMs(budgetMs), fixedMs(fixedMs), marginalMs(marginalMs) {}

    Tier Take(const Candidate& candidate, Tier tier) {
        usedMs += Cost(candidate, tier);
        return tier;
    }

    // A fall takes effect at once, but a rise also needs dwell time and spare room. With a budget
    // of 2 ms and 1 ms used, a Softened car that costs 1 ms at Full would fit, yet 2 ms is above
    // the 1.5 ms limit for promotions, so it stays Softened.
    Tier Choose(const Candidate& candidate) const {
        const auto fits = [&](Tier tier) { return Cost(candidate, tier) <= budgetMs - usedMs; };
        const Tier proposed = fits(Tier::Full) ? Tier::Full : fits(Tier::Softened) ? Tier::Softened : Tier::Legacy;
        // A higher number is a cheaper tier, so this covers both a fall and no change.
        if (proposed >= candidate.currentTier) return proposed;
        const auto better = static_cast<Tier>(static_cast<int>(candidate.currentTier) - 1);
        return HasDwelt(candidate) && HasRoomFor(Cost(candidate, better)) ? better : candidate.currentTier;
    }

    bool HasRoomFor(float milliseconds) const { return usedMs + milliseconds <= kPromoteFraction * budgetMs; }
    static bool HasDwelt(const Candidate& candidate) { return candidate.secondsAtCurrentTier >= kPromoteDwellSeconds; }

private:
    float Cost(const Candidate& candidate, Tier tier) const {
        return Torvex_DeformationBudget::CandidateCostMs(candidate.awakeParticles, tier, fixedMs, marginalMs);
    }

    const float budgetMs, fixedMs, marginalMs;
    float usedMs = 0;
};

}  // namespace

float Torvex_DeformationBudget::CandidateCostMs(int awakeParticles, Tier tier, float fixedMs, float marginalMs) {
    const auto row = static_cast<size_t>(tier);
    // A car with no awake particles is not charged the fixed part either.
    if (awakeParticles <= 0 || row >= kTierCostMultiplier.size()) return 0;
    // 1000 particles at 0.001 ms with 0.2 ms fixed come to 1.2 ms at Full and about 0.44 ms at
    // Softened.
    return (static_cast<float>(awakeParticles) * marginalMs + fixedMs) * kTierCostMultiplier[row];
}

void Torvex_DeformationBudget::Allocate(std::span<const Torvex_DeformationCandidate> candidates, float budgetMs, float fixedMs,
                                        float marginalMs, std::span<Tier> results) {
    Allocation allocation(budgetMs, fixedMs, marginalMs);
    // Being static, it is shared by all calls, so two threads must not allocate at once.
    static std::vector<size_t> ranking;  // of those that cost something; kept for its memory
    ranking.clear();
    std::optional<size_t> bestAtRest;  // of those that wait at Legacy
    const auto score = [&](size_t i) { return candidates[i].score; };

    for (size_t i = 0; i < std::min(candidates.size(), results.size()); ++i) {
        const Torvex_DeformationCandidate& candidate = candidates[i];
        if (candidate.exempt) {
            // Exempt cars are charged in this first pass, before any ranked car chooses, even if
            // that alone exceeds the budget. A dormant one passes through Legacy first.
            results[i] = allocation.Take(candidate, candidate.currentTier == Tier::Dormant ? Tier::Legacy : Tier::Full);
        } else if (candidate.awakeParticles > 0) {
            // Keeps the scores in falling order. Equal scores stay in the order of the candidates.
            ranking.insert(std::ranges::upper_bound(ranking, candidate.score, std::greater(), score), i);
        } else {
            // At rest it costs nothing, so a Softened car returns to Full without a wait, while
            // Legacy and beyond are kept.
            results[i] = candidate.currentTier >= Tier::Legacy ? candidate.currentTier : Tier::Full;
            const bool waits = candidate.currentTier == Tier::Legacy && Allocation::HasDwelt(candidate);
            if (waits && (!bestAtRest || candidate.score > score(*bestAtRest))) bestAtRest = i;
        }
    }
    for (const size_t i : ranking) results[i] = allocation.Take(candidates[i], allocation.Choose(candidates[i]));
    // At most one resting car rises in a call, and only after the ranked cars have taken their
    // share. With a budget of 2 ms it rises at 1.5 ms used, but not at 1.6 ms.
    if (bestAtRest && allocation.HasRoomFor(0)) results[*bestAtRest] = Tier::Softened;
}
