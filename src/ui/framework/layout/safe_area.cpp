/*
 * Turns the device's insets into layout. One shared SafeAreaWatcher polls the safe area and tells
 * its subscribers; each enabled SafeArea then sets its anchors in Apply and raises Applied.
 * SafeAreaScrollBleed listens to that event of the nearest SafeArea above it, and undoes the side
 * insets for its own rectangle while it shifts the content back by the same amount. Its offsets
 * are always worked out from those first captured, so repeated calls do not add up.
 */
#include "ui/framework/layout/safe_area.h"

#include "engine/platform/window.h"
#include "engine/services/device_file.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"

DESCRIBE(SafeAreaWatcher) {}
DESCRIBE(SafeArea) {
    FIELD(applyLeft);
    FIELD(applyRight);
    FIELD(applyTop);
    FIELD(applyBottom);
    FIELD(hugInsetEdges);
}
DESCRIBE(SafeAreaScrollBleed) {
    FIELD(bleedLeft);
    FIELD(bleedRight);
    FIELD(contentLayout).MayBeEmpty();
    FIELD(contentElement).MayBeEmpty();
    FIELD(keepInside);
}

namespace {

Ref<SafeAreaWatcher>& SafeAreaRunner() {
    // Never freed, so the reference is still valid for whoever unsubscribes while statics are
    // being destroyed at exit.
    static auto& runner = *new Ref<SafeAreaWatcher>;
    return runner;
}

Vector2 ScreenPixels() { return {static_cast<float>(Window::Width()), static_cast<float>(Window::Height())}; }

}  // namespace

Rect SafeAreaWatcher::Current() {
    Edges insets;
    if (const Json* said = DeviceFile::Section("device").Find("safeInsets")) {
        Reading by;
        TypeOf<Edges>().Read(&insets, *said, by);
    }
    const Vector2 screen = ScreenPixels();
    return {insets.left, insets.bottom, screen.x - insets.Across(), screen.y - insets.Down()};
}

void SafeAreaWatcher::Subscribe(Handler<> listener) {
    Ref<SafeAreaWatcher>& runner = SafeAreaRunner();
    if (!runner) {
        const Ref<SceneObject> holder = SceneObject::Make("[SafeAreaWatcher]");
        Scenes::KeepAcrossScenes(*holder);
        runner = holder->Add<SafeAreaWatcher>();
        // Without this first snapshot, the first check would compare with empty values and report
        // a change that never was.
        runner->TakeSnapshot();
    }
    runner->changed += std::move(listener);
    runner->SetEnabled(true);
}

void SafeAreaWatcher::Unsubscribe(const Handler<>& listener) {
    const Ref<SafeAreaWatcher>& runner = SafeAreaRunner();
    if (!runner) return;
    runner->changed -= listener;
    runner->SetEnabled(runner->changed.HasListeners());
}

void SafeAreaWatcher::Update() {
    if (Time::UnscaledNow() < nextCheckTime) return;
    nextCheckTime = Time::UnscaledNow() + CheckInterval;
    if (TakeSnapshot()) changed();
}

bool SafeAreaWatcher::TakeSnapshot() {
    const bool differs = lastSafeArea != Current() || lastScreenSize != ScreenPixels();
    lastSafeArea = Current();
    lastScreenSize = ScreenPixels();
    return differs;
}

void SafeArea::OnEnable() {
    // Subscribing does not call the listener, so the present state has to be applied here.
    Apply();
    SafeAreaWatcher::Subscribe(Bind<&SafeArea::Apply>(this));
}

void SafeArea::OnDisable() { SafeAreaWatcher::Unsubscribe(Bind<&SafeArea::Apply>(this)); }

void SafeArea::OnRectSizeChanged() {
    // Anchors are fractions and follow a new size by themselves; only the margin given back
    // depends on the scale. Once Apply has stored the present scale, further calls stop here.
    if (hugInsetEdges && IsActiveAndEnabled() && !Approximately(PixelsPerUnit(), _appliedScale)) Apply();
}

float SafeArea::ParentWidth() const { return Place().ParentRect() ? Place().ParentRect()->Size().x : 0; }
float SafeArea::PixelsPerUnit() const { return ParentWidth() > 0 ? ScreenPixels().x / ParentWidth() : 0; }

