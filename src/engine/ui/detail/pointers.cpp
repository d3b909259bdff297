#include "engine/app/loop.h"
#include "engine/objects/life.h"
#include "engine/platform/window.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/selectable.h"

namespace {

constexpr float kDragShare = 1 / 90.f;  // of the screen's height: a press that moves further is a drag

// One finger, or the mouse, from frame to frame.
struct Tracked {
    PointerEvent event;
    std::vector<Ref<SceneObject>> over;   // the hit object and those above it
    Ref<SceneObject> clickable;           // what hears the click if it is lifted there too
    bool down = false;
    bool seen = false;                    // in this frame
};
std::map<int, Tracked>& All() {
    static auto& all = *new std::map<int, Tracked>;
    return all;
}

void Hover(Tracked& at, SceneObject* hit) {
    at.event.hit = hit;
    std::vector<Ref<SceneObject>> now;
    for (Transform* above = hit ? hit->transform : nullptr; above; above = above->Parent()) now.emplace_back(above->object);
    const std::vector<Ref<SceneObject>> before = std::exchange(at.over, now);
    for (const Ref<SceneObject>& object : before)
        if (object && std::find(now.begin(), now.end(), object) == now.end())
            Pointers::Send(object.Get(), &PointerExitHandler::OnPointerExit, at.event);
    for (const Ref<SceneObject>& object : now)
        if (object && std::find(before.begin(), before.end(), object) == before.end())
            Pointers::Send(object.Get(), &PointerEnterHandler::OnPointerEnter, at.event);
}

bool HasStayed(const PointerEvent& event) {
    return Distance(event.position, event.pressPosition) < static_cast<float>(Window::Height()) * kDragShare;
}

void Press(Tracked& at) {
    PointerEvent& event = at.event;
    SceneObject* hit = event.hit.Get();
    event.pressPosition = event.position;
    event.cancelled = event.isDragging = false;
    event.usesDragThreshold = true;
    at.down = true;
    // Whoever presses beside the focused control leaves it.
    if (Ref<Selectable> focused = Focus::Current();
        focused && hit != focused->object && !(hit && Pointers::HandlerAbove<Selectable>(hit) == focused->object))
        Focus::Set(nullptr);
    at.clickable = Pointers::HandlerAbove<PointerClickHandler>(hit);
    event.dragged = Pointers::HandlerAbove<DragHandler>(hit);
    event.pressed = Pointers::SendUp(hit, &PointerDownHandler::OnPointerDown, event);
    if (!event.pressed) event.pressed = at.clickable;
    if (event.dragged) Pointers::Send(event.dragged.Get(), &PotentialDragHandler::OnPotentialDrag, event);
}

void Drag(Tracked& at) {
    PointerEvent& event = at.event;
    if (!event.dragged || event.delta == Vector2{}) return;
    if (!event.isDragging) {
        if (event.usesDragThreshold && HasStayed(event)) return;
        event.isDragging = true;
        Pointers::Send(event.dragged.Get(), &BeginDragHandler::OnBeginDrag, event);
        // What is dragged away from under a finger is not clicked.
        if (event.pressed != event.dragged) {
            Pointers::Send(event.pressed.Get(), &PointerUpHandler::OnPointerUp, event);
            event.pressed = nullptr;
            at.clickable = nullptr;
        }
    }
    Pointers::Send(event.dragged.Get(), &DragHandler::OnDrag, event);
}

bool IsOverPressed(const Tracked& at) {
    const auto holds = [&at](SceneObject* hit) { return Pointers::HandlerAbove<PointerClickHandler>(hit) == at.clickable.Get(); };
    if (holds(at.event.hit.Get())) return true;
    // A pressed button shrinks, and its edge may leave a pointer that rests: then what lies a little further in counts.
    Ref<Selectable> control = at.clickable->Get<Selectable>();
    if (!control || control->pressedScale >= 1 || !HasStayed(at.event)) return false;
    const Vector2 middle = Focus::MiddleOf(control->Place());
    const std::vector<Canvas::Hit> hits = Canvas::HitsAt(middle + (at.event.position - middle) * (control->pressedScale - 0.01f));
    return !hits.empty() && holds(hits[0].object.Get());
}

void Lift(Tracked& at) {
    PointerEvent& event = at.event;
    at.down = false;
    Pointers::Send(event.pressed.Get(), &PointerUpHandler::OnPointerUp, event);
    const bool clicks = at.clickable && !event.cancelled && !event.isDragging && IsOverPressed(at);
    if (clicks) Pointers::Send(at.clickable.Get(), &PointerClickHandler::OnPointerClick, event);
    if (event.isDragging) Pointers::Send(event.dragged.Get(), &EndDragHandler::OnEndDrag, event);
    event.isDragging = false;
    event.pressed = event.dragged = at.clickable = nullptr;
}

void Follow(const UiPointer& pointer) {
    Tracked& at = All()[pointer.id];
    at.seen = true;
    PointerEvent& event = at.event;
    event.pointer = pointer.id;
    event.delta = at.down || at.event.hit ? pointer.position - event.position : Vector2{};
    event.position = pointer.position;
    event.scroll = pointer.scroll;
    event.cancelled = pointer.cancelled;

    const std::vector<Canvas::Hit> hits = Canvas::HitsAt(pointer.position);
    Hover(at, hits.empty() ? nullptr : hits[0].object.Get());
    if (pointer.pressed && !at.down) Press(at);
    else if (at.down) Drag(at);
    if (!pointer.pressed && at.down) Lift(at);
    if (pointer.scroll != Vector2{}) Pointers::SendUp(event.hit.Get(), &ScrollHandler::OnScroll, event);
    if (pointer.id != UiPointer::kMouse && !pointer.pressed) Hover(at, nullptr);  // a lifted finger is nowhere
}

void FollowPointers() {
    for (auto& [id, at] : All()) at.seen = false;
    const List<UiPointer> pointers = UiInput::Now().pointers;
    for (const UiPointer& pointer : pointers) Follow(pointer);
    // One that is gone without a word touches nothing any more.
    for (auto& [id, at] : All()) {
        if (at.seen) continue;
        at.event.cancelled = true;
        if (at.down) Lift(at);
        Hover(at, nullptr);
    }
    std::erase_if(All(), [](const auto& entry) { return !entry.second.seen; });
}
const Loop::Part following(Phase::Input, FollowPointers, 100);

}  // namespace

bool Pointers::IsOverInterface(int pointer) {
    auto at = All().find(pointer);
    return at != All().end() && at->second.event.hit;
}
bool Pointers::IsOverInterface() {
    return std::any_of(All().begin(), All().end(), [](const auto& entry) { return entry.second.event.hit; });
}

void Pointers::Guard(const Component& component, const std::function<void()>& call) { Guarded(component, call); }
