/*
 * Sweeps the box of the player's body, and that of each race rival, along its velocity and tells
 * the traffic cars it would meet. It also switches off the cars around a place where the player is
 * about to stand. Both uses rest on a box in the body's own space, worked out once for a body and
 * then kept. ResolvePlayerRb keeps the player's body and box in step, so it runs before the box is
 * used.
 */
#include "traffic/spawning/impact_forecast.h"

#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "race_ai/core/rival_ai.h"
#include "traffic/car/traffic_car.h"

DESCRIBE(ImpactForecast) {
    FIELD(playerImpactLookAheadSteps);
    FIELD(recoverClearAhead);
    FIELD(recoverClearBehind);
    FIELD(recoverClearSideMargin);
}

namespace {

// Half sizes, so 2 m wide, 1.5 m high and 4.6 m long; it stands in while the player's box is not
// known.
constexpr Bounds kUsualCarBox = {{}, {1, 0.75f, 2.3f}};

std::optional<Bounds> LocalBoxOf(const Ref<Collider>& collider) {
    if (const Ref<BoxCollider> box = collider.As<BoxCollider>()) return Bounds{box->Center(), box->Size() / 2};
    if (const Ref<MeshCollider> mesh = collider.As<MeshCollider>(); mesh && mesh->Mesh()) return mesh->Mesh()->GetBounds();
    return {};
}

// Of a box along the world's axes, at that offset, and one that reaches so far along the axis.
bool OverlapsOnAxis(Vector3 axis, Vector3 offset, Vector3 extents, float half) {
    // Half the length of the box's shadow on the axis. For the axis (0.71, 0, 0.71) and half sizes
    // (1, 0.75, 2.3) it is 0.71 + 1.63, about 2.34.
    const float reach = Dot({std::abs(axis.x), std::abs(axis.y), std::abs(axis.z)}, extents);
    return std::abs(Dot(axis, offset)) < reach + half;
}

}  // namespace

std::optional<Bounds> ImpactForecast::TryComputeBodyBox(const RigidBody& body) {
    std::optional<Bounds> all;
    const Matrix toBody = body.transform->World().Inverse();
    for (const Ref<Collider>& collider : body.GetAllInChildren<Collider>()) {
        const std::optional<Bounds> own = LocalBoxOf(collider);
        // Triggers and disabled colliders stop nothing, and a collider attached to another body
        // below this one belongs to that body.
        if (!own || collider->IsTrigger() || !collider->IsEnabled() || collider->AttachedBody() != &body) continue;
        const Bounds box = Moved(*own, toBody * collider->transform->World());
        if (all) all->Include(box);
        else all = box;
    }
    return all;
}

RigidBody* ImpactForecast::ResolvePlayerRb(const Ref<Transform>& player) {
    if (!player) return nullptr;
    // Looked up again only when the body is gone or the player no longer hangs below it. Colliders
    // changed on the same body later do not alter the box.
    if (!playerBody || !player->IsChildOf(playerBody->transform)) {
        playerBody = player->GetInParents<RigidBody>();
        playerBodyBox = playerBody ? TryComputeBodyBox(*playerBody) : std::nullopt;
    }
    return playerBody.Get();
}

void ImpactForecast::PredictPlayerImpact(const Ref<Transform>& player, float seconds) {
    if (RigidBody* body = ResolvePlayerRb(player); body && !body->IsKinematic() && playerBodyBox)
        PredictImpactFor(*body, *playerBodyBox, seconds, false);
    for (const Ref<Torvex_RivalAI>& rival : Torvex_RivalAI::RaceRivals()) {
        const Ref<RigidBody> body = rival && rival->IsActiveAndEnabled() ? rival->GetInParents<RigidBody>() : nullptr;
        if (!body || body->IsKinematic()) continue;
        // A body without a usable collider is remembered as well, as an empty box, so it is not
        // searched again at each call.
        const auto [known, isNew] = rivalBodyBoxes.try_emplace(body.Id());
        if (isNew) known->second = TryComputeBodyBox(*body);
        if (known->second) PredictImpactFor(*body, *known->second, seconds, true);
    }
}

void ImpactForecast::PredictImpactFor(RigidBody& body, const Bounds& box, float seconds, bool rival) const {
    static const int trafficLayer = LayerNamed("Traffic");
    if (Physics::AreLayersIgnored(body.object->layer, trafficLayer)) return;  // it passes through
    const Vector3 velocity = body.Velocity().Flat();
    // With 2 steps of 0.02 s it looks 0.04 s ahead, which at 50 m/s is a sweep of 2 m.
    const float speed = velocity.Length(), lookAhead = playerImpactLookAheadSteps * seconds;
    // Besides sparing slow bodies, this keeps the division by the speed below from meeting a zero.
    if (speed < 1) return;

    std::array<RayHit, 4> hits;
    const Ray path{body.Position() + body.Rotation() * box.center, velocity / speed};
    const int count = Physics::BoxCastAll(path, box.extents, body.Rotation(), hits, speed * lookAhead, 1u << trafficLayer);
    for (const RayHit& hit : std::span(hits).first(count)) {
        // A hit at distance 0 touches the box at its start already, so it is no coming impact. A
        // car with several colliders may be told more than once.
        const Ref<TrafficCar> car = hit.distance > 0 ? hit.collider->GetInParents<TrafficCar>() : nullptr;
        if (!car) continue;
        if (rival) car->BeginRivalYield();
        else car->PrepareForPlayerImpact(&body, hit.normal, hit.distance, lookAhead);
    }
}

void ImpactForecast::ClearAround(const Ref<Transform>& player, Vector3 position, Quaternion rotation,
                                 const List<Ref<TrafficCar>>& cars) {
    // Called for what it stores: the box read in the next line.
    ResolvePlayerRb(player);
    const Bounds box = playerBodyBox.value_or(kUsualCarBox);
    // The room ahead and behind differs, so the box is moved as well as made longer. With 10 and
    // 1.2 it moves 4.4 m forward and gains 5.6 m at each end: a half length of 2.3 then reaches
    // 12.3 m ahead, which is 2.3 + 10, and 3.5 m back, which is 2.3 + 1.2.
    const Vector3 center =
        position + rotation * (box.center + Vector3::Forward() * ((recoverClearAhead - recoverClearBehind) / 2));
    const Vector3 half =
        box.extents + Vector3{recoverClearSideMargin, recoverClearSideMargin, (recoverClearAhead + recoverClearBehind) / 2};
    for (const Ref<TrafficCar>& car : cars) {
        if (!car || !car->IsObjectActive()) continue;
        const Bounds bounds = car->GetVehicleBounds();
        const Vector3 offset = bounds.center - center;
        // Only the three axes of the player's box are tried, not those of the world, so a car at a
        // slant that is just clear of a corner may go too.
        if (OverlapsOnAxis(rotation * Vector3::Right(), offset, bounds.extents, half.x) &&
            OverlapsOnAxis(rotation * Vector3::Up(), offset, bounds.extents, half.y) &&
            OverlapsOnAxis(rotation * Vector3::Forward(), offset, bounds.extents, half.z))
            car->object->SetActive(false);
    }
}
