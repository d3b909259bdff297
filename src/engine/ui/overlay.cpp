/*
 * Collects quads for boxes, pictures and letters in one shared mesh and draws it over the screen.
 * A call adds its triangles first and then reports them to AddBatch, which grows the last batch or
 * starts a new one, so the order of calls is the order of drawing. Mesh, batches and held textures
 * stay in Now() from one Forget, early in Phase::Input, to the next, and DrawOverlay uploads and
 * draws them in Phase::Picture.
 */
#include "engine/ui/overlay.h"

#include "engine/app/loop.h"
#include "engine/render/clip.h"
#include "engine/render/screen.h"
#include "engine/ui/detail/batch.h"
#include "engine/ui/detail/text_layout.h"

namespace {

struct Shown {
    UiMesh mesh;
    std::vector<UiBatch> batches;
    std::vector<Ref<Texture>> textures;   // until they are drawn
    std::unique_ptr<GpuMesh> gpuMesh;
};
Shown& Now() {
    // Allocated once and not deleted, so its textures and GPU mesh are not released among the
    // static destructors at exit.
    static auto& shown = *new Shown;
    return shown;
}

// What was added to the mesh since then is drawn with this texture.
void AddBatch(size_t from, Texture* texture) {
    Shown& shown = Now();
    const auto first = static_cast<int>(from), end = static_cast<int>(shown.mesh.triangles.size());
    // Without a texture the new triangles join the last batch whatever its texture is, since
    // extra.w in the vertices tells how they are drawn. If that batch starts at 4 and the mesh now
    // ends at 10, its count becomes 6.
    if (!shown.batches.empty() && (!texture || shown.batches.back().texture == texture))
        shown.batches.back().count = end - shown.batches.back().first;
    else shown.batches.push_back({.first = first, .count = end - first, .texture = texture, .glyphs = Font::Atlas().Get()});
}

void DrawOverlay() {
    Shown& shown = Now();
    if (shown.batches.empty() || !Screen::IsDrawn()) return;
    RenderTarget& screen = Screen::Target();
    screen.Begin();
    if (!shown.gpuMesh) shown.gpuMesh = UiBrush::MakeMesh();
    UiBrush::Fill(*shown.gpuMesh, shown.mesh.vertices, shown.mesh.triangles);
    UiBrush brush({static_cast<float>(screen.Width()), static_cast<float>(screen.Height())});
    for (const UiBatch& batch : shown.batches) brush.Draw(*shown.gpuMesh, batch, {});
    ClearClip();
}
void Forget() {
    Shown& shown = Now();
    shown.mesh.Clear();
    shown.batches.clear();
    shown.textures.clear();
}
const Loop::Part draw(Phase::Picture, DrawOverlay, 900);
const Loop::Part forget(Phase::Input, Forget, -1000);

}  // namespace

void Overlay::Fill(Rect place, Color color) {
    UiMesh& mesh = Now().mesh;
    const size_t from = mesh.triangles.size();
    mesh.AddQuad(place, {}, color);
    AddBatch(from, nullptr);
}

void Overlay::Outline(Rect place, float thickness, Color color) {
    Fill({place.x, place.y, place.width, thickness}, color);
    Fill({place.x, place.Top() - thickness, place.width, thickness}, color);
    // The sides leave out the corners, so a translucent colour does not cover them twice: 40 high
    // and 2 thick gives sides of 36.
    Fill({place.x, place.y + thickness, thickness, place.height - 2 * thickness}, color);
    Fill({place.Right() - thickness, place.y + thickness, thickness, place.height - 2 * thickness}, color);
}

void Overlay::Draw(Rect place, const Ref<Texture>& texture, Color tint) {
    if (!texture) return;
    UiMesh& mesh = Now().mesh;
    const size_t from = mesh.triangles.size();
    for (UiVertex& corner : mesh.AddQuad(place, {0, 0, 1, 1}, tint)) corner.extra.w = UiDrawing::kTexture;
    // AddBatch takes a bare pointer; this reference holds the texture until Forget.
    Now().textures.push_back(texture);
    AddBatch(from, texture.Get());
}

static void WriteLetters(Rect place, const RichText& text, float size, Color color, Alignment alignment) {
    constexpr float kEdge = 0.5f, kBoldEdge = 0.45f;
    UiMesh& mesh = Now().mesh;
    const size_t from = mesh.triangles.size();
    const TextLook look{.font = Font::Default().Get(), .size = size, .alignment = alignment};
    TextLayout layout;
    layout.Arrange(text, look, {place.width, place.height});
    for (const TextLayout::Letter& letter : layout.letters)
        if (auto picture = letter.Picture()) {
            const LetterFormat& format = text.formats[text.letters[static_cast<size_t>(letter.source)].format];
            const float edge = format.bold ? kBoldEdge : kEdge;
            // The layout counts from the upper left corner of the place, so y is moved by its top.
            picture->place.x += place.x, picture->place.y += place.Top();
            // A colour from a tag gets its alpha from the caller's colour.
            for (UiVertex& corner : mesh.AddQuad(picture->place, picture->uv, format.color.value_or(color).WithAlpha(color.a)))
                corner.extra = {edge, edge, 0, UiDrawing::kGlyph};
        }
    AddBatch(from, nullptr);
}

void Overlay::Write(Rect place, std::string_view text, float size, Color color, Alignment alignment) {
    WriteLetters(place, RichText::Plain(text), size, color, alignment);
}

void Overlay::WriteRich(Rect place, std::string_view text, float size) {
    WriteLetters(place, RichText::Read(text), size, Color::White(), Alignment::MiddleLeft);
}
