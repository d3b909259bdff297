// Drives the player's car over the same metres at the same speed, as often as the run wants, and passes through traffic.
// It can also hold the car at the start, or only watch where a person drives it.
#pragma once

#include "bench/autopilot/driving_laws.h"
#include "bench/autopilot/ghost_through_traffic.h"
#include "bench/autopilot/lane_path.h"
#include "engine/physics/physics.h"

class PlayerVehicleAutoGasAndBrake;
class Torvex_CarController;
class Torvex_Inputs;
class Torvex_RoadPathLaneAssist;
class TrafficCar;

class GraphicsBenchAutoDrive : public Component {
public:
    // Answers the driver that is there already when there is one.
    static Ref<GraphicsBenchAutoDrive> Install(bool drive, float targetKmh, float meters, int passes, const std::string& lane,
                                               float start, bool hold);
    static void Uninstall();
    static inline Ref<GraphicsBenchAutoDrive> Instance;

    float Distance = -1;  // m along the lane; -1: the car has not been found yet
    int Pass = 0;         // from 1; 0 while the car settles at the start
    bool Done = false;
    std::string Status = "init";
    bool Follow = true;  // traffic ahead limits the speed

    void SetOffset(float meters, float from, float to);  // beside the lane, to the right, between these distances
    const Ref<Torvex_CarController>& Car() const { return car; }
    float PathLength() const { return path.Length(); }
    float RouteMeters() const { return meters; }
    float StartDistance() const;  // -1: where the car stood
    std::string Role() const;     // auto, reset or manual
    Vector3 PathPoint(float distance) const { return path.SamplePath(distance); }
    Vector3 DrivePoint(float distance) const { return OffsetPoint(distance); }  // beside it, where the car shall be
    std::string TrafficText() const;

    void Update();
    void OnDestroy() { ReleaseCar(); }

    // Counts what the car runs into.
    class CollisionCounter : public Component {
    public:
        int Traffic = 0, Other = 0;
        void OnCollisionEnter(const Collision& collision);
    };

private:
    // What the car was like before it was driven.
    struct Found {
        bool overrideExternalInputs = false, laneFollowEnabled = false;
    };
    // What it has met since the pass began.
    struct Troubles {
        int unstuck = 0, jams = 0, offPath = 0, ghostPasses = 0, followFrames = 0;
    };

    // To and from the car
    bool Bind();
    void ReadMaxSteer();
    void TakeInputs();
    void HoldInputs();
    void ReleaseCar();

    // Each frame
    void FollowProgress();
    void Settle();
    void EndPass();
    void Teleport(Vector3 position, Quaternion rotation, int nextPass, bool fresh);
    void Drive();
    void Steer(float lookAhead);
    Vector3 OffsetPoint(float distance) const;
    float BendAt(float distance) const;  // degrees within 30 m

    // Traffic and trouble: traffic.cpp
    float FollowTarget(float target);
    void GhostPassIfStopped(const Ref<TrafficCar>& lead);
    bool Recover();
    void Rejoin(float distance, std::string_view reason);

    bool drive = false, hold = false;  // neither: a person drives
    float targetKmh = 0, meters = 0;
    int passes = 1;
    std::string laneName;
    float startD = -1;  // m along the lane; negative: where the car stood
    LateralOffset offset;

    Ref<Torvex_CarController> car;
    Ref<Torvex_Inputs> inputs;
    Ref<PlayerVehicleAutoGasAndBrake> autoGas;
    Ref<Torvex_RoadPathLaneAssist> laneAssist;
    std::optional<Found> found;  // while it is at the wheel
    float maxSteer = 40;         // degrees

    LanePath path;
    int index = -1;  // the piece of the path that was nearest last
    Vector3 startPosition;
    Quaternion startRotation;

    float passTravelled = 0;  // m
    int resumePass = 0;       // that goes on when the car has settled
    bool resumeFresh = false;
    // In game time: with very long frames it goes more slowly, and the car with it.
    double settleUntil = 0;
    double slowSince = -1;

    GhostThroughTraffic ghost;
    Ref<CollisionCounter> hitCounter;
    Troubles troubles;
    std::array<RayHit, 16> hits;
    std::array<Ref<Collider>, 16> overlaps;
    Ref<TrafficCar> ignoredLead;  // stood in the way for too long
    double leadStoppedSince = -1;
    bool blocked = false;
};
