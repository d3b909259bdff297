/*
 * Hands five kinds of pointer notice on to scrollRect through Pointers::SendUp. No drag state is
 * kept here, so the receiver depends on getting the whole run, from OnPotentialDrag to OnEndDrag.
 */
#pragma once

#include "engine/ui/pointer_event.h"

// An area outside a scroll view from which that can be dragged and scrolled too.
class ScrollRectAreaExtender : public Component,
                               public PotentialDragHandler,
                               public BeginDragHandler,
                               public DragHandler,
                               public EndDragHandler,
                               public ScrollHandler {
public:
    Ref<SceneObject> scrollRect;

    void OnPotentialDrag(PointerEvent& event) override { Pass(&PotentialDragHandler::OnPotentialDrag, event); }
    void OnBeginDrag(PointerEvent& event) override { Pass(&BeginDragHandler::OnBeginDrag, event); }
    void OnDrag(PointerEvent& event) override { Pass(&DragHandler::OnDrag, event); }
    void OnEndDrag(PointerEvent& event) override { Pass(&EndDragHandler::OnEndDrag, event); }
    void OnScroll(PointerEvent& event) override { Pass(&ScrollHandler::OnScroll, event); }

private:
    // H is deduced from the member pointer, so one template serves all five handler interfaces,
    // and another kind of notice needs only its own override.
    template <class H>
    void Pass(void (H::*notice)(PointerEvent&), PointerEvent& event) {
        Pointers::SendUp(scrollRect.Get(), notice, event);
    }
};
