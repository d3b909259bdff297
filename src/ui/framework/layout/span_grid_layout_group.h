// A grid whose cells may cover several columns and rows.
#pragma once

#include "engine/ui/layout_group.h"

struct GridCell {
    int column = 0, row = 0;
    bool operator==(const GridCell&) const = default;
};

// On a child of the grid.
class LayoutSpan : public ScreenComponent {
public:
    int columnSpan = 1, rowSpan = 1;

    GridCell Span() const { return {std::max(columnSpan, 1), std::max(rowSpan, 1)}; }
    void SetSpan(int columns, int rows);
};

class SpanGridLayoutGroup : public GridLayoutGroup {
public:
    static constexpr int MaxMinorCount = 64;  // cells on the axis whose count is fixed
    enum class PackMode {
        FirstFit,  // a later child fills an earlier hole
        Ordered    // never before the line of the child before it
    };
    PackMode packMode = PackMode::FirstFit;

    void SetPacking(PackMode mode);
    // Of the active children, after a layout.
    const List<GridCell>& CellPositions() const { return cellPositions; }
    const List<GridCell>& CellSpans() const { return cellSpans; }
    GridCell UsedCells() const { return usedCells; }

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    void Pack();
    GridCell TakeCells(GridCell span, int fromLine, int minorCount);  // as if the columns were fixed
    float LengthOf(int cells, Axis axis) const;

    List<GridCell> cellPositions, cellSpans;
    std::vector<uint64_t> occupancy;  // a line each, a bit for each cell
    GridCell usedCells;
    bool loggedFlexibleWarning = false;
};
