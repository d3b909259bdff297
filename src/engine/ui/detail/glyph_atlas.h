// The picture that holds the distance fields of all letters.
#pragma once

#include "engine/math/shapes.h"
#include "engine/render/texture.h"

class GlyphAtlas {
public:
    static GlyphAtlas& Instance();

    static constexpr int kSize = 2048;      // pixels of a side
    static constexpr int kEm = 64;          // pixels
    static constexpr int kRim = 8;          // pixels around the letter within which distances are known

    // Turns a letter's coverage (0 to 255, rows from the top down) into distances, with a rim on all sides, and keeps them.
    // Returns their place in pixels.
    Rect Add(const uint8_t* coverage, int width, int height, int pitch);

    Ref<Texture> texture;
    int age = 0;

private:
    GlyphAtlas();
    int x = 0, y = 0, rowHeight = 0;        // where the next letter goes
};
