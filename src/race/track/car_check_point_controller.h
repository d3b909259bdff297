#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "race/track/check_points.h"
#include "vehicle_bridge/parts/car_component.h"

// On a car's trigger: follows it from checkpoint to checkpoint and over the finish, notices when it turns back, and puts it on
// the road again.
class CarCheckPointController : public RaceCarComponent {
public:
    static constexpr float carResetYOffset = 0.73f;        // m above the road
    static constexpr float laneLoopClosureThreshold = 10;  // m between the ends of a lane that counts as closed

    // They go on counting past the last checkpoint, as a free ride does.
    int activeCheckPointIndex = 0;  // the last one passed
    int nextCheckPointIndex = 0, resetCheckPointIndex = 0;
    Ref<Collider> NextCheckPointCollider, ActiveCheckPointCollider, ResetCheckPointCollider;
    bool isCarGoingWrongWay = false;

    int ActiveCheckPointIndex() const { return activeCheckPointIndex; }
    int TotalCheckpointCount() const;
    Ref<Transform> ResetTransform() const;
    void FindFirstCheckPoint();  // the nearest: at the start, and when the car has been put somewhere else
    void SetActiveCheckPointIndex(int index);
    void CheckPointEntered(int index, CheckPointType type);
    int GetCheckpointIndexForAirtimeResetCar(int index) const;  // the nearest at or before it that is clear of ramps

    bool TryGetNearestLaneResetPose(Vector3 from, Vector3& position, Quaternion& rotation);
    static void RemoveNonLoopLanes(List<Ref<Transform>>& lanes);

    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnTriggerEnter(Collider& other);

private:
    void SetGoingWrongWay(bool wrong);
    void OnResetPlayerCarAction(Ref<Transform> car);
    void SendAnalytics(int index) const;

    Ref<CheckPoints> checkPoints;
    Ref<Transform> rootTransform;
    Ref<ActiveCarDravikVariablesHolder_SO> variables;  // needed before the race hands them out
    GameMode _gameMode = GameMode::StandardStreetRace;
    List<Ref<Transform>> laneTransforms;  // the closed ones
    bool laneRootSearched = false;
    bool isInited = false;
    Subscriptions subscriptions{this};
};
