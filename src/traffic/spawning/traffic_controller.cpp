/*
 * Runs a race's traffic from waking to its end. Waking loads the settings, reads the lanes, picks
 * a density, builds the pool and puts out the first wave; after that each frame ticks the cars
 * and, on a timer, asks the spawner for more. The spawner's choices come back through SpawnCar,
 * which takes a vehicle from the pool and enters it in two places: the list of cars to tick and
 * the vehicle list of its lane. Both may hold inactive entries until the next sweep. A third list
 * names the cars of the initial wave, which a change of density spares.
 */
#include "traffic/spawning/traffic_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/spawning/dravik_proxy.h"
#include "engine/math/random.h"
#include "engine/physics/rigid_body.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "engine/ui/toggle.h"
#include "foundation/events/car_system.h"
#include "foundation/events/race_flow.h"
#include "foundation/graphics/track_default_reflection.h"
#include "foundation/lanes/lane_root_lanes.h"
#include "traffic/car/traffic_car.h"
#include "traffic/lanes/flat_geometry.h"

DESCRIBE(TrafficController) {
    FIELD(trafficEnabled);
    FIELD(hideActiveCarsWhenDisabled);
    FIELD(player).MayBeEmpty();
    FIELD(laneRootOverride).MayBeEmpty();
    FIELD(minimumLaneWaypointCount);
    FIELD(lowDensityToggle).MayBeEmpty();
    FIELD(mediumDensityToggle).MayBeEmpty();
    FIELD(highDensityToggle).MayBeEmpty();
    FIELD(fleet);
    FIELD(spawning);
    FIELD(impacts);
    Operation("ToggleTraffic", &Self::ToggleTraffic);
    Operation("ResetTraffic", &Self::ResetTraffic);
}

namespace {

constexpr float kCleanupInterval = 0.5f;  // s
// The faster the player, the more road he uses up: between these speeds (m/s) the ticks come up to four times as often.
constexpr float kSlowPlayer = 20, kFastPlayer = 80, kFastIntervalShare = 0.25f;

// A car that has ended and one that was switched off count alike, as a pooled vehicle is only made
// inactive.
bool IsGone(const Ref<TrafficCar>& car) { return !car || !car->IsObjectActive(); }

}  // namespace

// The order matters: the density is read from the settings, the player's side needs the lanes, and
// FitToRace must have its say on density and on spawning behind the player before the first wave
// goes out.
void TrafficController::Awake() {
    ResolveSettings();
    currentDensity = trafficSettings->defaultDensity;
    ApplyAdaptiveSpeedSettings();
    lanes.Collect(laneRootOverride ? laneRootOverride : LaneRootLanes::FindRoot(), minimumLaneWaypointCount, this);
    if (player) lanes.ResolvePlayerSide(*player);
    FitToRace();
    pool.BuildPool();
    // Not SetDensity, which would see the density already in force and return without loading its
    // preset.
    ApplyDensity(currentDensity);
    spawner.SpawnInitialTraffic();
}

// Leaves trafficSettings set in each case, which the rest of the class relies on: it is
// dereferenced without a test.
void TrafficController::ResolveSettings() {
    const Ref<CarSystemConstantsHolder_SO> holder = CarSystemConstantsHolder_SO::Instance();
    if (holder && holder->raceConstants) trafficSettings = holder->raceConstants->traffic;
    if (trafficSettings) return;
    LogWarning("[TrafficController] RaceConstants_SO'da Traffic Settings SO yok; kod varsayılanları kullanılıyor.");
    trafficSettings = New<TrafficSettings_SO>();
}

// Later sources win: the settings' default, Medium for a police escape, the race's own override,
// then NextRaceDensityOverride. A police race that overrides with High therefore runs on High.
void TrafficController::FitToRace() {
    const Ref<ActiveRaceVariablesHolder_SO> holder = ActiveRaceVariablesHolder_SO::Instance();
    if (const Ref<Race_SO_Base> race = holder ? holder->PlayedRace : nullptr) {
        if (race->GameMode() == GameMode::EscapeFromPolice) currentDensity = TrafficDensity::Medium;
        currentDensity = race->TrafficDensityOverride().value_or(currentDensity);
        if (!race->aICarHolderList.empty()) spawning.enableBehindPlayerSpawn = false;  // that is where rivals come from
    }
    // The exchange empties the override as it reads it, so that it holds for one controller; this
    // happens even when no race is set.
    currentDensity = std::exchange(NextRaceDensityOverride, {}).value_or(currentDensity);
}

