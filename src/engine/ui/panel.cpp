/*
 * Turns a panel into one or two quads whose vertices carry the measures of the shape for the
 * shader. A shadow is added before the shape and so lies under it.
 */
#include "engine/ui/panel.h"

DESCRIBE(Panel) {
    Property("radius", &Panel::Radius, &Panel::SetRadius);
    Property("border", &Panel::Border, &Panel::SetBorder);
    Property("borderColor", &Panel::BorderColor, &Panel::SetBorderColor);
    Property("lowerColor", &Panel::LowerColor, &Panel::SetLowerColor);
    Property("slant", &Panel::Slant, &Panel::SetSlant);
    Property("shadow", &Panel::Shadow, &Panel::SetShadow);
    Property("shadowColor", &Panel::ShadowColor, &Panel::SetShadowColor);
}

void Panel::BuildMesh(UiMesh& mesh) {
    const Rect rect = GetRect();
    const Vector2 half{rect.width / 2, rect.height / 2}, middle = rect.Center();
    // A radius of 8 in a panel of 100 by 10 becomes 5.
    const float round = std::min(radius, std::min(half.x, half.y));
    // The quad reaches beyond the edge by as much as that is soft.
    auto add = [&](float beyond, float kind, Color upper, Color lower, float down) {
        const Vector2 reach = half + Vector2{beyond, beyond};
        // The uv holds distances from the middle, not places in a texture.
        for (UiVertex& corner : mesh.AddQuad({-reach.x, -reach.y, 2 * reach.x, 2 * reach.y},
                                             {-reach.x, -reach.y, 2 * reach.x, 2 * reach.y}, upper)) {
            corner.extra = {half.x, half.y, round, kind};
            corner.second = ToBytes(borderColor);
            if (corner.uv.y < 0) corner.color = ToBytes(lower);
            // Has to come before the middle is added, while y still counts from it: a slant of 10
            // moves the upper edge 5 right and the lower one 5 left.
            if (half.y > 0) corner.position.x += corner.position.y / half.y * slant / 2;
            corner.position += {middle.x, middle.y - down, 0};
        }
    };
    if (shadow > 0) add(shadow, -shadow, shadowColor, shadowColor, shadow / 4);
    add(1, UiDrawing::kShape + border, GetColor(), GetColor() * lowerColor, 0);
}
