// Getting the player's car back onto the road.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/button_base.h"

class FloatVariable;
class Graphic;

// Flashes whenever it is put back.
class CarResetUI : public ElementBase {
public:
    Ref<Graphic> image;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void EventManager_OnResetCar(Ref<Transform> car);
    void SetAlphaToZero();

    Subscriptions subscriptions{this};
};

// Comes up when the car has slowed down soon after a crash. It is dead while it is hidden.
class RecoverCarButtonUI : public Button_Base, public IUpdateInit {
public:
    static constexpr float kCrashSpeed = 10;   // km/h between the two: above it a contact counts
    static constexpr float kCrashSeconds = 2;  // within which the car must be slow
    static constexpr float kSlowSpeed = 45, kDrivingSpeed = 60;  // km/h: it comes below the one, and goes above the other

    Ref<FloatVariable> speedVariable;  // empty: that of the player's car

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;
    void OnClick() override;

private:
    void OnCarCollisionImpact(float impulse, float relativeSpeedKmh, float playerSpeedKmh, bool hitProp);
    void OnResetCar(Ref<Transform> car);
    void EnableButton();
    void DisableButton();

    bool isButtonActive = false;
    float hitTimer = 0;  // s
    Subscriptions subscriptions{this};
};
