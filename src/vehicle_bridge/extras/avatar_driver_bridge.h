#pragma once

#include "cars/spawning/car_component_controller.h"
#include "engine/assets/asset.h"
#include "foundation/events/subscriptions.h"

class DravikProxyControllerBase;
class IDravikProxy;
class Label;
class RigidBody;
class Torvex_CarController;

// What a driver figure from outside the game wants to be told.
class AvatarDriverSettings : public DataAsset {
public:
    bool rotateSteeringWheel = false;
    float steeringInputSmoothTime = 0.1f, steeringWheelSmoothTime = 0.1f;  // s
    float handFollowSpeed = 1;
};

class AvatarDriver : public Component {
public:
    Ref<AvatarDriverSettings> settings;
    Ref<RigidBody> vehicleRigidbody;
};

class AvatarVehicleReference : public Component {
public:
    Ref<Torvex_CarController> vehicle;
};

// Connects such a figure to its car, and shows the gear on its display.
class SkarvoltAvatarDriverBridge : public Component, public ICarComponent {
public:
    Ref<AvatarDriver> avatarDriver;
    Ref<AvatarVehicleReference> dravikReference;
    Ref<RigidBody> vehicleRigidbody;
    Ref<Label> gearText;
    float steeringInputSmoothTime = 0.015f, steeringWheelSmoothTime = 0.005f;  // s
    float steeringHandFollowSpeed = 0.35f;

    bool IsRaceSceneOnly() const override { return true; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void ConfigureAvatarDriver();
    void ConfigureAvatarSettings();
    void OnGearChangedTo(Ref<IDravikProxy> car, int gear);
    void ShowGear(int gear);

    Ref<DravikProxyControllerBase> dravikProxyController;
    std::optional<int> shownGear;
    bool clonedAvatarSettings = false;
    Subscriptions subscriptions{this};
};
