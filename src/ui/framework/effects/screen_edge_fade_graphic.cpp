/*
 * Builds a ring-shaped mesh of 48 spokes that run from the rectangle's border inwards to a rounded
 * outline. BuildMesh gets each outer end from PerimeterPoint and its colour from ColorAtX, then
 * lets alpha fall to 0 along the spoke.
 */
#include "ui/framework/effects/screen_edge_fade_graphic.h"

DESCRIBE(ScreenEdgeFadeGraphic) {
    FIELD(bandRatio);
    FIELD(roundness);
    FIELD(cornerSpread);
    FIELD(falloffPower);
    FIELD(colorLeft);
    FIELD(colorRight);
    FIELD(midAlpha);
}

namespace {

constexpr uint32_t kSpokesPerSide = 12, kSpokes = 4 * kSpokesPerSide;
constexpr uint32_t kSpokePoints = 5;

// Round the rectangle against the clock, from its lower left corner.
Vector2 PerimeterPoint(Rect rect, uint32_t spoke) {
    const Vector2 corners[] = {{rect.x, rect.y}, {rect.Right(), rect.y}, {rect.Right(), rect.Top()}, {rect.x, rect.Top()}};
    // Spoke 12 is the lower right corner and spoke 18 the middle of the right side. Spokes must
    // stay below 48, or side runs past the corners.
    const uint32_t side = spoke / kSpokesPerSide;
    return Lerp(corners[side], corners[(side + 1) % 4], static_cast<float>(spoke % kSpokesPerSide) / kSpokesPerSide);
}

}  // namespace

void ScreenEdgeFadeGraphic::SetColors(Color left, Color right, float middle) {
    Change(colorLeft, left);
    Change(colorRight, right);
    Change(midAlpha, middle);
}

Color ScreenEdgeFadeGraphic::ColorAtX(float x, Rect rect, float band) const {
    // With a width of 200 and a spread of 0.3, the sides' colours reach 60 inwards, and between 60
    // and 140 they blend. From a spread of 0.5 on, both stops meet and the middle stretch is gone.
    const float reach = std::max(rect.width * cornerSpread, band);
    const float leftStop = rect.x + reach, rightStop = std::max(rect.Right() - reach, leftStop);
    const Color left = GetColor() * colorLeft, right = GetColor() * colorRight;
    const Color leftMiddle = left.WithAlpha(left.a * midAlpha), rightMiddle = right.WithAlpha(right.a * midAlpha);
    if (x <= leftStop) return Lerp(left, leftMiddle, InverseLerp(rect.x, leftStop, x));
    if (x < rightStop) return Lerp(leftMiddle, rightMiddle, InverseLerp(leftStop, rightStop, x));
    return Lerp(rightMiddle, right, InverseLerp(rightStop, rect.Right(), x));
}

void ScreenEdgeFadeGraphic::BuildMesh(UiMesh& mesh) {
    const Rect rect = GetRect();
    const float band = std::min(rect.width, rect.height) * bandRatio;
    if (band <= 0) return;
    const float power = 10 - 8 * Clamp01(roundness);
    const Vector2 radii{std::max(rect.width / 2 - band, 1.f), std::max(rect.height / 2 - band, 1.f)};

    for (uint32_t spoke = 0; spoke < kSpokes; ++spoke) {
        const Vector2 outer = PerimeterPoint(rect, spoke), way = outer - rect.Center();
        // The outline is where this sum is 1. For 200 by 100 with a band of 15 and power 2, the
        // middle of the right side gives (100 / 85)^2 = 1.38, so way shrinks by 0.85 and ends at
        // 85, 15 within the border.
        const float outside = std::pow(std::abs(way.x / radii.x), power) + std::pow(std::abs(way.y / radii.y), power);
        const Vector2 inner = rect.Center() + way * std::pow(outside, -1 / power);
        const Color color = ColorAtX(outer.x, rect, band);
        for (uint32_t step = 0; step < kSpokePoints; ++step) {
            const float t = static_cast<float>(step) / (kSpokePoints - 1);
            const Vector2 at = Lerp(outer, inner, t);
            // With a power of 2, the five points keep 1, 0.56, 0.25, 0.06 and 0 of the alpha.
            const Color faded = color.WithAlpha(color.a * std::pow(1 - t, falloffPower));
            mesh.vertices.push_back({.position = {at.x, at.y, 0}, .color = ToBytes(faded)});
            if (step + 1 == kSpokePoints) continue;
            // The last spoke joins up with spoke 0, which closes the ring. Indices count from 0,
            // so the mesh must come in empty.
            const uint32_t here = spoke * kSpokePoints + step, next = (spoke + 1) % kSpokes * kSpokePoints + step;
            mesh.AddTriangle(here, next, next + 1);
            mesh.AddTriangle(here, next + 1, here + 1);
        }
    }
}
