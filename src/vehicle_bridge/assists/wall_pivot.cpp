#include "vehicle_bridge/assists/wall_pivot.h"

#include "engine/physics/collision.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(WallPivot) {
    FIELD(belowKmh);
    FIELD(withinAngle);
    FIELD(turnRate);
    FIELD(holdTime);
}

void WallPivot::OnCollisionStayProxy(const Collision& collision) {
    const auto isAhead = [this](const ContactPoint& contact) {
        return Angle(-contact.normal, transform->Forward()) < withinAngle;
    };
    if (std::ranges::any_of(collision.contacts, isAhead)) blockedTimer = holdTime;
}

void WallPivot::FixedUpdate() {
    constexpr float kLeastInput = 0.1f;
    if (blockedTimer <= 0) return;
    blockedTimer -= Time::PhysicsDelta();
    const DravikProxyControllerBase& car = *carComponentController->GetCarComponent<DravikProxyControllerBase>();
    const float steer = car.Dravik_RawSteerInput();
    const bool pushesOn = car.ThrottleInputNow() > kLeastInput && !car.Dravik_IsInReverseGear();
    if (!pushesOn || std::abs(steer) < kLeastInput || std::abs(car.Dravik_Speed()) > belowKmh) return;
    RigidBody& body = *carComponentController->Get<RigidBody>();
    body.SetAngularVelocity(body.AngularVelocity().Flat() + Vector3::Up() * (steer * turnRate / kToDegrees));
}
