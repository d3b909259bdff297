#pragma once

#include "engine/physics/physics.h"

// The nearest hit that is no part of the car; null when there is none. What a cast touched from its beginning is not in its way.
inline const RayHit* NearestHitBesides(const Transform& car, std::span<const RayHit> hits) {
    const RayHit* nearest = nullptr;
    for (const RayHit& hit : hits) {
        if (hit.distance <= 0 || hit.collider->transform->IsChildOf(&car)) continue;
        if (!nearest || hit.distance < nearest->distance) nearest = &hit;
    }
    return nearest;
}
