#pragma once

#include "foundation/events/subscriptions.h"
#include "race/scoring/crash_classifier.h"
#include "vehicle_bridge/parts/car_component.h"

class RigidBody;

// Tells the game what the player's car runs into: impacts, crashes, scrapes, other cars, and paint traded with them. On any
// other car it does nothing.
class PlayerCollisionImpactSensor : public RaceCarComponent, public ICarComponentCollisionProxy {
public:
    static constexpr float kVehicleContactSpacing = 0.1f;  // s between two notices of the same car

    float stayEventCooldown = 0.15f;  // s of lasting contact that are told at once
    bool debugLogs = false;

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnCollisionEnterProxy(const Collision& collision) override;
    void OnCollisionStayProxy(const Collision& collision) override;

private:
    struct LastingContact {  // since it was last told
        double nextEventTime = 0;
        float impulse = 0;  // N·s
        bool hasNonProp = false;
    };

    static CrashSource SourceOf(const Collision& collision);
    void BeginLastingContact() { stay = {Time::Now() + stayEventCooldown}; }
    void RaiseImpact(float impulse, const Collision& collision, bool hitProp) const;
    void HandleVehicleContact(const Collision& collision, float impulse);
    void HandleTradingPaint(const Collision& collision, float impulse, const Ref<Transform>& car);
    void OnRaceStarted() { isRacing = true; }
    void OnRaceEnd() { isRacing = false; }

    Ref<RigidBody> carRigidbody;
    std::optional<CrashClassifier> crashClassifier;  // only the player has one
    LastingContact stay;
    bool isRacing = false;
    Ref<Transform> lastVehicleContact;
    double nextVehicleContactEventTime = 0;
    std::map<Ref<Transform>, double> tradingPaintContacts;  // when each car was last rubbed
    Subscriptions subscriptions{this};
};
