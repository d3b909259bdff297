// Containers that size and place their children.
#pragma once

#include "engine/ui/alignment.h"
#include "engine/ui/layout.h"

enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };
class LayoutGroup : public ScreenComponent, public LayoutSource, public LayoutController {
public:
    Edges padding;
    Alignment childAlignment = Alignment::UpperLeft;
    // After a member was changed by code.
    void SetDirty() { Layout::Changed(Place()); }

    void Measure(Axis axis) override;  // gathers the children; groups add their sizes
    LayoutSize WantedSize(Axis axis) const override { return wanted[static_cast<int>(axis)]; }

    void OnEnable() { SetDirty(); }
    void OnDisable() { SetDirty(); }

protected:
    float PaddingAlong(Axis axis) const { return axis == Axis::Horizontal ? padding.Across() : padding.Down(); }
    // Where content of that size begins, counted from the left or upper side.
    float StartAlong(Axis axis, float content) const;
    void SetWanted(Axis axis, LayoutSize size) { wanted[static_cast<int>(axis)] = size; }

    std::vector<RectTransform*> children;  // active ones that take part; only during the layout

private:
    LayoutSize wanted[2];
};

// Children side by side, or one above the other.
class RowOrColumn : public LayoutGroup {
public:
    float spacing = 0;
    bool controlWidth = true, controlHeight = true;  // children get the sizes that they ask for; otherwise they keep their own
    bool expandWidth = false, expandHeight = false;  // children share what is left, also those that ask for none
    bool reverse = false;                            // the last child comes first

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

protected:
    explicit RowOrColumn(Axis main) : main(main) {}

private:
    struct Sizes {
        float minimum, preferred, flexible;
    };
    Sizes SizesOf(const RectTransform& child, Axis axis) const;
    void ArrangeAlong();
    void ArrangeAcross(Axis axis);
    const Axis main;
};
class HorizontalLayoutGroup : public RowOrColumn {
public:
    HorizontalLayoutGroup() : RowOrColumn(Axis::Horizontal) {}
};
class VerticalLayoutGroup : public RowOrColumn {
public:
    VerticalLayoutGroup() : RowOrColumn(Axis::Vertical) {}
};

// Cells of one size in rows and columns.
class GridLayoutGroup : public LayoutGroup {
public:
    enum class Constraint { Flexible, FixedColumnCount, FixedRowCount };

    Vector2 cellSize{100, 100};
    Vector2 spacing;
    Corner startCorner = Corner::UpperLeft;
    Axis startAxis = Axis::Horizontal;            // along which one line is filled before the next
    Constraint constraint = Constraint::Flexible;  // Flexible: as many columns as the width takes
    int constraintCount = 2;

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    int Fitting(Axis axis) const;
};

// Has a say in the size of its object, before the object's own content.
class LayoutElement : public ScreenComponent, public LayoutSource {
public:
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;  // its share of what is left in a group
    bool ignoreLayout = false;                      // groups leave the object where it is
    int priority = 1;
    void SetDirty() { Layout::Changed(Place()); }

    LayoutSize WantedSize(Axis axis) const override;
    int LayoutPriority() const override { return priority; }
    void OnEnable() { SetDirty(); }
    void OnDisable() { SetDirty(); }
};

// Gives its object the size that its content asks for.
class ContentSizeFitter : public ScreenComponent, public LayoutController {
public:
    enum class Fit { Unconstrained, Minimum, Preferred };
    Fit horizontal = Fit::Unconstrained, vertical = Fit::Unconstrained;
    void SetDirty() { Layout::Changed(Place()); }

    void Arrange(Axis axis) override;
    bool ArrangesChildren() const override { return false; }
    void OnEnable() { SetDirty(); }
    void OnDisable() { SetDirty(); }
};
