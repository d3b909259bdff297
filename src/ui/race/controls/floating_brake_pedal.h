#pragma once

#include "engine/ui/pointer_event.h"
#include "engine/ui/rect_transform.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/settings.h"

class Button;
class CarControlSettings;
class Graphic;

// In some setups the brake is a whole zone of the screen, and its pedal appears under the finger.
class FloatingBrakePedal : public ScreenComponent, public PointerDownHandler, public PointerUpHandler {
public:
    Ref<Graphic> pedal;
    Ref<Button> button;
    List<CarControlSettingType> floatingControlSettings{CarControlSettingType::ONLY_STEERING_BUTTONS};

    void SetFloating(CarControlSettingType controlSettingType);

    void Awake();
    void OnEnable();
    void OnDisable();
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    void OnCarControlSettingsChanged(Ref<CarControlSettings> settings);

    Vector2 defaultPedalPosition;
    bool defaultTints = true;
    bool isFloating = false;
    int pressCount = 0;
    Subscriptions subscriptions{this};
};
