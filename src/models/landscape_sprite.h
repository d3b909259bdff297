// A picture for behind the menus, painted from a few numbers: a sky, a sun, rows of silhouettes and a road. Places and heights
// are shares of the picture, from its lower left corner.
#pragma once

#include "engine/ui/sprite.h"

class LandscapeSprite : public Sprite {
public:
    enum class Outline { Flat, Hills, Peaks, Mesas, Firs, Towers };
    struct Ridge {
        Outline outline = Outline::Hills;
        float base = 0.3f, height = 0.1f;
        float count = 5;  // of its hills, trees or towers across the picture
        Color color;
        Color mist = Color::Clear();  // towards its foot
    };

    int width = 1024, height = 576;  // pixels
    float horizon = 0.3f;
    Color skyTop = Color::Clear(), skyLow = Color::Clear();
    Vector2 sunAt{0.7f, 0.45f};
    float sunRadius = 0, glowRadius = 0;  // of the height
    Color sunColor;
    List<Ridge> ridges;                // the farthest first
    Color roadColor = Color::Clear();  // it runs to the horizon below the sun
    Color lineColor = Color::Clear();

    void OnLoaded() override;
};
