#pragma once

#include "engine/ui/scroll_view.h"
#include "ui/framework/core/element_base.h"

class PageSlider;

// Moves the scroll view beside it from page to page: after a drag, when it is asked to, and by itself. The page with the focus of
// keys or pad stays in view.
class PageScroller : public ElementBaseUpdate, public BeginDragHandler, public EndDragHandler {
public:
    Ref<PageSlider> pageSlider;
    Ref<ScrollView> _scrollRect;
    float _minDeltaDrag = 0.1f;  // of a page: a longer drag turns it
    float _snapDuration = 0.3f;  // s
    float autoSlideTime = 4;     // s
    Event<int, int> OnPageChangeStarted, OnPageChangeEnded;  // the old page, the new one

    ::Rect Rect() const;
    const Ref<RectTransform>& Content() const;
    int CurrentPage() const { return _currentPage; }

    void ScrollToPage(int page);
    void NextPage();  // round the end, as PreviousPage
    void PreviousPage();
    void Clear();

    void UpdateInit(float deltaTime) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    int PageCount() const;
    int FocusedPage() const;  // -1: none
    float Position() const;  // 0 to 1
    void EndPageChange();

    int _currentPage = 0, _targetPage = 0;
    float _startNormalizedPosition = 0, _targetNormalizedPosition = 0;
    float _moveSpeed = 0;  // of the position, a second
    float timer = 0;       // s at rest
    bool isDragging = false;
};

// A scroll view within another one, which gets the drags across its own direction.
class ScrollRectEx : public ScrollView {
public:
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    SceneObject* Above() const;
    bool routeToParent = false;
};
