// A traffic car on its lane.
#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "traffic/car/traffic_car.h"
#include "traffic/car/traffic_sensor.h"
#include "traffic/car/turning.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/spawning/traffic_controller.h"

namespace {
constexpr float kCrashedLaneSearchDistance = 80;  // m along the lane that a wreck may have slid
constexpr float kLeastLaneLength = 0.001f;        // m
}  // namespace

bool TrafficCar::HasLane() const { return currentLane && !currentLane->waypoints.empty(); }

// One reading of the sensor serves both the speed and the limit on the way, so the two agree. The
// speed comes first, as progress and movement use it. HandlePathProgress may switch the car off,
// which clears its lane, hence the check before it moves.
void TrafficCar::FollowLane(float seconds) {
    const std::optional<TrafficObstacle> obstacle = frontSensor ? frontSensor->Obstacle() : std::nullopt;
    speed.UpdateSpeed(CruiseSpeed(), obstacle, seconds);
    pitch.Sample(CurrentSpeed(), seconds);
    HandlePathProgress(seconds);
    if (object->IsActive()) MoveAlong(speed.LimitTravel(obstacle, seconds), seconds);
}

void TrafficCar::HandlePathProgress(float seconds) {
    if (!progress.Follows(*currentLane)) progress.Follow(currentLane.Get());
    const float length = progress.Lane()->TotalLength;
    if (length <= kLeastLaneLength) return;
    const Vector3 position = BodyPose().position;
    const float distance = progress.Advance(position, CurrentSpeed(), seconds);
    // On a lane of 100 m with a look-ahead of 12 m, a car at 50 m steers at 62 m and one at 95 m
    // at the end itself. From 99.6 m it looks for another lane, and leaves if there is none.
    if (distance < length - pathEndDespawnDistance) SteerTowards(std::min(distance + lookAheadDistance, length), seconds);
    else if (!TryContinueOntoNextLane(position)) object->SetActive(false);
}

void TrafficCar::SteerTowards(float laneDistance, float seconds) {
    const LaneRuntimeCache& lane = *progress.Lane();
    const LaneRuntimeCache::Sample target = lane.At(laneDistance);
    // The waypoint at the far end of the target's segment: a target in segment 4 gives 5.
    // TryGetLaneSegment relies on this and steps one back for the start.
    waypointIndex = lane.SegmentAt(laneDistance) + 1;

    // Progress may run a little ahead of or behind the car. At a lane's end, where the target stops, it must not turn round.
    Vector3 desired = target.point - BodyPose().position;
    const bool passedTheEnd = laneDistance >= lane.TotalLength && FlatDot(desired, target.direction) < 1;
    if (!HasFlatDirection(desired) || passedTheEnd) desired = target.direction;
    // With no usable direction the car keeps the one it had.
    if (!HasFlatDirection(desired)) return;
    currentMoveDir = TurnTowards(currentMoveDir, FlatDirection(desired), moveDirectionSmooth * seconds);

    if (!HasFlatDirection(currentMoveDir)) return;
    // The sine of the angle between body and direction of travel, so 30 degrees off turns the
    // wheels halfway. The smoothing then closes a share of the difference in each step, 0.2 of it
    // at a rate of 10 and a step of 0.02 s.
    const float sideways = transform->DirectionToLocal(FlatDirection(currentMoveDir)).x;
    CurrentSteerValue = Lerp(CurrentSteerValue, Clamp(sideways, -1, 1), steerDirectionSmooth * seconds);
}

// Travel is already limited by the gap to the leader. The new position starts from where the body
// really is, so a shove is kept and steered out again over the next steps.
void TrafficCar::MoveAlong(float travel, float seconds) {
    const Pose now = BodyPose();
    const Vector3 direction = HasFlatDirection(currentMoveDir) ? FlatDirection(currentMoveDir) : transform->Forward();
    Pose next;
    next.position = ground.GetGroundedDrivePosition(now.position + direction * travel, now.position.y, CurrentSpeed(), seconds);
    const Quaternion aligned = Quaternion::LookRotation(AlongGround(direction, ground.Up(), direction), ground.Up());
    // Half the rate at a standstill and the full one at top speed: with 8 and a top speed of 20
    // m/s that is 4 standing and 6 at 10 m/s. A slow car thus turns more gently.
    const float turnRate = rotationSpeed * Lerp(0.5f, 1, InverseLerp(0, MaxSpeed(), CurrentSpeed()));
    // From its path, not from how a rival has turned it: it would whirl across the next lane.
    next.rotation = Slerp(yield ? yield->path.rotation : now.rotation, aligned, turnRate * seconds).Normalized();

    // A yielding body is dynamic and is steered by its speeds. A kinematic one is moved by the
    // physics in its next step, and without a body the transform is set directly.
    if (yield) {
        yield->path = next;
        SteerBodyTo(next, seconds);
    } else if (body) {
        body->MovePosition(next.position);
        body->MoveRotation(next.rotation);
    } else {
        transform->SetPose(next.position, next.rotation);
    }
    // The old current pose becomes the previous one. Together with the time of the step, this is
    // what UpdateVisualInterpolation works from.
    previousPhysicsPose = std::exchange(currentPhysicsPose, next);
    lastStepTime = Time::Now();
}

