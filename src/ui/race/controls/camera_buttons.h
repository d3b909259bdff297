// The HUD's say in what the camera shows.
#pragma once

class ChangeCameraButton : public Button_Base {
public:
    void OnClick() override;
};

// The camera looks back while a finger is on it.
class LookBackButton : public Component, public PointerDownHandler, public PointerUpHandler {
public:
    void OnPointerDown(PointerEvent&) override { SetHeld(true); }
    void OnPointerUp(PointerEvent&) override { SetHeld(false); }
    void OnDisable() { SetHeld(false); }

private:
    void SetHeld(bool held);
    bool isHeld = false;
};
