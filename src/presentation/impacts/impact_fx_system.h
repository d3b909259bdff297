#pragma once

#include "engine/core/object.h"
#include "engine/math/vector.h"

class RigidBody;
struct Collision;

// Why a contact showed nothing.
enum class ImpactFxReject {
    None,
    Intensity,
    Disabled,
    Distance,
    Frustum,
    BurstBudget,
    ScrapeBudget,
    EmitBudget,
    AiRule,
    Cooldown,
    NotOwner,
    Duplicate
};

// Sparks and debris where things meet. No scene has such a system so far.
class ImpactFxSystem {
public:
    static inline std::function<int()> TierProvider;  // of the graphics
    static void NotifyTierChanged() {}

    static ImpactFxReject TrafficContact(const Ref<RigidBody>&, const Collision&, bool /*stay*/) {
        return ImpactFxReject::Disabled;
    }
    static ImpactFxReject PolicePlow(const Ref<RigidBody>& /*police*/, const Ref<RigidBody>& /*car*/, Vector3 /*point*/) {
        return ImpactFxReject::Disabled;
    }
};
