/*
 * Keeps a row of pages and their dots in step. AddPage wraps content in a container under the
 * scroller's content and adds a dot for it. When the scroller reports the end of a page change,
 * OnPageChangeEnded switches the old page off and the new one on, moves the lit dot and passes the
 * new container to its listeners. Pages and dots are matched by index alone, so a change to one
 * list needs the same change to the other.
 */
#include "ui/framework/widgets/page_slider.h"

#include "engine/ui/canvas_group.h"
#include "ui/framework/widgets/page_scroller.h"

DESCRIBE(PageView) {
    FIELD(canvasGroup).MayBeEmpty();
    FIELD(OnActiveStateChanged);
}
DESCRIBE(PageContainer) { FIELD(_page).MayBeEmpty(); }
DESCRIBE(PageDot) {
    FIELD(lit).MayBeEmpty();
    FIELD(OnActiveStateChanged);
    Operation("Press", &Self::Press);
}
DESCRIBE(PageDotsIndicator) {
    FIELD(_template).MayBeEmpty();
    FIELD(_dots);
}
DESCRIBE(PageSlider) {
    FIELD(_dotsIndicator).MayBeEmpty();
    FIELD(_pages);
    FIELD(_scroller);
}

void PageView::ChangeActiveState(bool active) {
    OnActiveStateChanged(active);
    if (canvasGroup) canvasGroup->SetAlpha(active ? 1 : 0.2f);
}

// The container takes over the content's scale and size, and the content is then reset inside it.
// Content of 400 by 300 at scale 0.5 gives a container with those values, holding content at scale
// 1.
void PageContainer::AssignContent(Ref<RectTransform> content) {
    if (!content) content = RectTransform::Make("Content", transform);
    const Vector3 scale = content->LocalScale();
    const Vector2 size = content->Size();
    content->SetParent(transform, false);
    Place().SetLocalScale(scale);
    Place().SetSize(size);
    content->SetLocalScale(Vector3::One());
    content->SetLocalPosition(Vector3::Zero());
    _page = content->object->GetOrAdd<PageView>();
}

void PageContainer::ChangeActiveState(bool active) {
    if (_page) _page->ChangeActiveState(active);
}

void PageDot::ChangeActiveState(bool active) {
    IsActive = active;
    if (lit) lit->SetActive(active);
    OnActiveStateChanged(active);
}

bool PageDotsIndicator::IsVisible() const { return object->IsActiveSelf(); }
void PageDotsIndicator::SetVisible(bool visible) { object->SetActive(visible); }

void PageDotsIndicator::FirstInit() {
    ElementBase::FirstInit();
    for (int i = 0; i < _dots.Count(); ++i) _dots[i]->ChangeActiveState(i == 0);
}

void PageDotsIndicator::Add() {
    const Ref<PageDot> dot = Clone(_template, transform);
    // Counted before the dot joins the list, so the first gets index 0 and is the one that begins
    // lit.
    dot->Index = _dots.Count();
    dot->ChangeActiveState(_dots.empty());
    dot->OnPressed += Bind<&PageDotsIndicator::OnPressed>(this);
    _dots.push_back(dot);
}

void PageDotsIndicator::RemoveAt(int index) {
    if (index >= _dots.Count()) return;
    _dots[index]->object->SetActive(false);
    _dots.RemoveAt(index);
}

void PageDotsIndicator::Clear() {
    // The list is emptied before the dots are destroyed, so nothing that runs meanwhile finds a
    // dead dot in it.
    for (const Ref<PageDot>& dot : std::exchange(_dots, {})) DestroyNow(dot->object);
}

void PageDotsIndicator::ChangeActiveDot(int from, int to) {
    // An index past the end is passed over, a negative one is not caught.
    if (from < _dots.Count()) _dots[from]->ChangeActiveState(false);
    if (to < _dots.Count()) _dots[to]->ChangeActiveState(true);
}

Rect PageSlider::Rect() const { return Get<RectTransform>()->GetRect(); }

void PageSlider::FirstInit() {
    ElementBase::FirstInit();
    // Backwards, so that a removal does not shift the entries still to be visited.
    for (int i = _pages.Count() - 1; i >= 0; --i) {
        if (_pages[i]->object->IsActiveSelf()) continue;
        _pages.RemoveAt(i);
        if (_dotsIndicator) _dotsIndicator->RemoveAt(i);
    }
    _scroller->OnPageChangeEnded += Bind<&PageSlider::OnPageChangeEnded>(this);
    if (!_pages.empty()) _pages[0]->ChangeActiveState(true);
}

void PageSlider::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (_dotsIndicator) _dotsIndicator->OnEnableInit();
}

void PageSlider::OnDisableInit() {
    ElementBase::OnDisableInit();
    if (_dotsIndicator) _dotsIndicator->OnDisableInit();
}

void PageSlider::AddPage(const Ref<RectTransform>& content, bool atStart) {
    const Ref<RectTransform> place = RectTransform::Make(Format("Page_{0}", _pages.Count()), _scroller->Content().Get());
    const Ref<PageContainer> page = place->object->Add<PageContainer>();
    page->AssignContent(content);
    // Asked before the insertion: only a page that enters an empty slider is lit here.
    if (_pages.empty()) page->ChangeActiveState(true);
    _pages.insert(atStart ? _pages.begin() : _pages.end(), page);
    // The order of siblings has to follow the order of the list.
    if (atStart) place->SetAsFirstSibling();
    if (!_dotsIndicator) return;
    _dotsIndicator->Add();
    // One page shows no dots, two show both.
    _dotsIndicator->SetVisible(_pages.Count() > 1);
}

void PageSlider::Clear() {
    for (const Ref<PageContainer>& page : std::exchange(_pages, {})) {
        page->object->SetActive(false);  // out of the layout at once
        Destroy(page->object);
    }
    if (_dotsIndicator) _dotsIndicator->Clear();
}

void PageSlider::OnPageChangeEnded(int from, int to) {
    // The list may have been cleared during the move; then nobody is told of the change.
    if (to >= _pages.Count()) return;
    // Off before on, so a change from a page to itself leaves it lit.
    if (from < _pages.Count()) _pages[from]->ChangeActiveState(false);
    _pages[to]->ChangeActiveState(true);
    if (_dotsIndicator) _dotsIndicator->ChangeActiveDot(from, to);
    OnPageChanged(_pages[to]);
}
