#pragma once

#include "engine/assets/layer_set.h"
#include "engine/objects/transform.h"
#include "foundation/events/subscriptions.h"

class RigidBody;

// Says in the player's variables whether he has been driving close behind another car for a while.
class DraftDetector : public Component {
public:
    LayerSet trafficLayer, aiOpponentLayer;
    Ref<RigidBody> playerRigidbody;     // left empty: the one above it
    float maxSideDistance = 1.3f;       // m
    float minForwardDistance = 1.5f;    // m
    float maxForwardDistance = 7;       // m
    float loseDraftGracePeriod = 0.2f;  // s that the other car may be out of the zone
    bool debugLogs = false;

    bool IsDrafting() const { return isDrafting; }

    void Awake();
    void OnEnable();
    void OnDisable();
    void FixedUpdate();

private:
    bool FindDraftTarget();
    bool IsOtherCar(const Collider& collider) const;
    bool Qualifies(const Collider& collider) const;
    void OnPlayerVehicleContact(Ref<Transform>);
    void Reset();
    void SetDrafting(bool drafting);
    void Publish() const;

    std::array<Ref<Collider>, 16> overlapHits;
    std::optional<double> qualifiedSince;
    double lastQualifiedTime = 0;
    double blockedUntil = -std::numeric_limits<double>::infinity();  // after a touch
    bool isDrafting = false;
    Subscriptions subscriptions{this};
};
