#pragma once

#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

class RigidBody;
class TrafficCar;

// Keeps traffic from being a wall: a car that the player or a rival is about to hit is told before the solver runs, and
// those that stand where the player is put back on the road go.
class ImpactForecast {
public:
    float playerImpactLookAheadSteps = 2;
    float recoverClearAhead = 10, recoverClearBehind = 1.2f, recoverClearSideMargin = 0.6f;  // m around the car

    void PredictPlayerImpact(const Ref<Transform>& player, float seconds);  // and those of the rivals
    void ClearAround(const Ref<Transform>& player, Vector3 position, Quaternion rotation, const List<Ref<TrafficCar>>& cars);
    RigidBody* ResolvePlayerRb(const Ref<Transform>& player);  // or null

    // Around a body's solid box and mesh colliders, in its own space; nothing when it has none.
    static std::optional<Bounds> TryComputeBodyBox(const RigidBody& body);

private:
    void PredictImpactFor(RigidBody& body, const Bounds& box, float seconds, bool rival) const;

    Ref<RigidBody> playerBody;
    std::optional<Bounds> playerBodyBox;
    std::unordered_map<uint64_t, std::optional<Bounds>> rivalBodyBoxes;
};
