/*
 * Chooses a speed from the cruising speed and the obstacle ahead, and moves the current speed
 * there with brakes and throttle that build up gradually. UpdateSpeed smooths the wish and hands
 * it to either Brake or Accelerate. LimitTravel should follow in the same step, since it cuts the
 * resulting speed down to what the gap allows. It shortens the way travelled but leaves the
 * current speed as it is.
 */
#include "traffic/car/speed_model.h"

#include "engine/math/numbers.h"
#include "engine/members/describe.h"

DESCRIBE(TrafficSpeedModel) {
    FIELD(maxSpeed);
    FIELD(acceleration);
    FIELD(brakePower);
    FIELD(followStartDistance);
    FIELD(followComfortDistance);
    FIELD(followTargetDistance);
    FIELD(followEmergencyDistance);
    FIELD(followSpeedBuffer);
    FIELD(followTargetSpeedSmooth);
    FIELD(followBrakePower);
    FIELD(emergencyBrakePower);
    FIELD(brakeSafetyMargin);
    FIELD(brakeJerk);
    FIELD(emergencyBrakeJerk);
    FIELD(brakeReleaseRate);
    FIELD(accelerationJerk);
    FIELD(accelerationReleaseRate);
    FIELD(absoluteMinimumGap);
    FIELD(gapLimitBrakeSmooth);
    FIELD(gapRecoverTime);
    FIELD(gapContactMargin);
    FIELD(stuckSpeedThreshold);
    FIELD(stuckTimeToUnstick);
    FIELD(unstickCreepSpeed);
    FIELD(unstickAcceleration);
    FIELD(unstickMaxIntrusion);
}

namespace {

constexpr float kBrakeLightHoldTime = 0.3f;                  // s
constexpr float kBrakeLightSpeedMargin = 0.5f;               // m/s by which the gap may hold it back unseen
constexpr float kBrakeLightMinDeceleration = 1.5f;           // m/s²
constexpr float kPullAwaySpeed = 6, kPullAwayShare = 0.55f;  // below this speed only so much of the acceleration

}  // namespace

void TrafficSpeedModel::Start(float startSpeed, float cruise) {
    // A moving car starts a little slower than asked, but near its cruising speed: with a cruise
    // of 15, a start of 10 becomes 12.75 and one of 20 becomes 15. Zero starts it at rest.
    currentSpeed = startSpeed > 0 ? Clamp(0.8f * startSpeed, 0.85f * cruise, cruise) : 0;
    lastTargetSpeed = smoothedTargetSpeed = lastGapLimitedSpeed = currentSpeed;
    appliedBrakePower = appliedAcceleration = 0;
    stuckTimer = brakeLightTimer = 0;
}

void TrafficSpeedModel::UpdateSpeed(float cruise, const std::optional<TrafficObstacle>& obstacle, float seconds) {
    const float freeAcceleration = acceleration * (currentSpeed < kPullAwaySpeed ? kPullAwayShare : 1);
    Wish wish = obstacle ? Follow(cruise, *obstacle) : Wish{cruise, freeAcceleration, brakePower};
    wish.speed = Clamp(wish.speed, 0, cruise);

    // Time above the threshold is taken off at the rate at which it was added: 3 s stuck and 1 s
    // moving leave 2 s.
    stuckTimer = std::max(stuckTimer + (currentSpeed < stuckSpeedThreshold ? seconds : -seconds), 0.f);
    if (IsUnsticking()) {
        // Comes after the clamp and the following, so that creeping wins over a wish to stand
        // still.
        wish.speed = std::max(wish.speed, unstickCreepSpeed);
        wish.acceleration = std::max(wish.acceleration, unstickAcceleration);
    }

    lastTargetSpeed = wish.speed;
    smoothedTargetSpeed = Lerp(smoothedTargetSpeed, wish.speed, followTargetSpeedSmooth * seconds);
    if (currentSpeed > smoothedTargetSpeed) Brake(wish, seconds);
    else Accelerate(wish, seconds);
}

