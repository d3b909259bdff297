// Drives the car through the rows of cones beside the road, with other settings in each pass, and measures how smoothly the car,
// the camera and the traffic move there.
#pragma once

#include <fstream>

#include "bench/config.h"
#include "bench/probes/capture_files.h"
#include "bench/probes/cones/cone_arm.h"
#include "bench/probes/cones/cone_figures.h"
#include "bench/probes/cones/cone_rows.h"
#include "engine/physics/rigid_body.h"

class Camera;
class GraphicsBenchAutoDrive;
class ImpactProp;
class TrafficCar;
class TrafficController;
struct PropImpactInfo;

class GraphicsBenchConeProbe : public Component {
public:
    static constexpr int NearContactFrames = 15;   // after a contact
    static constexpr float SameLaneHalfWidth = 2;  // m: traffic ahead or behind hardly moves on the screen

    static void Install(const BenchConfig& config, const Ref<GraphicsBenchAutoDrive>& drive);
    static void LogSummary();  // and leaves

    void OnEnable();
    void OnDisable();
    void Update();
    void FixedUpdate();
    void OnDestroy();

private:
    // What a cone was like when it was last looked at.
    struct PropLook {
        int state = 0;  // of BodyStates
        CollisionDetection detection = CollisionDetection::Discrete;
        std::string ToText() const;
    };
    // Where something is, frame after frame.
    template <class Place>
    struct Trail {
        Place last{}, before{};  // of the car: its place and its velocity
        int length = 0;
    };
    // What has happened since the last frame that was sampled.
    struct Pending {
        int steps = 0, contacts = 0;
        float penalty = 0;  // km/h
    };
    // Figures of the pass that no frame tells.
    struct PassNotes {
        int clampSteps = 0, wakeCalls = 0;
        float posLoss = 0, restoredKmh = 0;  // m, km/h
        int64_t sweepsBefore = 0;
    };

    // Rows and passes
    void FindRows();
    bool TakeNear(const Ref<ImpactProp>& prop, const List<Vector3>& way, List<ConeInLane>& inLane);
    float RouteDistance() const;      // m from where the passes begin
    const ConeRow* InWindow() const;  // null outside, and before the way is known
    void StartPass(int pass);
    void EndPass();
    void SetIgnore(bool on);
    void LogSetup();
    std::string WeightsText() const;
    std::string CarDetection() const;
    bool IsMeasuring() const;

    // Each physics step
    void SnapshotProps(Vector3 around);
    void WakeProps(Vector3 around);
    void CheckTravel(Vector3 position);
    void OnPropHit(const PropImpactInfo& info);

    // Each frame: cone_sampling.cpp
    void Sample();
    void SampleFrame(const ConeRow& row, const Pending& now, float kmh, std::optional<float> gained);
    void SampleCarPose();
    void TrackTraffic();
    bool Visible(const Camera& camera, const Ref<TrafficCar>& car, float& distanceSquared) const;
    bool NearContact() const;
    void OpenTrace();
    void WriteTrace(const Pending& now, float kmh);
    Routine Shots(std::string rowName);

    BenchConfig config;
    List<std::string> arms;
    CaptureFiles files{config.Tag};

    Ref<GraphicsBenchAutoDrive> drive;
    Ref<RigidBody> body;
    Ref<Transform> car;
    Ref<TrafficController> traffic;
    Ref<RaceCameraDynamics> dynamics;

    bool rowsReady = false, setupLogged = false;
    float routeStart = 0;  // m along the lane
    List<ConeRow> rows;
    List<Ref<ImpactProp>> nearProps;
    List<Ref<Collider>> nearColliders, carColliders;
    std::map<Ref<ImpactProp>, PropLook> looks;
    int hitLines = 0;

    int pass = 0;  // that is measured; 0: none
    ConeArm arm;
    bool ignoring = false, shotTaken = false;
    ConeFigures figures;
    PassNotes notes;
    List<std::pair<std::string, ConeFigures>> pooled;  // by arm, in the order of their coming

    std::optional<Vector3> stepPosition;
    Vector3 stepVelocity;

    Pending pending;
    int lastContactFrame = -1000;
    std::optional<float> lastKmh;
    Trail<Vector3> carTrail;
    Ref<TrafficCar> tracked;
    Trail<Vector2> trackedTrail;
    std::ofstream trace;
};
