// Rays that are gathered first and cast together.
#pragma once

#include "engine/physics/physics.h"

struct RaycastCommand {
    Ray ray;
    float distance = 0;
    uint32_t layers = kAllLayers;
    Triggers triggers = Triggers::Ignore;

    // The nearest hit of each, in the same place of the results; one that met nothing has no collider.
    static void CastAll(std::span<const RaycastCommand> commands, std::span<RayHit> results) {
        for (size_t i = 0; i < commands.size(); ++i) {
            const RaycastCommand& one = commands[i];
            if (!Physics::Raycast(one.ray, results[i], one.distance, one.layers, one.triggers)) results[i] = {};
        }
    }
};
