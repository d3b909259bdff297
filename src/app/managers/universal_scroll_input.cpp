#include "app/managers/universal_scroll_input.h"

#include "engine/input/action_asset.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"

DESCRIBE(UniversalScrollInput) {}

void UniversalScrollInput::OnEnableInit() {
    if (!scrollAction) {
        actions = InputActionAsset::Make("InputCarController");
        scrollAction = actions->FindAction("BasicControl/ScrollRect");
    }
    scrollAction->Enable();
}
void UniversalScrollInput::OnDisableInit() {
    if (scrollAction) scrollAction->Disable();
}

void UniversalScrollInput::FindViewUnderPointer() {
    const auto& pointers = UiInput::Now().pointers;
    auto mouse = std::find_if(pointers.begin(), pointers.end(), [](const UiPointer& p) { return p.id == UiPointer::kMouse; });
    if (mouse == pointers.end() || mouse->position == lastPointerPos) return;
    lastPointerPos = mouse->position;
    currentScroll = nullptr;
    for (const Canvas::Hit& hit : Canvas::HitsAt(lastPointerPos))
        if ((currentScroll = hit.object->GetInParents<ScrollView>())) return;
}

void UniversalScrollInput::UpdateInit(float deltaTime) {
    FindViewUnderPointer();
    if (!currentScroll) return;
    const Vector2 scroll = scrollAction->ReadValue<Vector2>();
    if (scroll.x == 0 && scroll.y == 0) return;
    const Vector2 size = currentScroll->content->Size();
    auto move = [&](Axis axis, float by) { currentScroll->SetPosition(axis, currentScroll->Position(axis) + by); };
    if (currentScroll->horizontal && size.x > 0) move(Axis::Horizontal, -scroll.x * scrollSpeed * deltaTime / size.x);
    if (currentScroll->vertical && size.y > 0) move(Axis::Vertical, scroll.y * scrollSpeed * deltaTime / size.y);
}