// False makes HandlePathProgress switch the car off. Two waypoints are needed for a direction at
// the end, and the lane's own start is tried before the controller is asked for another lane.
bool TrafficCar::TryContinueOntoNextLane(Vector3 carPos) {
    const List<Vector3>& points = currentLane->waypoints;
    if (points.Count() < 2 || !controller) return false;
    const Vector3 end = points.back(), approach = end - points[points.size() - 2];
    if (TryWrapSelfLoopingLane(end, approach)) return true;

    Ref<TrafficMergedLane> next;
    int waypoint = 0;
    if (!controller->TryFindLaneEndContinuation(currentLane, end, approach, laneEndContinuationMaxDistance, sameDirectionMinDot,
                                                next, waypoint))
        return false;
    // The new lane is set before the controller is told. Progress is then seeded from the car's
    // own position, as the car needn't be at the waypoint that was found, and only after that is
    // there a distance to take the waypoint index from.
    currentLane = next;
    controller->NotifyLaneChanged(this, next);
    progress.Follow(next.Get());
    progress.SeedFromPosition(carPos);
    waypointIndex = progress.Lane()->SegmentAt(*progress.Distance()) + 1;
    return true;
}

// The lane is a loop if its start lies near its end and leads on in much the same direction: a
// least dot product of 0.75 allows about 41 degrees. The caller has made sure of two waypoints.
bool TrafficCar::TryWrapSelfLoopingLane(Vector3 endPoint, Vector3 approachDir) {
    const Vector3 start = currentLane->waypoints[0], onwards = currentLane->waypoints[1] - start;
    if (FlatDistance(start, endPoint) > laneEndContinuationMaxDistance) return false;
    if (!HasFlatDirection(approachDir) || !HasFlatDirection(onwards)) return false;
    if (Dot(FlatDirection(approachDir), FlatDirection(onwards)) < sameDirectionMinDot) return false;
    waypointIndex = 0;
    progress.SeedFromWaypoint(0);
    return true;
}

bool TrafficCar::TryGetLaneSegment(Vector3& start, Vector3& segment) const {
    start = segment = Vector3::Zero();
    if (!currentLane || currentLane->waypoints.Count() < 2) return false;
    const List<Vector3>& points = currentLane->waypoints;
    // At least 1, so that there is a point before it: index 0, as after a loop has closed, gives
    // the segment from waypoint 0 to 1.
    const int end = Clamp(waypointIndex, 1, points.Count() - 1);
    start = points[end - 1];
    segment = (points[end] - start).Flat();
    // Shorter than 0.1 m seen from above it has no reliable direction. Start and segment are
    // filled in even so, so callers have to heed the result.
    return FlatLengthSqr(segment) >= 0.01f;
}

// Searches only some way before and after the last known waypoint, so that a lane which comes back
// close to itself isn't matched at a far-off stretch. If there is no lane data or nothing is
// found, the segment that the car steers at has to do.
bool TrafficCar::TryGetNearestLaneSegment(Vector3& start, Vector3& segment) const {
    const LaneRuntimeCache* lane = progress.Lane();
    if (!lane) return TryGetLaneSegment(start, segment);
    const float around = lane->Distances[Clamp(waypointIndex, 0, lane->SegmentCount())];
    const LaneRuntimeCache::Nearest nearest =
        lane->FindNearest(transform->Position(), lane->SegmentAt(around - kCrashedLaneSearchDistance),
                          lane->SegmentAt(around + kCrashedLaneSearchDistance));
    if (nearest.segment < 0) return TryGetLaneSegment(start, segment);
    start = lane->WaypointPositions[nearest.segment];
    segment = lane->SegmentVector(nearest.segment).Flat();
    return true;
}

bool TrafficCar::TryGetLaneOffset(Vector3& offset) const {
    Vector3 start, segment;
    // A wreck may have slid away from the segment it steered at, so the nearest one is looked up
    // for it.
    const bool found = IsCrashed() ? TryGetNearestLaneSegment(start, segment) : TryGetLaneSegment(start, segment);
    // Taking out the part along the segment leaves the offset square to the lane.
    offset = found ? ProjectOnPlane((transform->Position() - start).Flat(), segment.Normalized()) : Vector3::Zero();
    return found;
}

bool TrafficCar::TryGetLaneDirection(Vector3& direction) const {
    Vector3 start, segment;
    const bool found = TryGetLaneSegment(start, segment);
    direction = found ? segment.Normalized() : Vector3::Zero();
    return found;
}

bool TrafficCar::TryGetLateralFromOwnLane(Vector3 worldPos, float& lateral) const {
    lateral = 0;
    const LaneRuntimeCache* lane = progress.Lane();
    if (!lane || !progress.Distance() || lane->TotalLength <= kLeastLaneLength) return false;
    const Vector3 position = transform->Position(), forward = transform->Forward();
    if (!HasFlatDirection(forward)) return false;
    // A point behind the car is measured at the car's own place on the lane, as the way ahead is
    // never less than 0.
    const float here = *progress.Distance(), there = here + std::max(Dot(worldPos - position, FlatDirection(forward)), 0.f);
    if (there > lane->TotalLength) return false;

    auto rightOfLane = [&](Vector3 point, float distance) {
        const LaneRuntimeCache::Sample sample = lane->At(distance);
        // Where the lane gives no direction the car's own forward is used.
        const Vector3 along = HasFlatDirection(sample.direction) ? sample.direction : forward;
        return Dot(point - sample.point, RightOf(FlatDirection(along)));
    };
    // Measured from the line that keeps the car's present offset, not from the middle of the lane:
    // a point 1.5 m to the right, with the car itself 0.4 m to the right, gives 1.1 m.
    lateral = rightOfLane(worldPos, there) - rightOfLane(position, here);
    return true;
}
