/*
 * Steps one island of particles by position-based dynamics, then carries their movement over to
 * mesh vertices. Each substep moves the particles on by their last displacement, lets the
 * projections correct positions in place, and ends with plastic flow and the clamp. No velocity is
 * stored: it is the gap between positions and previousPositions, so moving one without the other
 * changes the speed. The write-back reads the positions and so has to wait for the whole step.
 */
#include "vehicle/damage_fx/deformation/island_jobs.h"

void IslandStepJob::Execute() const {
    for (int substep = 0; substep < substeps; ++substep) {
        Integrate();
        ClearLambdas();
        for (int iteration = 0; iteration < iterations; ++iteration) {
            ProjectAnchors();
            ProjectStretchBatches();
            ProjectBendBatches();
        }
        if (applyPlasticity) ApplyPlasticity();
        // Follows the plastic flow because that moves anchors and may carry them past the limit.
        ClampToAuthored();
    }
    results[0] = MeasurePeakSpeedAndRecover();
}

// No force acts: all motion comes from impacts.
void IslandStepJob::Integrate() const {
    for (size_t i = 0; i < positions.size(); ++i) {
        // The older position comes out as the current one goes in. From 1.0 to 1.2 with a damping
        // of 0.9, the next position is 1.38.
        const Vector3 before = std::exchange(previousPositions[i], positions[i]);
        positions[i] += (positions[i] - before) * damping;
    }
}

void IslandStepJob::ClearLambdas() const {
    // The sums belong to one substep: kept longer, they would weaken or reverse its first
    // corrections.
    std::ranges::fill(anchorLambdas, 0);
    std::ranges::fill(constraintLambdas, 0);
}

void IslandStepJob::ProjectAnchors() const {
    for (size_t i = 0; i < positions.size(); ++i) {
        const Vector3 offset = positions[i] - anchors[i];
        const float length = offset.Length();
        if (length < MINIMUM_PROJECTION_LENGTH) continue;
        // With length 0.1, alpha 1 and lambda 0 the correction is -0.05; the next iteration then
        // finds -0.05 + 0.05 = 0, so more iterations do not stiffen a soft anchor.
        const float correction = (-length - anchorAlpha * anchorLambdas[i]) / (anchorAlpha + 1);
        anchorLambdas[i] += correction;
        positions[i] += offset * (correction / length);
    }
}

void IslandStepJob::ProjectStretchBatches() const {
    // In each batch the stretch constraints come first and the bend constraints fill the rest, up
    // to batchCounts.
    for (size_t batch = 0; batch < batchStarts.size(); ++batch)
        for (int i = 0; i < batchStretchCounts[batch]; ++i) ProjectDistanceConstraint(batchStarts[batch] + i, stretchAlpha);
}

void IslandStepJob::ProjectBendBatches() const {
    for (size_t batch = 0; batch < batchStarts.size(); ++batch)
        for (int i = batchStretchCounts[batch]; i < batchCounts[batch]; ++i)
            ProjectDistanceConstraint(batchStarts[batch] + i, bendAlpha);
}

void IslandStepJob::ProjectDistanceConstraint(int constraint, float alpha) const {
    Vector3 &a = positions[pairs[constraint].particleA], &b = positions[pairs[constraint].particleB];
    const Vector3 apart = a - b;
    const float length = apart.Length();
    if (length < MINIMUM_PROJECTION_LENGTH) return;
    float& lambda = constraintLambdas[constraint];
    // The 2 stands for two moving ends. At rest length 1, length 1.2 and alpha 0 the correction is
    // -0.1, and each end moves 0.1 towards the other.
    const float correction = (restLengths[constraint] - length - alpha * lambda) / (alpha + 2);
    lambda += correction;
    const Vector3 push = apart * (correction / length);
    a += push;
    b -= push;
}

void IslandStepJob::ApplyPlasticity() const {
    if (plasticRate <= 0) return;
    const float yield = std::max(plasticYield, 0.f);
    for (size_t i = 0; i < positions.size(); ++i) {
        const Vector3 offset = positions[i] - anchors[i];
        const float length = offset.Length();
        // The second test keeps the division below from zero when the yield is 0. Beyond the yield
        // the anchor follows by a share of the excess: 0.005 against 0.002 at rate 0.5 moves it
        // 0.0015.
        if (length <= yield || length < MINIMUM_PROJECTION_LENGTH) previousPositions[i] = positions[i];  // so it doesn't ring
        else anchors[i] += offset * ((length - yield) * plasticRate / length);
    }
    for (size_t i = 0; i < pairs.size(); ++i) {
        const float strain = Distance(positions[pairs[i].particleA], positions[pairs[i].particleB]) - restLengths[i];
        if (std::abs(strain) > yield) restLengths[i] += Sign(strain) * (std::abs(strain) - yield) * plasticRate;
    }
}

void IslandStepJob::ClampToAuthored() const {
    if (maximumDamage <= 0) return;
    const auto pullBack = [this](Vector3& point, Vector3 home) {
        const bool isTooFar = (point - home).LengthSquared() > maximumDamage * maximumDamage;
        if (isTooFar) point = home + (point - home).Normalized() * maximumDamage;
        return isTooFar;
    };
    for (size_t i = 0; i < positions.size(); ++i) {
        // An anchor left outside the limit would go on pulling its particle out.
        pullBack(anchors[i], authored[i]);
        if (pullBack(positions[i], authored[i])) previousPositions[i] = positions[i];
    }
}

float IslandStepJob::MeasurePeakSpeedAndRecover() const {
    float furthest = 0;  // m²
    for (size_t i = 0; i < positions.size(); ++i) {
        const bool isSane = positions[i].LengthSquared() < MAXIMUM_SANE_SQR_DISTANCE;  // 'not a number' is not
        if (isSane) furthest = std::max(furthest, (positions[i] - previousPositions[i]).LengthSquared());
        else positions[i] = previousPositions[i] = anchors[i] = authored[i];
    }
    // The last substep's displacement gives the speed, so subDeltaTime must be above zero.
    // Particles just put back do not count.
    return std::sqrt(furthest) / subDeltaTime;
}

void IslandWriteBackJob::Execute(size_t vertex) const {
    const int particle = vertexParticles[vertex];
    // Adding the movement, not the position, keeps the vertex's own offset from its particle.
    output[vertex] = positions[particle] - buildPositions[particle] + vertexBuildPositions[vertex];
}
