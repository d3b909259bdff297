#include "engine/ui/detail/canvas_drawing.h"

#include "engine/render/gpu_mesh.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/font.h"
#include "engine/ui/mask.h"

// --- gathering ---

void CanvasDrawing::Gather(Canvas& root, std::vector<Canvas*>& ordered) {
    Above above{&root};
    root.drawing->Begin();
    Walk(root.Place(), above, ordered);
    root.drawing->End();
}

void CanvasDrawing::Begin() {
    std::swap(items, previousItems);
    std::swap(masks, previousMasks);
    items.clear();
    masks.clear();
}
void CanvasDrawing::End() {
    if (items == previousItems && masks == previousMasks) return;
    drawn.assign(items.size(), {});
    mustBuild = true;
}

void CanvasDrawing::Walk(RectTransform& at, Above above, std::vector<Canvas*>& ordered) {
    if (!at.object->IsActive()) return;
    const RectTransform::Parts& parts = at.GetParts();
    Canvas* inner = parts.canvas == above.canvas ? nullptr : parts.canvas;
    if (inner) {
        if (!inner->IsEnabled()) return;
        if (inner->overrideSorting) {
            ordered.push_back(inner);
            above.mask = nullptr;
        } else {
            above.canvas->drawing->items.push_back({.inner = inner});
        }
        inner->drawing->Begin();
        above.canvas = inner;
    }
    if (const CanvasGroup* group = parts.group; group && group->IsEnabled()) {
        if (group->IgnoresParentGroups()) above.alpha = 1, above.passed = false;
        above.alpha *= group->Alpha();
        above.passed |= !group->BlocksRaycasts();
    }
    CanvasDrawing& drawing = *above.canvas->drawing;
    if (parts.graphic)
        drawing.items.push_back(
            {parts.graphic, nullptr, above.alpha, above.passed, parts.graphic->maskable ? drawing.IndexOf(above.mask) : -1});
    if (parts.mask && parts.mask->IsEnabled()) above.mask = parts.mask;
    for (Transform* child : at.Children())
        if (auto rect = dynamic_cast<RectTransform*>(child)) Walk(*rect, above, ordered);
    if (inner) drawing.End();
}

int CanvasDrawing::IndexOf(Mask* mask) {
    if (!mask) return -1;
    for (size_t i = masks.size(); i-- > 0;)
        if (masks[i].mask == mask) return static_cast<int>(i);
    Mask* outer = nullptr;
    for (auto at = mask->Place().ParentRect(); at && !outer; at = at->ParentRect()) {
        const RectTransform::Parts& parts = at->GetParts();
        if (parts.mask && parts.mask->IsEnabled()) outer = parts.mask;
        if (parts.canvas && parts.canvas->overrideSorting) break;
    }
    int outerIndex = IndexOf(outer);
    masks.push_back({mask, outerIndex});
    return static_cast<int>(masks.size()) - 1;
}

// --- masks ---

