#pragma once

#include "engine/events/stored_event.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/rect_transform.h"

// Shows a part of its content, which can be dragged, thrown and turned by the wheel.
class ScrollView : public ScreenComponent,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    enum class Ends { Open, Elastic, Closed };  // what happens beyond the ends of the content

    Ref<RectTransform> content;
    Ref<RectTransform> viewport;       // what the content moves behind; the view itself when there is none
    bool horizontal = false, vertical = true;
    Ends ends = Ends::Elastic;
    bool inertia = true;               // it goes on after the finger has left
    float deceleration = 0.135f;       // the share of its speed that is left after a second
    float elasticity = 0.1f;           // seconds or so that it takes to come back
    float wheelStep = 60;              // units for each notch
    Ref<RectTransform> bar;            // shows by its anchors which part is seen; its parent is hidden while all of it is
    StoredEvent<Vector2> OnMoved;      // the position

    // 0 to 1 each: (0, 0) shows the lower left end, (1, 1) the upper right one.
    Vector2 Position() const { return {Position(Axis::Horizontal), Position(Axis::Vertical)}; }
    float Position(Axis axis) const;
    void SetPosition(Axis axis, float position);
    Vector2 Velocity() const { return velocity; }  // units a second
    void SetVelocity(Vector2 next) { velocity = next; }
    void Stop() { velocity = {}; }
    // Moves the content so far that a thing in it can be seen.
    void Reveal(const RectTransform& thing);
    RectTransform& Viewport() const { return viewport ? *viewport : Place(); }

    void OnDisable();
    void LateUpdate();
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

private:
    Rect ContentRect() const;          // in the viewport's space
    Vector2 Beyond(Vector2 moved) const;  // how far the content would leave a gap, after it has been moved
    void MoveContent(Vector2 by);
    void Glide(float seconds);
    void ShowBar();
    bool Scrolls(Axis axis) const { return axis == Axis::Horizontal ? horizontal : vertical; }

    Vector2 velocity;
    bool dragged = false;
    int dragger = 0;                   // the pointer that does it; others have no say until it is lifted
    Vector2 dragStart, contentStart;   // in the viewport's space
    Vector2 before;                    // where the content was in the last frame
    Vector2 toldPosition{-1, -1};
    Vector2 barSizes;                  // of content and view, when the bar was shown last
};
