/*
 * Turns a string into a mesh of textured quads, one for each letter that has a picture in the font
 * atlas. Setters for text, font, size, width and alignment only mark the mesh as stale; Build
 * makes it anew when DrawnMesh or LocalBounds next asks. Glow bypasses this and goes to the
 * renderer's own values.
 */
#include "engine/ui/world_text.h"

#include "engine/render/mesh.h"
#include "engine/ui/detail/text_layout.h"

DESCRIBE(WorldText) {
    Property("text", &WorldText::Text, &WorldText::SetText);
    Property("size", &WorldText::Size, &WorldText::SetSize);
    Property("widest", &WorldText::Widest, &WorldText::SetWidest);
    Property("glow", &WorldText::Glow, &WorldText::SetGlow);
    Property("font", &WorldText::GetFont, &WorldText::SetFont).MayBeEmpty();
    Property("alignment", &WorldText::GetAlignment, &WorldText::SetAlignment);
}

WorldText::WorldText() {
    // Made once, at the first construction, then shared by each WorldText and never destroyed.
    static auto& material = *new Ref<Material>([] {
        Ref<Material> made = New<Material>("WorldText");
        made->name = "Letters";
        made->SetTexture("_Letters", Font::Atlas());
        return made;
    }());
    shadowCasting = ShadowCasting::Off;
    SetSharedMaterials({material});
}

void WorldText::SetGlow(float next) {
    if (std::exchange(glow, next) == next) return;
    PropertyValues own = Values(0);
    own.SetFloat("_Glow", glow);
    SetValues(std::move(own), 0);
}

void WorldText::Build() const {
    // The age is stored before the test below, so a changed atlas causes one rebuild, not one per
    // call. Old uvs would point at the wrong places in a new atlas.
    const bool atlasIsNew = std::exchange(lettersAge, Font::AtlasAge()) != Font::AtlasAge();
    if (!std::exchange(changed, false) && !atlasIsNew && mesh) return;
    const RichText letters = RichText::Plain(text);
    TextLook look{.font = (font ? font : Font::Default()).Get(), .size = size, .alignment = alignment};
    TextLayout layout;
    layout.Arrange(letters, look, {});
    // Letters shrink in proportion: with widest 2 and a layout 2.5 wide, size 0.1 becomes 0.08.
    // The second Arrange is needed because the places still belong to the old size.
    if (widest > 0 && layout.size.x > widest) {
        look.size *= widest / layout.size.x;
        layout.Arrange(letters, look, {});
    }

    std::vector<Vector3> positions;
    std::vector<Vector4> uvs;
    std::vector<uint32_t> corners;
    for (const TextLayout::Letter& letter : layout.letters) {
        const auto picture = letter.Picture();
        if (!picture) continue;
        const auto first = static_cast<uint32_t>(positions.size());
        const Rect &place = picture->place, &uv = picture->uv;
        for (Vector2 side : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
            positions.push_back({place.x + place.width * side.x, place.y + place.height * side.y, 0});
            uvs.push_back({uv.x + uv.width * side.x, uv.y + uv.height * side.y, 0, 0});
        }
        // Two triangles share the diagonal from corner 0 to 2. For the second quad first is 4,
        // which gives 4, 5, 6 and 4, 6, 7.
        for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) corners.push_back(first + corner);
    }
    mesh = New<Mesh>();
    mesh->name = "Text";
    // Must be read before positions is moved away.
    const size_t count = positions.size();
    mesh->SetPositions(std::move(positions));
    mesh->SetNormals(std::vector<Vector3>(count, {0, 0, -1}));
    mesh->SetUvs(0, std::move(uvs));
    mesh->SetPart(0, std::move(corners));
}

Mesh* WorldText::DrawnMesh() const {
    Build();
    return mesh->VertexCount() ? mesh.Get() : nullptr;
}
Bounds WorldText::LocalBounds() const {
    Build();
    return mesh->GetBounds();
}
