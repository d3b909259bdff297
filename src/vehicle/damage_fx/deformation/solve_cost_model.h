#pragma once

// What solving one car costs in a step: a straight line over its awake particles, fitted to the recent measurements.
class SolveCostModel {
public:
    float fixedOverheadMs = 1.2f;
    float marginalCostPerParticleMs = 0.00027f;

    void Learn(float milliseconds, int particles);

private:
    // Decaying sums; x: particles, y: milliseconds.
    double sN = 0, sX = 0, sY = 0, sXX = 0, sXY = 0;
};
