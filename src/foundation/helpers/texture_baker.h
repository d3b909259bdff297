#pragma once

#include "engine/math/vector.h"

class RenderTarget;
class Texture;

class TextureBaker {
public:
    // Draws the second texture over the whole of the first. A scale of 2 repeats it twice each way; the offset is in parts of it.
    static void Bake(Vector2 scale, Vector2 offset, RenderTarget& textureToBake, Texture& textureWillBake, bool clearFirst);
};