void TrafficController::OnEnable() {
    Listen(true);
    InstanceEnabled(this);
}

void TrafficController::OnDisable() {
    Listen(false);
    InstanceDisabled(this);
}

void TrafficController::OnDestroy() { TrafficCar::ClearLaneCaches(); }

// One list serves both subscribing and unsubscribing, so an event added here is also let go in
// OnDisable.
void TrafficController::Listen(bool on) {
    namespace Race = Quenbrel::InGameSystem::Events::EventManager;
    auto listen = [on](auto& event, auto handler) { on ? event += handler : event -= handler; };
    listen(Quenbrel::CarSystem::EventManager::OnPlayerCarSpawned, Bind<&TrafficController::OnPlayerCarSpawned>(this));
    listen(Race::OnRaceEnd, Bind<&TrafficController::OnRaceEnd>(this));
    listen(Race::OnRaceIntroStarted, Bind<&TrafficController::OnRaceIntroStarted>(this));
    listen(Race::OnPlayerCarResetPlaced, Bind<&TrafficController::OnPlayerCarResetPlaced>(this));
    listen(TrackDefaultReflection::ActiveChanged, Bind<&TrafficController::OnTrackDefaultReflectionChanged>(this));
    if (lowDensityToggle) listen(lowDensityToggle->OnChanged, Bind<&TrafficController::SetDensityLowFromToggle>(this));
    if (mediumDensityToggle) listen(mediumDensityToggle->OnChanged, Bind<&TrafficController::SetDensityMediumFromToggle>(this));
    if (highDensityToggle) listen(highDensityToggle->OnChanged, Bind<&TrafficController::SetDensityHighFromToggle>(this));
}

// Awake may have run before there was a player, so his side of the road is worked out again here.
void TrafficController::OnPlayerCarSpawned(Ref<IDravikProxy> car) {
    player = car->carTransform();
    lanes.ResolvePlayerSide(*player);
}

void TrafficController::OnRaceIntroStarted() {
    if (trafficEnabled) spawner.SpawnIntroTraffic();
}

void TrafficController::OnPlayerCarResetPlaced(Ref<Transform> car, Vector3 position, Quaternion rotation) {
    if (player && car == player) impacts.ClearAround(player, position, rotation, activeTrafficCars);
}

void TrafficController::OnTrackDefaultReflectionChanged(bool on) { pool.SetTrackDefaultReflection(on); }

// The sweep and the adaptive speed go on while traffic is off; the cars' ticks and the spawn timer
// do not.
void TrafficController::Update() {
    cleanupTimer += Time::Delta();
    if (cleanupTimer >= kCleanupInterval) {
        cleanupTimer = 0;
        CleanupNulls();
    }
    UpdateAdaptiveSpeed();
    if (!trafficEnabled) return;
    TickCars(&TrafficCar::TickUpdate, Time::Delta());
    // After the race ends the cars drive on but no new ones are timed in, until
    // SetTrafficEnabled(true) or ResetTraffic clears the flag.
    if (!spawnStoppedAtRaceEnd) RunSpawnTimer();
}

void TrafficController::FixedUpdate() {
    if (!trafficEnabled) return;
    impacts.PredictPlayerImpact(player, Time::PhysicsDelta());
    TickCars(&TrafficCar::TickFixed, Time::PhysicsDelta());
}

void TrafficController::TickCars(void (TrafficCar::*tick)(float), float seconds) {
    // Runs backwards, so that RemoveAt shifts only entries that have had their turn and no car
    // misses a tick.
    for (int i = activeTrafficCars.Count() - 1; i >= 0; --i) {
        if (IsGone(activeTrafficCars[i])) activeTrafficCars.RemoveAt(i);
        else (*activeTrafficCars[i].*tick)(seconds);
    }
}

