#pragma once

#include "engine/ui/pointer_event.h"
#include "vehicle/core/generic_component.h"

// A part of the screen over which a drag turns the simulation camera around its car.
class Torvex_UI_CameraDrag : public Torvex_UIComponent, public DragHandler {
public:
    void OnDrag(PointerEvent& event) override;
};
