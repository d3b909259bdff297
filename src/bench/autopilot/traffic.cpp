// What the autopilot does about other cars, and about trouble.
#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/camera_motion_blur_bench.h"
#include "engine/assets/content.h"
#include "engine/physics/collision.h"
#include "traffic/car/traffic_car.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/spawning/traffic_controller.h"
#include "vehicle/core/car_controller.h"

namespace {

constexpr float StuckKmh = 5;
constexpr double StuckSeconds = 4, JamSeconds = 8;
constexpr double GhostPassSeconds = 3;  // that a stopped car is waited for
constexpr float OffPathMeters = 25;
constexpr float LookAheadMeters = 70;
constexpr float kClose = 15;          // m to a car ahead within which it blocks the way
constexpr float kHardImpulse = 2000;  // N·s

float KmhOf(const TrafficCar& car) { return car.CurrentSpeed() * 3.6f; }

}  // namespace

float GraphicsBenchAutoDrive::FollowTarget(float target) {
    const Vector3 position = car->transform->Position(), toPath = (path.SamplePath(Distance + 30) - position).Flat();
    const Vector3 ahead = toPath.Length() > 1 ? toPath.Normalized() : FlatDirection(car->transform->Forward());
    const Vector3 eye = position + Vector3::Up() * 0.8f;
    const auto trafficAt = [&](const Ref<Collider>& collider) -> Ref<TrafficCar> {
        if (!collider || collider->transform->IsChildOf(car->transform)) return {};
        const Ref<TrafficCar> other = collider->GetInParents<TrafficCar>();
        return other == ignoredLead ? nullptr : other;
    };

    const int near = Physics::OverlapSphere(eye + ahead * 7, 2.2f, overlaps);
    for (const Ref<Collider>& collider : std::span(overlaps).first(near)) {
        const Ref<TrafficCar> other = trafficAt(collider);
        if (!other || Dot(ahead, other->transform->Position() - position) < other->HalfLength + 4) continue;
        blocked = true;
        ++troubles.followFrames;
        GhostPassIfStopped(other);
        return 0;
    }

    Ref<TrafficCar> lead;
    float gap = INFINITY;
    const int seen = Physics::SphereCastAll({eye + ahead * 2.5f, ahead}, 1.5f, hits, LookAheadMeters);
    for (const RayHit& hit : std::span(hits).first(seen)) {
        const Ref<TrafficCar> other = hit.distance > 0 && hit.distance < gap ? trafficAt(hit.collider) : nullptr;
        if (other) lead = other, gap = hit.distance;
    }
    if (!lead) {
        leadStoppedSince = -1;
        return target;
    }
    GhostPassIfStopped(lead);
    blocked = gap < kClose;
    ++troubles.followFrames;
    return FollowSpeed(target, car->speed, KmhOf(*lead), gap);
}

void GraphicsBenchAutoDrive::GhostPassIfStopped(const Ref<TrafficCar>& lead) {
    if (car->speed > StuckKmh || KmhOf(*lead) > StuckKmh) {
        leadStoppedSince = -1;
    } else if (leadStoppedSince < 0) {
        leadStoppedSince = Time::Now();
    } else if (Time::Now() >= leadStoppedSince + GhostPassSeconds) {
        ignoredLead = lead;
        leadStoppedSince = -1;
        ++troubles.ghostPasses;
        BenchLog("AUTO ghostPass pass={0} d={1:0.0} car={2}", Pass, Distance, lead->object->name);
    }
}

bool GraphicsBenchAutoDrive::Recover() {
    if (FlatDistance(car->transform->Position(), path.SamplePath(Distance)) > OffPathMeters) {
        ++troubles.offPath;
        return Rejoin(Distance, "offPath"), true;
    }
    const double now = Time::Now();
    if (car->speed >= StuckKmh) slowSince = -1;
    else if (slowSince < 0) slowSince = now;
    if (slowSince < 0) return false;
    if (now > slowSince + JamSeconds) {
        ++troubles.jams;
        return Rejoin(Distance + 150, "jam"), true;
    }
    if (now > slowSince + StuckSeconds && !blocked) {
        ++troubles.unstuck;
        return Rejoin(Distance + 20, "stuck"), true;
    }
    return false;
}

void GraphicsBenchAutoDrive::Rejoin(float distance, std::string_view reason) {
    BenchLog("AUTO rejoin reason={0} pass={1} d={2:0.0}", reason, Pass, distance);
    Teleport(path.SamplePath(distance) + Vector3::Up() * 0.5f, Quaternion::LookRotation(path.Direction(distance, distance + 10)),
             Pass, false);
}

void GraphicsBenchAutoDrive::CollisionCounter::OnCollisionEnter(const Collision& collision) {
    if (collision.collider->GetInParents<TrafficCar>()) {
        ++Traffic;
        return;
    }
    const float impulse = collision.impulse.Length();
    if (impulse <= kHardImpulse) return;
    ++Other;
    const SceneObject& other = *collision.collider->object;
    const Vector3 position = transform->Position();
    BenchLog("AUTO hit other={0} root={1} layer={2} impulse={3:0} d={4:0} pos={5:0},{6:0} kmh={7:0}", other.name,
             other.transform->Root()->object->name, LayerName(other.layer), impulse, Instance ? Instance->Distance : -1,
             position.x, position.z, Instance && Instance->Car() ? Instance->Car()->speed : 0);
}

std::string GraphicsBenchAutoDrive::TrafficText() const {
    if (!car) return "traffic=na";
    int along = 0, oncoming = 0;
    float nearest = INFINITY;
    for (const Ref<TrafficController>& controller : Scenes::FindAll<TrafficController>()) {
        if (!controller->IsEnabled()) continue;
        for (const Ref<TrafficCar>& other : controller->ActiveTrafficCars()) {
            if (!other || !other->IsObjectActive()) continue;
            const Vector3 offset = other->transform->Position() - car->transform->Position();
            const float ahead = Dot(offset, car->transform->Forward());
            if (ahead < 0 || ahead > 150 || std::abs(Dot(offset, car->transform->Right())) > 12) continue;
            if (Dot(other->transform->Forward(), car->transform->Forward()) > 0.5f) ++along, nearest = std::min(nearest, ahead);
            else ++oncoming;
        }
    }
    return Format("trafficAhead={0} oncoming={1} nearest={2} hitsTraffic={3} hitsOther={4}", along, oncoming,
                  along ? ToText(nearest, "0") : "-", hitCounter ? hitCounter->Traffic : -1, hitCounter ? hitCounter->Other : -1);
}
