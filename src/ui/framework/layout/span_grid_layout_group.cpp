#include "ui/framework/layout/span_grid_layout_group.h"

DESCRIBE_ENUM(SpanGridLayoutGroup::PackMode, FirstFit, Ordered);
DESCRIBE(LayoutSpan) {
    FIELD(columnSpan);
    FIELD(rowSpan);
}
DESCRIBE(SpanGridLayoutGroup) { FIELD(packMode); }

void LayoutSpan::SetSpan(int columns, int rows) {
    const GridCell next{std::max(columns, 1), std::max(rows, 1)};
    if (next == GridCell{columnSpan, rowSpan}) return;
    columnSpan = next.column;
    rowSpan = next.row;
    if (RectTransform* grid = Place().ParentRect()) Layout::Changed(*grid);
}

void SpanGridLayoutGroup::SetPacking(PackMode mode) {
    if (std::exchange(packMode, mode) != mode) SetDirty();
}

float SpanGridLayoutGroup::LengthOf(int cells, Axis axis) const {
    return cells > 0 ? Along(cellSize + spacing, axis) * static_cast<float>(cells) - Along(spacing, axis) : 0;
}

void SpanGridLayoutGroup::Measure(Axis axis) {
    LayoutGroup::Measure(axis);
    if (axis == Axis::Horizontal) Pack();
    const float size = LengthOf(axis == Axis::Horizontal ? usedCells.column : usedCells.row, axis) + PaddingAlong(axis);
    SetWanted(axis, {size, size, -1});
}

void SpanGridLayoutGroup::Pack() {
    cellPositions.clear();
    cellSpans.clear();
    occupancy.clear();
    usedCells = {};
    if (children.empty()) return;
    if (constraint == Constraint::Flexible && !std::exchange(loggedFlexibleWarning, true))
        LogWarning(Format("SpanGridLayoutGroup on '{0}' does not support Constraint.Flexible (it would fight ContentSizeFitter). "
                          "Treating it as FixedColumnCount with {1} columns.",
                          object->name, constraintCount));

    const auto turned = [&](GridCell cell) {
        return constraint == Constraint::FixedRowCount ? GridCell{cell.row, cell.column} : cell;
    };
    const int minorCount = Clamp(constraintCount, 1, MaxMinorCount);
    int lastLine = 0, lines = 0;
    for (const RectTransform* child : children) {
        const Ref<LayoutSpan> declared = child->Get<LayoutSpan>();
        GridCell span = turned(declared ? declared->Span() : GridCell{1, 1});
        span.column = std::min(span.column, minorCount);
        const GridCell at = TakeCells(span, packMode == PackMode::Ordered ? lastLine : 0, minorCount);
        lastLine = at.row;
        lines = std::max(lines, at.row + span.row);
        cellPositions.push_back(turned(at));
        cellSpans.push_back(turned(span));
    }
    usedCells = turned({minorCount, lines});
}

GridCell SpanGridLayoutGroup::TakeCells(GridCell span, int fromLine, int minorCount) {
    const uint64_t cells = ~uint64_t{0} >> (MaxMinorCount - span.column);
    for (int line = fromLine;; ++line) {
        occupancy.resize(std::max<size_t>(occupancy.size(), line + span.row));
        const std::span<uint64_t> spanned = std::span(occupancy).subspan(line, span.row);
        for (int offset = 0; offset <= minorCount - span.column; ++offset) {
            const uint64_t wanted = cells << offset;
            if (std::ranges::any_of(spanned, [&](uint64_t taken) { return (taken & wanted) != 0; })) continue;
            for (uint64_t& taken : spanned) taken |= wanted;
            return {offset, line};
        }
    }
}

void SpanGridLayoutGroup::Arrange(Axis axis) {
    if (cellPositions.size() != children.size()) return;
    const auto along = [axis](GridCell cell) { return axis == Axis::Horizontal ? cell.column : cell.row; };
    const Corner far = axis == Axis::Horizontal ? Corner::UpperRight : Corner::LowerLeft;
    const bool mirrored = startCorner == far || startCorner == Corner::LowerRight;
    const float start = StartAlong(axis, LengthOf(along(usedCells), axis));
    for (size_t i = 0; i < children.size(); ++i) {
        const int span = along(cellSpans[i]), at = along(cellPositions[i]);
        const int cell = mirrored ? along(usedCells) - at - span : at;
        children[i]->SetFromTopLeft(axis, start + Along(cellSize + spacing, axis) * static_cast<float>(cell),
                                    LengthOf(span, axis));
    }
}
