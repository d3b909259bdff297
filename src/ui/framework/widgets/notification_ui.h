#pragma once

#include "foundation/types/cars.h"
#include "ui/framework/core/element_base.h"

class Tween;

// Lets a badge pulse, to draw the eye.
class NotificationUI : public ElementBase {
public:
    bool setDefaultPosition = true;  // a hidden badge goes back to where it first was

    void PlayTween(const Ref<SceneObject>& badge);
    virtual void HideNotification(const Ref<SceneObject>& badge);  // only one that pulses

private:
    std::optional<Vector3> _notificationDefaultPosition;
    Ref<Tween> pulse;
};

// The badge of an upgrade line for which there is a better part.
class UpgradeTypeButtonPerformancePartNotificationUI : public NotificationUI {
public:
    void Init(CarUpgradeType type) { activeCarUpgradeType = type; }
    CarUpgradeType ActiveCarUpgradeType() const { return activeCarUpgradeType; }

    void ShowNotification();
    using NotificationUI::HideNotification;
    void HideNotification();

private:
    CarUpgradeType activeCarUpgradeType{};
};
