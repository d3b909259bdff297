#include "engine/ui/canvas.h"

#include "engine/app/loop.h"
#include "engine/core/scratch.h"
#include "engine/platform/window.h"
#include "engine/ui/detail/canvas_drawing.h"

DESCRIBE(Canvas) {
    FIELD(referenceSize);
    FIELD(match);
    FIELD(overrideSorting);
    FIELD(sortingOrder);
}
DESCRIBE(Raycaster) {}

namespace {

// Those that are switched on, in the order of their creation.
std::vector<Canvas*>& ShownCanvases() {
    static auto& shown = *new std::vector<Canvas*>;
    return shown;
}

const Loop::Part update(Phase::Cameras, &Canvas::UpdateAll);

}  // namespace

Canvas::Canvas() : drawing(std::make_unique<CanvasDrawing>()) {}
Canvas::~Canvas() = default;

void Canvas::OnEnable() {
    auto& shown = ShownCanvases();
    shown.insert(std::upper_bound(shown.begin(), shown.end(), this, [](Canvas* a, Canvas* b) { return a->Id() < b->Id(); }),
                 this);
    FitParent();
    TreeChanged(Place());
    RectListener::TellBelow(Place(), &RectListener::OnCanvasChanged);
}

void Canvas::OnDisable() {
    std::erase(ShownCanvases(), this);
    TreeChanged(Place());
    RectListener::TellBelow(Place(), &RectListener::OnCanvasChanged);
}

Canvas* Canvas::RootCanvas() const { return Place().RootCanvas(); }

void Canvas::TreeChanged(RectTransform& at) {
    if (Canvas* root = at.RootCanvas()) root->treeChanged = true;
}

// --- sizes ---

void Canvas::FitParent() {
    RectTransform& place = Place();
    if (!IsRoot()) {
        if (!ownPlace) return;
        const OwnPlace own = *std::exchange(ownPlace, std::nullopt);
        place.SetPivot(own.pivot);
        place.SetLocalScale(own.scale);
        place.SetSizeDelta(own.size);
        place.SetAnchoredPosition(own.position);
        return;
    }
    if (!ownPlace) ownPlace = {place.Pivot(), place.AnchoredPosition(), place.SizeDelta(), place.LocalScale()};
    Vector2 screen{static_cast<float>(Window::Width()), static_cast<float>(Window::Height())};
    float scale = 1;
    if (referenceSize.x > 0 && referenceSize.y > 0) {
        float width = std::log2(screen.x / referenceSize.x), height = std::log2(screen.y / referenceSize.y);
        scale = std::exp2(Lerp(width, height, match));
        // No screen is as narrow or as flat as a window can be; there everything becomes smaller, and still has room.
        constexpr Vector2 kLeastRoom{0.895f, 0.92f};  // of the reference size: what screens of 5:4 and 21:9 have
        scale = std::min({scale, screen.x / (referenceSize.x * kLeastRoom.x), screen.y / (referenceSize.y * kLeastRoom.y)});
    }
    place.SetPivot({0.5f, 0.5f});
    place.SetLocalScale({scale, scale, scale});
    place.SetSizeDelta(screen / scale);
    place.SetAnchoredPosition(screen / 2);
}

void Canvas::UpdateAll() {
    for (Canvas* canvas : ShownCanvases()) canvas->FitParent();
}

// --- order ---

void Canvas::ListInOrder(std::vector<Canvas*>& order) {
    for (Canvas* canvas : ShownCanvases()) {
        if (canvas->overrideSorting != canvas->sortsItself)
            canvas->sortsItself = canvas->overrideSorting, TreeChanged(canvas->Place());
    }
    for (Canvas* canvas : ShownCanvases()) {
        if (!canvas->IsRoot()) continue;
        if (std::exchange(canvas->treeChanged, false)) {
            canvas->ordered.clear();
            CanvasDrawing::Gather(*canvas, canvas->ordered);
        }
        // Behind those of the same order.
        const auto insert = [&](Canvas* one) {
            order.insert(std::ranges::upper_bound(order, one->sortingOrder, {}, &Canvas::sortingOrder), one);
        };
        insert(canvas);
        std::ranges::for_each(canvas->ordered, insert);
    }
}

std::vector<Canvas::Hit> Canvas::HitsAt(Vector2 pixels) {
    std::vector<Hit> hits;
    Scratch<Canvas*> order;
    ListInOrder(order);
    for (size_t i = order.size(); i-- > 0;) order[i]->drawing->CollectHits(*order[i], pixels, hits);
    return hits;
}
