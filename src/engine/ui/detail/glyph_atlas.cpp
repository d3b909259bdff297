#include "engine/ui/detail/glyph_atlas.h"

namespace {

constexpr float kFar = 1e10f;

// Squared distances along one line, each from the nearest parabola that stands on it.
void Spread(float* line, int count, int step, std::vector<float>& heights, std::vector<int>& feet, std::vector<float>& borders) {
    heights.resize(static_cast<size_t>(count));
    feet.resize(static_cast<size_t>(count));
    borders.resize(static_cast<size_t>(count) + 1);
    for (int i = 0; i < count; ++i) heights[static_cast<size_t>(i)] = line[i * step];
    int last = 0;
    feet[0] = 0;
    borders[0] = -kFar, borders[1] = kFar;
    auto height = [&](int i) { return heights[static_cast<size_t>(i)] + static_cast<float>(i) * static_cast<float>(i); };
    for (int i = 1; i < count; ++i) {
        float border;
        do {
            int foot = feet[static_cast<size_t>(last)];
            border = (height(i) - height(foot)) / static_cast<float>(2 * (i - foot));
        } while (border <= borders[static_cast<size_t>(last)] && --last >= 0);
        ++last;
        feet[static_cast<size_t>(last)] = i;
        borders[static_cast<size_t>(last)] = border;
        borders[static_cast<size_t>(last) + 1] = kFar;
    }
    for (int i = 0, at = 0; i < count; ++i) {
        while (borders[static_cast<size_t>(at) + 1] < static_cast<float>(i)) ++at;
        int foot = feet[static_cast<size_t>(at)];
        line[i * step] = heights[static_cast<size_t>(foot)] + static_cast<float>((i - foot) * (i - foot));
    }
}

void SpreadAll(std::vector<float>& field, int width, int height) {
    std::vector<float> heights, borders;
    std::vector<int> feet;
    for (int column = 0; column < width; ++column) Spread(field.data() + column, height, width, heights, feet, borders);
    for (int row = 0; row < height; ++row) Spread(field.data() + row * width, width, 1, heights, feet, borders);
}

}  // namespace

GlyphAtlas& GlyphAtlas::Instance() {
    static auto& atlas = *new GlyphAtlas;
    return atlas;
}

GlyphAtlas::GlyphAtlas() : texture(New<Texture>(kSize, kSize, PixelFormat::R8)) {
    texture->name = "Letters";
    texture->SetWrap(Wrap::Clamp);
}

Rect GlyphAtlas::Add(const uint8_t* coverage, int innerWidth, int innerHeight, int pitch) {
    const int width = innerWidth + 2 * kRim, height = innerHeight + 2 * kRim;
    const auto count = static_cast<size_t>(width * height);
    // How far each pixel is from the letter, and within it from its edge. Half covered ones lie on the edge.
    std::vector<float> outside(count, kFar), inside(count, 0);
    for (int row = 0; row < innerHeight; ++row)
        for (int column = 0; column < innerWidth; ++column) {
            const float covered = coverage[row * pitch + column] / 255.f;
            if (covered <= 0) continue;
            const auto at = static_cast<size_t>((height - 1 - row - kRim) * width + column + kRim);  // rows from the bottom up
            const float toEdge = 0.5f - covered;
            outside[at] = covered >= 1 ? 0 : std::max(0.f, toEdge) * std::max(0.f, toEdge);
            inside[at] = covered >= 1 ? kFar : std::max(0.f, -toEdge) * std::max(0.f, -toEdge);
        }
    SpreadAll(outside, width, height);
    SpreadAll(inside, width, height);

    if (x + width + 1 > kSize) x = 0, y += rowHeight + 1, rowHeight = 0;
    if (y + height + 1 > kSize) x = y = rowHeight = 0, ++age;
    std::vector<uint8_t> field(count);
    for (size_t i = 0; i < count; ++i) {
        const float distance = std::sqrt(inside[i]) - std::sqrt(outside[i]);
        field[i] = static_cast<uint8_t>(Clamp01(0.5f + distance / (2 * kRim)) * 255 + 0.5f);
    }
    texture->Write(x, y, width, height, field.data());
    const Rect place{static_cast<float>(x), static_cast<float>(y), static_cast<float>(width), static_cast<float>(height)};
    x += width + 1;
    rowHeight = std::max(rowHeight, height);
    return place;
}
