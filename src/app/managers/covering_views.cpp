/*
 * Counts the open screens and acts when the count leaves zero or returns to it, so screens stacked
 * in between change nothing.
 */
#include "app/managers/covering_views.h"

#include "engine/assets/content.h"

DESCRIBE(CoveringViewsController) {}

void CoveringViewsController::InitAwake() {
    viewCount = 0;
    uIOnlyLayer = LayerMask({"UI"});
}

void CoveringViewsController::OnViewEnabled(bool enabled) {
    if (enabled) {
        if (++viewCount == 1) ReduceAtEndOfFrame();
    } else if (--viewCount == 0) {
        // A screen that opens and closes within one frame must not hide the world afterwards.
        pendingReduction.Stop();
        Enable3DWorld();
    }
}

void CoveringViewsController::ReduceAtEndOfFrame() {
    pendingReduction.Stop();
    pendingReduction = StartRoutine(Reduce());
}

Routine CoveringViewsController::Reduce() {
    co_await EndOfFrame();
    Disable3DWorld();
}
