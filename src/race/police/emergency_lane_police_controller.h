#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/scenes/load_policy.h"
#include "foundation/types/races.h"
#include "race/police/emergency_lane_detector.h"
#include "race/police/warm_camera.h"

class AssetLoad;
class EscapeFromPoliceObjective;
class LatePolice;
class PoliceChase;
class RigidBody;
struct EmergencyLanePoliceSettings;

// Who drives on the hard shoulder draws heat, and with enough of it the police. Their cars are made behind the loading screen
// and wait out of sight, so that bringing them in costs no frame.
class EmergencyLanePoliceController : public Component {
public:
    static constexpr float PlacementRetryInterval = 0.1f;  // s
    static constexpr float SpawnDepthBelowPlayer = 300;    // m: where they wait
    static constexpr float MinHeadingSpeed = 2;            // m/s; a slower car heads where it faces
    static constexpr auto& PrewarmBehindLoading = LoadPolicy::LatePolicePrewarm;

    static Ref<EmergencyLanePoliceController> Active();  // empty in races without them

    bool IsInEmergencyLane = false;
    double LastInEmergencyLaneTime = -std::numeric_limits<double>::infinity();  // s of game time
    float Heat = 0;                                                             // s
    float HeatRate = 1;                                                         // for each second in the lane
    bool IsTriggered = false;                                                   // the police have been called, for good

    float SecondsToTrigger() const;     // of heat in all
    float SecondsUntilTrigger() const;  // in the lane, from now
    float HeatNormalized() const;
    float CaptureNormalized() const;  // 1 is a bust
    int SpawnedPoliceCount() const;
    int PlacedPoliceCount() const;
    void TriggerPolice();

    bool InitAwake(GameMode mode);  // whether this race has them
    void OnEnableInit();
    void OnDisableInit();
    void UpdateInit(float deltaTime);

private:
    void OnRaceStarted();
    void TickHeat(float deltaTime);
    Vector3 Heading() const;
    void TickPlacement(float deltaTime);

    void EnsureSpawnPoint(const Ref<Transform>& above);
    Routine PrewarmBehindLoadingScreen();
    void PoseForWarm(const Transform& anchor);
    void EndPrewarm();
    void ReleaseSpawnedPolice();

    const EmergencyLanePoliceSettings* settings = nullptr;  // of the race constants
    Ref<EscapeFromPoliceObjective> policeTemplate;          // tells how each car behaves
    std::optional<EmergencyLaneDetector> detector;
    Ref<PoliceChase> chase;
    List<Ref<LatePolice>> police;
    Ref<AssetLoad> preloadHandle;
    Ref<Transform> spawnPoint;
    Ref<WarmCamera> warmCamera = New<WarmCamera>();

    Ref<Transform> player;  // from the start of the race
    Ref<RigidBody> playerBody;
    float detectionTimer = 0, placementTimer = 0;  // s
    Subscriptions subscriptions{this};
};
