// The impacts that the probe plays.
#include "bench/camera_motion_blur_bench.h"
#include "bench/probes/impacts/graphics_bench_impact_probe.h"
#include "engine/physics/rigid_body.h"
#include "engine/platform/counter.h"
#include "presentation/impacts/car_impact_fx_sensor.h"
#include "presentation/impacts/props/prop_impact_events.h"
#include "traffic/car/traffic_car.h"

void GraphicsBenchImpactProbe::PlayScript() {
    const auto now = static_cast<float>(Time::Now() - t0);
    if (now < startAt) return;
    if (!script.start || now - *script.start >= every) BeginSet(now);
    const float at = now - *script.start;

    const std::optional<Bounds>& known = ImpactFxSystem::PlayerBody;
    shape = known.value_or(Bounds{{0, 0.6f, 0}, {0.9f, 0.6f, 2.2f}});
    if (sensor && !std::exchange(script.impact, true)) HitSide();
    if (sensor && at >= ScrapeStart && at < ScrapeEnd) ScrapeWall(at - Time::Delta() < ScrapeStart);
    while (cone && script.cones < static_cast<int>(std::size(ConeTimes)) && at >= ConeTimes[script.cones]) HitCone();
    if (at >= TrafficTime && !std::exchange(script.traffic, true)) HitTraffic();
    if (sensor && at >= ExhaustTime && !std::exchange(script.exhaust, true)) Backfire();
}

// One that is much too late begins now; the others keep to their times.
void GraphicsBenchImpactProbe::BeginSet(float now) {
    const float due = startAt + every * static_cast<float>(script.sets);
    script = {.sets = script.sets + 1, .start = now < due + every ? due : now};
    if (Time::Now() >= trafficRefresh) FindTraffic();
}

template <class Call>
auto GraphicsBenchImpactProbe::Timed(Call call) {
    const int64_t heap = HeapInUse();
    const auto began = std::chrono::steady_clock::now();
    const auto answer = call();
    ownTicks += std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now() - began).count();
    ownHeapBytes += HeapInUse() - heap;
    return answer;
}

void GraphicsBenchImpactProbe::HitSide() {
    constexpr float kOtherWithin = 30, kSpeed = 60 / 3.6f;  // m, m/s
    const Vector3 point = InWorld(shape.center + Vector3{shape.extents.x, 0, shape.extents.z / 2});
    const Ref<RigidBody> other = NearestTraffic(car->Position(), kOtherWithin);
    const ImpactContact contact{.surface = ImpactSurface::Car,
                                .point = point,
                                .normal = -car->Right(),
                                .carrier = (body ? body->PointVelocity(point) : Velocity()) * 0.8f,
                                .normalSpeed = kSpeed,
                                .deltaV = 5,
                                .otherPaint = other ? ImpactFxSystem::TryGetPaint(other.Get()) : std::nullopt};
    Record(Impact, Timed([&] { return sensor->HandleImpact(contact); }));
}

void GraphicsBenchImpactProbe::ScrapeWall(bool first) {
    const Vector3 velocity = Velocity();
    const ImpactContact contact{.surface = ImpactSurface::Wall,
                                .point = InWorld(shape.center - Vector3{shape.extents.x, shape.extents.y * 0.3f, 0}),
                                .normal = car->Right(),
                                .carrier = velocity / 2,
                                .slideSpeed = velocity.Length()};
    const bool shown = Timed([&] { return sensor->HandleScrape(contact); });
    if (first) Record(Scrape, shown);
}

void GraphicsBenchImpactProbe::HitCone() {
    const float side = script.cones % 2 == 0 ? -0.4f : 0.4f;  // m
    const PropImpactInfo hit{.Profile = cone,
                             .CarRigidbody = body,
                             .IsPlayer = true,
                             .ImpactSpeedKmh = Velocity().Length() * 3.6f,
                             .ContactPoint = InWorld(shape.center + Vector3{side, -shape.extents.y / 2, shape.extents.z})};
    const ImpactFxReject reject = Timed([&] { return ImpactFxSystem::Instance->PropHit(hit); });
    if (script.cones++ == 0) Record(Cone, reject == ImpactFxReject::None);
}

void GraphicsBenchImpactProbe::HitTraffic() {
    constexpr float kOtherWithin = 40, kSpeed = 50 / 3.6f;  // m, m/s
    ImpactFxSystem& system = *ImpactFxSystem::Instance;
    const Ref<RigidBody> one = NearestTraffic(car->Position(), system.Settings()->aiMaxDistance);
    if (!one) return Record(Traffic, false);
    const Ref<RigidBody> other = NearestTraffic(one->Position(), kOtherWithin, one.Get());
    const ImpactContact contact{.surface = ImpactSurface::Car,
                                .point = one->transform->ToWorld({0.9f, 0.6f, 0.8f}),
                                .normal = -one->transform->Right(),
                                .carrier = one->Velocity(),
                                .normalSpeed = kSpeed,
                                .deltaV = 4,
                                .otherPaint = other ? ImpactFxSystem::TryGetPaint(other.Get()) : std::nullopt};
    Record(Traffic, Timed([&] { return system.TrafficImpact(*one, contact); }) == ImpactFxReject::None);
}

void GraphicsBenchImpactProbe::Backfire() {
    Record(Exhaust, Timed([&] { return sensor->Backfire(ExhaustPopKind::Upshift); }));
}

void GraphicsBenchImpactProbe::Record(Kind kind, bool shown) {
    if (First& first = firsts[kind]; shown && first.state == First::Awaited && !ImpactFxSystem::BenchDisabled())
        first = {.state = First::Watched, .at = Time::Real(), .arm = CameraMotionBlurBench::CurrentArm};
    ImpactFigures* const figures = FiguresOf(ArmLabel::Parse(CameraMotionBlurBench::CurrentArm).name);
    if (!figures) return;
    ++figures->Calls;
    figures->Rejected += !shown;
}

void GraphicsBenchImpactProbe::FindTraffic() {
    constexpr double kRefresh = 10;  // s
    traffic = Scenes::FindAll<TrafficCar>();
    trafficRefresh = Time::Now() + kRefresh;
}

Ref<RigidBody> GraphicsBenchImpactProbe::NearestTraffic(Vector3 from, float radius, const RigidBody* except) const {
    float best = radius * radius;
    Ref<RigidBody> nearest;
    for (const Ref<TrafficCar>& one : traffic) {
        if (!one || !one->IsActiveAndEnabled() || one->IsCrashed() || !one->Body() || one->Body() == except) continue;
        const float distance = (one->transform->Position() - from).LengthSquared();
        if (distance < best) best = distance, nearest = one->Body();
    }
    return nearest;
}