namespace {
Rect Common(Rect a, Rect b) {
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.Right(), b.Right()) - x), std::max(0.f, std::min(a.Top(), b.Top()) - y)};
}
Rect Around(const Matrix& place, Rect rect) {
    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (Vector2 corner : {Vector2{rect.x, rect.y}, {rect.x, rect.Top()}, {rect.Right(), rect.Top()}, {rect.Right(), rect.y}}) {
        Vector3 at = place.Point({corner.x, corner.y, 0});
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
}  // namespace

bool CanvasDrawing::UpdateClips() {
    bool changed = clips.size() != masks.size();
    clips.resize(masks.size());
    for (size_t i = 0; i < masks.size(); ++i) {
        const Mask* mask = masks[i].mask.Get();
        if (!mask) continue;
        const RectTransform& place = mask->Place();
        Rect rect = place.GetRect();
        const Edges& insets = mask->insets;
        rect = {rect.x + insets.left, rect.y + insets.bottom, rect.width - insets.Across(), rect.height - insets.Down()};
        UiClip clip;
        clip.area = clip.inner = Around(place.World(), rect);
        if (masks[i].outer >= 0) clip.area = Common(clip.area, clips[static_cast<size_t>(masks[i].outer)].area);
        float pixels = place.Scale().x;
        clip.radius = mask->radius * pixels;
        clip.softness = mask->softness * pixels;
        changed |= std::exchange(clips[i], clip) != clip;
    }
    return changed;
}

// --- putting together ---

CanvasDrawing::Drawn CanvasDrawing::LookOf(const Item& item) {
    const Graphic* graphic = item.graphic.Get();
    if (!graphic || !graphic->IsEnabled() || !graphic->IsShown()) return {};
    Color tint = graphic->Tint();
    tint.a *= item.alpha;
    if (tint.a <= 0) return {};
    return {true, graphic->transform->Changes(), tint};
}

bool CanvasDrawing::Update() {
    if (std::exchange(lettersAge, Font::AtlasAge()) != Font::AtlasAge())
        for (const Item& item : items)
            if (item.graphic && item.graphic->GetGlyphs()) item.graphic->dirty = true;
    bool changed = UpdateClips() || mustBuild;
    for (size_t i = 0; i < items.size(); ++i) {
        if (items[i].inner) continue;
        Drawn now = LookOf(items[i]);
        if (now == drawn[i] && !(now.shown && items[i].graphic->dirty)) continue;
        drawn[i] = now;
        changed = true;
    }
    if (!changed) return false;
    mustBuild = false;
    vertices.clear();
    triangles.clear();
    batches.clear();
    for (size_t i = 0; i < items.size(); ++i) {
        if (items[i].inner) batches.push_back({.inner = items[i].inner});
        else if (drawn[i].shown) AppendMesh(*items[i].graphic, drawn[i].tint, items[i].mask);
    }
    return true;
}

namespace {
uint32_t Tinted(uint32_t color, Color tint) { return ToBytes(FromBytes(color) * tint); }

// A veil over the whole screen costs as much while it is clear as later.
bool IsClear(const UiMesh& mesh) {
    constexpr uint32_t kAlpha = 0xff000000;
    return std::ranges::none_of(mesh.vertices, [](const UiVertex& vertex) { return (vertex.color | vertex.second) & kAlpha; });
}
}  // namespace

void CanvasDrawing::AppendMesh(Graphic& graphic, Color tint, int clip) {
    const RectTransform& place = graphic.Place();
    if (graphic.dirty || graphic.builtFor != place.GetRect()) {
        graphic.dirty = false;
        graphic.builtFor = place.GetRect();
        graphic.mesh.Clear();
        graphic.BuildMesh(graphic.mesh);
        for (MeshEffect* effect : place.GetParts().effects)
            if (dynamic_cast<Component&>(*effect).IsEnabled()) effect->ChangeMesh(graphic.mesh);
    }
    const UiMesh& mesh = graphic.mesh;
    if (mesh.Empty() || (!graphic.GetMaterial() && IsClear(mesh))) return;

    const Matrix& world = place.World();
    auto first = static_cast<uint32_t>(vertices.size());
    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (const UiVertex& vertex : mesh.vertices) {
        UiVertex& added = vertices.emplace_back(vertex);
        added.position = world.Point(vertex.position);
        low = {std::min(low.x, added.position.x), std::min(low.y, added.position.y)};
        high = {std::max(high.x, added.position.x), std::max(high.y, added.position.y)};
    }
    Rect seen = clip < 0 ? Rect{0, 0, INFINITY, INFINITY} : clips[static_cast<size_t>(clip)].area;
    if (high.x < seen.x || high.y < seen.y || low.x > seen.Right() || low.y > seen.Top()) return vertices.resize(first);
    if (graphic.GetTexture())
        for (size_t i = first; i < vertices.size(); ++i)
            if (vertices[i].extra.w == UiDrawing::kColor) vertices[i].extra.w = UiDrawing::kTexture;
    if (tint != Color::White())
        for (size_t i = first; i < vertices.size(); ++i) {
            vertices[i].color = Tinted(vertices[i].color, tint);
            vertices[i].second = Tinted(vertices[i].second, tint);
        }

    // It joins the batch before it, unless they need different textures.
    UiBatch own{
        .clip = clip, .texture = graphic.GetTexture(), .glyphs = graphic.GetGlyphs(), .material = graphic.GetMaterial().Get()};
    auto agree = [](Texture* a, Texture* b) { return !a || !b || a == b; };
    UiBatch* batch = batches.empty() ? nullptr : &batches.back();
    if (!batch || batch->inner || batch->clip != clip || batch->material != own.material || !agree(batch->texture, own.texture) ||
        !agree(batch->glyphs, own.glyphs)) {
        own.first = static_cast<int>(triangles.size());
        batch = &batches.emplace_back(own);
    }
    if (!batch->texture) batch->texture = own.texture;
    if (!batch->glyphs) batch->glyphs = own.glyphs;
    for (uint32_t corner : mesh.triangles) triangles.push_back(first + corner);
    batch->count += static_cast<int>(mesh.triangles.size());
}

// --- hitting ---

void CanvasDrawing::CollectHits(const Canvas& canvas, Vector2 pixels, std::vector<Canvas::Hit>& hits) {
    Ref<Raycaster> raycaster = canvas.object->Get<Raycaster>();
    bool open = raycaster && raycaster->IsEnabled();
    UpdateClips();
    for (size_t i = items.size(); i-- > 0;) {
        const Item& item = items[i];
        if (item.inner) {
            item.inner->drawing->CollectHits(*item.inner, pixels, hits);
            continue;
        }
        const Graphic* graphic = item.graphic.Get();
        if (!open || item.passed || !graphic || !graphic->raycastTarget || !graphic->IsActiveAndEnabled()) continue;
        if (item.mask >= 0 && !clips[static_cast<size_t>(item.mask)].area.Contains(pixels)) continue;
        Vector2 local = graphic->Place().FromScreen(pixels);
        if (graphic->Place().ContainsLocal(local) && graphic->IsHit(local))
            hits.push_back({graphic->object, const_cast<Canvas*>(&canvas)});
    }
}
