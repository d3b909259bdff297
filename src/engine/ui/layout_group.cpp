/*
 * Works out how large groups want to be and places their children in rows, columns or grids;
 * elements and fitters do the same for single objects. A group's Measure for the width gathers the
 * children into a list that the later passes reuse, so it has to run first. Measure leaves its
 * result in SetWanted, from where layouts further up read it, and a row or column reads its own
 * again to share out the space. Places are counted from the left or upper side.
 */
#include "engine/ui/layout_group.h"

DESCRIBE_ENUM(Corner, UpperLeft, UpperRight, LowerLeft, LowerRight);
DESCRIBE_ENUM(Alignment, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
              LowerRight);
DESCRIBE_ENUM(Axis, Horizontal, Vertical);
DESCRIBE_ENUM(GridLayoutGroup::Constraint, Flexible, FixedColumnCount, FixedRowCount);
DESCRIBE_ENUM(ContentSizeFitter::Fit, Unconstrained, Minimum, Preferred);

DESCRIBE(LayoutGroup) {
    FIELD(padding);
    FIELD(childAlignment);
}
DESCRIBE(RowOrColumn) {
    FIELD(spacing);
    FIELD(controlWidth);
    FIELD(controlHeight);
    FIELD(expandWidth);
    FIELD(expandHeight);
    FIELD(reverse);
}
DESCRIBE(HorizontalLayoutGroup) {}
DESCRIBE(VerticalLayoutGroup) {}
DESCRIBE(GridLayoutGroup) {
    FIELD(cellSize);
    FIELD(spacing);
    FIELD(startCorner);
    FIELD(startAxis);
    FIELD(constraint);
    FIELD(constraintCount);
}
DESCRIBE(LayoutElement) {
    FIELD(minWidth);
    FIELD(minHeight);
    FIELD(preferredWidth);
    FIELD(preferredHeight);
    FIELD(flexibleWidth);
    FIELD(flexibleHeight);
    FIELD(ignoreLayout);
    FIELD(priority);
}
DESCRIBE(ContentSizeFitter) {
    FIELD(horizontal);
    FIELD(vertical);
}

// --- what all groups share ---

void LayoutGroup::Measure(Axis axis) {
    if (axis == Axis::Vertical) return;  // across comes first, and the children are the same
    children.clear();
    for (Transform* child : transform->Children()) {
        auto rect = dynamic_cast<RectTransform*>(child);
        if (!rect || !rect->object->IsActive()) continue;
        const auto& sources = rect->GetParts().sources;
        // The object is known to be active here, so only the element's own switch is asked. A
        // disabled element does not take its object out of the group.
        bool ignored = std::any_of(sources.begin(), sources.end(), [](LayoutSource* source) {
            auto element = dynamic_cast<LayoutElement*>(source);
            return element && element->ignoreLayout && element->IsEnabled();
        });
        if (!ignored) children.push_back(rect);
    }
}

// With a size of 200, padding of 10 on both sides and content of 100, 80 are free; a share of one
// half starts the content at 10 + 40 = 50. Content that is too large makes the free space negative
// and sticks out by the same shares.
float LayoutGroup::StartAlong(Axis axis, float content) const {
    float before = axis == Axis::Horizontal ? padding.left : padding.top;
    float free = Along(Place().Size(), axis) - content - PaddingAlong(axis);
    return before + free * ShareAlong(childAlignment, axis);
}

// --- rows and columns ---

RowOrColumn::Sizes RowOrColumn::SizesOf(const RectTransform& child, Axis axis) const {
    bool controls = axis == Axis::Horizontal ? controlWidth : controlHeight;
    bool expands = axis == Axis::Horizontal ? expandWidth : expandHeight;
    Sizes sizes{};
    if (controls) {
        sizes = {Layout::MinimumSize(child, axis), Layout::PreferredSize(child, axis), Layout::FlexibleSize(child, axis)};
    } else {
        // Minimum and preferred are both the child's present size, so a group that does not
        // control it never counts on shrinking it.
        float own = Along(child.Size(), axis);
        sizes = {own, own, 0};
    }
    // Expanding gives a child at least one share. Without control it only gets a larger place, and
    // keeps its own size within that.
    if (expands) sizes.flexible = std::max(sizes.flexible, 1.f);
    return sizes;
}

