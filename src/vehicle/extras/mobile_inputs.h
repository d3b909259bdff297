// The simulation's own controls for touch devices. The game's races have others, in ui/race/controls.
#pragma once

#include "vehicle/core/generic_component.h"

// Each widget holds the value that a screen gives it.
class Torvex_UIController : public Torvex_UIComponent {
public:
    float input = 0;  // 0 to 1
};
class Torvex_UI_SteeringWheelController : public Torvex_UIComponent {
public:
    float input = 0;  // -1 to 1
};
class Torvex_UI_Joystick : public Torvex_UIComponent {
public:
    float inputHorizontal = 0;  // -1 to 1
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
