/*
 * Places circles, arrows and messages relative to a control's bounds in the world. Each public
 * placement wraps its work in a function that KeepPlacing runs at once and then hands to an
 * updater on the pop-up, which repeats it in LateUpdate. Points are given as shares of a
 * rectangle, and shares below 0 or above 1 lie outside it.
 */
#include "ui/tutorial/pop_ups/position_helper.h"

#include "ui/tutorial/pop_ups/pop_up_data.h"

DESCRIBE(TutorialPositionUpdater) { Order(1000); }  // after whatever moves the target

namespace {

struct OutsidePlacement {
    float degrees = 0;
    Vector2 arrowPoint;    // on the target
    Vector2 messagePoint;  // on the arrow
    Vector2 messagePivot{1, 1};
};

// LeftToRight with a gap of 0.1 and an aside of 0.2 gives before -0.1, behind 1.1 and across 0.7.
// The arrow goes a tenth of the target's width to its left, at 0.7 of its height; the message's
// pivot at 1.1 puts its right edge further left still.
OutsidePlacement PlacementFor(TutorialPopupInfoDirection direction, float gap, float aside) {
    const float before = -gap, behind = 1 + gap, across = 0.5f + aside;
    switch (direction) {
    case TutorialPopupInfoDirection::LeftToRight: return {0, {before, across}, {before, 0.5f}, {behind, 0.5f}};
    case TutorialPopupInfoDirection::RightToLeft: return {180, {behind, across}, {behind, 0.5f}, {before, 0.5f}};
    case TutorialPopupInfoDirection::TopToBottom: return {270, {across, behind}, {0.5f, behind}, {0.5f, before}};
    case TutorialPopupInfoDirection::BottomToTop: return {90, {across, before}, {0.5f, before}, {0.5f, behind}};
    }
    return {};
}

void KeepPlacing(SceneObject& popUp, std::function<void()> place) {
    // The first run is immediate, so nothing waits for the next LateUpdate to be in place. Each
    // call adds an updater of its own, which lets one pop-up keep several circles.
    place();
    popUp.Add<TutorialPositionUpdater>()->UpdateAction = std::move(place);
}

}  // namespace

// Takes extremes rather than trusting the order of the corners, which changes places when the
// arrow is turned by 90, 180 or 270 degrees.
TutorialPositionHelper::Bounds TutorialPositionHelper::GetBoundMinMaxValues(const std::array<Vector3, 4>& corners) {
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vector3::x);
    const auto [lowest, highest] = std::ranges::minmax(corners, {}, &Vector3::y);
    return {lowest.y, highest.y, left.x, right.x};
}

Vector3 TutorialPositionHelper::GetFinalPos(const RectTransform& rect, float x, float y) {
    const std::array<Vector3, 4> corners = rect.WorldCorners();
    const Bounds bounds = GetBoundMinMaxValues(corners);
    // With minX 100 and maxX 300, an x of 0.5 gives 200 and an x of -0.1 gives 80.
    return {bounds.minX + (bounds.maxX - bounds.minX) * x, bounds.minY + (bounds.maxY - bounds.minY) * y, corners[0].z};
}

void TutorialPositionHelper::SetPositionInside(Ref<RectTransform> moved, SceneObject& popUp, Ref<RectTransform> target, float x,
                                               float y) {
    // Captured by value, since the function outlives this call.
    KeepPlacing(popUp, [=] {
        if (moved && target) moved->SetPosition(GetFinalPos(*target, x, y));
    });
}

void TutorialPositionHelper::SetPositionOutside(SceneObject& popUp, Ref<RectTransform> target,
                                                TutorialPopupInfoDirection direction, Ref<RectTransform> arrow,
                                                Ref<RectTransform> message, float arrowOffset, float directionVerticalOffset) {
    KeepPlacing(popUp, [=, by = PlacementFor(direction, arrowOffset, directionVerticalOffset)] {
        if (!target || !arrow || !message) return;
        // The arrow is posed before the message, whose point is measured on the arrow's new
        // bounds.
        arrow->SetPose(GetFinalPos(*target, by.arrowPoint.x, by.arrowPoint.y), Quaternion::Euler({0, 0, by.degrees}));
        message->SetPivot(by.messagePivot);
        message->SetPose(GetFinalPos(*arrow, by.messagePoint.x, by.messagePoint.y), {});
    });
}
