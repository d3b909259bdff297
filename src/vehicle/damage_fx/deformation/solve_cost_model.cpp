/*
 * Fits milliseconds against particle count by least squares, with older samples fading out.
 */
#include "vehicle/damage_fx/deformation/solve_cost_model.h"

#include "engine/math/numbers.h"

void SolveCostModel::Learn(float milliseconds, int particles) {
    constexpr int kFewestParticles = 500;
    constexpr double kLeastMarginalMs = 0.000002, kMostMarginalMs = 0.005, kMostFixedMs = 5;
    constexpr double kKept = 0.98;  // of the old sums, at each sample
    constexpr double kFewestSamples = 8;
    constexpr double kLeastRelativeVariance = 0.001;  // of the particle counts: through one point goes any line

    const double x = particles, y = milliseconds;
    // The negated test also turns away a time that is not a number.
    if (!(y > 0) || particles < kFewestParticles || y > kMostMarginalMs * x + kMostFixedMs) return;  // a hitch tells nothing
    sN = kKept * sN + 1;
    sX = kKept * sX + x;
    sY = kKept * sY + y;
    sXX = kKept * sXX + x * x;
    sXY = kKept * sXY + x * y;
    const double determinant = sN * sXX - sX * sX;
    // The weights add up to 7.46 after eight samples and 8.31 after nine, so the first fit comes
    // with the ninth at the earliest.
    if (determinant <= kLeastRelativeVariance * sX * sX || sN < kFewestSamples) return;
    const double slope = (sN * sXY - sX * sY) / determinant;
    marginalCostPerParticleMs = static_cast<float>(Clamp(slope, kLeastMarginalMs, kMostMarginalMs));
    // Uses the slope before clamping, so the line still passes through the weighted mean.
    fixedOverheadMs = static_cast<float>(Clamp((sY - sX * slope) / sN, 0, kMostFixedMs));
}
