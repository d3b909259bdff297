#pragma once

#include "engine/assets/layer_set.h"
#include "engine/events/event.h"
#include "engine/objects/transform.h"

class RigidBody;

// A trigger around the player's car that tells of traffic passed at the side, and of traffic cut off closely. It scores nothing.
class TrafficPassDetector : public Component {
public:
    LayerSet trafficLayer;
    Ref<RigidBody> playerRigidbody;  // left empty: the one above it
    float minPlayerSpeedKmh = 60;
    float minSideDistance = 0.45f;       // m
    float frontCutSideThreshold = 1.1f;  // m
    float maxSideDistance = 2.25f;       // m
    bool debugLogs = false;

    // The other car, how near it was in m, the player's speed in km/h. Each at most once while the car is in the trigger.
    using Notice = Event<Ref<Transform>, float, float>;
    Notice OnSidePass, OnFrontCut;

    void Awake();
    void OnDisable();
    void OnTriggerEnter(Collider& other) { Track(other); }
    void OnTriggerStay(Collider& other) { Track(other); }
    void OnTriggerExit(Collider& other);

private:
    struct Encounter {
        Ref<Transform> Vehicle;
        float MinSideDistance = std::numeric_limits<float>::max();
        bool WasAhead = false;
        bool SidePassLogged = false, FrontCutLogged = false;
    };

    void Track(Collider& other);
    void TryLogSidePass(Encounter& encounter);
    void TryLogFrontCut(Encounter& encounter);
    void Tell(Notice& notice, std::string_view what, const Encounter& encounter);
    bool CameWithin(const Encounter& encounter, float distance) const;

    OrderedMap<Ref<Transform>, Encounter> activeEncounters;
    List<std::pair<Ref<Transform>, Ref<Collider>>> overlappingColliders;  // of their vehicles
};