// The wait shrinks as the player speeds up: with an interval of 4 s it is 4 s at 20 m/s, 2.5 s at
// 50 m/s and 1 s at 80 m/s. It is worked out anew each frame, so a change of speed or preset acts
// on the wait already running.
void TrafficController::RunSpawnTimer() {
    spawnTimer += Time::Delta();
    if (spawnTimer < activePreset.spawnInterval * Remap(GetPlayerSpeed(), kSlowPlayer, kFastPlayer, 1, kFastIntervalShare))
        return;
    // Set to zero rather than reduced by the interval, so a long frame leads to one spawn and not
    // to a burst.
    spawnTimer = 0;
    spawner.TrySpawn();
}

void TrafficController::CleanupNulls() {
    lanes.DropInactive();
    std::erase_if(activeTrafficCars, &IsGone);
}

// Without a body the speed is 0, and SpawnCar then goes by the start and launch speeds.
float TrafficController::GetPlayerSpeed() {
    const RigidBody* body = impacts.ResolvePlayerRb(player);
    return body ? body->Velocity().Length() : 0;
}

// On and off the road

void TrafficController::SpawnCar(int lane, int waypointIndex, float startSpeed, bool isInitialTrafficCar) {
    // The last waypoint is refused because the heading is taken towards the next one: a lane of 10
    // waypoints takes 0 to 8.
    if (!lanes.IsLaneValid(lane) || waypointIndex < 0 || waypointIndex + 1 >= lanes[lane]->waypoints.Count()) return;
    const Ref<TrafficMergedLane>& road = lanes[lane];
    const Ref<SceneObject> vehicle = pool.GetPooledCar(road->IsRightLane());
    if (!vehicle) return;
    const Vector3 point = road->waypoints[waypointIndex];
    // Posed before it is switched on, so that nothing that runs on activation finds it at its
    // former place.
    vehicle->transform->SetPose(point, Quaternion::LookRotation((road->waypoints[waypointIndex + 1] - point).Normalized()));
    vehicle->SetActive(true);
    ++SpawnCount;
    if (const Ref<TrafficCar> car = vehicle->Get<TrafficCar>()) {
        const float factor = isInitialTrafficCar ? 1 : Random::Range(spawning.minSpeedMultiplier, spawning.maxSpeedMultiplier);
        // The highest of the three speeds counts, in m/s: a start speed of 15, a launch speed of 0
        // and a player at 40 give 40.
        car->Init(road, waypointIndex, player, std::max({startSpeed, launchSpeed, GetPlayerSpeed()}), factor, this);
        // A reused vehicle may still be listed from its last run, as the sweep comes only now and
        // then; a second entry would tick it twice a frame.
        if (!activeTrafficCars.Contains(car)) activeTrafficCars.push_back(car);
    }
    // Taken out first in either case: a vehicle reused from the initial wave must lose that mark,
    // or a density change would spare it.
    initialTrafficCars.Remove(vehicle);
    if (isInitialTrafficCar) initialTrafficCars.push_back(vehicle);
    MoveCarToLaneIndex(vehicle, lane);
}

void TrafficController::SetLaunchSpeed(float kmh) { launchSpeed = kmh / 3.6f; }

// With hideActiveCarsWhenDisabled false, switching off leaves the cars in their lists, so they are
// ticked again once traffic is back on.
void TrafficController::SetTrafficEnabled(bool on) {
    trafficEnabled = on;
    spawnTimer = 0;
    if (on) {
        spawnStoppedAtRaceEnd = false;
        spawner.SpawnInitialTraffic();
    } else if (hideActiveCarsWhenDisabled) {
        DisableAllActiveTraffic();
    }
}

void TrafficController::ResetTraffic() {
    spawnTimer = 0;
    spawnStoppedAtRaceEnd = false;
    DisableAllActiveTraffic();
    if (trafficEnabled) spawner.SpawnInitialTraffic();
}

void TrafficController::ResetTrafficForDensity() {
    spawnTimer = 0;
    DisableNonInitialTraffic();
    // Takes the cars just switched off out of the tick list now, without waiting for the timed
    // sweep.
    CleanupNulls();
}

void TrafficController::DisableAllActiveTraffic() {
    // Must come before the call below, which spares whatever this list still holds.
    initialTrafficCars.clear();
    DisableNonInitialTraffic();
    activeTrafficCars.clear();
}

