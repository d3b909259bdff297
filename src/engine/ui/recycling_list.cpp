#include "engine/ui/recycling_list.h"

DESCRIBE(RecyclingList) {
    Order(1);  // after the scroll view has moved
    FIELD(spacing);
    FIELD(padding);
    FIELD(lanes);
}

ScrollView& RecyclingList::View() const { return *Get<ScrollView>(); }

void RecyclingList::SetSource(const Ref<CellSource>& next) {
    ReleaseAll();
    source = next;
    Reload();
}

void RecyclingList::Reload() {
    ReleaseAll();
    sized = false;
    if (!source) return;
    count = source->GetCellCount();
    cellSize = source->SizeDelta();
    LateUpdate();
}

void RecyclingList::ReleaseAll() {
    for (const auto& [index, cell] : std::exchange(cells, {}))
        if (cell && source) source->DisableCell(cell.Get());
}
void RecyclingList::OnDisable() { ReleaseAll(); }

RectTransform* RecyclingList::CellAt(int index) const {
    auto at = cells.find(index);
    return at == cells.end() ? nullptr : at->second.Get();
}

Rect RecyclingList::PlaceOf(int index) const {
    const int line = index / std::max(1, lanes), lane = index % std::max(1, lanes);
    const bool down = View().vertical;
    const Vector2 step = cellSize + Vector2{spacing, spacing};
    return {padding.left + static_cast<float>(down ? lane : line) * step.x,
            padding.top + static_cast<float>(down ? line : lane) * step.y, cellSize.x, cellSize.y};
}

void RecyclingList::LateUpdate() {
    if (!source || !IsActiveAndEnabled()) return;
    ScrollView& view = View();
    RectTransform& content = *view.content;
    const Axis axis = view.vertical ? Axis::Vertical : Axis::Horizontal;
    if (!std::exchange(sized, true)) {
        const Rect last = count ? PlaceOf(count - 1) : Rect{};
        content.SetSize(axis, view.vertical ? last.Top() + padding.bottom : last.Right() + padding.right);
    }

    // The viewport in the content's places: from its upper left corner, y downwards.
    const Rect inner = content.GetRect(), seen = view.Viewport().GetRect();
    const Matrix place = content.World().Inverse() * view.Viewport().World();
    const Vector3 low = place.Point({seen.x, seen.y, 0}), high = place.Point({seen.Right(), seen.Top(), 0});
    const Rect window{low.x - inner.x, inner.Top() - high.y, high.x - low.x, high.y - low.y};

    const float step = Along(cellSize, axis) + spacing;
    const float from = (view.vertical ? window.y - padding.top : window.x - padding.left) / std::max(step, 1.f);
    const float length = Along({window.width, window.height}, axis) / std::max(step, 1.f);
    const int first = std::max(0, FloorToInt(from)) * lanes, end = std::min(count, (FloorToInt(from + length) + 1) * lanes);

    for (auto at = cells.begin(); at != cells.end();) {
        if (at->first >= first && at->first < end) {
            ++at;
            continue;
        }
        if (at->second) source->DisableCell(at->second.Get());
        at = cells.erase(at);
    }
    for (int index = first; index < end; ++index) {
        if (cells.contains(index)) continue;
        RectTransform* cell = source->GetAndEnableCell(index);
        if (!cell) continue;
        cells[index] = cell;
        if (cell->Parent() != &content) cell->SetParent(&content, false);
        const Rect rect = PlaceOf(index);
        cell->SetFromTopLeft(Axis::Horizontal, rect.x, rect.width);
        cell->SetFromTopLeft(Axis::Vertical, rect.y, rect.height);
    }
}

void RecyclingList::ScrollTo(int index) {
    if (index < 0 || index >= count) return;
    const ScrollView& view = View();
    const Axis axis = view.vertical ? Axis::Vertical : Axis::Horizontal;
    const Rect rect = PlaceOf(index);
    const float all = Along(view.content->Size(), axis), seen = Along(view.Viewport().Size(), axis);
    if (all <= seen) return;
    const float start = view.vertical ? rect.y : rect.x, length = Along(cellSize, axis);
    const float now = (view.vertical ? 1 - view.Position(axis) : view.Position(axis)) * (all - seen);
    const float next = Clamp(now, start + length - seen, start) / (all - seen);
    View().SetPosition(axis, Clamp01(view.vertical ? 1 - next : next));
    LateUpdate();
}