void SafeArea::Apply() {
    const Rect safe = SafeAreaWatcher::Current();
    const Vector2 screen = ScreenPixels();
    // While the window or the safe area has no size, the last layout stays, and nothing divides by
    // 0.
    if (screen.x < 1 || screen.y < 1 || safe.width <= 0 || safe.height <= 0) return;
    const Edges insets{applyLeft ? safe.x : 0, applyTop ? screen.y - safe.Top() : 0, applyRight ? screen.x - safe.Right() : 0,
                       applyBottom ? safe.y : 0};
    Place().SetAnchors({insets.left / screen.x, insets.bottom / screen.y},
                       {1 - insets.right / screen.x, 1 - insets.top / screen.y});

    _appliedScale = hugInsetEdges ? PixelsPerUnit() : 0;
    // Negative insets push the edge outwards. At 2 pixels per unit, an inset of 100 pixels is 50
    // units, of which 16 are given back and 34 remain; one of 20 pixels is 10 units and is given
    // back whole. A scale of 0 gives nothing back.
    const auto outwards = [&](float inset) { return _appliedScale > 0 ? -std::min(EdgeMarginUnits, inset / _appliedScale) : 0; };
    Place().SetInsets({outwards(insets.left), outwards(insets.top), outwards(insets.right), outwards(insets.bottom)});
    Applied();
}

Edges SafeArea::GetHorizontalInsets() const {
    const RectTransform& place = Place();
    // In a parent 1000 units wide, an anchor at 0.05 and an offset of -16 make 34.
    return {.left = std::max(0.f, ParentWidth() * place.AnchorMin().x + place.OffsetMin().x),
            .right = std::max(0.f, ParentWidth() * (1 - place.AnchorMax().x) - place.OffsetMax().x)};
}

SafeAreaScrollBleed::Sides SafeAreaScrollBleed::SidesOf(const Ref<RectTransform>& rect) {
    return {rect, rect->OffsetMin().x, rect->OffsetMax().x};
}

void SafeAreaScrollBleed::Sides::Move(float leftBy, float rightBy) const {
    if (!rect) return;
    rect->SetOffsetMin({left + leftBy, rect->OffsetMin().y});
    rect->SetOffsetMax({right + rightBy, rect->OffsetMax().y});
}

void SafeAreaScrollBleed::Capture() {
    // Captured once only: when enabled again, the offsets may already have been moved and must not
    // be taken for the original ones.
    if (own) return;
    own = SidesOf(&Place());
    if (const Ref<ScrollView> view = Get<ScrollView>(); view && !contentLayout && !contentElement) {
        contentLayout = view->content->Get<LayoutGroup>();
        contentElement = view->content->Get<LayoutElement>();
        if (view->bar && view->horizontal && keepInside.empty()) keepInside.push_back(view->bar->ParentRect());
    }
    for (const Ref<RectTransform>& rect : keepInside) kept.push_back(SidesOf(rect));
    if (contentLayout) {
        padding = contentLayout->padding;
    } else if (contentElement) {
        _prefWidth = contentElement->preferredWidth;
        for (Transform* child : contentElement->transform->Children())
            if (auto rect = dynamic_cast<RectTransform*>(child)) _items.push_back(SidesOf(rect));
    }
}

void SafeAreaScrollBleed::OnEnable() {
    Capture();
    _safeArea = transform->Parent() ? transform->Parent()->GetInParents<SafeArea>() : nullptr;
    if (!_safeArea) return;
    _safeArea->Applied += Bind<&SafeAreaScrollBleed::Refresh>(this);
    // The SafeArea may have raised Applied before this was listening, so the first refresh cannot
    // wait for it.
    Refresh();
}

void SafeAreaScrollBleed::OnDisable() {
    if (_safeArea) std::exchange(_safeArea, nullptr)->Applied -= Bind<&SafeAreaScrollBleed::Refresh>(this);
}

void SafeAreaScrollBleed::Refresh() {
    if (!_safeArea) return;
    const Edges insets = _safeArea->GetHorizontalInsets();
    const float left = bleedLeft ? insets.left : 0, right = bleedRight ? insets.right : 0;
    // Moving the rectangle can bring OnRectSizeChanged back here. The gaps are stored before
    // anything moves, so that such a call ends at this line. They start at -1, which no inset can
    // equal, so the first refresh goes through.
    if (Approximately(left, _gapLeft) && Approximately(right, _gapRight)) return;
    _gapLeft = left;
    _gapRight = right;

    own->Move(-left, right);
    for (const Sides& sides : kept) sides.Move(left, -right);
    if (contentLayout) {
        contentLayout->padding.left = padding.left + RoundHalfEven(left);
        contentLayout->padding.right = padding.right + RoundHalfEven(right);
        contentLayout->SetDirty();
    } else if (contentElement) {
        const float added = left + right;
        contentElement->preferredWidth = _prefWidth + added;
        contentElement->SetDirty();
        // Widening the content carries an anchor at fraction a along by added * a, which is taken
        // off again here. With 34 on both sides, an item anchored at 0 moves by 34, one at 0.5 by
        // 0 and one at 1 by -34; each ends up 34 further from the content's left edge.
        for (const Sides& item : _items)
            if (item.rect) item.Move(left - added * item.rect->AnchorMin().x, left - added * item.rect->AnchorMax().x);
    }
}
