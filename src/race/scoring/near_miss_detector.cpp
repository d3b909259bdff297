/*
 * Watches traffic cars inside a trigger and reports the ones that the player passes closely.
 * OnTriggerStay notes when a car was last ahead or beside, and judges it once it is behind.
 * Cooldowns by car keep one car from paying again too soon, and a touch starts one as well. All of
 * this runs only between the start and the end of a race.
 */
#include "race/scoring/near_miss_detector.h"

#include "career/constants/race_constants.h"
#include "foundation/events/hubs.h"
#include "vehicle_bridge/parts/other_car.h"

DESCRIBE(NearMissDetector) {
    FIELD(trafficLayer);
    FIELD(playerRigidbody).MayBeEmpty();
    FIELD(maxNearMissSideDistance);
    FIELD(minNearMissSideDistance);
    FIELD(maxForwardDistance);
    FIELD(sameCarCooldown);
    FIELD(debugLogs);
}

void NearMissDetector::Awake() {
    if (!playerRigidbody) playerRigidbody = GetInParents<RigidBody>();
    WatchOnly(*Get<Collider>(), trafficLayer);
}

void NearMissDetector::OnEnable() {
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&NearMissDetector::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&NearMissDetector::OnRaceEnd>(this));
    subscriptions.Add(InGameHub::OnPlayerVehicleContact, Bind<&NearMissDetector::OnPlayerVehicleContact>(this));
}

void NearMissDetector::OnDisable() {
    subscriptions.Clear();
    // After being enabled again it stays idle until the next race start.
    OnRaceEnd();
    nearMissCooldowns.clear();
}

void NearMissDetector::OnRaceEnd() {
    isRunning = false;
    seenAhead.Clear();
}

void NearMissDetector::Update() {
    if (!isRunning) return;
    for (auto& [car, secondsLeft] : nearMissCooldowns) secondsLeft -= Time::Delta();
    // Erased in a second pass, since erasing inside the loop above would invalidate its iterator.
    std::erase_if(nearMissCooldowns, [](const auto& cooldown) { return cooldown.second <= 0; });
}

void NearMissDetector::OnPlayerVehicleContact(Ref<Transform> car) {
    if (!isRunning) return;
    // Forgetting the sighting and starting the cooldown keeps a car that was touched from counting
    // as a near miss right after.
    seenAhead.Remove(car);
    nearMissCooldowns[car] = sameCarCooldown;
}

void NearMissDetector::OnTriggerStay(Collider& other) {
    if (!isRunning || !playerRigidbody || !IsBodyOf(other, trafficLayer)) return;
    const Ref<Transform> car = CarOf(other);
    // Sightings aren't noted during the cooldown either, so afterwards the car must be seen ahead
    // anew.
    if (nearMissCooldowns.contains(car)) return;

    const Vector3 nearest = transform->ToLocal(other.ClosestPoint(transform->Position()));
    // Down to 0.5 m behind, a car still counts as not passed. One beyond maxForwardDistance isn't
    // noted.
    if (nearest.z >= kBehind) {
        if (nearest.z <= maxForwardDistance) seenAhead[car] = Time::Now();
        return;
    }
    const double* seen = seenAhead.Find(car);
    // Seen at 12.00 with z -0.3 and at 12.02 with z -0.7 is a pass; a car that turns up behind
    // without a recent sighting isn't.
    const bool sawItPass = seen && Time::Now() - *seen <= kLongestGap;
    // Removed before the tests below, so that each passing is judged once, even if it is too wide
    // or too slow.
    seenAhead.Remove(car);
    if (!sawItPass) return;
    const float side = std::abs(nearest.x), kmh = SpeedKmhOf(*playerRigidbody);
    // By the defaults 1.2 m counts, while 0.3 m and 2.5 m don't.
    if (side < minNearMissSideDistance || side > maxNearMissSideDistance) return;
    if (kmh < RaceConstants_SO::Instance()->inRaceBonus.nearMissMinSpeedKmh) return;

    nearMissCooldowns[car] = sameCarCooldown;
    InGameHub::PlayerNearMiss(car, nearest, kmh);
    if (debugLogs)
        LogInfo(Format("[NearMiss] {0} side={1:F2} forward={2:F2} speed={3:F0}", other.object->name, side, -nearest.z, kmh));
}
