/*
 * Finds the nearest thing that the car would run into on its way from its actual lateral to the
 * wanted one, among traffic, the player, vehicle colliders and static obstacles. The searches
 * share one nearest distance and take only what lies closer, so the last one taken is the blocker.
 * Static things also yield a gap of their own. Results add up in the object, so it serves for one
 * Find, and it reads speeds and statics that the obstacle scan must have gathered before.
 */
#include "race_ai/perception/blocker_scan.h"

#include "race_ai/core/rival_driver.h"
#include "race_ai/perception/collider_facts.h"

namespace RaceAI {

namespace {
constexpr float kBlockerRearWindow = 5, kRearmostBlocker = -2;  // m
}

BlockerScan::BlockerScan(RivalDriver& driver)
    : DriverPart(driver),
      frame(driver.lanes.Ahead()),
      actual(frame.LateralOf(driver.car.position)),
      wanted(driver.gap.lateral),
      lookAhead(driver.traffic.LookAheadDistance()) {}

BlockerAhead BlockerScan::Find() {
    if (!HasFlatDirection(frame.forward)) return {};
    SearchTraffic();
    if (driver.IsRival()) SearchPlayer();
    SearchVehicles();
    SearchStatics();
    return found;
}

std::optional<LanePlace> BlockerScan::PlaceIfNearer(Vector3 position) const {
    const auto place = driver.lanes.Project(position, kBlockerRearWindow, lookAhead + 5);
    return place && place->distance >= kRearmostBlocker && place->distance < nearest ? place : std::nullopt;
}

// Middles 12 m apart with half-lengths of 2.2 and 2.3 m leave 7.5 m. Below zero, the two overlap
// along the lane.
float BlockerScan::GapTo(const Footprint& other) const { return other.distance - driver.car.halfLength - other.halfLength; }

void BlockerScan::Take(const Footprint& other, bool isPlayer) {
    nearest = other.distance;
    found.blocker =
        Blocker{std::max(0.f, GapTo(other)), std::max(0.f, other.speed), other.lateral, other.halfWidth, actual, isPlayer};
}

void BlockerScan::SearchTraffic() {
    const Vector3 ahead = frame.Ahead();
    for (const TrafficSighting& sighting : driver.traffic.Heeded()) {
        if (sighting.distance > std::min(lookAhead + 5, nearest) + kProjectionSlack || Dot(sighting.offset, ahead) < -10)
            continue;
        if (sighting.IsOncoming(ahead)) continue;
        const auto place = PlaceIfNearer(sighting.position);
        if (!place || place->distance > lookAhead) continue;
        Footprint other = sighting.At(*place);
        other.halfWidth += tuning.vehicleHalfWidthMargin;
        other.halfLength += tuning.otherVehicleHalfLengthMargin;
        if (IsInCorridor(other, true) && !(driver.IsPolice() ? WillBeCleared(other) : IsAlongside(other))) Take(other, false);
    }
}

void BlockerScan::SearchPlayer() {
    const auto player = driver.player.OnLane(kBlockerRearWindow, lookAhead + 5);
    if (!player || player->distance >= nearest || player->distance - player->halfLength > tuning.gapScanForwardDistance) return;
    if (IsInCorridor(*player, false) && !IsAlongside(*player)) Take(*player, true);
}

// The box lies over the corridor: the lane that the car takes for its own may be the next one.
void BlockerScan::SearchVehicles() {
    const ObstacleScan& scan = driver.scan;
    const Band corridor =
        Band::Between(actual, wanted).Widened(driver.car.HalfWidth() + tuning.typicalOtherVehicleHalfWidth + 0.5f);
    const float half = tuning.gapScanForwardDistance / 2;
    // The box begins at the car's place on the lane and ends gapScanForwardDistance ahead. Raised
    // by 1 m and reaching 1.5 m up and down, it spans heights from -0.5 to 2.5 m.
    const Vector3 middle = frame.point + frame.Ahead() * half + frame.Right() * corridor.Middle() + Vector3::Up();
    for (const Ref<Collider>& collider :
         scan.Overlap(middle, {corridor.Width() / 2, 1.5f, half}, frame.Ahead(), scan.VehicleLayers())) {
        const auto place = scan.IsOtherVehicle(*collider) ? PlaceIfNearer(collider->GetBounds().center) : std::nullopt;
        if (!place) continue;
        const Footprint other = scan.VehicleAt(*collider, *place);
        const bool isPlayer = driver.player.Owns(*collider);
        // Being alongside excuses every vehicle for a rival, but only the player for other
        // drivers.
        if (!IsInCorridor(other, false) || ((driver.IsRival() || isPlayer) && IsAlongside(other))) continue;
        if (!IsShieldedByPlayer(*collider, other)) Take(other, isPlayer);
    }
}

// A rival counts only on as much of its move as it can make before it gets there.
void BlockerScan::SearchStatics() {
    // The floor of 5 m/s keeps the division below finite when the car stands.
    const float speed = std::max(5.f, Dot(driver.car.Velocity(), frame.Ahead()));
    for (const StaticObstacle& thing : driver.scan.statics) {
        const float ahead = frame.AheadOf(thing.middle);
        if (!thing.collider || ahead < -kBlockerRearWindow || ahead > lookAhead) continue;
        const auto place = driver.lanes.Project(thing.middle, kBlockerRearWindow, lookAhead + 5);
        if (!place || place->distance < kRearmostBlocker) continue;
        const Footprint other = driver.scan.StaticAt(*thing.collider, *place);
        if (driver.IsRival() && IsAlongside(other)) continue;
        const float gap = std::max(0.f, GapTo(other));
        // A gap of 20 m at 10 m/s leaves 2 s; with a lateral cap of 1.5 m/s that is 3 m of a 4 m
        // move, so the corridor ends at 3 m.
        const float reached =
            driver.IsPolice()
                ? wanted
                : MoveTowards(actual, wanted, driver.planner.LateralSpeedCap(std::abs(wanted - actual)) * gap / speed);
        if (!other.Across().Overlaps(Band::Between(actual, reached).Widened(driver.car.HalfWidth()))) continue;
        // Noted even when a nearer blocker has been found already.
        found.staticGap = std::min(found.staticGap, gap);
        if (other.distance < nearest) Take(other, false);
    }
}

bool BlockerScan::IsInCorridor(const Footprint& other, bool isTraffic) const {
    constexpr float kTrackingTolerance = 0.3f, kSlack = 0.05f;
    const float ownHalf = driver.car.HalfWidth();
    const bool squeezes = isTraffic && driver.scan.ownSpeed - other.speed <= kPoliceSqueezeClosing;
    // Police count the full widths here, and at least a typical one for the other car. Only
    // traffic that they close on slowly goes on to the tests below.
    if (driver.IsPolice() && !squeezes)
        return Band::Between(actual, wanted).DistanceTo(other.lateral) <=
               ownHalf + std::max(other.halfWidth, tuning.typicalOtherVehicleHalfWidth);

    // Within 0.3 m of its goal the car counts as being there, so small tracking errors do not
    // widen the corridor: at 0.2 with 0 wanted, it is just the line at 0.
    const float from = std::abs(actual - wanted) <= kTrackingTolerance ? wanted : actual;
    const float touching = ownHalf + other.halfWidth - kSlack;
    if (isTraffic && driver.planner.IsFresh())  // the plan has seen to the traffic on the way
        return std::abs(other.lateral - from) < touching - driver.planner.BodyAllowance(false) - tuning.racePlanBlockerExtraSlack;
    return Band::Between(from, wanted).DistanceTo(other.lateral) < touching - driver.moves.OverlapAllowance();
}

// Police do not brake for a car that their move will have left before they reach it.
bool BlockerScan::WillBeCleared(const Footprint& other) const {
    constexpr float kSpareTime = 0.2f;
    const float lateralSpeed = driver.moves.SweptSpeed(), touching = driver.car.HalfWidth() + other.halfWidth;
    if (lateralSpeed <= 0 || !driver.moves.IsMove(wanted - actual)) return false;
    // The move must end clear of the other car and must not lead towards it. Going from 0 to 3, a
    // car at 1 fails the second test, while one at -0.5 lies on the side being left.
    if (std::abs(other.lateral - wanted) < touching || (other.lateral - actual) * Sign(wanted - actual) > 0) return false;
    const float closing = driver.scan.ownSpeed - other.speed;
    // With 2.2 m needed between the middles and 0.6 m there, 1.6 m at 2 m/s take 0.8 s, or 1 s
    // with the spare time. A gap of 15 m closing at 10 m/s lasts 1.5 s, so the car is cleared in
    // time.
    return closing <= 0.5f || std::max(0.f, touching - std::abs(other.lateral - actual)) / lateralSpeed + kSpareTime <
                                  std::max(0.f, GapTo(other)) / closing;
}

// With the player between it and a colleague, he is what a police car runs into.
bool BlockerScan::IsShieldedByPlayer(const Collider& collider, const Footprint& other) const {
    const PlayerView& player = driver.player;
    const Ref<Torvex_RivalAI> owner = ColliderFacts::Of(collider).driver;
    if (driver.IsRival() || !player || !owner || !owner->IsChasing()) return false;
    const float playerAhead = frame.AheadOf(player.position);
    const float apart = std::abs(frame.LateralOf(player.position) - frame.LateralOf(collider.GetBounds().center));
    // The player must be ahead, nearer than the collider and roughly in line with it; otherwise
    // the colleague stays a blocker.
    return playerAhead > 0 && playerAhead < other.distance && apart < player.halfWidth + tuning.typicalOtherVehicleHalfWidth / 2;
}

}  // namespace RaceAI
