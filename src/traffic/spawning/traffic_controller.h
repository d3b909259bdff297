#pragma once

#include "career/constants/traffic_settings.h"
#include "engine/events/event.h"
#include "engine/objects/scene_object.h"
#include "traffic/spawning/impact_forecast.h"
#include "traffic/spawning/traffic_lanes.h"
#include "traffic/spawning/traffic_pool.h"
#include "traffic/spawning/traffic_spawner.h"

class IDravikProxy;
class Toggle;
class TrafficCar;

// The one owner of a race's traffic: it reads the track's lanes when it wakes, keeps them filled around the player, and
// drives every car. Others find it with Scenes::FindFirst, or hear of it by InstanceEnabled.
class TrafficController : public Component {
public:
    static constexpr float AdaptiveSpeedHysteresisKmh = 10;

    static inline std::optional<TrafficDensity> NextRaceDensityOverride;  // for the next controller that wakes, once
    static inline int SpawnCount = 0;                                     // cars put on a road since the program began
    [[clang::no_destroy]] static inline constinit Event<Ref<TrafficController>> InstanceEnabled, InstanceDisabled;

    bool trafficEnabled = true;
    bool hideActiveCarsWhenDisabled = true;  // false: switched off, the cars stand where they are
    Ref<Transform> player;                   // the player's car, once it has been spawned
    Ref<Transform> laneRootOverride;         // none: the object with the tag
    int minimumLaneWaypointCount = 2;
    Ref<Toggle> lowDensityToggle, mediumDensityToggle, highDensityToggle;
    TrafficFleet fleet;
    SpawnRules spawning;
    ImpactForecast impacts;

    // Entries may have ended or gone inactive since the last tick.
    const List<Ref<TrafficCar>>& ActiveTrafficCars() const { return activeTrafficCars; }
    const TrafficLanes& Lanes() const { return lanes; }
    const TrafficSettings_SO& Settings() const { return *trafficSettings; }
    const TrafficPool& Pool() const { return pool; }
    int GetEffectiveMaxCarsPerLane(int lane) const { return spawner.GetEffectiveMaxCarsPerLane(lane); }
    float GetPlayerSpeed();  // m/s

    // Lanes
    int LaneCount() const { return lanes.Count(); }
    TrafficDirection PlayerSideDirection() const { return lanes.PlayerSide(); }
    std::string GetLaneName(int lane) const;
    TrafficDirection GetLaneDirection(int lane) const;
    // The nearest lane of the same direction to the car's right (side 1) or left (-1).
    bool TryFindLaneOnSide(const Ref<TrafficMergedLane>& currentLane, int side, Ref<TrafficMergedLane>& foundLane, Vector3 carPos,
                           Vector3 forward, float sideMinDistance, float sideMaxDistance, float sameDirectionMinDot) const;
    bool TryFindLaneEndContinuation(const Ref<TrafficMergedLane>& currentLane, Vector3 endPoint, Vector3 approachDirection,
                                    float maxDistance, float sameDirectionMinDot, Ref<TrafficMergedLane>& foundLane,
                                    int& foundWaypointIndex);
    void NotifyLaneChanged(const Ref<TrafficCar>& car, const Ref<TrafficMergedLane>& newLane);
    void MoveCarToLaneIndex(const Ref<SceneObject>& vehicle, int lane) { lanes.MoveCarToLaneIndex(vehicle, lane); }

    // Speeds
    bool AdaptiveSpeedEnabled = false;
    float AdaptiveSpeedThresholdKmh = 150;
    float AdaptiveSpeedBonusKmh = 50;
    bool AdaptiveSpeedActive() const { return adaptiveSpeedActive; }
    void ApplyAdaptiveSpeedSettings();  // takes those three from the settings again
    float GetSlotBaseSpeedKmh(TrafficLaneSlot slot) const;
    float GetSlotSpeedKmh(TrafficLaneSlot slot) const;  // with the adaptive bonus
    void SetSlotSpeedOverrideKmh(TrafficLaneSlot slot, float kmh);
    float GetLaneSpeedKmh(int lane) const;
    float GetReferenceTrafficMaxSpeed() const;  // m/s, of the pool's first car

    // Density. Applying one takes all cars off the road but those of the initial wave.
    TrafficDensity Density() const { return currentDensity; }
    void SetDensity(TrafficDensity density);  // nothing when it is in force
    void SetDensityLow() { ApplyDensity(TrafficDensity::Low); }
    void SetDensityMedium() { ApplyDensity(TrafficDensity::Medium); }
    void SetDensityHigh() { ApplyDensity(TrafficDensity::High); }
    void SetDensityLowFromToggle(bool isOn);
    void SetDensityMediumFromToggle(bool isOn);
    void SetDensityHighFromToggle(bool isOn);
    bool TryGetDensityPreset(TrafficDensity density, TrafficDensityPreset& preset) const;
    const TrafficDensityPreset& ActivePreset() const { return activePreset; }
    float GetLaneSpacingMin(TrafficLaneSlot slot) const { return activePreset.MinSpacing(slot); }
    float GetLaneSpacingMax(TrafficLaneSlot slot) const { return activePreset.MaxSpacing(slot); }
    void SetLaneSpacingMin(TrafficLaneSlot slot, float metres);  // until the density changes
    void SetLaneSpacingMax(TrafficLaneSlot slot, float metres);

    // On and off the road
    void SpawnCar(int lane, int waypointIndex, float startSpeed, bool isInitialTrafficCar);  // nothing when no vehicle is free
    void SetLaunchSpeed(float kmh);  // the least that cars start with from now on
    void ToggleTraffic(bool isOn) { SetTrafficEnabled(isOn); }
    void SetTrafficEnabled(bool on);
    void ResetTraffic();
    void ResetTrafficForDensity();
    void DisableAllActiveTraffic();
    void DisableNonInitialTraffic();

    void Awake();
    void OnEnable();
    void OnDisable();
    void OnDestroy();
    void Update();
    void FixedUpdate();

private:
    void ResolveSettings();
    void FitToRace();
    void ApplyDensity(TrafficDensity density);
    void CleanupNulls();
    void UpdateAdaptiveSpeed();
    void TickCars(void (TrafficCar::*tick)(float), float seconds);
    void RunSpawnTimer();
    void Listen(bool on);

    void OnPlayerCarSpawned(Ref<IDravikProxy> car);
    void OnRaceIntroStarted();
    void OnRaceEnd() { spawnStoppedAtRaceEnd = true; }
    void OnPlayerCarResetPlaced(Ref<Transform> car, Vector3 position, Quaternion rotation);
    void OnTrackDefaultReflectionChanged(bool on);

    Ref<TrafficSettings_SO> trafficSettings;
    TrafficLanes lanes;
    TrafficPool pool{*this, fleet};
    TrafficSpawner spawner{*this, spawning};
    List<Ref<TrafficCar>> activeTrafficCars;
    List<Ref<SceneObject>> initialTrafficCars;
    TrafficDensity currentDensity = TrafficDensity::Low;
    TrafficDensityPreset activePreset = {TrafficDensity::Low, 25, 55, 1, 1, 60, 180};
    std::array<float, kLaneSlotCount> slotSpeedOverrideKmh{};  // 0: none
    float launchSpeed = 0;                                     // m/s
    float spawnTimer = 0, cleanupTimer = 0;                    // s
    bool adaptiveSpeedActive = false;
    bool spawnStoppedAtRaceEnd = false;
};
