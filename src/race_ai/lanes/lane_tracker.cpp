/*
 * Keeps a car's place on its lane. Advance moves progress on by the car's speed and, once per
 * interval, sets it to the place that FindPlaceBeside found; places ahead, projections and the
 * road's turn are all measured from that progress. The current lane is a pointer into the shared
 * set, so both are forgotten together. Methods that measure along the lane use the pointer without
 * a test, so FindLaneOrWait has to return true first.
 */
#include "race_ai/lanes/lane_tracker.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

void LaneTracker::Forget() {
    current = nullptr;
    set.reset();
}

const std::vector<Lane>& LaneTracker::All() {
    if (!set || set->lanes.empty()) set = LaneSet::For(tuning);
    return set->lanes;
}

std::pair<const Lane*, LanePlace> LaneTracker::NearestLane(Vector3 point, Vector3 direction, float maxDistance) {
    std::pair<const Lane*, LanePlace> best;
    for (const Lane& lane : All()) {
        const auto place = lane.Nearest(point, direction, maxDistance);
        // Nearest compares squares, so a place can still come out at the limit after the root;
        // skipping it keeps the first of equally near lanes.
        if (!place || Distance(place->point, point) >= maxDistance) continue;
        best = {&lane, *place};
        maxDistance = Distance(place->point, point);
    }
    return best;
}

void LaneTracker::LocateStartingLane() { SetCurrent(NearestLane(driver.car.position, driver.car.ahead, kNoLimit).first); }

bool LaneTracker::FindLaneOrWait() {
    constexpr float kRetryInterval = 1;  // s
    if (!current && Time::Now() >= retryTime) {
        LocateStartingLane();
        if (!current) retryTime = Time::Now() + kRetryInterval;
        if (!current && !std::exchange(missingLogged, true))
            LogWarning(
                Format("[RivalAI] Şerit bulunamadı (LaneRoot tag'li obje yok ya da yakında şerit yok); araç sürülmüyor, "
                       "{0:0.#} sn'de bir yeniden denenecek.",
                       kRetryInterval));
    }
    if (current) missingLogged = false;
    return current;
}

void LaneTracker::SetCurrent(const Lane* lane) {
    current = lane;
    reprojectTimer = 0;
    beside = lane ? lane->Nearest(driver.car.position, driver.car.forward) : std::nullopt;
    progress = beside ? beside->distance : 0;
}

void LaneTracker::FindPlaceBeside() {
    const Vector3 position = driver.car.position;
    // Looking only around progress keeps the car from jumping to another stretch of the lane that
    // passes close by. The whole lane is searched only when the window yields nothing near enough.
    beside =
        current->Project(position, progress - tuning.localProjectionBehindWindow, progress + tuning.localProjectionAheadWindow);
    if (!beside || Distance(beside->point, position) > tuning.localProjectionMaxDistance)
        beside = current->Nearest(position, Ahead().forward);
}

void LaneTracker::Advance(float seconds) {
    progress += std::max(0.f, driver.car.SpeedKmh()) / kKmhPerMps * seconds;
    FindPlaceBeside();
    reprojectTimer -= seconds;
    if (reprojectTimer <= 0) {
        reprojectTimer = tuning.stablePathReprojectInterval;
        if (beside) progress = beside->distance;
    }
    progress = std::min(progress, current->Length());
    headingErrorDeg = beside ? FlatAngle(driver.car.forward, beside->forward) : 0;
}

std::optional<LanePlace> LaneTracker::Project(Vector3 point, float behind, float ahead) const {
    auto place = current->Project(point, progress - behind, progress + ahead);
    if (place) place->distance -= progress;
    return place;
}

Vector3 LaneTracker::RoadForward() const { return Quaternion::AngleAxis(headingErrorDeg, Vector3::Up()) * driver.car.forward; }

float LaneTracker::RoadYawRateDeg(float window) const {
    const Vector3 here = Ahead().point;
    // The chords behind and ahead are about window metres long and their middles as far apart, so
    // the angle over window is degrees per metre: 6° over 10 m at 20 m/s gives 12° per second.
    return FlatAngle(here - Ahead(-window).point, Ahead(window).point - here) / window * driver.car.SpeedKmh() / kKmhPerMps;
}

std::optional<float> LaneTracker::LateralOf(const Lane& other, const LanePlace& from, float reach) const {
    if (&other == current) return std::nullopt;
    constexpr float kHeightSlack = 10;  // m
    const Vector3 ahead = from.Ahead();
    // The radius is the diagonal of the three limits, so that no place within all of them is
    // missed: 4, 3 and 10 m give about 11.2 m.
    const auto place = other.Nearest(from.point, ahead, std::hypot(tuning.laneAlignmentTolerance, reach, kHeightSlack));
    if (!place || Dot(place->Ahead(), ahead) < tuning.sameDirectionMinDot) return std::nullopt;
    const float lateral = from.LateralOf(place->point);
    if (std::abs(from.AheadOf(place->point)) > tuning.laneAlignmentTolerance || std::abs(lateral) > reach) return std::nullopt;
    return lateral;
}

}  // namespace RaceAI
