// A strip of banners that moves on by itself, can be dragged, and comes to rest on a whole page. Inactive pages are left out.
#pragma once

#include "engine/ui/pointer_event.h"
#include "engine/ui/rect_transform.h"

class Graphic;

class BannerCarousel : public ScreenComponent, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    Ref<RectTransform> content;
    List<Ref<RectTransform>> pages;
    List<Ref<Graphic>> dots;  // one for each page
    Color dotActiveColor, dotInactiveColor;
    float autoSlideInterval = 5;  // s at rest; 0: never
    float snapDuration = 0.3f;    // s
    float dragThreshold = 0.15f;  // of a page: a longer drag turns it

    int CurrentPage() const { return currentPage; }
    void OnEnable();
    void Update();
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    void SetPosition(float next);
    void GoTo(int page);
    void PaintDots();
    float PlaceOf(int page) const { return pageWidth * static_cast<float>(page); }

    int pageCount = 0, currentPage = 0;
    float pageWidth = 0, position = 0;  // units
    float snapFrom = 0, snapTime = 0, idleTime = 0;
    bool snapping = false, dragging = false;
    float dragStartPointer = 0, dragStartPosition = 0;
};
