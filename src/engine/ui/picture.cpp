/*
 * Builds the mesh of a sprite, an icon or a plain rectangle. BuildMesh first settles the place, by
 * aspect and then by the share that the sprite's look takes of it, and then makes nine slices, one
 * quad or a filled part of it. A partly filled picture has place and uv cut by the same shares, so
 * it is uncovered rather than squeezed. Icons come from the font's atlas, so their vertices are
 * marked as glyphs at the end.
 */
#include "engine/ui/picture.h"

#include "engine/render/texture.h"
#include "engine/ui/font.h"

DESCRIBE_ENUM(Picture::Drawing, Simple, Sliced, Filled);
DESCRIBE_ENUM(Picture::Fill, Left, Right, Bottom, Top, Clockwise, Counterclockwise);
DESCRIBE(Picture) {
    Property("sprite", &Picture::GetSprite, &Picture::SetSprite).MayBeEmpty();
    Property("icon", [](const Picture&) { return std::string(); }, [](Picture& picture, const std::string& name) {
        if (!name.empty()) picture.SetIcon(name);  // only content writes it: it stands for the sprite
    });
    Property("drawing", &Picture::GetDrawing, &Picture::SetDrawing);
    Property("fill", &Picture::GetFill, &Picture::SetFill);
    Property("fillAmount", &Picture::FillAmount, &Picture::SetFillAmount);
    Property("keepAspect", &Picture::KeepsAspect, &Picture::SetKeepsAspect);
}

void Picture::SetSprite(const Ref<Sprite>& next) {
    // WantedSize depends on the sprite, so the layout has to hear of a new one.
    if (Change(sprite, next)) Layout::Changed(Place());
}
// A sprite with an icon name is drawn from the atlas and one without from its texture, so at most
// one of these two getters gives something.
Texture* Picture::GetTexture() const { return sprite && sprite->icon.empty() ? sprite->texture.Get() : nullptr; }
Texture* Picture::GetGlyphs() const { return sprite && !sprite->icon.empty() ? Font::Atlas().Get() : nullptr; }

void Picture::TakeSpriteSize() {
    if (sprite) Place().SetSize(sprite->GetLook().size);
}
LayoutSize Picture::WantedSize(Axis axis) const {
    // Nine slices can be stretched to the place they get, so a sliced picture asks for no size of
    // its own.
    if (!sprite || drawing == Drawing::Sliced) return {0, 0, -1};
    return {0, Along(sprite->GetLook().size, axis), -1};
}

namespace {

Vector2 At(const Rect& rect, Vector2 share) { return {rect.x + rect.width * share.x, rect.y + rect.height * share.y}; }
Rect Part(const Rect& rect, const Rect& share) {
    return {rect.x + rect.width * share.x, rect.y + rect.height * share.y, rect.width * share.width, rect.height * share.height};
}

// The part of a rectangle, in shares of it, that a straight fill leaves.
Rect FilledPart(Picture::Fill fill, float amount) {
    // A quarter from the right is {0.75, 0, 0.25, 1}. The turning kinds do not come here:
    // BuildMesh sends them to AddSector.
    switch (fill) {
        case Picture::Fill::Right: return {1 - amount, 0, amount, 1};
        case Picture::Fill::Bottom: return {0, 0, 1, amount};
        case Picture::Fill::Top: return {0, 1 - amount, 1, amount};
        default: return {0, 0, amount, 1};
    }
}

// Where a ray from the middle of a square, so many turns from the top to the right, meets its side.
Vector2 OnSide(float turns) {
    const float angle = turns * 2 * std::numbers::pi_v<float>;
    const Vector2 to{std::sin(angle), std::cos(angle)};
    // Dividing by the larger component brings the ray to the side: an eighth of a turn gives the
    // corner (1, 1), a quarter gives (1, 0.5).
    return Vector2{0.5f, 0.5f} + to * (0.5f / std::max(std::abs(to.x), std::abs(to.y)));
}

// A fan of triangles around the middle, with points at the top, at the corners passed and at the
// end. Half a turn has them at 0, 0.125, 0.375 and 0.5, which makes three triangles.
void AddSector(UiMesh& mesh, Rect place, Rect uv, Color color, float amount, bool clockwise) {
    std::vector<float> turns{0};
    for (float corner = 0.125f; corner < amount; corner += 0.25f) turns.push_back(corner);
    turns.push_back(amount);
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    auto add = [&](Vector2 share) {
        // Mirrors the covered part and not the picture, as place and uv both use this share.
        if (!clockwise) share.x = 1 - share.x;
        const Vector2 at = At(place, share);
        mesh.vertices.push_back({{at.x, at.y, 0}, At(uv, share), {}, ToBytes(color)});
    };
    add({0.5f, 0.5f});
    for (float turn : turns) add(OnSide(turn));
    for (uint32_t i = 1; i < turns.size(); ++i) mesh.AddTriangle(first, first + i, first + i + 1);
}

}  // namespace