// Goes by the lanes' vehicle lists, so it also reaches vehicles without a TrafficCar, which the
// tick list never holds.
void TrafficController::DisableNonInitialTraffic() {
    for (int lane = 0; lane < LaneCount(); ++lane)
        for (const Ref<SceneObject>& vehicle : lanes.VehiclesIn(lane))
            if (vehicle && !initialTrafficCars.Contains(vehicle)) vehicle->SetActive(false);
    // Kept out of the loop above, since erasing from a list while walking it would break the walk.
    lanes.DropInactive();
}

// Density

void TrafficController::SetDensity(TrafficDensity density) {
    if (density != currentDensity) ApplyDensity(density);
}

// A toggle reports being switched off as well, and that must not apply its density.
void TrafficController::SetDensityLowFromToggle(bool isOn) {
    if (isOn) SetDensityLow();
}

void TrafficController::SetDensityMediumFromToggle(bool isOn) {
    if (isOn) SetDensityMedium();
}

void TrafficController::SetDensityHighFromToggle(bool isOn) {
    if (isOn) SetDensityHigh();
}

// Unlike SetDensity it also acts when the density is already in force, which reloads the preset
// and so undoes changed lane spacings. If the density has no preset, the former preset stays in
// use, though the new density is recorded and the road is cleared all the same.
void TrafficController::ApplyDensity(TrafficDensity density) {
    currentDensity = density;
    if (const Ref<ActiveRaceVariablesHolder_SO> holder = ActiveRaceVariablesHolder_SO::Instance())
        holder->AppliedTrafficDensity = density;
    if (TrafficDensityPreset row; TryGetDensityPreset(density, row)) activePreset = row;
    else LogWarning(Format("[TrafficController] '{0}' icin density preset yok.", density));
    ResetTrafficForDensity();
}

bool TrafficController::TryGetDensityPreset(TrafficDensity density, TrafficDensityPreset& preset) const {
    return trafficSettings->TryGetDensityPreset(density, preset);
}

// Anything under 1 m, zero and negatives included, becomes 1 m.
void TrafficController::SetLaneSpacingMin(TrafficLaneSlot slot, float metres) {
    activePreset.spacingMin.Set(slot, std::max(metres, 1.f));
}
void TrafficController::SetLaneSpacingMax(TrafficLaneSlot slot, float metres) {
    activePreset.spacingMax.Set(slot, std::max(metres, 1.f));
}

// Speeds

void TrafficController::ApplyAdaptiveSpeedSettings() {
    AdaptiveSpeedEnabled = trafficSettings->adaptiveSpeedEnabled;
    AdaptiveSpeedThresholdKmh = trafficSettings->adaptiveSpeedThresholdKmh;
    AdaptiveSpeedBonusKmh = trafficSettings->adaptiveSpeedBonusKmh;
}

// Switches on above the threshold and off only once the speed is more than the hysteresis below
// it, so the bonus does not flicker. With 150 and 10 km/h it starts above 150 and lasts down to
// 140; at 145 the state stays as it was.
void TrafficController::UpdateAdaptiveSpeed() {
    const float above = GetPlayerSpeed() * 3.6f - AdaptiveSpeedThresholdKmh;
    adaptiveSpeedActive = AdaptiveSpeedEnabled && (above > 0 || (adaptiveSpeedActive && above >= -AdaptiveSpeedHysteresisKmh));
}

float TrafficController::GetSlotBaseSpeedKmh(TrafficLaneSlot slot) const {
    const float chosen = slotSpeedOverrideKmh[SlotIndex(slot)];
    return chosen > 0 ? chosen : trafficSettings->GetSpeedKmh(slot);
}

float TrafficController::GetSlotSpeedKmh(TrafficLaneSlot slot) const {
    return GetSlotBaseSpeedKmh(slot) + (adaptiveSpeedActive ? std::max(AdaptiveSpeedBonusKmh, 0.f) : 0);
}

// A slot that SlotIndex maps to another number is refused, so it cannot change a different slot's
// speed. The floor of 1 km/h keeps an override from being read as 0, which stands for none.
void TrafficController::SetSlotSpeedOverrideKmh(TrafficLaneSlot slot, float kmh) {
    if (SlotIndex(slot) == static_cast<int>(slot)) slotSpeedOverrideKmh[SlotIndex(slot)] = std::max(kmh, 1.f);
    else LogWarning(Format("[TrafficController] There is no lane slot {0}.", slot));
}

