#pragma once

#include "engine/events/event.h"
#include "engine/math/vector.h"

class ImpactProp;
class PropImpactProfile_SO;
class RigidBody;

struct PropImpactInfo {
    Ref<ImpactProp> Prop;
    Ref<PropImpactProfile_SO> Profile;
    Ref<RigidBody> CarRigidbody;
    bool IsPlayer = false;
    float ImpactSpeedKmh = 0;
    float AppliedPenaltyKmh = 0;
    Vector3 ContactPoint;
};

struct PropImpactEvents {
    static inline Event<const PropImpactInfo&> PropHit;  // a racing car has knocked one over
};
