/*
 * Raises a control above the tutorial's shade through a canvas of its own and later restores it,
 * with a component on the control holding the old state and the count.
 */
#include "ui/tutorial/pop_ups/lifted_object.h"

#include "engine/ui/canvas.h"

DESCRIBE(OldObjectToFocusData) {}

void OldObjectToFocusData::Lift(RectTransform& target) {
    SceneObject& object = *target.object;
    OldObjectToFocusData& old = *object.GetOrAdd<OldObjectToFocusData>();
    // Only the first lift saves anything. Two lifts take the count to 2; the first PutBack leaves
    // 1 and returns, the second reaches 0 and restores.
    if (old.lifts++ > 0) return;
    if (!object.Get<Canvas>()) old.newCanvas = object.Add<Canvas>();
    if (!object.Get<Raycaster>()) old.newGraphicRaycaster = object.Add<Raycaster>();
    Canvas& canvas = *object.Get<Canvas>();
    old.oldCanvas_overrideSorting = std::exchange(canvas.overrideSorting, true);
    old.oldCanvas_sortingOrder = std::exchange(canvas.sortingOrder, kSortingOrder);
}

void OldObjectToFocusData::PutBack(RectTransform& target) {
    const Ref<OldObjectToFocusData> old = target.Get<OldObjectToFocusData>();
    if (!old || --old->lifts > 0) return;
    Canvas& canvas = *target.Get<Canvas>();
    canvas.overrideSorting = old->oldCanvas_overrideSorting;
    canvas.sortingOrder = old->oldCanvas_sortingOrder;
    // Only what Lift added is removed, in the reverse order of adding.
    if (old->newGraphicRaycaster) DestroyNow(old->newGraphicRaycaster);
    if (old->newCanvas) DestroyNow(old->newCanvas);
    DestroyNow(old);
}
