// What a chase asks of the driver of a police car.
#pragma once

#include "engine/core/object.h"

class PoliceBehaviorProfileSO;

class IPoliceChaseAgent {
public:
    virtual ~IPoliceChaseAgent() = default;
    virtual bool IsChasing() const = 0;
    virtual void EnterPoliceChaseMode() = 0;
    virtual void ExitPoliceChaseMode() = 0;
    virtual void SetPoliceBehaviorProfile(Ref<PoliceBehaviorProfileSO> profile) = 0;
    // Puts the car on a free lane so many metres ahead of the player, out of sight. Works while the driver is disabled.
    virtual bool TrySpawnNearPlayer(float leadDistance) = 0;
    virtual void BeginPoliceGrace(float seconds) = 0;  // it follows, but does not press
};
