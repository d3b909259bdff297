#pragma once

#include "engine/assets/asset.h"
#include "engine/math/shapes.h"
#include "engine/ui/edges.h"

class Font;
class Texture;

// A picture for the interface: a part of a texture, or an icon, which is sharp in every size.
//
//     { "kind": "Sprite", "texture": "@Badges", "area": [0, 64, 64, 64] }
//     { "kind": "Sprite", "icon": "speedometer" }
class Sprite : public DataAsset {
public:
    Sprite() = default;
    explicit Sprite(const Ref<Texture>& texture) : texture(texture) {}
    static const Ref<Sprite>& Icon(const std::string& name);

    Ref<Texture> texture;
    Rect area;                 // of it, in pixels from its lower left corner; no size: all of it
    Edges border;              // pixels on its sides that keep their size when it is drawn sliced
    std::string icon;          // a glyph of the font "Icons"

    struct Look {
        Vector2 size;          // in pixels; icons have 64 on each side
        Rect uv;
        Rect place{0, 0, 1, 1};  // that the uv stands for, in shares of the whole: icons reach a little further
    };
    Look GetLook() const;
};
