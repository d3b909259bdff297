/*
 * Blends rival rows, prints them, and converts between the stored squeeze cost and the one that
 * counts at the row's bravery. The stored cost is that of a rival without bravery, so bravery must
 * be set before the effective cost is read or written.
 */
#include "career/opponents/rival_difficulty.h"

#include "engine/members/described_fields.h"
#include "engine/text/format.h"

DESCRIBE(RivalDifficultyRow) {
    FIELDS(catchUp, leadSlowdownKmh, brakeCapability, laneChangeEagerness, gapSafetyOffset, bravery,
           engineTorqueMultiplier, lateralAgility, ghostThroughTraffic, lineMaxPasses, squeezeLineCost);
}
DESCRIBE(RivalDifficultyTable) {
    FIELDS(easy, normal, hard, extreme);
}

// Normal stores 120 at bravery 0.5, which gives 47.5.
float RivalDifficultyRow::EffectiveSqueezeLineCost() const {
    return ::Lerp(squeezeLineCost, SqueezeLineCostAtMaxBravery, bravery);
}

void RivalDifficultyRow::SetEffectiveSqueezeLineCost(float cost) {
    const float brave = std::max(0.f, bravery);
    // Solves the blend above for the stored cost: 47.5 at bravery 0.5 gives 120 again. Near full
    // bravery the divisor approaches 0 and the stored cost no longer matters, so it is left alone.
    if (brave < 0.999f) squeezeLineCost = (cost - SqueezeLineCostAtMaxBravery * brave) / (1 - brave);
}

RivalDifficultyRow RivalDifficultyRow::Lerp(const RivalDifficultyRow& a, const RivalDifficultyRow& b, float t) {
    using Row = RivalDifficultyRow;
    Row row;
    for (auto field : {&Row::catchUp, &Row::leadSlowdownKmh, &Row::brakeCapability, &Row::laneChangeEagerness,
                       &Row::gapSafetyOffset, &Row::bravery, &Row::engineTorqueMultiplier, &Row::lateralAgility,
                       &Row::squeezeLineCost})
        row.*field = ::Lerp(a.*field, b.*field, t);
    // A flag cannot be blended, so it changes over at the middle, where b already counts.
    row.ghostThroughTraffic = t < 0.5f ? a.ghostThroughTraffic : b.ghostThroughTraffic;
    // Blended as a float and rounded: 2 and 4 at 0.3 give 2.6, hence 3 passes. At least one pass
    // always remains.
    row.lineMaxPasses = std::max(1, RoundToInt(::Lerp(float(a.lineMaxPasses), float(b.lineMaxPasses), t)));
    return row;
}

// Prints the effective squeeze cost, not the stored one: easy shows 77 though it holds about 88.
std::string RivalDifficultyRow::ToText() const {
    return Format("catchUp={0:0.00} leadSlow={1:0} brake={2:0.0} eager={3:0.00} gap={4:+0.00;-0.00} brave={5:0.00} "
                  "torque=x{6:0.00} agility=x{7:0.00} ghost={8} squeeze={9:0} linePass={10}",
                  catchUp, leadSlowdownKmh, brakeCapability, laneChangeEagerness, gapSafetyOffset, bravery,
                  engineTorqueMultiplier, lateralAgility, ghostThroughTraffic ? 1 : 0, EffectiveSqueezeLineCost(), lineMaxPasses);
}