TrafficSpeedModel::Wish TrafficSpeedModel::Follow(float cruise, const TrafficObstacle& leader) const {
    const float distance = std::max(leader.distance, 0.f);
    const float leaderSpeed = Clamp(leader.speed, 0, cruise);
    const float closing = std::max(currentSpeed - leaderSpeed, 0.f);
    // The more cautious of two gaps. The floor of 0.5 m keeps the division below from blowing up.
    const float room = std::max(std::min(distance, leader.estimatedGap) - absoluteMinimumGap, 0.5f);
    // The braking that takes off the closing speed within the room left: 10 m/s over 20 m needs
    // 2.5 m/s², before the margin.
    const float neededBrake = brakeSafetyMargin * closing * closing / (2 * room);

    Wish wish;
    wish.speed = Remap(distance, followComfortDistance, followStartDistance, leaderSpeed, cruise);
    wish.acceleration = acceleration;
    wish.brake = Clamp(neededBrake, followBrakePower, emergencyBrakePower);
    wish.emergency = InverseLerp(followBrakePower, emergencyBrakePower, neededBrake);

    // Being slower than the leader opens the gap again. For a leader at 10 m/s and a buffer of 1,
    // the wish is at most 10 at the target distance, 9 at the emergency distance and 6 at the
    // minimum gap. The stages meet at their borders, so the speed does not jump.
    const float fallingBack = std::max(leaderSpeed - followSpeedBuffer, 0.f);
    if (distance <= followTargetDistance) {
        const float open = InverseLerp(followEmergencyDistance, followTargetDistance, distance);
        wish.speed = std::min(wish.speed, Lerp(fallingBack, leaderSpeed, open));
        wish.acceleration *= 0.5f - 0.5f * open;
    }
    if (distance <= followEmergencyDistance) {
        const float fallingBackFast = std::max(leaderSpeed - 4 * followSpeedBuffer, 0.f);
        wish.speed =
            std::min(wish.speed, Remap(distance, absoluteMinimumGap, followEmergencyDistance, fallingBackFast, fallingBack));
    }
    return wish;
}

void TrafficSpeedModel::Brake(const Wish& wish, float seconds) {
    const float before = currentSpeed;
    appliedBrakePower = MoveTowards(appliedBrakePower, wish.brake, Lerp(brakeJerk, emergencyBrakeJerk, wish.emergency) * seconds);
    appliedAcceleration = MoveTowards(appliedAcceleration, 0, accelerationReleaseRate * seconds);
    currentSpeed = MoveTowards(currentSpeed, smoothedTargetSpeed, appliedBrakePower * seconds);
    // Judged by the speed really lost, so that easing off gently stays dark: in 0.02 s it takes
    // more than 0.03 m/s.
    if (before - currentSpeed > kBrakeLightMinDeceleration * seconds) brakeLightTimer = kBrakeLightHoldTime;
}

void TrafficSpeedModel::Accelerate(const Wish& wish, float seconds) {
    appliedBrakePower = MoveTowards(appliedBrakePower, 0, brakeReleaseRate * seconds);
    // Builds up gradually, but falls at once when less is wished for.
    appliedAcceleration = std::min(appliedAcceleration + accelerationJerk * seconds, wish.acceleration);
    currentSpeed = MoveTowards(currentSpeed, smoothedTargetSpeed, appliedAcceleration * seconds);
}

// The sensor looks only now and then, and the wished speed is smoothed: neither can promise that nothing is touched.
float TrafficSpeedModel::LimitTravel(const std::optional<TrafficObstacle>& obstacle, float seconds) {
    float limit = currentSpeed;
    if (obstacle) {
        const float gap = std::max(std::min(obstacle->distance, obstacle->estimatedGap), 0.f);
        const float spare = gap - std::max(absoluteMinimumGap - (IsUnsticking() ? unstickMaxIntrusion : 0), 0.f);
        const float leaderSpeed = std::max(std::min(obstacle->speed, obstacle->rawSpeed), 0.f);
        // Spare room may be used up within this one step: behind a leader at 5 m/s, 0.1 m to spare
        // over 0.02 s allows 10 m/s. A gap that is too small is won back over gapRecoverTime
        // instead, which avoids a sudden halt.
        const float allowed = std::max(leaderSpeed + spare / (spare >= 0 ? seconds : gapRecoverTime), 0.f);
        // A falling limit is approached from that of the last step, while a rising one applies at
        // once.
        const float eased = std::max(allowed, Lerp(lastGapLimitedSpeed, allowed, gapLimitBrakeSmooth * seconds));
        // Bounds that easing: the car may be faster than allowed only by what emergency braking
        // can still take off before contact.
        const float stoppable = allowed + std::sqrt(2 * emergencyBrakePower * std::max(gap - gapContactMargin, 0.f));
        limit = std::min({eased, stoppable, currentSpeed});
        if (currentSpeed - limit > kBrakeLightSpeedMargin) brakeLightTimer = kBrakeLightHoldTime;
    }
    // Without an obstacle this is the current speed, from which the easing begins when one
    // appears.
    lastGapLimitedSpeed = limit;
    return limit * seconds;
}
