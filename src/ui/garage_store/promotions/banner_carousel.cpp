/*
 * Lays the active pages side by side and slides the content under them to a whole page. Position
 * is the distance scrolled, and the content is placed at its negative. Update either eases towards
 * the current page or counts idle time until the next one, and a drag suspends both. Timed turns
 * and released drags both end in GoTo, which starts the easing from wherever the strip is.
 */
#include "ui/garage_store/promotions/banner_carousel.h"

#include "engine/ui/graphic.h"

DESCRIBE(BannerCarousel) {
    FIELD(content);
    FIELD(pages);
    FIELD(dots);
    FIELD(dotActiveColor);
    FIELD(dotInactiveColor);
    FIELD(autoSlideInterval);
    FIELD(snapDuration);
    FIELD(dragThreshold);
}

void BannerCarousel::OnEnable() {
    const auto counts = [](const Ref<RectTransform>& page) { return page && page->object->IsActiveSelf(); };
    pageWidth = Place().Size().x;
    pageCount = 0;
    // Active pages close ranks: with the second of three inactive and a width of 800, the third
    // lies at 800.
    for (const Ref<RectTransform>& page : pages)
        if (counts(page)) page->SetAnchoredPosition({PlaceOf(pageCount++), page->AnchoredPosition().y});
    for (int i = 0; i < dots.Count(); ++i)
        if (dots[i]) dots[i]->object->SetActive(pageCount > 1 && i < pages.Count() && counts(pages[i]));
    snapping = dragging = false;
    idleTime = 0;
    currentPage = Clamp(currentPage, 0, std::max(pageCount - 1, 0));
    SetPosition(PlaceOf(currentPage));
    PaintDots();
}

void BannerCarousel::Update() {
    if (pageCount < 2 || dragging) return;
    if (snapping) {
        snapTime += Time::UnscaledDelta();
        const float part = snapDuration > 0 ? Clamp01(snapTime / snapDuration) : 1;
        // Eases in and out: a quarter of the time covers about 0.16 of the way, half the time
        // covers half.
        SetPosition(Lerp(snapFrom, PlaceOf(currentPage), part * part * (3 - 2 * part)));
        snapping = part < 1;
    } else if (autoSlideInterval > 0) {
        idleTime += Time::UnscaledDelta();
        if (idleTime >= autoSlideInterval) GoTo((currentPage + 1) % pageCount);
    }
}

void BannerCarousel::SetPosition(float next) {
    position = next;
    content->SetAnchoredPosition({-position, content->AnchoredPosition().y});
}

void BannerCarousel::GoTo(int page) {
    currentPage = page;
    snapFrom = position;
    snapTime = idleTime = 0;
    snapping = true;
    PaintDots();
}

void BannerCarousel::PaintDots() {
    // Counts only visible dots, to match currentPage, which skips inactive pages too.
    int page = 0;
    for (const Ref<Graphic>& dot : dots)
        if (dot && dot->object->IsActiveSelf()) dot->SetColor(page++ == currentPage ? dotActiveColor : dotInactiveColor);
}

void BannerCarousel::OnBeginDrag(PointerEvent& event) {
    if (pageCount < 2) return;
    dragStartPointer = Place().FromScreen(event.position).x;
    dragStartPosition = position;
    snapping = false;
    dragging = true;
}

void BannerCarousel::OnDrag(PointerEvent& event) {
    if (!dragging) return;
    SetPosition(
        Clamp(dragStartPosition - (Place().FromScreen(event.position).x - dragStartPointer), 0.f, PlaceOf(pageCount - 1)));
}

void BannerCarousel::OnEndDrag(PointerEvent&) {
    if (!std::exchange(dragging, false)) return;
    int page = RoundToInt(position / pageWidth);
    const float moved = position - PlaceOf(currentPage);
    // A short flick still turns the page. At a width of 800 the threshold is 120, so a drag from
    // 800 to 930 rounds to page 1 but goes on to page 2.
    if (page == currentPage && std::abs(moved) > pageWidth * dragThreshold) page += moved > 0 ? 1 : -1;
    GoTo(Clamp(page, 0, pageCount - 1));
}
