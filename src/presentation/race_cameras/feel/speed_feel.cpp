#include "presentation/race_cameras/feel/speed_feel.h"

#include "engine/camera/damping.h"

DESCRIBE(SpeedFeel) {
    FIELD(fovBySpeed);
    FIELD(fovSmoothTime);
    FIELD(accelerationFovGain);
    FIELD(accelerationInputRange);
    FIELD(accelerationFovWeightBySpeed);
    FIELD(accelerationFovMinSpeed);
    FIELD(accelerationFovSmoothTime);
    FIELD(fovCompensationStrength);
    FIELD(heightBySpeed);
    FIELD(speedHeightSmoothTime);
    FIELD(shakeAmplitudeBySpeed);
    FIELD(shakeFrequencyBySpeed);
    FIELD(shakeSmoothTime);
}

DESCRIBE(SlopeFeel) {
    FIELD(slopeHeightByPitch);
    FIELD(slopePitchSmoothTime);
    FIELD(slopeHeightSmoothTime);
    FIELD(slopeMaxHeightSpeed);
}

DESCRIBE(CornerFeel) {
    FIELD(cornerLookGain);
    FIELD(cornerLookMaxAngle);
    FIELD(cornerLeanGain);
    FIELD(cornerLeanMaxAngle);
    FIELD(cornerWeightBySpeed);
    FIELD(cornerYawRateSmoothTime);
}

void SpeedFeel::Step(float speedKmh, float acceleration, float shakeMultiplier, float seconds) {
    const float forwards = std::max(speedKmh, 0.f);
    smoothedAcceleration = Lerp(smoothedAcceleration, acceleration, SmoothingShare(seconds, accelerationFovSmoothTime));
    const float weight = forwards < accelerationFovMinSpeed ? 0 : accelerationFovWeightBySpeed.At(forwards);
    const float surge =
        weight * accelerationFovGain * Clamp(smoothedAcceleration, accelerationInputRange.x, accelerationInputRange.y);
    fovAddition = Lerp(fovAddition, fovBySpeed.At(forwards) + surge, SmoothingShare(seconds, fovSmoothTime));
    speedHeight =
        SmoothDamp(speedHeight, heightBySpeed.At(forwards), speedHeightVelocity, speedHeightSmoothTime, INFINITY, seconds);
    shakeTime += seconds * shakeFrequencyBySpeed.At(speedKmh);
    shakeAmplitude = SmoothDamp(shakeAmplitude, shakeAmplitudeBySpeed.At(speedKmh) * shakeMultiplier, shakeAmplitudeVelocity,
                                shakeSmoothTime, INFINITY, seconds);
}

void SlopeFeel::Begin(Vector3 forward) {
    smoothedPitch = slopePitch = PitchOf(forward);
    slopeHeight = slopeHeightByPitch.At(slopePitch);
    pitchVelocity = slopeHeightVelocity = 0;
}

// By where the car goes, not where it points: braking dips its nose too.
void SlopeFeel::Step(Vector3 forward, Vector3 velocity, float seconds) {
    if (velocity.Length() * 3.6f >= SlopeMinSpeedKmh) slopePitch = PitchOf(velocity * Sign(Dot(velocity, forward)));
    smoothedPitch = SmoothDamp(smoothedPitch, slopePitch, pitchVelocity, slopePitchSmoothTime, INFINITY, seconds);
    slopeHeight = SmoothDamp(slopeHeight, slopeHeightByPitch.At(smoothedPitch), slopeHeightVelocity, slopeHeightSmoothTime,
                             slopeMaxHeightSpeed, seconds);
}

void CornerFeel::Step(float carYaw, float speedKmh, float seconds) {
    const auto softly = [](float value, float limit) { return limit > 0 ? std::tanh(value / limit) * limit : 0; };
    const float rate = Clamp(DeltaAngle(lastCarYaw.value_or(carYaw), carYaw) / seconds, -MaxYawRate, MaxYawRate);
    lastCarYaw = carYaw;
    smoothedYawRate = SmoothDamp(smoothedYawRate, rate, yawRateVelocity, cornerYawRateSmoothTime, INFINITY, seconds);
    const float weight = cornerWeightBySpeed.At(std::max(speedKmh, 0.f));
    cornerLook = weight * softly(smoothedYawRate * cornerLookGain, cornerLookMaxAngle);
    cornerLean = weight * softly(smoothedYawRate * cornerLeanGain, cornerLeanMaxAngle);
}