void RowOrColumn::Measure(Axis axis) {
    LayoutGroup::Measure(axis);
    LayoutSize all{0, 0, 0};
    for (const RectTransform* child : children) {
        Sizes sizes = SizesOf(*child, axis);
        if (axis == main) {
            // Each child brings one spacing, which is one too many; the gap below takes it off
            // again. Three children of 50 with a spacing of 10 and a padding of 10 in all make 180
            // + 10 - 10 = 180.
            all.minimum += sizes.minimum + spacing;
            all.preferred += sizes.preferred + spacing;
            all.flexible += sizes.flexible;
        } else {
            all.minimum = std::max(all.minimum, sizes.minimum);
            all.preferred = std::max(all.preferred, sizes.preferred);
            all.flexible = std::max(all.flexible, sizes.flexible);
        }
    }
    float gap = axis == main && !children.empty() ? spacing : 0;
    all.minimum += PaddingAlong(axis) - gap;
    // The preferred size never falls below the minimum, so the difference that ArrangeAlong
    // divides by is not negative.
    all.preferred = std::max(all.minimum, all.preferred + PaddingAlong(axis) - gap);
    SetWanted(axis, all);
}

void RowOrColumn::Arrange(Axis axis) {
    if (axis == main) ArrangeAlong();
    else ArrangeAcross(axis);
}

// Every child gets at least its minimum, then up to what it prefers; what is left goes to those that can grow.
void RowOrColumn::ArrangeAlong() {
    LayoutSize all = WantedSize(main);
    float size = Along(Place().Size(), main);
    // How far all children get from minimum to preferred. A minimum of 100, a preferred size of
    // 200 and a real one of 150 give 0.5, so each child stands halfway. Equal sizes are caught
    // first, as they would divide by zero.
    float toPreferred = all.minimum == all.preferred ? 0 : Clamp01((size - all.minimum) / (all.preferred - all.minimum));
    float left = size - all.preferred;
    // With 60 left and 3 shares in all, a share is worth 20, and a child with 2 of them grows by
    // 40.
    float perShare = left > 0 && all.flexible > 0 ? left / all.flexible : 0;
    // If nobody can take what is left, the whole block is aligned instead. The padding is taken
    // off because StartAlong adds it itself.
    float at = left > 0 && all.flexible <= 0 ? StartAlong(main, all.preferred - PaddingAlong(main))
                                             : (main == Axis::Horizontal ? padding.left : padding.top);
    bool controls = main == Axis::Horizontal ? controlWidth : controlHeight;
    for (size_t i = 0; i < children.size(); ++i) {
        RectTransform& child = *children[reverse ? children.size() - 1 - i : i];
        Sizes sizes = SizesOf(child, main);
        float place = LerpUnclamped(sizes.minimum, sizes.preferred, toPreferred) + sizes.flexible * perShare;
        float own = controls ? place : sizes.preferred;
        // A child smaller than its place is aligned within it: 50 in a place of 80 moves by 15 at
        // a share of one half. The next child still starts behind the whole place.
        child.SetFromTopLeft(main, at + (place - own) * ShareAlong(childAlignment, main), own);
        at += place + spacing;
    }
}

void RowOrColumn::ArrangeAcross(Axis axis) {
    bool controls = axis == Axis::Horizontal ? controlWidth : controlHeight;
    float inner = Along(Place().Size(), axis) - PaddingAlong(axis);
    for (RectTransform* child : children) {
        Sizes sizes = SizesOf(*child, axis);
        // A child that can grow fills the inner size, another one stops at what it prefers, and
        // neither falls below its minimum. With 100 inside, a minimum of 20 and a preferred size
        // of 60, these are 100 and 60; with 10 inside both get 20. The inner maximum keeps the
        // upper limit from lying below the lower one.
        float place = Clamp(inner, sizes.minimum, std::max(sizes.minimum, sizes.flexible > 0 ? inner : sizes.preferred));
        child->SetFromTopLeft(axis, StartAlong(axis, controls ? place : sizes.preferred), controls ? place : sizes.preferred);
    }
}

// --- grids ---

// How many cells the group's size takes.
int GridLayoutGroup::Fitting(Axis axis) const {
    // A line of n cells has only n - 1 spacings, so one is added to the size before dividing. 320
    // with cells of 100 and a spacing of 10 gives 330 / 110 = 3. The small extra keeps a rounding
    // error from losing the last cell.
    float cell = Along(cellSize, axis) + Along(spacing, axis);
    float size = Along(Place().Size(), axis) - PaddingAlong(axis) + Along(spacing, axis) + 0.001f;
    return cell <= 0 ? INT_MAX : std::max(1, FloorToInt(size / cell));
}

