#pragma once

#include "engine/math/vector.h"

// The light that sirens throw on the road needs to know where the hunted car is.
class CarSirenGroundLight {
public:
    static inline std::optional<Vector3> PlayerPosition;  // none outside a chase

    static void SetPlayerPosition(Vector3 position) { PlayerPosition = position; }
    static void ClearPlayerPosition() { PlayerPosition.reset(); }
};
