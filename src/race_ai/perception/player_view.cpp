#include "race_ai/perception/player_view.h"

#include "career/active_race/active_race_variables_holder.h"
#include "race_ai/core/rival_driver.h"
#include "race_ai/perception/collider_facts.h"
#include "race_ai/perception/wheel_census.h"
#include "vehicle/core/car_controller.h"

namespace RaceAI {

void PlayerView::SetTarget(const Ref<Transform>& car) {
    target = car;
    if (!car) return;
    body = car->GetInParents<RigidBody>(true);
    controller = car->GetInParents<Torvex_CarController>(true);
    if (!controller) controller = car->GetInChildren<Torvex_CarController>(true);
    ListSolids();
    collidersInBox = -1;
    Measure();
}

void PlayerView::ListSolids() {
    constexpr double kListEach = 1;  // s
    ListSolidsBelow(*target, solids);
    listAgainAt = Time::Now() + kListEach;
}

void PlayerView::Measure() {
    Vector3 reach;
    for (const Ref<Collider>& collider : solids) {
        const std::optional<Bounds>& box = ColliderFacts::Of(*collider).box;
        if (!box || !collider->object->IsActiveSelf()) continue;
        const Bounds local = BoxIn(*target, *collider->transform, *box);
        reach = Max(reach, Max(local.High(), -local.Low()));
    }
    halfLength = reach.z > 0.5f ? reach.z : 2.3f;
    halfWidth = reach.x > 0.3f ? reach.x : 0.95f;
}

void PlayerView::Look() {
    if (const auto& race = ActiveRaceVariablesHolder_SO::Instance(); !target && race) SetTarget(race->PlayerTransform());
    velocity = target && body ? body->Velocity() : Vector3();
    speedKmh = velocity.Length() * kKmhPerMps;
    if (!target) return;
    position = target->Position();
    forward = target->Forward();
    offset = position - driver.car.position;
    lead = Dot(offset, driver.car.ahead);
    aside = Dot(offset, RightOf(driver.car.ahead));
}

float PlayerView::HalfLengths() const { return driver.car.halfLength + halfLength; }
float PlayerView::HalfWidths() const { return driver.car.HalfWidth() + halfWidth; }
bool PlayerView::IsNear() const { return target && offset.Flat().Length() < 2 * driver.car.halfLength + 2; }
bool PlayerView::Owns(const Collider& collider) const { return target && collider.transform->IsChildOf(target.Get()); }

// Measured anew when the number of colliders that count has changed: a car that is being reset has none.
const std::optional<Bounds>& PlayerView::BodyBox() {
    if (target && Time::Now() >= listAgainAt) ListSolids();
    const uint32_t layers = driver.scan.VehicleLayers();
    auto counts = [&](const Ref<Collider>& collider) {
        return collider && body && collider->IsActiveAndEnabled() && collider->AttachedBody() == body.Get() &&
               layers >> collider->object->layer & 1;
    };
    const int count = static_cast<int>(std::ranges::count_if(solids, counts));
    if (std::exchange(collidersInBox, count) == count) return bodyBox;
    bodyBox.reset();
    for (const Ref<Collider>& collider : solids) {
        if (!counts(collider)) continue;
        const std::optional<Bounds>& box = ColliderFacts::Of(*collider).box;
        Include(bodyBox, box ? BoxIn(*body->transform, *collider->transform, *box)
                             : Moved(collider->GetBounds(), body->transform->World().Inverse()));
    }
    return bodyBox;
}

std::optional<Footprint> PlayerView::OnLane(float behind, float ahead) {
    if (!target || offset.Length() > std::max(behind, ahead) + kProjectionSlack || !BodyBox()) return std::nullopt;
    const Transform& owner = *body->transform;
    const Vector3 middle = owner.ToWorld(bodyBox->center);
    const auto place = driver.lanes.Project(middle, behind, ahead);
    if (!place) return std::nullopt;
    return Footprint{place->LateralOf(middle), place->distance,
                     HalfExtent(bodyBox->extents, owner, place->Right()) + tuning.vehicleHalfWidthMargin,
                     HalfExtent(bodyBox->extents, owner, place->Ahead()) + tuning.otherVehicleHalfLengthMargin,
                     Dot(velocity, place->Ahead())};
}

void PlayerView::FeelContact(float seconds) {
    constexpr float kLeastOverlap = 0.5f;  // m, lengthwise
    const RivalCommonSettings& common = driver.common;
    const OwnCar& car = driver.car;
    CountDown(contactReleaseTimer, seconds);
    if (!common.playerContactLimitEnabled) contactReleaseTimer = 0;
    if (contactReleaseTimer <= 0) contact = {};
    if (!common.playerContactLimitEnabled || !IsNear() || !BodyBox()) return;

    const Transform& owner = *body->transform;
    const Vector3 toMiddle = owner.ToWorld(bodyBox->center) - car.position, right = RightOf(car.ahead);
    const float overlap = car.halfLength + HalfExtent(bodyBox->extents, owner, car.ahead) - std::abs(Dot(toMiddle, car.ahead));
    const float sideGap = std::abs(Dot(toMiddle, right)) - car.HalfWidth() - HalfExtent(bodyBox->extents, owner, right);
    if (overlap < kLeastOverlap || sideGap > common.playerContactLateralMargin) return;
    contact = Sides::Of(Dot(toMiddle, right));
    contactReleaseTimer = common.playerContactReleaseTime;
}

bool PlayerView::IsTrackable() const { return FlatLengthSqr(velocity) > 1 && std::abs(FlatAngle(velocity, forward)) < 6; }

bool PlayerView::IsSliding() const {
    constexpr float kSlideSpeed = 10, kYawRateDeg = 120;
    return body && (std::abs(Dot(velocity, target->Right())) > kSlideSpeed ||
                    std::abs(body->AngularVelocity().y) * kToDegrees > kYawRateDeg);
}

bool PlayerView::HasAxleInTheAir() {
    if (!controller) {
        if (!std::exchange(controllerMissed, true))
            LogWarning("[Police] Oyuncu aracında Torvex_CarController yok (" + target->object->name +
                       "); tekerlek kalkma kontrolü çalışmıyor.");
        return false;
    }
    const WheelCensus wheels = WheelCensus::Of(*controller);
    return wheels.front.IsInTheAir() || wheels.rear.IsInTheAir();
}

}  // namespace RaceAI
