#pragma once

#include "engine/objects/scene_object.h"

class TrafficCar;

// On a trigger behind a traffic car: wrecks it before a player who comes up fast arrives, so that he meets a body that gives.
class TrafficRearCrashTrigger : public Component {
public:
    std::string playerTag = "Player";
    float minRearDot = 0.65f, maxSideDot = 0.55f;  // of the direction to him: how nearly straight behind he must be

    void Awake();
    void Start();
    void OnTriggerEnter(Collider& other);

private:
    bool IsRealRearImpact(const Transform& playerRoot) const;

    Ref<TrafficCar> trafficCar;
};
