#pragma once

#include "engine/ui/pointer_event.h"

// For a button's click: the next view.
class ChangeCameraButton : public Component {
public:
    void ChangeCamera();
};

// Looks back for as long as the finger that pressed it stays down.
class LookBackCameraButton : public Component, public PointerDownHandler, public PointerUpHandler {
public:
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void Release();

    void OnDisable() { Release(); }

private:
    std::optional<int> activePointerId;
};
