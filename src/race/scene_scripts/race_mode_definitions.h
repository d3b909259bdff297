// Kinds of run for scenes that are put together by hand, without the race scene's managers. Whoever reads a number asks the
// function of its name, which keeps it within what makes sense.
#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/scene_object.h"

class PoliceBehaviorProfileSO;

// The names are listed again in DESCRIBE_ENUM in the source file, so a new kind has to be added in
// both places.
enum class RaceModeType { FreeRide, Skarvolt, Street, PoliceChase, Ambulance };

// Where a run starts and ends. The two lengths are optional: at 0 or below, the Use functions
// answer false and the placed points are meant instead.
class RaceRouteDefinition : public DataAsset {
public:
    // The turn is kept as Euler angles, and the quaternion is made anew at each call, so the two
    // can't drift apart.
    struct RoutePoint {
        Vector3 position, eulerAngles;
        Quaternion Rotation() const { return Quaternion::Euler(eulerAngles); }
    };

    RoutePoint playerStart, opponentStart, finish;
    float trackLengthMeters = 0;            // above 0: the finish lies so far along the lane
    float opponentStartDistanceMeters = 0;  // above 0: so does his start

    bool UseTrackLength() const { return trackLengthMeters > 0; }
    bool UseOpponentStartDistance() const { return opponentStartDistanceMeters > 0; }
};

// What the kinds of run share. The kind is a plain field and not tied to the class: none of the
// subclasses here sets it, so a police chase definition also begins as FreeRide until its asset
// says otherwise.
class RaceModeDefinition : public DataAsset {
public:
    RaceModeType modeType = RaceModeType::FreeRide;
    Ref<RaceRouteDefinition> route;
    std::string displayName;

    // Falls back to the asset's own name, so a definition without a display name can still be
    // listed.
    std::string DisplayName() const override { return displayName.empty() ? name : displayName; }
};

class FreeRideModeDefinition : public RaceModeDefinition {};

class TimedModeDefinition : public RaceModeDefinition {
public:
    float timeLimitSeconds = 90;
    // Stays above 0, so a share of the limit can be worked out without dividing by zero.
    float TimeLimitSeconds() const { return std::max(timeLimitSeconds, 0.01f); }
};

class StreetRaceModeDefinition : public TimedModeDefinition {};

class TimeTrialRaceModeDefinition : public TimedModeDefinition {
public:
    int targetScore = 10000;
    // At least 1, for the same reason that the score ladder's target is: 0 would be met without a
    // single point.
    int TargetScore() const { return std::max(targetScore, 1); }
};

// One row of things across the road.
struct RoadBlockGroupConfig {
    float distanceOffset = 0, sideOffset = 0;  // m
    // Their number and the spacing decide how wide the row is, and so how far sideOffset may move
    // it.
    List<Ref<SceneObject>> prefabs;
    float spacing = 5;           // m
    float yRotationOffset = 90;  // degrees
};

// Settings for a timed run with police behind, ambushes and road blocks. The raw fields can hold
// anything; the getters below raise them to a lowest usable value, while the switches and lists
// are read as they are.
class PoliceChaseModeDefinition : public TimedModeDefinition {
public:
    float bustedDuration = 10;  // s
    float drainRate = 1;
    float perimeterDistance = 6;  // m, as are all lengths
    int policeCarCount = 3;
    float policeSpawnSpacing = 32, policeSpawnLaneWidth = 3.5f;
    List<Ref<PoliceBehaviorProfileSO>> policeBehaviorProfiles;

    bool ambushSpawnEnabled = true;
    float ambushTriggerLength = 14, ambushTriggerWidth = 30, ambushTriggerHeight = 6;

    bool roadBlockEnabled = true;
    float roadBlockMinDistance = 300, roadBlockMaxDistance = 600;
    float roadHalfWidth = 6;
    // Begins with one group at its default values. That group has no prefabs yet, so its row is
    // empty until some are added.
    List<RoadBlockGroupConfig> roadBlockGroups = List<RoadBlockGroupConfig>(1);
    int roadBlockEvadeScore = 500;
    std::string roadBlockEvadeMessage = "ROADBLOCK EVADED!";
    float roadBlockTriggerOffset = 15;