void Picture::BuildMesh(UiMesh& mesh) {
    Rect place = GetRect();
    // A shader of its own can paint a picture that has no sprite, if it is told where it is.
    const Sprite::Look look = sprite ? sprite->GetLook() : Sprite::Look{.uv = GetMaterial() ? Rect{0, 0, 1, 1} : Rect{}};
    if (keepAspect && look.size.x > 0 && place.width > 0 && place.height > 0) {
        // A sprite of 50 by 50 in a place of 200 by 100 gets the scale 2 and stands as 100 by 100
        // in the middle.
        const float scale = std::min(place.width / look.size.x, place.height / look.size.y);
        const Vector2 size = look.size * scale;
        place = {place.Center().x - size.x / 2, place.Center().y - size.y / 2, size.x, size.y};
    }
    place = Part(place, look.place);
    const size_t first = mesh.vertices.size();
    if (drawing == Drawing::Sliced && sprite && sprite->texture) {
        AddSlices(mesh, place, look);
    } else if (drawing != Drawing::Filled || fillAmount >= 1) {
        mesh.AddQuad(place, look.uv, GetColor());
    } else if (fillAmount > 0) {
        // Relies on the two turning kinds being last in the enum.
        if (fill >= Fill::Clockwise) {
            AddSector(mesh, place, look.uv, GetColor(), fillAmount, fill == Fill::Clockwise);
        } else {
            const Rect part = FilledPart(fill, fillAmount);
            mesh.AddQuad(Part(place, part), Part(look.uv, part), GetColor());
        }
    }
    if (GetGlyphs())
        for (size_t i = first; i < mesh.vertices.size(); ++i) mesh.vertices[i].extra = {0.5f, 0.5f, 0, UiDrawing::kGlyph};
}

// Nine parts: the corners keep their size, the sides are stretched along, and the middle both ways.
void Picture::AddSlices(UiMesh& mesh, Rect place, const Sprite::Look& look) const {
    const Edges& border = sprite->border;
    auto cuts = [](float from, float length, float before, float after) {
        // Borders that do not fit shrink together: 20 and 40 in a length of 30 become 10 and 20,
        // and the middle part is skipped below. The 0.001 avoids a division by zero when there are
        // no borders.
        const float shrink = std::min(1.f, length / std::max(before + after, 0.001f));
        return std::array<float, 4>{from, from + before * shrink, from + length - after * shrink, from + length};
    };
    const auto x = cuts(place.x, place.width, border.left, border.right),
               y = cuts(place.y, place.height, border.bottom, border.top);
    const Vector2 perPixel{look.uv.width / look.size.x, look.uv.height / look.size.y};
    // Cut apart from the place, so a corner that had to shrink there still shows its whole
    // picture.
    const auto u = cuts(look.uv.x, look.uv.width, border.left * perPixel.x, border.right * perPixel.x);
    const auto v = cuts(look.uv.y, look.uv.height, border.bottom * perPixel.y, border.top * perPixel.y);
    for (size_t row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column) {
            const Rect part{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            if (part.width <= 0 || part.height <= 0) continue;
            mesh.AddQuad(part, {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]}, GetColor());
        }
}
