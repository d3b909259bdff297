#pragma once

#include "engine/ui/scroll_view.h"

// Where the cells of a list come from.
class CellSource {
public:
    virtual ~CellSource() = default;
    virtual int GetCellCount() = 0;
    virtual RectTransform* GetAndEnableCell(int index) = 0;  // comes into sight
    virtual void DisableCell(RectTransform* cell) = 0;       // is out of sight: may be used for another one
    virtual Vector2 SizeDelta() = 0;                         // of each cell
};

// A list of any length, of which only the cells in sight exist. It stands beside a scroll view and fills its content.
class RecyclingList : public Component {
public:
    float spacing = 0;
    Edges padding;
    int lanes = 1;                       // cells side by side

    const Ref<CellSource>& Source() const { return source; }
    void SetSource(const Ref<CellSource>& next);
    void Reload();                       // the source has other cells now
    RectTransform* CellAt(int index) const;  // null while it is out of sight
    void ScrollTo(int index);            // as far as needed for it to be seen

    void OnDisable();
    void LateUpdate();

private:
    ScrollView& View() const;
    Rect PlaceOf(int index) const;       // in the content, from its upper left corner, y downwards
    void ReleaseAll();

    Ref<CellSource> source;
    std::map<int, Ref<RectTransform>> cells;
    int count = 0;
    Vector2 cellSize;
    bool sized = false;
};