    // Never 0, so progress towards a bust can be divided by it. The drain rate below may be 0,
    // which means no drain.
    float BustedDuration() const { return std::max(bustedDuration, 0.1f); }
    float DrainRate() const { return std::max(drainRate, 0.f); }
    float PerimeterDistance() const { return std::max(perimeterDistance, 0.f); }
    // At least one car, whatever the asset says.
    int PoliceCarCount() const { return std::max(policeCarCount, 1); }
    float PoliceSpawnSpacing() const { return std::max(policeSpawnSpacing, 0.1f); }
    float PoliceSpawnLaneWidth() const { return std::max(policeSpawnLaneWidth, 0.f); }
    float AmbushTriggerLength() const { return std::max(ambushTriggerLength, 1.f); }
    float AmbushTriggerWidth() const { return std::max(ambushTriggerWidth, 1.f); }
    float AmbushTriggerHeight() const { return std::max(ambushTriggerHeight, 1.f); }
    float RoadBlockMinDistance() const { return std::max(roadBlockMinDistance, 0.f); }
    // Builds on the corrected minimum, so the range is at least 1 m long and never reversed: a
    // minimum of 700 with a maximum of 600 gives 700 to 701.
    float RoadBlockMaxDistance() const { return std::max(roadBlockMaxDistance, RoadBlockMinDistance() + 1); }
    float RoadHalfWidth() const { return std::max(roadHalfWidth, 1.f); }
    int RoadBlockEvadeScore() const { return std::max(roadBlockEvadeScore, 0); }
    float RoadBlockTriggerOffset() const { return std::max(roadBlockTriggerOffset, 1.f); }
    float GetClampedSideOffset(const RoadBlockGroupConfig& group) const;  // so that the whole row stays on the road
};

// Has a time limit of its own and does not derive from TimedModeDefinition, so code that handles
// timed modes by that type won't see it. The limit here is at least 1 s, not 0.01.
class AmbulanceModeDefinition : public RaceModeDefinition {
public:
    float timeLimitSeconds = 120;
    float minRequiredSpeedKmh = 60;
    float lowSpeedBpmPerSecond = 10, calmRateBpmPerSecond = 4;
    float baseHeartRateBpm = 80, maxHeartRateBpm = 220, shockThresholdBpm = 180;
    float crashBpmPerKmh = 1.2f, minCrashBpmIncrease = 15;
    float crashImpactCooldownSeconds = 1.5f;

    float TimeLimitSeconds() const { return std::max(timeLimitSeconds, 1.f); }
    float MinRequiredSpeedKmh() const { return std::max(minRequiredSpeedKmh, 0.f); }
    float LowSpeedBpmPerSecond() const { return std::max(lowSpeedBpmPerSecond, 0.f); }
    float CalmRateBpmPerSecond() const { return std::max(calmRateBpmPerSecond, 0.f); }
    float BaseHeartRateBpm() const { return std::max(baseHeartRateBpm, 1.f); }
    // The three rates are kept in order, base, shock, maximum, each leaning on the corrected one
    // before it. With a base of 80 and a maximum of 60, the maximum becomes 80, and a shock
    // threshold of 180 is then cut to 80. Clamp needs its lower bound not to exceed the upper,
    // which this guarantees.
    float MaxHeartRateBpm() const { return std::max(maxHeartRateBpm, BaseHeartRateBpm()); }
    float ShockThresholdBpm() const { return Clamp(shockThresholdBpm, BaseHeartRateBpm(), MaxHeartRateBpm()); }
    float CrashBpmPerKmh() const { return std::max(crashBpmPerKmh, 0.f); }
    float MinCrashBpmIncrease() const { return std::max(minCrashBpmIncrease, 0.f); }
    float CrashImpactCooldownSeconds() const { return std::max(crashImpactCooldownSeconds, 0.f); }
};

// How a run ended, in words for the player. It is passed along with OnRaceFinishedWithResult.
struct RaceModeResult {
    RaceModeType ModeType = RaceModeType::FreeRide;
    std::string Title, Detail;
    bool Success = false;

    // The detail goes on a line of its own; without one there is no trailing line break.
    std::string Message() const { return Detail.empty() ? Title : Title + "\n" + Detail; }
};
