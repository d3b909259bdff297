/*
 * Follows one car around the checkpoints and puts it back on the road on request. Init finds the
 * track's checkpoints and starts at the nearest one; from then on the trigger handler compares
 * what the car enters with the colliders expected next and previously. Passing the next one moves
 * all three indexes on, and touching the previous one marks the car as going the wrong way. A
 * reset uses the nearest closed lane in a free ride, and otherwise the pose of the active
 * checkpoint.
 */
#include "race/track/car_check_point_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/track.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"
#include "race/core/reference_manager_racing_system.h"
#include "services/analytics/analytics_manager.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(CarCheckPointController) {}

void CarCheckPointController::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    const Ref<ReferenceManager_RacingSystem> scene = ReferenceManager_RacingSystem::Instance();
    checkPoints = scene ? scene->standardCheckPointColliders : nullptr;
    // Leaves isInited false, which makes the trigger, the search and the reset handler return at
    // once.
    if (!checkPoints || checkPoints->CheckPointColliders.colliderList.empty()) return;  // nothing to follow

    rootTransform = controller->transform;
    variables = controller->GetCarComponent<DravikProxyControllerBase>()->activeCarDravikVariablesHolderSo;
    _gameMode = scene->activeRaceVariablesHolder->PlayedRace->GameMode();
    // Must precede FindFirstCheckPoint, which does nothing without it. SetGoingWrongWay in turn
    // writes through the variables fetched above.
    isInited = true;
    SetGoingWrongWay(false);
    FindFirstCheckPoint();
}

void CarCheckPointController::OnEnableInit() {
    RaceCarComponent::OnEnableInit();
    subscriptions.Add(RaceHub::OnResetPlayerCar, Bind<&CarCheckPointController::OnResetPlayerCarAction>(this));
}

void CarCheckPointController::OnDisableInit() {
    RaceCarComponent::OnDisableInit();
    subscriptions.Clear();
}

int CarCheckPointController::TotalCheckpointCount() const {
    return checkPoints ? checkPoints->CheckPointColliders.totalCheckpointCount : 0;
}

Ref<Transform> CarCheckPointController::ResetTransform() const {
    return checkPoints->CheckPointColliders.GetCheckPointTransformByIndexWithLoop(activeCheckPointIndex);
}

// --- along the track ---

void CarCheckPointController::FindFirstCheckPoint() {
    if (!isInited) return;
    const List<Ref<Transform>>& all = checkPoints->CheckPointColliders.colliderTransformList;
    const auto distance = [here = transform->Position()](const Ref<Transform>& point) {
        return Distance(point->Position(), here);
    };
    // The position in the list is the checkpoint's index; of two equally near points the earlier
    // wins.
    SetActiveCheckPointIndex(static_cast<int>(std::ranges::min_element(all, {}, distance) - all.begin()));
    RaceHub::CheckPointFoundByRaycast(rootTransform, activeCheckPointIndex);
}

// Indexes are stored unwrapped and only the lookups go round. With 10 checkpoints, index 0 gives
// -1 (the collider at 9) behind and 1 ahead; index 9 gives 10 ahead, which is the collider at 0.
void CarCheckPointController::SetActiveCheckPointIndex(int index) {
    const CheckPointColliders& all = checkPoints->CheckPointColliders;
    ActiveCheckPointCollider = all.GetCheckPointColliderByIndexWithLoop(activeCheckPointIndex = index);
    ResetCheckPointCollider = all.GetCheckPointColliderByIndexWithLoop(resetCheckPointIndex = index - 1);
    NextCheckPointCollider = all.GetCheckPointColliderByIndexWithLoop(nextCheckPointIndex = index + 1);
    SendAnalytics(index);
}

void CarCheckPointController::CheckPointEntered(int index, CheckPointType type) {
    if (type != CheckPointType::STANDARD_CHECKPOINT) return;
    SetActiveCheckPointIndex(index);
    RaceHub::CheckPointPassed(rootTransform, index);
}

void CarCheckPointController::OnTriggerEnter(Collider& other) {
    if (!isInited || variables->isRaceOverForThisCar->Value) return;
    if (other.object->tag == TrackTags::CheckPoint) {
        // The next collider is tested first because on a track with two checkpoints it is also the
        // previous one: from index 0, both 1 and -1 lead to the collider at 1, and the car should
        // advance.
        if (NextCheckPointCollider == &other) CheckPointEntered(nextCheckPointIndex, CheckPointType::STANDARD_CHECKPOINT);
        else if (ResetCheckPointCollider == &other) SetGoingWrongWay(true);
    } else if (other.object->tag == TrackTags::Finish) {
        RaceHub::RaceIsOverForCar(rootTransform, ActiveRaceVariablesHolder_SO::Instance()->raceTimeAsSeconds);
    }
}

