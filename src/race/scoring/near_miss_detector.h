#pragma once

#include "engine/assets/layer_set.h"
#include "foundation/events/subscriptions.h"

class RigidBody;

// A trigger around the player's car. A traffic car that goes from ahead to behind close beside it, without a touch, is a near
// miss. Distances are to the other car's nearest point.
class NearMissDetector : public Component {
public:
    static constexpr float kBehind = -0.5f;      // m ahead, below which a car has been passed
    static constexpr float kLongestGap = 0.25f;  // s between seeing it ahead and behind

    LayerSet trafficLayer;
    Ref<RigidBody> playerRigidbody;         // left empty: the one above it
    float maxNearMissSideDistance = 2.25f;  // m
    float minNearMissSideDistance = 0.45f;  // m
    float maxForwardDistance = 5.5f;        // m
    float sameCarCooldown = 2;              // s
    bool debugLogs = false;

    void Awake();
    void OnEnable();
    void OnDisable();
    void Update();
    void OnTriggerStay(Collider& other);

private:
    void OnRaceStarted() { isRunning = true; }
    void OnRaceEnd();
    void OnPlayerVehicleContact(Ref<Transform> car);

    bool isRunning = false;
    std::map<Ref<Transform>, float> nearMissCooldowns;  // s left
    OrderedMap<Ref<Transform>, double> seenAhead;       // when it last was
    Subscriptions subscriptions{this};
};
