/*
 * Moves a row of pages by normalized scroll position, where 0 is the first page and 1 the last.
 * The end of a drag, the focus and the idle timer all lead to ScrollToPage, which sets a target
 * and a speed; UpdateInit moves there, and EndPageChange makes the target the current page. Until
 * then _currentPage is still the old one. ScrollRectEx is a scroll view for nesting, which passes
 * drags across its own axis to its parents.
 */
#include "ui/framework/widgets/page_scroller.h"

#include "engine/ui/focus.h"
#include "engine/ui/selectable.h"
#include "ui/framework/widgets/page_slider.h"

DESCRIBE(PageScroller) {
    FIELD(pageSlider);
    FIELD(_scrollRect);
    FIELD(_minDeltaDrag);
    FIELD(_snapDuration);
    FIELD(autoSlideTime);
    Operation("NextPage", &Self::NextPage);
    Operation("PreviousPage", &Self::PreviousPage);
}
DESCRIBE(ScrollRectEx) {}

Rect PageScroller::Rect() const { return _scrollRect->Place().GetRect(); }
const Ref<RectTransform>& PageScroller::Content() const { return _scrollRect->content; }
int PageScroller::PageCount() const { return pageSlider->Pages().Count(); }
float PageScroller::Position() const { return _scrollRect->Position(Axis::Horizontal); }

void PageScroller::UpdateInit(float deltaTime) {
    if (PageCount() < 2) return;
    // Idle time counts only at rest, so a page gets its full time after a drag or a slide.
    timer = isDragging || _moveSpeed != 0 ? 0 : timer + deltaTime;
    if (isDragging) return;
    if (_moveSpeed != 0) {
        const float position = MoveTowards(Position(), _targetNormalizedPosition, std::abs(_moveSpeed) * deltaTime);
        _scrollRect->Stop();
        _scrollRect->SetPosition(Axis::Horizontal, position);
        if (position == _targetNormalizedPosition) EndPageChange();
    } else if (const int focused = FocusedPage(); focused >= 0) {
        // While the focus is on a page, automatic sliding is held off, and the view follows the
        // focus.
        timer = 0;
        if (focused != _currentPage) ScrollToPage(focused);
    } else if (timer > autoSlideTime) {
        timer = 0;
        NextPage();
    }
}

int PageScroller::FocusedPage() const {
    const Ref<Selectable> focused = Focus::IsShown() ? Focus::Current() : nullptr;
    if (!focused) return -1;
    const List<Ref<PageContainer>>& pages = pageSlider->Pages();
    // A focused control outside the pages is not found, and gives -1 like no focus at all.
    const auto page = std::ranges::find(pages, focused->GetInParents<PageContainer>());
    return page == pages.end() ? -1 : static_cast<int>(page - pages.begin());
}

void PageScroller::ScrollToPage(int page) {
    const int last = std::max(PageCount() - 1, 0);
    _targetPage = Clamp(page, 0, last);
    // With four pages, page 2 lies at 2 / 3 = 0.667. A single page keeps its position, which
    // avoids dividing by zero.
    _targetNormalizedPosition = last > 0 ? static_cast<float>(_targetPage) / static_cast<float>(last) : Position();
    // Speed is distance over duration, so a slide takes equally long however many pages it
    // crosses.
    _moveSpeed = (_targetNormalizedPosition - Position()) / _snapDuration;
    if (_targetPage != _currentPage) OnPageChangeStarted(_currentPage, _targetPage);
    // Already there, so it ends at once: UpdateInit reads a speed of 0 as rest and would not end
    // the change.
    if (std::abs(_moveSpeed) < 0.001f) EndPageChange();
}

void PageScroller::EndPageChange() {
    _moveSpeed = 0;
    // Called before the assignment, while the old page is still known.
    OnPageChangeEnded(_currentPage, _targetPage);
    _currentPage = _targetPage;
}

void PageScroller::NextPage() { ScrollToPage(_currentPage + 1 < PageCount() ? _currentPage + 1 : 0); }
// From page 0 of 4 this gives 4 - 1 = 3, the last page.
void PageScroller::PreviousPage() { ScrollToPage((_currentPage > 0 ? _currentPage : PageCount()) - 1); }

void PageScroller::Clear() {
    _currentPage = _targetPage = 0;
    _moveSpeed = 0;
    _scrollRect->SetPosition(Axis::Horizontal, 0);
}

void PageScroller::OnBeginDrag(PointerEvent&) {
    if (PageCount() < 2) return;
    isDragging = true;
    _startNormalizedPosition = Position();
    // Grabbing a moving row completes its change first, so that OnEndDrag compares with the page
    // it was heading for.
    if (_targetPage != _currentPage) EndPageChange();
    _moveSpeed = 0;
}

void PageScroller::OnEndDrag(PointerEvent&) {
    if (PageCount() < 2) return;
    isDragging = false;
    const float pages = Position() * static_cast<float>(PageCount() - 1);
    int page = RoundToInt(pages);
    if (page == _currentPage) {
        const int way = Position() > _startNormalizedPosition ? 1 : -1;
        // Lets a short swipe turn the page. With four pages, position 0.4 is page 1.2, which
        // rounds to 1; coming forward from page 1, the excess of 0.2 leads to page 2 if it is
        // above _minDeltaDrag. ScrollToPage clamps a step past either end.
        if ((pages - static_cast<float>(page)) * static_cast<float>(way) > _minDeltaDrag) page += way;
    }
    ScrollToPage(page);
}

SceneObject* ScrollRectEx::Above() const { return transform->Parent() ? transform->Parent()->object : nullptr; }

void ScrollRectEx::OnPotentialDrag(PointerEvent& event) {
    // The direction is not known yet, so both the parents and this view are told.
    Pointers::SendUp(Above(), &PotentialDragHandler::OnPotentialDrag, event);
    ScrollView::OnPotentialDrag(event);
}

void ScrollRectEx::OnBeginDrag(PointerEvent& event) {
    const float across = std::abs(event.delta.x), down = std::abs(event.delta.y);
    // Decided once for the whole drag. In a view that scrolls only vertically, a first movement of
    // 8 across and 3 down goes to the parents; equal amounts stay here.
    routeToParent = (!horizontal && across > down) || (!vertical && down > across);
    if (routeToParent) Pointers::SendUp(Above(), &BeginDragHandler::OnBeginDrag, event);
    else ScrollView::OnBeginDrag(event);
}

void ScrollRectEx::OnDrag(PointerEvent& event) {
    if (routeToParent) Pointers::SendUp(Above(), &DragHandler::OnDrag, event);
    else ScrollView::OnDrag(event);
}

void ScrollRectEx::OnEndDrag(PointerEvent& event) {
    // Reads the route and resets it in one step, so the end reaches whoever got the beginning.
    if (std::exchange(routeToParent, false)) Pointers::SendUp(Above(), &EndDragHandler::OnEndDrag, event);
    else ScrollView::OnEndDrag(event);
}