// Keeps the public field and the car's shared variable equal, so change the state through here.
void CarCheckPointController::SetGoingWrongWay(bool wrong) { variables->isGoingWrongWay->Value = isCarGoingWrongWay = wrong; }

void CarCheckPointController::SendAnalytics(int index) const {
    if (object->tag == TrackTags::AICar) return;
    // Thins out the reports to the start, each third index and the last checkpoint: with 11
    // checkpoints, the first lap reports 0, 3, 6, 9 and 10.
    if (index >= 1 && index % 3 != 0 && index != TotalCheckpointCount() - 1) return;
    if (const auto analytics = AnalyticsManager::Instance())
        analytics->LogCheckpoint(index, ActiveRaceVariablesHolder_SO::Instance()->trackSo->additiveSceneName);
}

// --- back onto the road ---

void CarCheckPointController::OnResetPlayerCarAction(Ref<Transform> car) {
    if (!isInited || car != rootTransform) return;
    Vector3 position;
    Quaternion rotation;
    // Other modes never search the lanes. When no lane is found the pose is still unset, so the
    // checkpoint fills both values.
    if (_gameMode != GameMode::FreeRide || !TryGetNearestLaneResetPose(car->Position(), position, rotation)) {
        position = ResetTransform()->Position();
        rotation = ResetTransform()->Rotation();
    }
    position.y += carResetYOffset;

    RigidBody& body = *car->Get<RigidBody>();
    body.MovePosition(position);
    body.MoveRotation(rotation);
    if (Time::Scale() == 0) car->SetPose(position, rotation);  // no step will show it
    // Otherwise the car would carry its old speed and spin into the new pose.
    body.SetVelocity({});
    body.SetAngularVelocity({});
    // The pose is passed along because the transform may hold the old one until the next physics
    // step.
    RaceHub::PlayerCarResetPlaced(car, position, rotation);
    SetGoingWrongWay(false);
}

bool CarCheckPointController::TryGetNearestLaneResetPose(Vector3 from, Vector3& position, Quaternion& rotation) {
    // The flag is set even if nothing is found, so the scene is searched only once.
    if (!std::exchange(laneRootSearched, true)) {
        LaneRootLanes::Collect(LaneRootLanes::FindRoot(), laneTransforms);
        RemoveNonLoopLanes(laneTransforms);
    }
    std::optional<float> nearest;  // m²
    for (const Ref<Transform>& lane : laneTransforms) {
        const List<Vector3> points = LaneWaypoints::Of(lane).All();
        for (size_t i = 0; i < points.size(); ++i) {
            // The modulo joins the last point to the first, which is why only closed lanes may be
            // in the list.
            const Vector3 start = points[i], end = points[(i + 1) % points.size()];
            const Vector3 along = (end - start).Flat();
            // Points less than about 3 cm apart give no usable direction, and equal ones would
            // divide by zero below.
            if (along.LengthSquared() <= 0.001f) continue;
            // Height plays no part in the projection but is taken from the lane: for start
            // (0,0,0), end (10,2,0) and from (4,5,3) the fraction is 40 / 100 = 0.4, the point
            // (4,0.8,0) and the squared distance 9.
            const Vector3 onLane = Lerp(start, end, Dot(from - start, along) / along.LengthSquared());
            const float away = (onLane - from).Flat().LengthSquared();
            if (nearest && away >= *nearest) continue;
            nearest = away;
            position = onLane;
            // The flat direction keeps the car level and faces it the way the points are ordered.
            rotation = Quaternion::LookRotation(along);
        }
    }
    return nearest.has_value();
}

void CarCheckPointController::RemoveNonLoopLanes(List<Ref<Transform>>& lanes) {
    std::erase_if(lanes, [](const Ref<Transform>& lane) {
        const LaneWaypoints::Points points = LaneWaypoints::Of(lane);
        // The count is tested first, so an empty lane is dropped before its points are read.
        return points.Count() < 3 || Distance(points[0], points[points.Count() - 1]) > laneLoopClosureThreshold;
    });
}

// Walks back over ramp checkpoints: with only 2 and 3 marked, 3 becomes 1. Index 0 is returned
// even if marked, and an index past the list comes back unchanged.
int CarCheckPointController::GetCheckpointIndexForAirtimeResetCar(int index) const {
    const List<bool>& touchesRamp = ActiveRaceVariablesHolder_SO::Instance()->trackSo->isCollideWithRampList;
    if (index < 1) return 0;
    if (index >= touchesRamp.Count()) return index;
    while (index > 0 && touchesRamp[index]) --index;
    return index;
}
