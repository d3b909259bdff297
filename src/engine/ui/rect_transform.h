// The place of an object on the screen.
//
// Its rectangle hangs on its parent's by two anchors, points of the parent from (0, 0), lower left, to (1, 1), upper right.
// Where they are equal the rectangle has its own size; where they differ it grows with the parent. In content:
//
//     "rect": { "at": "TopRight", "position": [-16, -16], "size": [200, 60] }
//     "rect": { "at": "Fill", "insets": 8 }
//
// "at" stands first: it chooses anchors and pivot, and the others count from there.
#pragma once

#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"
#include "engine/ui/edges.h"

class Canvas;
class CanvasGroup;
class Mask;
class Graphic;
class LayoutSource;
class LayoutController;
class RectListener;
class MeshEffect;

enum class Axis { Horizontal, Vertical };
constexpr float Along(Vector2 v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }
constexpr void SetAlong(Vector2& v, Axis axis, float to) { (axis == Axis::Horizontal ? v.x : v.y) = to; }

// Usual anchors. Those of an edge, and of a middle, are as long as the parent.
enum class RectAt {
    Custom,
    TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight,
    TopEdge, BottomEdge, LeftEdge, RightEdge, MiddleRow, MiddleColumn, Fill,
};

class RectTransform final : public Transform {
public:
    RectTransform() { unsettled = true; }

    // An object with a place on the screen; Add components to it.
    static Ref<RectTransform> Make(std::string name, Transform* parent, bool active = true);

    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    Vector2 Pivot() const { return pivot; }                        // the point that is placed, and turned about: 0 to 1 of the size
    Vector2 AnchoredPosition() const { return anchoredPosition; }  // of the pivot, from the anchors
    Vector2 SizeDelta() const { return sizeDelta; }                // the size, less the distance of the anchors
    void SetAnchorMin(Vector2 anchor);
    void SetAnchorMax(Vector2 anchor);
    void SetAnchors(Vector2 min, Vector2 max) { SetAnchorMin(min), SetAnchorMax(max); }
    void SetPivot(Vector2 pivot);
    void SetAnchoredPosition(Vector2 position);
    void SetSizeDelta(Vector2 delta);
    void SetAt(RectAt at);                                         // anchors and pivot
    float Depth() const { return depth; }                          // out of the screen's plane, away from the viewer
    void SetDepth(float depth);

    // The lower left and the upper right corner, each from its anchor.
    Vector2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
    Vector2 OffsetMax() const { return anchoredPosition + sizeDelta * (Vector2{1, 1} - pivot); }
    void SetOffsetMin(Vector2 offset);
    void SetOffsetMax(Vector2 offset);
    void SetInsets(Edges insets);                                  // the same as distances inwards

    Rect GetRect() const;                                          // in its own space: the pivot is at (0, 0)
    Vector2 Size() const;
    void SetSize(Vector2 size);                                    // whatever the anchors are
    void SetSize(Axis axis, float size);
    // Hangs it on the parent's upper left corner, so far from it to the right or down.
    void SetFromTopLeft(Axis axis, float distance, float size);

    std::array<Vector3, 4> WorldCorners() const;                   // lower left, upper left, upper right, lower right
    // A point of the screen, in pixels, in this rectangle's own space.
    Vector2 FromScreen(Vector2 pixels) const;
    bool ContainsScreen(Vector2 pixels) const { return ContainsLocal(FromScreen(pixels)); }
    bool ContainsLocal(Vector2 point) const { return GetRect().Contains(point); }

    RectTransform* ParentRect() const { return dynamic_cast<RectTransform*>(Parent()); }
    Canvas* NearestCanvas() const;                                 // on this object or above; none outside of canvases
    Canvas* RootCanvas() const;

    // The components of its object that matter to the interface, found once.
    struct Parts {
        Canvas* canvas = nullptr;
        CanvasGroup* group = nullptr;
        Mask* mask = nullptr;
        Graphic* graphic = nullptr;
        std::vector<LayoutSource*> sources;
        std::vector<LayoutController*> controllers;
        std::vector<RectListener*> listeners;
        std::vector<MeshEffect*> effects;
    };
    const Parts& GetParts() const;

    void OnEnable();
    void OnDisable();

private:
    friend class Layout;
    void Settle() override;
    void PositionSet() override;
    void ParentChanged() override;
    void ChildrenChanged() override;
    void Changed();                   // something that its place or size follows from
    void Unsettle();
    Vector2 AnchorPoint() const;      // in the parent's space, where the anchored position counts from
    Vector2 ParentSize() const;

    Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vector2 anchoredPosition, sizeDelta{100, 100};
    float depth = 0;                  // the local z: its own, whatever the parent does
    Vector2 size;                     // once settled
    Vector2 toldSize{-1, -1};         // that the listeners know
    bool sizeWatched = false;         // waits among those whose listeners may have to hear of a new size
    bool layoutWaiting = false;

    mutable Parts parts;
    mutable std::pair<size_t, uint64_t> partsOf;  // the components that they were found among
};

// The base of components that only make sense on the screen. An object without a "rect" refuses them.
class ScreenComponent : public Component {
public:
    RectTransform& Place() const { return *static_cast<RectTransform*>(transform); }

protected:
    ScreenComponent();
};

// A component that also derives from this hears of its rectangle. It is called while its object is active.
class RectListener {
public:
    virtual ~RectListener() = default;
    virtual void OnRectSizeChanged() {}     // once a frame at most, before the picture, or within Layout::RebuildNow
    virtual void OnParentChanged() {}       // its own object's parent
    virtual void OnCanvasChanged() {}       // a canvas above was switched on or off, or there is another one
    virtual void OnCanvasGroupChanged() {}  // a group on this object or above

    // Calls all listeners on this object and below, where it is active.
    static void TellBelow(RectTransform& rect, void (RectListener::*notice)());
};
