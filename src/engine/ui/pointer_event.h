// What a finger or the mouse does to the interface, and who hears it.
//
// A component that derives from one of the handlers hears of that on its object. Presses, clicks, drags and the wheel go to
// the nearest object that has a handler for them: the one that was hit, or one above it.
#pragma once

#include "engine/objects/scene_object.h"
#include "engine/ui/pointer_input.h"

struct PointerEvent {
    int pointer = UiPointer::kMouse;   // which finger, or the mouse
    Vector2 position, delta;           // in pixels
    Vector2 pressPosition;
    Vector2 scroll;
    Ref<SceneObject> hit;              // the topmost thing under it
    Ref<SceneObject> pressed;          // what it went down on
    Ref<SceneObject> dragged;
    bool isDragging = false;
    bool usesDragThreshold = true;     // a handler of OnPotentialDrag may have the drag begin at once
    bool cancelled = false;            // a lifting that the system caused
};

struct PointerEnterHandler {
    virtual ~PointerEnterHandler() = default;
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct PointerExitHandler {
    virtual ~PointerExitHandler() = default;
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct PointerDownHandler {
    virtual ~PointerDownHandler() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler {
    virtual ~PointerUpHandler() = default;
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct PointerClickHandler {           // down and up again on the same object
    virtual ~PointerClickHandler() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct PotentialDragHandler {          // at the press, before it is known whether it becomes a drag
    virtual ~PotentialDragHandler() = default;
    virtual void OnPotentialDrag(PointerEvent& event) = 0;
};
struct BeginDragHandler {
    virtual ~BeginDragHandler() = default;
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct DragHandler {                   // only its objects can be dragged
    virtual ~DragHandler() = default;
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct EndDragHandler {
    virtual ~EndDragHandler() = default;
    virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct ScrollHandler {
    virtual ~ScrollHandler() = default;
    virtual void OnScroll(PointerEvent& event) = 0;
};

class Pointers {
public:
    // Whether one of them, or any, is over something that can be hit.
    static bool IsOverInterface(int pointer);
    static bool IsOverInterface();

    // The nearest object, from there upwards, with a handler of this kind that is switched on.
    template <class H>
    static SceneObject* HandlerAbove(SceneObject* from) {
        for (Transform* at = from ? from->transform : nullptr; at; at = at->Parent())
            if (Has<H>(*at->object)) return at->object;
        return nullptr;
    }
    // Calls an object's handlers; false when it has none.
    template <class H>
    static bool Send(SceneObject* to, void (H::*notice)(PointerEvent&), PointerEvent& event) {
        if (!to || !to->IsActive()) return false;
        bool any = false;
        for (const Ref<H>& handler : to->GetAll<H>()) {
            auto component = dynamic_cast<Component*>(handler.Get());
            if (!component || !component->IsEnabled()) continue;
            any = true;
            Guard(*component, [&] { ((*handler).*notice)(event); });
        }
        return any;
    }
    // The same for the nearest object that has some; answers which.
    template <class H>
    static SceneObject* SendUp(SceneObject* from, void (H::*notice)(PointerEvent&), PointerEvent& event) {
        SceneObject* to = HandlerAbove<H>(from);
        Send<H>(to, notice, event);
        return to;
    }

private:
    template <class H>
    static bool Has(const SceneObject& object) {
        for (Component* component : object.Components())
            if (component->IsActiveAndEnabled() && dynamic_cast<H*>(component)) return true;
        return false;
    }
    static void Guard(const Component& component, const std::function<void()>& call);
};
