#include "race_ai/perception/traffic_ghost.h"

#include "engine/core/scratch.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "race_ai/core/rival_driver.h"
#include "race_ai/perception/collider_facts.h"
#include "traffic/car/traffic_car.h"

namespace RaceAI {

namespace {
constexpr float kClearPadding = 0.3f;  // m between two bodies before they may meet again
}

bool IsOnScreen(const Bounds& box, bool withoutCamera) {
    const Ref<Camera> camera = Camera::Main();
    return camera ? Touches(camera->Frustum(), box) : withoutCamera;
}

void TrafficGhost::Tick(float seconds) {
    constexpr float kPlowExitDistance = 3;  // m
    plowing = tuning.racePlowBehindDistance > 0 && driver.player &&
              Dot(driver.player.offset, driver.lanes.FlatRoadForward()) >=
                  (plowing ? kPlowExitDistance : tuning.racePlowBehindDistance);
    TickGhosting(seconds);
    if (tuning.racePopInRadius > 0) ShieldFromPopIns();
    if (!ghosting) RestoreWhatIsClear();
}

void TrafficGhost::TickGhosting(float seconds) {
    constexpr float kLeastKmh = 80, kHysteresisKmh = 10, kHysteresis = 10, kRadius = 80;
    constexpr float kHideDelay = 0.2f, kScreenLeadTime = 2, kEntryLeadTime = 4;  // s
    const PlayerView& player = driver.player;
    const float closing = std::max(0.f, Dot(driver.car.Velocity() - player.velocity, driver.car.ahead));
    const float threshold = tuning.raceGhostBehindDistance - (ghosting ? kHysteresis : 0);
    const bool hidden = driver.row.ghostThroughTraffic && tuning.raceGhostBehindDistance > 0 && player &&
                        player.lead > threshold && !IsNearScreen(kScreenLeadTime * closing);
    CountWhile(hidden, hiddenFor, seconds);
    ghosting = hiddenFor >= kHideDelay && driver.car.SpeedKmh() > kLeastKmh - (ghosting ? kHysteresisKmh : 0);

    const float entry = kEntryLeadTime * closing;
    seesTraffic =
        ghosting && (player.lead < threshold + std::max(10.f, entry) + (seesTraffic ? kHysteresis : 0) || IsNearScreen(entry));
    if (!ghosting) return;
    for (const TrafficSighting& other : driver.traffic.All())
        if (other.distance <= kRadius) PassThrough(*other.car);
}

bool TrafficGhost::IsNearScreen(float lead) const {
    const float half = driver.car.halfLength, margin = std::max(10.f, lead) + 1;
    return IsOnScreen({driver.car.position, Vector3{half, 1, half} + Vector3::One() * margin}, true);
}

// Each car is judged once, as it comes into the radius.
void TrafficGhost::ShieldFromPopIns() {
    inRadius.swap(wasInRadius);
    inRadius.clear();
    for (const TrafficSighting& other : driver.traffic.All()) {
        if (other.distance > tuning.racePopInRadius) continue;
        inRadius.push_back(other.car->Id());
        if (!std::ranges::binary_search(wasInRadius, other.car->Id()) && IsUnavoidable(other)) PassThrough(*other.car);
    }
    std::ranges::sort(inRadius);
}

bool TrafficGhost::IsUnavoidable(const TrafficSighting& other) const {
    constexpr float kWithin = 1;  // s
    const OwnCar& car = driver.car;
    const Footprint there = other.At({car.position, car.ahead, Dot(other.offset, car.ahead)});
    const float gap = there.distance - car.halfLength - there.halfLength, closing = Dot(car.Velocity(), car.ahead) - there.speed;
    if (std::abs(there.lateral) >= car.HalfWidth() + there.halfWidth + kClearPadding || gap <= 0) return false;
    return CannotStop(gap, closing, driver.speed.HardestDeceleration()) && gap < closing * kWithin;
}

bool TrafficGhost::IsInside(const TrafficCar& car) const {
    Bounds padded = car.GetVehicleBounds();
    padded.extents += Vector3::One() * kClearPadding;
    return std::ranges::any_of(driver.car.Solids(), [&](const Ref<Collider>& own) {
        return own && own->IsActiveAndEnabled() && own->GetBounds().Overlaps(padded);
    });
}

bool TrafficGhost::Hides(const TrafficSighting& other) const {
    if (ghosting && !seesTraffic) return true;
    return passedThrough.Contains(other.car) && (!ghosting || IsUnavoidable(other) || IsInside(*other.car));
}

void TrafficGhost::SetPassesThrough(const TrafficCar& car, bool passes) {
    Scratch<Ref<Collider>> solids;
    ListSolidsBelow(*car.transform, solids);
    for (const Ref<Collider>& other : solids)
        for (const Ref<Collider>& own : driver.car.Solids())
            if (own) Physics::IgnorePair(*own, *other, passes);
}

void TrafficGhost::PassThrough(TrafficCar& car) {
    if (passedThrough.Contains(&car)) return;
    passedThrough.push_back(&car);
    SetPassesThrough(car, true);
}

void TrafficGhost::RestoreWhatIsClear() {
    const auto& all = driver.traffic.All();
    std::erase_if(passedThrough, [&](const Ref<TrafficCar>& car) {
        const auto seen = std::ranges::find(all, car.Get(), &TrafficSighting::car);
        if (seen != all.end() && (IsInside(*car) || IsUnavoidable(*seen))) return false;
        if (car) SetPassesThrough(*car, false);
        return true;
    });
}

void TrafficGhost::RestoreAll() {
    for (const Ref<TrafficCar>& car : std::exchange(passedThrough, {}))
        if (car && driver.HasCar()) SetPassesThrough(*car, false);
    ghosting = seesTraffic = plowing = false;
    hiddenFor = 0;
}

}  // namespace RaceAI
