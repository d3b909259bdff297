#pragma once

#include "engine/assets/recipe.h"

// A sprite that is drawn when it is first needed, from outlines, an icon or a few letters: decals, avatars, frames.
class Stencil : public Recipe {
public:
    // The picture is 1 high, and as wide as its size says.
    struct Shape {
        List<Vector2> corners;
        int smoothing = 0;
        bool isHole = false;  // it takes away
        int copies = 1;       // each a step further
        Vector2 step;
    };

    int width = 256, height = 256;  // pixels
    List<Shape> shapes;
    std::string icon, text;   // in the middle, over the shapes
    float inkHeight = 0.92f;  // of them
    Color color = Color::White();
    std::optional<Color> lowerColor;  // it fades to this downwards
    Color background = Color::Clear();

protected:
    Ref<Object> Make() override;
};

// The same picture as a texture, for materials.
class TextureOfStencil : public Recipe {
public:
    explicit TextureOfStencil(const Ref<Stencil>& stencil = {}) : stencil(stencil) {}

    Ref<Stencil> stencil;

protected:
    Ref<Object> Make() override;
};
