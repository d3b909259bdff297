/*
 * Builds colour matrices for the colour vision modes. Correction takes what the simulated eye
 * loses, identity minus simulation, shifts it into other channels and adds it to the untouched
 * colour. ForGrading carries the same matrix into another colour space when asked.
 */
#include "graphics/post/color_vision_matrices.h"

#include "graphics/quality/graphics_tier_matrix.h"

namespace {

using NineByRows = std::array<float, 9>;

// What an eye without one kind of cone sees: Machado, Oliveira and Fernandes, 2009, at full severity.
constexpr NineByRows kSimulation[] = {
    {0.152286f, 1.052583f, -0.204868f, 0.114503f, 0.786281f, 0.099216f, -0.003882f, -0.048116f, 1.051998f},
    {0.367322f, 0.860646f, -0.227968f, 0.280085f, 0.672501f, 0.047413f, -0.011820f, 0.042940f, 0.968881f},
    {1.255528f, -0.076749f, -0.178779f, -0.078411f, 0.930809f, 0.147602f, 0.004733f, 0.691367f, 0.303900f}};
// Each row is an output channel: kShiftRed adds 0.7 of the lost red to green and to blue,
// kShiftBlue adds 0.7 of the lost blue to red.
constexpr NineByRows kShiftRed = {0, 0, 0, 0.7f, 1, 0, 0.7f, 0, 1}, kShiftBlue = {0, 0, 0.7f, 0, 0, 0, 0, 0, 1};
constexpr NineByRows kSrgbToAp0 = {0.4397010f, 0.3829780f, 0.1773350f, 0.0897923f, 0.8134230f,
                                   0.0967616f, 0.0175440f, 0.1115440f, 0.8707040f};
constexpr NineByRows kAp0ToAp1 = {1.4514393f,  -0.2365107f, -0.2149286f, -0.0765538f, 1.1762297f,
                                  -0.0996759f, 0.0083161f,  -0.0060324f, 0.9977163f};

Matrix Rows(const NineByRows& values) {
    Matrix matrix;
    // The target counts by columns: value 5, row 1 and column 2, lands in m[9].
    for (size_t i = 0; i < values.size(); ++i) matrix.m[i % 3 * 4 + i / 3] = values[i];
    return matrix;
}

Matrix IdentityPlus(const Matrix& added, float factor) {
    Matrix sum;
    // The last of the nine colour entries is m[10], so stopping there keeps the corner m[15] at 1.
    for (int i = 0; i < 11; ++i) sum.m[i] += added.m[i] * factor;
    return sum;
}

}  // namespace

Matrix ColorVisionMatrices::Correction(ColorVisionMode mode) {
    if (mode < ColorVisionMode::Protanopia || mode > ColorVisionMode::Tritanopia) return {};
    // The index relies on Protanopia being 1 and on the table following the order of the enum.
    const Matrix lost = IdentityPlus(Rows(kSimulation[static_cast<int>(mode) - 1]), -1);
    return IdentityPlus(Rows(mode == ColorVisionMode::Tritanopia ? kShiftBlue : kShiftRed) * lost, 1);
}

Matrix ColorVisionMatrices::ForGrading(ColorVisionMode mode, bool acesHdrGrading) {
    if (mode == ColorVisionMode::Off || !acesHdrGrading) return Correction(mode);
    const Matrix toAp1 = Rows(kAp0ToAp1) * Rows(kSrgbToAp0);
    // Read from the right: out of AP1 into linear sRGB, correct there, and back into AP1.
    return toAp1 * Correction(mode) * toAp1.Inverse();
}
