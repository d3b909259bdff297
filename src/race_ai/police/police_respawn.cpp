/*
 * Puts a police car on a lane near the player by setting its pose and speed outright.
 * RecoverWhenLost looks twice a second whether the car is lost or outrun, while SpawnNearPlayer
 * does it on request. Both end in Respawn, which takes a point along the player's lane, lets
 * SpotOn test the lanes around that point and SlowForTraffic lower the speed there, and hands the
 * best spot to MoveTo. Nothing moves until a spot has passed those tests.
 */
#include "race_ai/police/police_respawn.h"

#include "engine/render/camera.h"
#include "race_ai/core/rival_driver.h"
#include "race_ai/driving/speed_limits.h"

namespace RaceAI {

namespace {
constexpr float kLostCheckInterval = 0.5f;            // s
constexpr float kAheadOverPlayer = -70 / kKmhPerMps;  // a car that is put ahead lets him come up
}  // namespace

// Without a camera, or beyond 160 m from it, a position counts as unseen. The box is as wide as it
// is long, so it covers the car whichever way it faces.
bool PoliceRespawn::IsVisible(Vector3 position) const {
    constexpr float kSight = 160, kMargin = 2;  // m
    const Ref<Camera> camera = Camera::Main();
    if (!camera || Distance(camera->transform->Position(), position) > kSight) return false;
    const float half = driver.car.halfLength + kMargin;
    return IsOnScreen({position + Vector3::Up(), {half, kMargin, half}}, false);
}

Vector3 PoliceRespawn::PlayersWay() const {
    // The squared length is compared, so above 1 m/s the direction of travel counts, even when he
    // slides or reverses. Below that the velocity says little and his heading is used.
    return FlatDirection(FlatLengthSqr(driver.player.velocity) > 1 ? driver.player.velocity : driver.player.forward);
}

bool PoliceRespawn::RecoverWhenLost(float seconds) {
    checkTimer -= seconds;
    if (checkTimer > 0) return false;
    checkTimer = kLostCheckInterval;
    const PoliceTactics& tactics = driver.tactics;
    if (!driver.Police().enableLostRespawn || tactics.launching || tactics.IsResetBraking() || !RaceStart::HasRaceStarted() ||
        !driver.player) {
        wrongWayFor = 0;
        return false;
    }
    // The offset points from this car to the player, so the minus makes the lead positive when
    // this car is in front.
    const float ownLead = -Dot(driver.player.offset, PlayersWay());
    // IsLost also advances its timers, so it is called before the short-circuiting conditions
    // below, which could otherwise skip it.
    const bool lost = IsLost(ownLead);
    return MoveAheadWhenOutrun(ownLead) ||
           (lost && !IsVisible(driver.car.position) && Respawn(driver.Police().respawnLeadDistance, 0, true));
}

bool PoliceRespawn::IsLost(float ownLead) {
    constexpr float kMoving = 5, kSettled = 3, kFlippedUp = 0.3f, kFlippedTime = 2;
    const PoliceCommonSettings& police = driver.Police();
    const PoliceBehaviorProfileSO& profile = driver.Profile();
    const Vector3 own = driver.car.Velocity(), his = driver.player.velocity.Flat();
    // The timers grow by the check interval and not by the frame time, because this runs once per
    // check.
    CountWhile(his.Length() > kMoving && own.Flat().Length() > kMoving && Dot(own, his) < 0, wrongWayFor, kLostCheckInterval);
    CountWhile(driver.car.up.y < kFlippedUp && own.Length() < kSettled, flippedFor, kLostCheckInterval);
    // With a formation lead of 10 m and a car 50 m behind the player, it is 60 m behind its place.
    CountWhile(profile.formationLeadDistance - ownLead > profile.MaxBehindFormationDistance(), farBehindFor, kLostCheckInterval);
    return driver.player.offset.Length() > police.lostDistance || wrongWayFor >= police.wrongWayRespawnTime ||
           flippedFor >= kFlippedTime || farBehindFor >= police.behindFormationRespawnTime;
}

// A front car that cannot get past a fast player is put far ahead of him.
bool PoliceRespawn::MoveAheadWhenOutrun(float ownLead) {
    constexpr float kFastKmh = 150, kPatience = 3;
    CountWhile(ownLead < 0 && driver.Profile().IsFrontRole() && driver.player.speedKmh > kFastKmh, outrunFor, kLostCheckInterval);
    if (outrunFor < kPatience || IsVisible(driver.car.position)) return false;
    const auto putAt = [&](float lead) { return Respawn(lead, kAheadOverPlayer, true); };
    // The farthest lead is tried first and the search stops at the first that works. If none does,
    // outrunFor keeps its value, so the next check can try again.
    if (std::ranges::none_of(std::array{220.f, 180.f, 150.f}, putAt)) return false;
    outrunFor = 0;
    return true;
}

bool PoliceRespawn::SpawnNearPlayer(float lead) {
    // Respawn reads the stored state of car, player and traffic, so these are refreshed first.
    driver.car.Locate();
    driver.player.Look();
    driver.traffic.Look();
    if (!driver.player || !Respawn(lead, lead > 0 ? kAheadOverPlayer : 0, false)) return false;
    outrunFor = 0;
    return true;
}

// On the lane whose traffic allows the highest speed; of about equal ones on that nearest to the player's.
bool PoliceRespawn::Respawn(float lead, float speedOverPlayer, bool onlyUnseen) {
    constexpr float kLaneReach = 30, kEqualSpeeds = 1;
    const auto [playersLane, playersPlace] = driver.lanes.NearestLane(driver.player.position, PlayersWay(), kLaneReach);
    const float distance = playersPlace.distance + lead;
    // The point must lie inside the player's lane. If he is 100 m along it, a lead of -120 m gives
    // -20 and the respawn fails.
    if (!playersLane || distance <= 0 || distance >= playersLane->Length()) return false;
    const LanePlace wanted = playersLane->Sample(distance);
    const float speed = std::max(0.f, Dot(driver.player.velocity, wanted.Ahead()) + speedOverPlayer);

    std::optional<Spot> best;
    for (const Lane& lane : driver.lanes.All()) {
        const std::optional<Spot> spot = SpotOn(lane, wanted, speed, onlyUnseen);
        // With a best of 20 m/s, a spot of 18.5 is skipped, one of 21.5 wins outright, and one of
        // 20.5 wins only if it is nearer to the wanted point.
        if (!spot || (best && spot->speed < best->speed - kEqualSpeeds)) continue;
        if (!best || spot->speed > best->speed + kEqualSpeeds ||
            Distance(spot->place.point, wanted.point) < Distance(best->place.point, wanted.point))
            best = spot;
    }
    if (best) MoveTo(*best);
    return best.has_value();
}

std::optional<PoliceRespawn::Spot> PoliceRespawn::SpotOn(const Lane& lane, const LanePlace& wanted, float speed,
                                                         bool onlyUnseen) const {
    constexpr float kReach = 12, kSameDirection = 0.8f;
    constexpr Vector3 kFreeHalfSize{1.3f, 0.8f, 3};
    const auto place = lane.Nearest(wanted.point, wanted.Ahead(), kReach);
    // A cosine of 0.8 allows about 37 degrees between the lanes, which rules out oncoming and
    // crossing ones.
    if (!place || Dot(place->Ahead(), wanted.Ahead()) < kSameDirection || place->distance <= 0 ||
        place->distance >= lane.Length())
        return std::nullopt;
    if (onlyUnseen && IsVisible(place->point)) return std::nullopt;
    if (!driver.scan.Overlap(place->point + Vector3::Up(), kFreeHalfSize, place->Ahead(), driver.scan.VehicleLayers()).empty())
        return std::nullopt;
    Spot spot{&lane, *place, speed};
    return SlowForTraffic(spot) ? std::optional(spot) : std::nullopt;
}

bool PoliceRespawn::SlowForTraffic(Spot& spot) const {
    constexpr float kBehind = 10, kSideMargin = 0.3f;  // m
    const OwnCar& own = driver.car;
    const float deceleration = std::max(1.f, tuning.followBrakeDeceleration);
    // Following gap plus braking distance: 30 m/s at 5 m/s² adds 90 m. Traffic farther ahead does
    // not limit the speed.
    const float reach = tuning.followTargetDistance + spot.speed * spot.speed / (2 * deceleration);
    auto project = [&](Vector3 position) -> std::optional<LanePlace> {
        if (Distance(position, spot.place.point) > reach + kProjectionSlack) return std::nullopt;
        return spot.lane->Project(position, spot.place.distance - kBehind, spot.place.distance + reach + 5);
    };
    bool free = true;
    auto heed = [&](const Footprint& other) {
        // Distances run between centres, so both half lengths come off to get the room between
        // bumpers. A vehicle wholly behind or clear to the side is ignored.
        const float ahead = other.distance - spot.place.distance, lengths = own.halfLength + other.halfLength;
        if (std::abs(other.lateral) > own.HalfWidth() + other.halfWidth + kSideMargin || ahead > reach || ahead <= -lengths)
            return;
        const float room = ahead - lengths - tuning.followTargetDistance;
        free &= room > 0;
        // The car may be faster than the one ahead by as much as it can brake off within the room.
        // The lowest limit stays, as several vehicles may apply.
        spot.speed = std::min(spot.speed, std::max(0.f, other.speed) + StoppingLimitKmh(room, 0, deceleration) / kKmhPerMps);
    };
    for (const TrafficSighting& other : driver.traffic.All())
        if (const auto place = other.IsOncoming(spot.place.Ahead()) ? std::nullopt : project(other.position))
            heed(other.At(*place));
    driver.ForEachColleague([&](const OwnCar& other) {
        const Vector3 position = other.body->Position();
        if (const auto place = project(position))
            heed({place->LateralOf(position), place->distance, other.HalfWidth(), other.halfLength,
                  Dot(other.Velocity(), place->forward)});
    });
    return free;
}

void PoliceRespawn::MoveTo(const Spot& spot) {
    constexpr float kDropHeight = 0.5f;  // m
    OwnCar& car = driver.car;
    const Vector3 position = spot.place.point + Vector3::Up() * kDropHeight;
    const Quaternion rotation = Quaternion::LookRotation(spot.place.Ahead());
    // Body and transform both get the pose, and Locate follows so that the car's own record agrees
    // with it. The drop height keeps the wheels from starting inside the road.
    car.body->SetPosition(position);
    car.body->SetRotation(rotation);
    car.body->transform->SetPose(position, rotation);
    car.body->SetVelocity(spot.place.Ahead() * spot.speed);
    car.body->SetAngularVelocity({});
    car.Locate();

    // What was gathered at the old place would mislead the driver here: times, impacts, steering,
    // recovery and the chosen gap. outrunFor is left to the callers.
    wrongWayFor = flippedFor = farBehindFor = 0;
    driver.impacts.Forget();
    driver.guards.Forget();
    driver.steering.value = 0;
    driver.recovery.Clear();
    driver.gap.Clear();
    driver.lanes.SetCurrent(spot.lane);
    driver.lanes.headingErrorDeg = 0;
}

}  // namespace RaceAI
