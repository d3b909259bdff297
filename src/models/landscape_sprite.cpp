#include "models/landscape_sprite.h"

#include "engine/math/noise.h"
#include "engine/render/image.h"
#include "engine/render/texture.h"
#include "engine/routines/jobs.h"

DESCRIBE_ENUM(LandscapeSprite::Outline, Flat, Hills, Peaks, Mesas, Firs, Towers);
DESCRIBE(LandscapeSprite::Ridge) {
    FIELD(outline);
    FIELD(base);
    FIELD(height);
    FIELD(count);
    FIELD(color);
    FIELD(mist);
}
DESCRIBE(LandscapeSprite) {
    FIELD(width);
    FIELD(height);
    FIELD(horizon);
    FIELD(skyTop);
    FIELD(skyLow);
    FIELD(sunAt);
    FIELD(sunRadius);
    FIELD(glowRadius);
    FIELD(sunColor);
    FIELD(ridges);
    FIELD(roadColor);
    FIELD(lineColor);
}

namespace {

// Colours that are multiplied by their alpha already, so that laying one over another is a sum.
struct Pigment {
    float r = 0, g = 0, b = 0, a = 0;

    void Lay(const Color& color, float cover) {
        const float over = color.a * cover, under = 1 - over;
        *this = {color.r * over + r * under, color.g * over + g * under, color.b * over + b * under, over + a * under};
    }
};

float Chance(float index, float seed) {
    const float scrambled = std::sin(index * 127.1f + seed * 311.7f) * 43758.547f;
    return scrambled - std::floor(scrambled);
}

// 0 to 1; `x` counts hills, trees or towers.
float OutlineAt(LandscapeSprite::Outline outline, float x, float seed) {
    using enum LandscapeSprite::Outline;
    const auto wave = [&](float times) { return Noise(x * times + 0.37f, seed * 7.31f + times + 0.5f); };
    const float cell = std::floor(x), within = x - cell;
    switch (outline) {
        case Flat: return 0;
        case Hills: return Clamp01(wave(1) * 1.7f - 0.45f + wave(4) * 0.14f);
        case Peaks: return Clamp01(1 - std::abs(wave(1) - 0.5f) * 3.2f - std::abs(wave(3.3f) - 0.5f) * 0.7f - wave(13) * 0.12f);
        case Mesas: return Clamp01((wave(1) - 0.52f) * 22) * 0.5f + Clamp01((wave(1) - 0.42f) * 6) * 0.42f + wave(11) * 0.06f;
        case Firs: return (1 - std::abs(within - 0.5f) * 1.3f) * (0.35f + 0.35f * Chance(cell, seed)) + wave(0.07f) * 0.5f;
        case Towers:
            return within < 0.1f ? 0.05f : 0.15f + 0.85f * std::pow(Chance(cell, seed), 2.f) * (within > 0.75f ? 0.85f : 1);
    }
    return 0;
}

void PaintSky(const LandscapeSprite& look, float x, std::vector<Pigment>& column) {
    const float across = (x - look.sunAt.x) * look.width / look.height;
    for (int row = 0; row < look.height; ++row) {
        const float y = (row + 0.5f) / look.height, up = y - look.sunAt.y;
        column[row] = {};
        column[row].Lay(Lerp(look.skyLow, look.skyTop, Clamp01((y - look.horizon) / (1 - look.horizon))), 1);
        const float away = std::sqrt(across * across + up * up);
        if (away < look.glowRadius) column[row].Lay(look.sunColor, 0.6f * std::pow(1 - away / look.glowRadius, 2.f));
        if (away < look.sunRadius) column[row].Lay(look.sunColor, Clamp01((look.sunRadius - away) * look.height));
    }
}

void PaintRidge(const LandscapeSprite::Ridge& ridge, float x, float seed, std::vector<Pigment>& column) {
    const float rows = column.size();
    const float top = (ridge.base + ridge.height * OutlineAt(ridge.outline, x * ridge.count, seed)) * rows;
    const float summit = (ridge.base + ridge.height) * rows, foot = (ridge.base - 0.08f) * rows;
    for (int row = 0; row < std::min(top, rows); ++row) {
        const float cover = Clamp01(top - row);
        column[row].Lay(ridge.color, cover);
        if (ridge.mist.a > 0) column[row].Lay(ridge.mist, cover * Clamp01((summit - row) / (summit - foot)));
    }
}

void PaintRoad(const LandscapeSprite& look, float x, std::vector<Pigment>& column) {
    constexpr float kHalfWidth = 0.62f, kLine = 0.016f, kDashes = 1.6f;  // at the lower edge
    for (int row = 0; row < look.horizon * look.height - 1; ++row) {
        const float near = 1 - (row + 0.5f) / (look.horizon * look.height);
        const float middle = Lerp(look.sunAt.x, 0.5f, std::sqrt(near));
        const float halfPixels = kHalfWidth * near * look.width;
        const float aside = std::abs(x - middle) * look.width / halfPixels;  // 1 at the road's edge
        if (aside > 1) continue;
        const auto line = [&](float at) {
            return Clamp01((kLine - std::abs(aside - at)) * halfPixels + 0.5f) * Clamp01(near * 4);
        };
        column[row].Lay(look.roadColor, Clamp01((1 - aside) * halfPixels));
        column[row].Lay(look.lineColor, line(0.92f) + (std::fmod(kDashes / near, 1.f) < 0.5f ? line(0.31f) : 0));
    }
}

}  // namespace

void LandscapeSprite::OnLoaded() {
    Image image(width, height);
    ForRanges(width, 64, [&](size_t begin, size_t end) {
        std::vector<Pigment> column(height);
        for (int pixel = static_cast<int>(begin); pixel < static_cast<int>(end); ++pixel) {
            const float x = (pixel + 0.5f) / width;
            PaintSky(*this, x, column);
            for (int i = 0; i < ridges.Count(); ++i) PaintRidge(ridges[i], x, i + ridges[i].count, column);
            if (roadColor.a > 0) PaintRoad(*this, x, column);
            for (int row = 0; row < height; ++row) {
                const Pigment& paint = column[row];
                const float whole = paint.a > 0 ? 1 / paint.a : 0;
                image.SetColor(pixel, row, {paint.r * whole, paint.g * whole, paint.b * whole, paint.a});
            }
        }
    });
    texture = New<Texture>(std::move(image), false);
    texture->SetWrap(Wrap::Clamp);
}