// A lane without a positive speed of its own borrows the pool's reference speed, turned from m/s
// into km/h.
float TrafficController::GetLaneSpeedKmh(int lane) const {
    if (!lanes.IsLaneValid(lane)) return 0;
    const float own = lanes[lane]->SpeedKmh();
    return own > 0 ? own : GetReferenceTrafficMaxSpeed() * 3.6f;
}

// Pool entries with no car, or whose car has no TrafficCar, are passed over; 0 if that leaves
// none.
float TrafficController::GetReferenceTrafficMaxSpeed() const {
    for (const TrafficPoolItem& item : pool.Items())
        if (const Ref<TrafficCar> car = item.car ? item.car->Get<TrafficCar>() : nullptr) return car->MaxSpeed();
    return 0;
}

// Lanes

std::string TrafficController::GetLaneName(int lane) const { return lanes.IsLaneValid(lane) ? lanes[lane]->name : ""; }

TrafficDirection TrafficController::GetLaneDirection(int lane) const {
    return lanes.IsLaneValid(lane) ? lanes[lane]->direction : TrafficDirection::Forward;
}

// Drops the car onto its own lane, then that point onto each other lane of the same direction, and
// keeps the one with the least sideways distance inside the limits. Measuring from the lane and
// not from the car keeps a car that has drifted sideways from skewing the distances.
bool TrafficController::TryFindLaneOnSide(const Ref<TrafficMergedLane>& currentLane, int side, Ref<TrafficMergedLane>& foundLane,
                                          Vector3 carPos, Vector3 forward, float sideMinDistance, float sideMaxDistance,
                                          float sameDirectionMinDot) const {
    constexpr float kLevelWithin = 3;  // m ahead or behind
    foundLane = nullptr;
    Vector3 here, there, direction;
    if (side == 0 || !currentLane || !HasFlatDirection(forward)) return false;
    if (!currentLane->TryGetClosestPointAndForward(carPos, here, direction)) return false;
    forward = FlatDirection(forward);
    float best = FLT_MAX;
    for (int i = 0; i < LaneCount(); ++i) {
        const Ref<TrafficMergedLane>& lane = lanes[i];
        if (lane == currentLane || lane->direction != currentLane->direction) continue;
        if (!lane->TryGetClosestPointAndForward(here, there, direction) || Dot(direction, forward) < sameDirectionMinDot)
            continue;
        // The side turns the sign so that the wanted side is positive: for side -1, a lane 3.5 m
        // to the left gives 3.5 and one as far to the right gives -3.5.
        const float lateral = Dot(there - here, RightOf(forward)) * static_cast<float>(side);
        // A lane that starts 20 m ahead has its first point as the closest; it does not run beside
        // the car here and is dropped.
        if (std::abs(Dot(there - here, forward)) > kLevelWithin) continue;
        if (lateral < sideMinDistance || lateral > sideMaxDistance || lateral >= best) continue;
        best = lateral;
        foundLane = lane;
    }
    return static_cast<bool>(foundLane);
}

// With no continuation foundLane is null and the result false. The answer is cached by lane and
// limits, so endPoint and approachDirection count only in the first such call.
bool TrafficController::TryFindLaneEndContinuation(const Ref<TrafficMergedLane>& currentLane, Vector3 endPoint,
                                                   Vector3 approachDirection, float maxDistance, float sameDirectionMinDot,
                                                   Ref<TrafficMergedLane>& foundLane, int& foundWaypointIndex) {
    const TrafficLanes::Continuation found =
        lanes.FindContinuation(lanes.IndexOf(currentLane), endPoint, approachDirection, maxDistance, sameDirectionMinDot);
    foundLane = found.lane >= 0 ? lanes[found.lane] : nullptr;
    foundWaypointIndex = found.waypoint;
    return found.lane >= 0;
}

// Changes only the lane's vehicle list; a lane that is not among the track's leaves the vehicle in
// none.
void TrafficController::NotifyLaneChanged(const Ref<TrafficCar>& car, const Ref<TrafficMergedLane>& newLane) {
    if (car && newLane) MoveCarToLaneIndex(car->object, lanes.IndexOf(newLane));
}