void GridLayoutGroup::Measure(Axis axis) {
    LayoutGroup::Measure(axis);
    int count = static_cast<int>(children.size()), fixed = std::max(1, constraintCount);
    // Rounds up: 7 children at 3 per line need 3 lines.
    auto lines = [&](int perLine) { return (count + perLine - 1) / perLine; };
    int least, preferred;
    if (constraint == Constraint::Flexible) {
        // The width has been arranged by the time the height is measured, so the columns that
        // really fit tell the number of rows.
        least = axis == Axis::Horizontal ? 1 : lines(Fitting(Axis::Horizontal));
        // Prefers a roughly square grid: 7 children ask for 3 columns.
        preferred = axis == Axis::Horizontal ? CeilToInt(std::sqrt(static_cast<double>(count))) : least;
    } else {
        // True when the fixed count belongs to this axis: columns across, or rows down. Otherwise
        // the count follows from the number of children.
        bool along = (constraint == Constraint::FixedColumnCount) == (axis == Axis::Horizontal);
        least = preferred = along ? fixed : lines(fixed);
    }
    auto size = [&](int cells) {
        return PaddingAlong(axis) + static_cast<float>(cells) * (Along(cellSize, axis) + Along(spacing, axis)) -
               (cells > 0 ? Along(spacing, axis) : 0);
    };
    SetWanted(axis, {size(least), size(preferred), -1});
}

void GridLayoutGroup::Arrange(Axis axis) {
    if (axis == Axis::Horizontal) {  // the places need the height too
        for (RectTransform* child : children) child->SetFromTopLeft(axis, 0, cellSize.x);
        return;
    }
    int count = static_cast<int>(children.size()), fixed = std::max(1, constraintCount);
    auto lines = [&](int perLine) { return (count + perLine - 1) / perLine; };
    int columns = constraint == Constraint::FixedColumnCount ? fixed
                  : constraint == Constraint::FixedRowCount  ? lines(fixed)
                                                             : Fitting(Axis::Horizontal);
    int rows = constraint == Constraint::FixedRowCount      ? fixed
               : constraint == Constraint::FixedColumnCount ? lines(fixed)
                                                            : Fitting(Axis::Vertical);
    bool across = startAxis == Axis::Horizontal;
    int perLine = std::max(1, across ? columns : rows);
    // Only cells in use count for the alignment. Two children in a line with room for five are
    // centred as two.
    int usedLong = Clamp(perLine, 1, std::max(1, count)), usedLines = std::max(1, lines(perLine));
    int usedColumns = across ? usedLong : usedLines, usedRows = across ? usedLines : usedLong;

    auto length = [&](int cells, Axis along) {
        return static_cast<float>(cells) * (Along(cellSize, along) + Along(spacing, along)) - Along(spacing, along);
    };
    float startX = StartAlong(Axis::Horizontal, length(usedColumns, Axis::Horizontal));
    float startY = StartAlong(Axis::Vertical, length(usedRows, Axis::Vertical));
    bool fromRight = startCorner == Corner::UpperRight || startCorner == Corner::LowerRight;
    bool fromBelow = startCorner == Corner::LowerLeft || startCorner == Corner::LowerRight;
    for (int i = 0; i < count; ++i) {
        // With 3 per line, child 5 lands in column 2 of row 1 when lines run across, and in column
        // 1 of row 2 when they run down.
        int column = across ? i % perLine : i / perLine, row = across ? i / perLine : i % perLine;
        // Mirrored within the used columns, so that the first child stands at the right edge of
        // the block.
        if (fromRight) column = usedColumns - 1 - column;
        if (fromBelow) row = usedRows - 1 - row;
        RectTransform& child = *children[static_cast<size_t>(i)];
        child.SetFromTopLeft(Axis::Horizontal, startX + static_cast<float>(column) * (cellSize.x + spacing.x), cellSize.x);
        child.SetFromTopLeft(Axis::Vertical, startY + static_cast<float>(row) * (cellSize.y + spacing.y), cellSize.y);
    }
}

// --- single objects ---

LayoutSize LayoutElement::WantedSize(Axis axis) const {
    if (axis == Axis::Horizontal) return {minWidth, preferredWidth, flexibleWidth};
    return {minHeight, preferredHeight, flexibleHeight};
}

void ContentSizeFitter::Arrange(Axis axis) {
    Fit fit = axis == Axis::Horizontal ? horizontal : vertical;
    if (fit == Fit::Unconstrained) return;
    // The object's sources have been measured for this axis already, and the width is set before
    // the height is asked for. Groups on the same object come after this and see the new size.
    Place().SetSize(axis, fit == Fit::Minimum ? Layout::MinimumSize(Place(), axis) : Layout::PreferredSize(Place(), axis));
}
