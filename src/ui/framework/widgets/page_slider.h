// Pages side by side in a scroll view, with a dot for each.
#pragma once

#include "engine/events/stored_event.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/core/element_base.h"

// Declares a slider whose pages sit in containers within a scroller's content. State runs
// downwards: the slider tells a container, which tells its view, and it tells the indicator, which
// tells its dots. Presses run upwards, from a dot through the indicator to the listeners of
// OnDotPressed.
class CanvasGroup;
class PageScroller;

class PageView : public Component {
public:
    Ref<CanvasGroup> canvasGroup;  // is dimmed while another page is the current one
    StoredEvent<bool> OnActiveStateChanged;

    void ChangeActiveState(bool active);
};

class PageContainer : public ScreenComponent {
public:
    Ref<PageView> _page;

    void AssignContent(Ref<RectTransform> content);  // none: an empty page
    void ChangeActiveState(bool active);
};

class PageDot : public Component {
public:
    Ref<SceneObject> lit;  // is seen while its page is the current one
    StoredEvent<bool> OnActiveStateChanged;
    Event<int> OnPressed;
    bool IsActive = false;
    // Place in the indicator's list at the time the dot was added; a press hands it on.
    int Index = 0;

    void ChangeActiveState(bool active);
    void Press() { OnPressed(Index); }
};

class PageDotsIndicator : public ElementBase {
public:
    Ref<PageDot> _template;
    List<Ref<PageDot>> _dots;
    Event<int> OnDotPressed;

    bool IsVisible() const;
    void SetVisible(bool visible);
    void Add();
    void RemoveAt(int index);
    void Clear();
    void ChangeActiveDot(int from, int to);

    void FirstInit() override;

private:
    void OnPressed(int index) { OnDotPressed(index); }
};

class PageSlider : public ElementBase {
public:
    // May be empty, as the slider checks it before each use. The scroller is used without a check.
    Ref<PageDotsIndicator> _dotsIndicator;
    List<Ref<PageContainer>> _pages;
    Ref<PageScroller> _scroller;
    Event<Ref<PageContainer>> OnPageChanged;

    const Ref<PageDotsIndicator>& DotsIndicator() const { return _dotsIndicator; }
    const List<Ref<PageContainer>>& Pages() const { return _pages; }
    ::Rect Rect() const;

    void AddPage(const Ref<RectTransform>& content, bool atStart = false);
    void Clear();

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnPageChangeEnded(int from, int to);
};
