/*
 * Gathers what stands or drives around the car as bands across the road, in a frame taken from the
 * lane at the car's progress. Each scan measures the road, then collects traffic, colleagues or
 * the player, other vehicles and static things through Add, which also notes the bands alongside
 * the car. From the full list it derives the occupied bands, without cars that cannot matter yet.
 * The static things and the footprint helpers also serve the blocker scan, so that both judge
 * sizes alike.
 */
#include "race_ai/perception/obstacle_scan.h"

#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "race_ai/core/rival_driver.h"
#include "race_ai/perception/collider_facts.h"
#include "traffic/car/traffic_car.h"

namespace RaceAI {

bool ObstacleScan::Scan() {
    frame = driver.lanes.Ahead();
    if (!HasFlatDirection(frame.forward)) return false;
    const Vector3 velocity = driver.car.Velocity();
    ownLateral = frame.LateralOf(driver.car.position);
    ownLateralSpeed = Dot(velocity, frame.Right());
    ownSpeed = Dot(velocity, frame.Ahead());
    playerLateral = driver.player ? frame.LateralOf(driver.player.position) : 0;
    obstacles.clear();
    alongside.clear();

    // The road comes first, since the searches for the player, vehicles and static things are
    // sized by it. The own speed is set already because RearReach needs it in each Add.
    // FindOccupied needs the complete list and goes last.
    FindRoad();
    AddTraffic();
    if (driver.IsPolice()) AddColleagues();
    else AddPlayer();
    AddVehicles();
    AddStatics();
    FindOccupied();
    return true;
}

void ObstacleScan::Shift(float by) {
    ownLateral += by;
    playerLateral += by;
    for (GapObstacle& obstacle : obstacles) obstacle.band = obstacle.band.Shifted(by);
}

Band ObstacleScan::OwnBand() const { return Band::Around(ownLateral, driver.car.HalfWidth()); }

float ObstacleScan::PassingSpeed(const GapObstacle& other) const {
    // The tuned advantage is a floor: at 20 m/s behind a car doing 19, an advantage of 18 km/h
    // gives 5 m/s instead of 1, so a car held up by its leader still gets a finite passing time.
    return std::max(ownSpeed - other.speed, tuning.passSpeedAdvantageKmh / kKmhPerMps);
}

float ObstacleScan::TimeToReach(const GapObstacle& other) const {
    const float closing = PassingSpeed(other);
    // A standing thing counts as reached kStaticLeaveTime early, so the result can be negative.
    return closing > 0.1f ? std::max(0.f, other.Gap()) / closing - (other.Stands() ? kStaticLeaveTime : 0) : kNoLimit;
}

void ObstacleScan::FindRoad() {
    // The frame lies on the current lane, whose lateral is therefore 0; the loop below gets
    // nothing from LateralOf for that lane.
    laneCentres.assign(1, 0);
    road = {};
    for (const Lane& lane : driver.lanes.All()) {
        const auto lateral = driver.lanes.LateralOf(lane, frame, 3 * tuning.maxNeighbourLaneLateralDistance);
        if (!lateral) continue;
        laneCentres.push_back(*lateral);
        road = road.With(*lateral);
    }
    road = road.Widened(std::max(tuning.roadEdgeMargin, driver.car.HalfWidth() + 0.1f));
    // Comes after the widening, so that the lateral a police car is heading for lies on the road
    // even beyond the outer lanes.
    if (driver.IsPolice()) road = road.With(driver.gap.lateral);
}

// A faster car from behind counts as alongside earlier.
float ObstacleScan::RearReach(const Footprint& other) const {
    const float approachTime = driver.Blend(tuning.blindSpotRearApproachTime, driver.common.braveBlindSpotRearApproachTime);
    // Half-lengths of 2.2 m each, a margin of 1 m and a car 5 m/s faster with an approach time of
    // 0.6 s give 4.4 + 1 + 3 = 8.4 m, unless the cap is lower. A slower car adds nothing.
    return std::min(tuning.blindSpotMaxRearDistance, driver.car.halfLength + other.halfLength +
                                                         tuning.blindSpotLongitudinalMargin +
                                                         std::max(0.f, other.speed - ownSpeed) * approachTime);
}

// AddTraffic fills in motion and braking through the returned reference, before it adds the next
// obstacle.
GapObstacle& ObstacleScan::Add(const Footprint& other, bool isPlayer) {
    GapObstacle& added = obstacles.emplace_back();
    added.band = other.Across();
    added.distance = other.distance;
    added.reach = other.halfLength + driver.car.halfLength;
    added.speed = other.speed;
    added.isPlayer = isPlayer;
    if (other.distance >= -RearReach(other) && other.distance <= AlongsideReach(added)) alongside.push_back(added.band);
    return added;
}

void ObstacleScan::AddTraffic() {
    constexpr float kOffLane = 1, kLeastReturnSpeed = 0.5f, kLeastDeceleration = 1.5f, kLeastSpeedDrop = 2;
    const float lookAhead = driver.traffic.LookAheadDistance();
    for (const TrafficSighting& other : driver.traffic.Heeded()) {
        if (other.distance > lookAhead + 5 + kProjectionSlack || other.IsOncoming(frame.Ahead())) continue;
        const auto place = driver.lanes.Project(other.position, RearWindow(), lookAhead + 5);
        if (!place) continue;
        Footprint body = other.At(*place);
        if (body.distance > lookAhead || IsLeftBehind(body)) continue;
        body.halfWidth += tuning.vehicleHalfWidthMargin;

        Vector3 fromLane;
        float off = other.car->TryGetLaneOffset(fromLane) ? Dot(fromLane, place->Right()) : 0;
        if (std::abs(off) <= kOffLane) off = 0;
        // A car away from its lane takes up the room at both places and between them. At lateral
        // 4, 2 m off its lane and 1 m in half-width, it gets the middle 3 and the half-width 2: a
        // band from 1 to 5.
        GapObstacle& added =
            Add({body.lateral - off / 2, body.distance, body.halfWidth + std::abs(off) / 2, body.halfLength, body.speed});

        const float lateralSpeed = Dot(other.Velocity(), place->Right());
        // Moving against the offset means returning: 2 m to the right with a lateral speed of -0.8
        // m/s gives 0.8, above the 0.5 needed.
        if (off != 0 && -lateralSpeed * Sign(off) > kLeastReturnSpeed)
            added.motion = {LateralMotion::Kind::Settles, body.lateral, body.halfWidth, lateralSpeed, off};
        if (other.car->BrakeDeceleration() > kLeastDeceleration && body.speed - other.car->BrakeTargetSpeed() > kLeastSpeedDrop) {
            added.deceleration = other.car->BrakeDeceleration();
            added.floorSpeed = std::max(0.f, other.car->BrakeTargetSpeed());
        }
    }
}

void ObstacleScan::AddColleagues() {
    driver.ForEachColleague([&](const OwnCar& other) {
        const Vector3 position = other.body->Position();
        const float distance = frame.AheadOf(position);
        if (distance > driver.traffic.LookAheadDistance() || distance < -(driver.car.halfLength + other.halfLength + 1)) return;
        Add({frame.LateralOf(position), distance, other.HalfWidth() + tuning.vehicleHalfWidthMargin, other.halfLength,
             Dot(other.Velocity(), frame.Ahead())});
    });
}

void ObstacleScan::AddPlayer() {
    const auto player = driver.player.OnLane(RearWindow(), tuning.gapScanForwardDistance + 5);
    if (!player || player->distance - player->halfLength > tuning.gapScanForwardDistance || IsLeftBehind(*player)) return;
    // Beyond the road and one more margin, the player is no obstacle.
    if (player->Across().Overlaps(road.Widened(tuning.roadEdgeMargin))) Add(*player, true);
}

uint32_t ObstacleScan::VehicleLayers() const {
    static const uint32_t cars = LayerMask({"Torvex_Vehicle"}), traffic = LayerMask({"Traffic"});
    // Traffic cars come from the sightings in AddTraffic; without their layer they do not use up
    // room in the hit buffer.
    return (cars | tuning.vehicleDetectionLayers) & ~traffic;
}

std::span<const Ref<Collider>> ObstacleScan::Overlap(Vector3 middle, Vector3 halfSize, Vector3 forward, uint32_t layers) const {
    // One buffer with room for 256 hits serves all calls, so the returned span holds only until
    // the next Overlap. A loop over it must not start another one.
    [[clang::no_destroy]] static std::array<Ref<Collider>, 256> hits;
    return {hits.data(),
            static_cast<size_t>(Physics::OverlapBox(middle, halfSize, Quaternion::LookRotation(forward), hits, layers))};
}

// Rivals know the player by his whole body. Police that follow or block him do not go round him.
bool ObstacleScan::IsOtherVehicle(const Collider& collider) const {
    if (driver.car.Owns(collider) || ColliderFacts::Of(collider).traffic) return false;
    if (!driver.player.Owns(collider)) return true;
    return driver.IsPolice() && !driver.Profile().IsRearRole() && !driver.tactics.blocking;
}

// Police make do with the box along the world's axes.
float ObstacleScan::ExtentOf(const Collider& collider, Vector3 axis) const {
    return driver.IsPolice() ? HalfExtent(collider.GetBounds(), axis) : HalfExtent(collider, axis);
}

Footprint ObstacleScan::VehicleAt(const Collider& collider, const LanePlace& place) const {
    const Ref<Torvex_RivalAI> other = ColliderFacts::Of(collider).driver;
    const RigidBody* body = collider.AttachedBody();
    // A car with a driver is taken at its known size, since a single collider may be only a part
    // of it.
    return {place.LateralOf(collider.GetBounds().center), place.distance,
            (other ? other->Driver().car.HalfWidth() : ExtentOf(collider, place.Right())) + tuning.vehicleHalfWidthMargin,
            (other ? other->Driver().car.halfLength : ExtentOf(collider, place.Ahead())) + tuning.otherVehicleHalfLengthMargin,
            body ? Dot(body->Velocity(), place.Ahead()) : 0};
}

Footprint ObstacleScan::StaticAt(const Collider& collider, const LanePlace& place) const {
    return {place.LateralOf(collider.GetBounds().center), place.distance,
            ExtentOf(collider, place.Right()) + tuning.staticObstacleMargin, ExtentOf(collider, place.Ahead()), 0};
}

void ObstacleScan::AddVehicles() {
    const float ahead = tuning.gapScanForwardDistance, behind = tuning.blindSpotMaxRearDistance;
    // With 60 m ahead and 20 m behind, the middle lies 20 m ahead and the half-length is 40, which
    // covers -20 to 60 m.
    const Vector3 middle = frame.point + frame.Ahead() * (ahead - behind) / 2 + Vector3::Up();
    const Vector3 halfSize{tuning.roadEdgeMargin + road.Width() / 2, 1.5f, (ahead + behind) / 2};
    for (const Ref<Collider>& collider : Overlap(middle, halfSize, frame.Ahead(), VehicleLayers())) {
        const Ref<Torvex_RivalAI> other = ColliderFacts::Of(*collider).driver;
        if (!IsOtherVehicle(*collider) || (driver.IsPolice() && other && other->IsChasing())) continue;
        const Footprint vehicle = VehicleAt(*collider, {frame.point, frame.forward, frame.AheadOf(collider->GetBounds().center)});
        if (!IsLeftBehind(vehicle)) Add(vehicle, driver.player.Owns(*collider));
    }
}

bool ObstacleScan::IsStaticObstacle(const Collider& collider) const {
    const ColliderFacts& facts = ColliderFacts::Of(collider);
    const Vector3 size = collider.GetBounds().Size();
    return !facts.traffic && !facts.driver && std::max(size.x, size.z) <= tuning.staticObstacleMaxSize &&
           size.y >= tuning.staticObstacleMinHeight;
}

// One box along the chord of the road ahead, widened by how far the road bulges from it.
void ObstacleScan::AddStatics() {
    // Cleared before the early return, because the blocker scan reads this list and would
    // otherwise meet old entries.
    statics.clear();
    if (tuning.staticObstacleLayers == 0) return;
    const float least = tuning.gapScanForwardDistance, behind = tuning.blindSpotMaxRearDistance;
    // The inner maximum keeps the upper bound from falling below the lower one when the tuned
    // look-ahead is the shorter.
    const float reach =
        Clamp(ownSpeed * tuning.staticObstacleLookAheadTime, least, std::max(least, tuning.staticObstacleMaxLookAhead));
    const Vector3 rear = frame.point - frame.Ahead() * behind, far = driver.lanes.Ahead(reach).point, halfway = (rear + far) / 2;
    // Ends less than 1 m apart give no dependable direction, so the frame's own stands in.
    const Vector3 chord = Distance(rear, far) < 1 ? frame.Ahead() : far - rear, right = RightOf(FlatDirection(chord));
    // How far the road's midpoint lies to the right of the chord's. Half of it shifts the box and
    // half widens it: a bulge of 4 m moves the middle by 2 and adds 2 on each side, which covers
    // both chord and bend.
    const float bulge = Dot(driver.lanes.Ahead((reach - behind) / 2).point - halfway, right);
    const Vector3 middle = halfway + right * (road.Middle() + bulge / 2) + Vector3::Up();
    const Vector3 halfSize{road.Width() / 2 + 0.5f + std::abs(bulge) / 2, 1.5f, chord.Length() / 2};

    for (const Ref<Collider>& collider : Overlap(middle, halfSize, chord.Normalized(), tuning.staticObstacleLayers)) {
        if (!IsStaticObstacle(*collider)) continue;
        const Vector3 position = collider->GetBounds().center;
        const auto place = driver.lanes.Project(position, RearWindow(), reach + 5);
        if (!place) continue;
        // Listed for the blocker scan even when it is too far behind to be added below.
        statics.push_back({collider, position});
        const Footprint thing = StaticAt(*collider, *place);
        if (thing.distance >= -(thing.halfLength + driver.car.halfLength + tuning.blindSpotLongitudinalMargin)) Add(thing);
    }
}

// Cars in other lanes that are still well ahead when the leader has been passed cannot matter yet.
void ObstacleScan::FindOccupied() {
    const Band own = OwnBand();
    const GapObstacle* leader = nullptr;
    for (const GapObstacle& other : obstacles)
        if (other.IsAhead() && other.band.Overlaps(own) && (!leader || other.distance < leader->distance)) leader = &other;
    auto mattersLater = [&](const GapObstacle& other) {
        // The test on the advantage also keeps the closing speed above zero for the division
        // below.
        if (!leader || tuning.passSpeedAdvantageKmh <= 0 || other.distance <= leader->distance || other.band.Overlaps(own))
            return false;
        const float closing = PassingSpeed(*leader);
        // A leader 20 m ahead with a reach of 5 and a margin of 5 takes 30 m, or 6 s at 5 m/s of
        // closing. If the leader does 15 m/s, another car doing 10 comes 60 m nearer meanwhile;
        // from a gap of 80 m, 20 remain, more than the margin, so it is left out.
        const float passTime = (leader->distance + leader->reach + tuning.passClearanceMargin) / closing;
        return other.Gap() - passTime * (leader->speed + closing - other.speed) > tuning.passClearanceMargin;
    };
    occupied.clear();
    for (const GapObstacle& other : obstacles)
        if (!mattersLater(other)) occupied.push_back(other.band);
    // Ordered by lower edge; neighbouring bands may still overlap, as nothing merges them here.
    std::ranges::sort(occupied, {}, &Band::min);
}

}  // namespace RaceAI
