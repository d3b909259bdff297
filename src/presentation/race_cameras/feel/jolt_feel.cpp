#include "presentation/race_cameras/feel/jolt_feel.h"

#include "presentation/race_cameras/feel/speed_feel.h"

DESCRIBE(JoltFeel) {
    FIELD(springFrequency);
    FIELD(springDampingRatio);
    FIELD(gForceOffsetPerAcceleration);
    FIELD(gForceInputSmoothTime);
    FIELD(gForceMaxDistance);
    FIELD(upshiftKickDistance);
    FIELD(downshiftKickDistance);
    FIELD(gearKickMinSpeed);
    FIELD(kickMaxDistance);
    FIELD(collisionKickBySpeedLoss);
    FIELD(collisionShakeBySpeedLoss);
    FIELD(collisionMinRelativeSpeed);
    FIELD(collisionCooldown);
    FIELD(collisionShakeRiseTime);
    FIELD(collisionShakeDecayTime);
    FIELD(collisionShakeFrequency);
}

namespace {

constexpr float kLongestSpringStep = 1 / 120.f;  // s: so a spring swings alike at every frame rate
constexpr float kFaintShake = 0.001f;

// How far a damped spring swings at first, in parts of what an undamped one would.
float FirstPeakShare(float damping) {
    if (damping >= 1) return std::exp(-1.f);
    const float swing = std::sqrt(1 - damping * damping);
    return std::exp(-damping / swing * std::atan2(swing, damping));
}

}  // namespace

void JoltFeel::OnGearChanged(int gear, float speedKmh) {
    const std::optional<int> previous = std::exchange(lastGear, gear);
    if (previous && speedKmh >= gearKickMinSpeed)
        pendingKickPeak += *previous < gear ? upshiftKickDistance : downshiftKickDistance;
}

void JoltFeel::OnImpact(float speedLossKmh, float relativeSpeedKmh, double now) {
    if (relativeSpeedKmh < collisionMinRelativeSpeed || now < nextImpactTime) return;
    const float kick = collisionKickBySpeedLoss.At(speedLossKmh), shake = collisionShakeBySpeedLoss.At(speedLossKmh);
    if (kick <= 0 && shake <= 0) return;
    nextImpactTime = now + collisionCooldown;
    pendingKickPeak += kick;
    impactShakeTarget = std::max(impactShakeTarget, shake);
}

void JoltFeel::Step(float acceleration, float seconds) {
    gForceAcceleration = Lerp(gForceAcceleration, acceleration, SmoothingShare(seconds, gForceInputSmoothTime));
    const float pushed = Clamp(-gForceAcceleration * gForceOffsetPerAcceleration, -gForceMaxDistance, gForceMaxDistance);
    StepSpring(gForceOffset, gForceVelocity, pushed, gForceMaxDistance, seconds);
    kickVelocity += 2 * kPi * springFrequency * std::exchange(pendingKickPeak, 0) / FirstPeakShare(springDampingRatio);
    StepSpring(kickOffset, kickVelocity, 0, kickMaxDistance, seconds);
    if (impactShakeTarget > 0 || impactShakeAmplitude > 0) StepImpactShake(seconds);
}

void JoltFeel::StepSpring(float& offset, float& velocity, float target, float limit, float seconds) const {
    const float omega = 2 * kPi * springFrequency;
    const int steps = CeilToInt(seconds / kLongestSpringStep);
    for (int i = 0; i < steps; ++i) {
        const float step = seconds / static_cast<float>(steps);
        velocity += (omega * omega * (target - offset) - 2 * springDampingRatio * omega * velocity) * step;
        offset += velocity * step;
        if (std::abs(offset) <= limit) continue;
        offset = Sign(offset) * limit;
        velocity = 0;
    }
}

void JoltFeel::StepImpactShake(float seconds) {
    impactShakeTarget *= std::exp(-seconds / std::max(collisionShakeDecayTime, 0.01f));
    if (impactShakeTarget < kFaintShake) impactShakeTarget = 0;
    impactShakeAmplitude =
        SmoothDamp(impactShakeAmplitude, impactShakeTarget, impactShakeVelocity, collisionShakeRiseTime, INFINITY, seconds);
    if (impactShakeTarget == 0 && impactShakeAmplitude < kFaintShake) impactShakeAmplitude = impactShakeVelocity = 0;
    impactShakeTime += seconds * collisionShakeFrequency;
}
