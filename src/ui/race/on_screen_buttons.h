// Driving controls on the screen of a touch device. Each moves the control of a device that its path names.
#pragma once

#include "engine/input/on_screen_control.h"
#include "engine/ui/picture.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/rect_transform.h"

// Pressed for as long as any finger is on it.
class CustomOnScreenButton : public OnScreenControl, public PointerDownHandler, public PointerUpHandler {
public:
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDisable();

private:
    int counter = 0;                    // fingers
};

// A steering wheel that a finger turns. It stands on a canvas that fills the screen.
class RotatingOnScreenButton : public OnScreenControl, public PointerDownHandler, public DragHandler, public PointerUpHandler {
public:
    Ref<Picture> steeringWheel;
    float maxAngle = 90;                // degrees to either side
    float wheelFreeSpeed = 20;          // degrees a frame, by which it turns back when it is let go
    float centerDeadZoneRadius = 5;     // pixels around its centre where a finger does not turn it

    float WheelAngle() const { return wheelAngle; }  // degrees; positive: to the right

    void OnEnable();
    void OnDisable();
    void Update();
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    float FingerAngle() const;          // from straight up, to either side: 0 to 180
    void Follow();
    void SendSteeringInput();

    Ref<RectTransform> wheelRect;
    Vector2 wheelCenter, touchPos;
    float wheelAngle = 0, wheelTempAngle = 0;
    bool isHold = false;
};
