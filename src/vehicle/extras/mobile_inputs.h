// The simulation's own controls for touch devices. The game's races have others, in ui/race/controls.
#pragma once

#include "engine/ui/pointer_event.h"
#include "vehicle/core/generic_component.h"

// A widget rests when it is let go or hidden.
class Torvex_UIController : public Torvex_UIComponent, public PointerDownHandler, public PointerUpHandler {
public:
    float input = 0;  // 0 to 1

    void OnPointerDown(PointerEvent&) override { input = 1; }
    void OnPointerUp(PointerEvent&) override { input = 0; }
    void OnDisable() { input = 0; }
};

// Steers by how far the finger has moved sideways.
class DraggedSteeringWidget : public Torvex_UIComponent, public DragHandler, public EndDragHandler {
public:
    float reach = 100;  // pixels to full lock

    void OnDrag(PointerEvent& event) override { Steer(Clamp((event.position.x - event.pressPosition.x) / reach, -1, 1)); }
    void OnEndDrag(PointerEvent&) override { Steer(0); }
    void OnDisable() { Steer(0); }

private:
    virtual void Steer(float amount) = 0;
};

class Torvex_UI_SteeringWheelController : public DraggedSteeringWidget {
public:
    float input = 0;  // -1 to 1

private:
    void Steer(float amount) override { input = amount; }
};

class Torvex_UI_Joystick : public DraggedSteeringWidget {
public:
    float inputHorizontal = 0;  // -1 to 1

private:
    void Steer(float amount) override { inputHorizontal = amount; }
};

struct Torvex_UI_MobileLayoutManager {
    static inline bool IsAnyEditing = false;
};

// Shows the widgets of the chosen way to steer, and sums up what they ask for. Any of them may be missing.
class Torvex_MobileInputs : public Torvex_GenericComponent {
public:
    static Ref<Torvex_MobileInputs> Instance();  // empty when the scene has none

    Ref<SceneObject> mobileCanvas;
    Ref<Torvex_UIController> throttle, brake, left, right, ebrake, nos;
    Ref<Torvex_UI_SteeringWheelController> steeringWheel;
    Ref<Torvex_UI_Joystick> joystick;

    // They stay as they were while the canvas is hidden.
    float throttleInput = 0;  // 0 to 1
    float steerInput = 0;     // -1 to 1
    float brakeInput = 0;
    float ebrakeInput = 0;
    float nosInput = 0;

    void Update();

private:
    bool IsWanted() const;
    void ShowWidgets() const;
    void ReadWidgets();

    bool missingCanvasWarned = false;
};
