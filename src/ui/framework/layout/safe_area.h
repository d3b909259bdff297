// Keeps the interface clear of notches, round corners and the system's own bars.
#pragma once

#include "engine/ui/rect_transform.h"

class LayoutElement;
class LayoutGroup;

// Tells who listens when the safe area or the size of the screen has changed. It runs only while anybody does.
class SafeAreaWatcher : public Component {
public:
    static constexpr float CheckInterval = 0.25f;  // s

    static Rect Current();  // pixels; the device file's "safeInsets" are [left, top, right, bottom]
    static void Subscribe(Handler<> listener);
    static void Unsubscribe(const Handler<>& listener);

    void Update();

private:
    bool TakeSnapshot();  // whether it differs from the last one

    Event<> changed;
    Rect lastSafeArea;
    Vector2 lastScreenSize;
    double nextCheckTime = 0;
};

// Fits its rectangle, whose parent fills the screen, to the safe area.
class SafeArea : public ScreenComponent, public RectListener {
public:
    static constexpr float EdgeMarginUnits = 16;

    bool applyLeft = true, applyRight = true, applyTop = true, applyBottom = true;
    bool hugInsetEdges = false;  // gives back up to EdgeMarginUnits of each inset: the content has its own margin
    Event<> Applied;

    Edges GetHorizontalInsets() const;  // units from the sides of its parent

    void OnEnable();
    void OnDisable();
    void OnRectSizeChanged() override;

private:
    void Apply();
    float ParentWidth() const;
    float PixelsPerUnit() const;

    float _appliedScale = 0;  // pixels per unit
};

// Lets a strip within a safe area scroll on beneath the insets at its sides, while its ends stay clear of them.
class SafeAreaScrollBleed : public ScreenComponent, public RectListener {
public:
    bool bleedLeft = true, bleedRight = true;
    Ref<LayoutGroup> contentLayout;     // both empty: those of the content of the scroll view beside it
    Ref<LayoutElement> contentElement;  // counts only without a group
    List<Ref<RectTransform>> keepInside;

    void OnEnable();
    void OnDisable();
    void OnRectSizeChanged() override { Refresh(); }

private:
    // A rectangle's left and right offsets as the content has them.
    struct Sides {
        Ref<RectTransform> rect;
        float left, right;
        void Move(float leftBy, float rightBy) const;
    };
    static Sides SidesOf(const Ref<RectTransform>& rect);
    void Capture();
    void Refresh();

    Ref<SafeArea> _safeArea;
    std::optional<Sides> own;
    List<Sides> kept, _items;
    Edges padding;
    float _prefWidth = 0;
    float _gapLeft = -1, _gapRight = -1;  // units
};
