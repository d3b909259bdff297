#include "foundation/helpers/pointer_over_ui_helper.h"

#include "engine/routines/routine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_event.h"

namespace {

Routine Ask(Handler<bool> callback) {
    co_await EndOfFrame();
    callback(Pointers::IsOverInterface());
}

}  // namespace

bool PointerOverUIHelper::IsOverUI(Vector2 screenPosition) { return !Canvas::HitsAt(screenPosition).empty(); }
void PointerOverUIHelper::IsOverUIWithCallback(Handler<bool> callback) { StartRoutine(Ask(std::move(callback))); }
