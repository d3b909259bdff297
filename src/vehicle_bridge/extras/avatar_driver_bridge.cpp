#include "vehicle_bridge/extras/avatar_driver_bridge.h"

#include "engine/physics/rigid_body.h"
#include "engine/ui/label.h"
#include "foundation/events/hubs.h"
#include "vehicle/core/car_controller.h"
#include "vehicle_bridge/physics/record_copy.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(AvatarDriverSettings) {
    FIELD(rotateSteeringWheel);
    FIELD(steeringInputSmoothTime);
    FIELD(steeringWheelSmoothTime);
    FIELD(handFollowSpeed);
}

DESCRIBE(AvatarDriver) { FIELD(settings); }
DESCRIBE(AvatarVehicleReference) {}

DESCRIBE(SkarvoltAvatarDriverBridge) {
    FIELD(avatarDriver);
    FIELD(dravikReference);
    FIELD(vehicleRigidbody);
    FIELD(gearText);
    FIELD(steeringInputSmoothTime);
    FIELD(steeringWheelSmoothTime);
    FIELD(steeringHandFollowSpeed);
}

void SkarvoltAvatarDriverBridge::Init(const Ref<CarComponentController>& controller, bool) {
    dravikProxyController = controller->GetCarComponent<DravikProxyControllerBase>();
    ConfigureAvatarDriver();
}

void SkarvoltAvatarDriverBridge::OnEnableInit() {
    ConfigureAvatarDriver();
    subscriptions.Add(RaceHub::OnGearChangedTo, Bind<&SkarvoltAvatarDriverBridge::OnGearChangedTo>(this));
    ShowGear(dravikProxyController->Dravik_CurrentGear());
}

void SkarvoltAvatarDriverBridge::OnDisableInit() { subscriptions.Clear(); }

void SkarvoltAvatarDriverBridge::ConfigureAvatarDriver() {
    if (!std::exchange(clonedAvatarSettings, true)) ConfigureAvatarSettings();
    dravikReference->vehicle = dravikProxyController->Dravik_CarControllerReference();
    avatarDriver->vehicleRigidbody = vehicleRigidbody;
}

// In a copy: other figures share the asset.
void SkarvoltAvatarDriverBridge::ConfigureAvatarSettings() {
    AvatarDriverSettings& own = *(avatarDriver->settings = CopyOfRecord(*avatarDriver->settings));
    own.rotateSteeringWheel = true;
    own.steeringInputSmoothTime = steeringInputSmoothTime;
    own.steeringWheelSmoothTime = steeringWheelSmoothTime;
    own.handFollowSpeed = steeringHandFollowSpeed;
}

void SkarvoltAvatarDriverBridge::OnGearChangedTo(Ref<IDravikProxy> car, int gear) {
    if (car.Id() == dravikProxyController.Id()) ShowGear(gear);
}

void SkarvoltAvatarDriverBridge::ShowGear(int gear) {
    if (std::exchange(shownGear, gear) != gear) gearText->SetText(std::to_string(gear + 1));
}
