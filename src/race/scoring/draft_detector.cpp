/*
 * Looks in each physics step for another car in a zone ahead of this transform, and turns that
 * into a flag in the player's shared variables. The flag needs an unbroken stretch of
 * draftStartSeconds, in which gaps up to the grace period are forgiven. Low speed, a touch or
 * being disabled ends the stretch at once. SetDrafting passes on changes only.
 */
#include "race/scoring/draft_detector.h"

#include "career/constants/race_constants.h"
#include "engine/physics/physics.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/check_points.h"
#include "vehicle_bridge/parts/other_car.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(DraftDetector) {
    FIELD(trafficLayer);
    FIELD(aiOpponentLayer);
    FIELD(playerRigidbody).MayBeEmpty();
    FIELD(maxSideDistance);
    FIELD(minForwardDistance);
    FIELD(maxForwardDistance);
    FIELD(loseDraftGracePeriod);
    FIELD(debugLogs);
}

void DraftDetector::Awake() {
    if (!playerRigidbody) playerRigidbody = GetInParents<RigidBody>();
    Publish();  // the variables outlive a race that was left in a slipstream
}

void DraftDetector::OnEnable() {
    subscriptions.Add(InGameHub::OnPlayerVehicleContact, Bind<&DraftDetector::OnPlayerVehicleContact>(this));
}

void DraftDetector::OnDisable() {
    subscriptions.Clear();
    // Otherwise the shared flag would stay on with nobody left to clear it.
    Reset();
}

void DraftDetector::FixedUpdate() {
    const InRaceBonusSettings& settings = RaceConstants_SO::Instance()->inRaceBonus;
    const double now = Time::Now();
    if (now < blockedUntil || !playerRigidbody || SpeedKmhOf(*playerRigidbody) < settings.draftMinSpeedKmh) return Reset();

    if (FindDraftTarget()) {
        // Only the first hit of a stretch sets its start; later ones just renew lastQualifiedTime.
        if (!qualifiedSince) qualifiedSince = now;
        lastQualifiedTime = now;
    } else if (now - lastQualifiedTime > loseDraftGracePeriod) {
        // With 0.2 s of grace, a target lost from 10.5 to 10.6 still counts from its start at
        // 10.0, and a flag that is on stays on meanwhile.
        qualifiedSince.reset();
    }
    SetDrafting(qualifiedSince && now - *qualifiedSince >= settings.draftStartSeconds);
}

bool DraftDetector::FindDraftTarget() {
    constexpr float kMargin = 0.5f;  // m that the box is larger than the zone
    // The box is a coarse first pass. With the default distances its centre lies 4.25 m ahead and
    // its half size is 1.8 by 1 by 3.25, so before scaling it covers 1 to 7.5 m ahead. Qualifies
    // then applies the exact limits.
    const Vector3 center = transform->ToWorld({0, 0, (minForwardDistance + maxForwardDistance) / 2});
    const Vector3 halfSize = Vector3{maxSideDistance + kMargin, 1, (maxForwardDistance - minForwardDistance) / 2 + kMargin};
    const int count = Physics::OverlapBox(center, halfSize * transform->Scale(), transform->Rotation(), overlapHits,
                                          trafficLayer | aiOpponentLayer, Triggers::Include);
    // Entries from count on don't belong to this query.
    return std::any_of(overlapHits.begin(), overlapHits.begin() + count,
                       [&](const Ref<Collider>& hit) { return IsOtherCar(*hit) && Qualifies(*hit); });
}

bool DraftDetector::IsOtherCar(const Collider& collider) const {
    // The player's own colliders can lie in the box too. An opponent needs the tag besides its
    // layer, while for traffic the layer is enough.
    if (playerRigidbody == collider.AttachedBody()) return false;
    return IsBodyOf(collider, trafficLayer) || (IsBodyOf(collider, aiOpponentLayer) && collider.object->tag == TrackTags::AICar);
}

// By the car itself and not by its box along the world's axes, which on a diagonal road reaches into the next lane.
bool DraftDetector::Qualifies(const Collider& collider) const {
    // In local space x is sideways and z is forward; height isn't tested. By the defaults a
    // nearest point at x 1.0, z 4 counts, and one at x 1.6 doesn't, though the box reaches it.
    const Vector3 nearest = transform->ToLocal(collider.ClosestPoint(transform->Position()));
    return std::abs(nearest.x) <= maxSideDistance && nearest.z >= minForwardDistance && nearest.z <= maxForwardDistance;
}

void DraftDetector::OnPlayerVehicleContact(Ref<Transform>) {
    // Each touch starts the block anew, and after it the full draftStartSeconds have to be driven
    // again.
    blockedUntil = Time::Now() + RaceConstants_SO::Instance()->inRaceBonus.draftContactBlockSeconds;
    Reset();
}

void DraftDetector::Reset() {
    qualifiedSince.reset();
    SetDrafting(false);
}

void DraftDetector::SetDrafting(bool drafting) {
    if (std::exchange(isDrafting, drafting) == drafting) return;
    Publish();
    if (debugLogs) LogInfo(Format("[DraftDetector] IsDrafting = {0}", drafting));
}

void DraftDetector::Publish() const {
    const Ref<ReferenceManager_RacingSystem> scene = ReferenceManager_RacingSystem::Instance();
    if (scene) scene->playerActiveCarDravikValuesHolder->isDrafting->Value = isDrafting;
}
