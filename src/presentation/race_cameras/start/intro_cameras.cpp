#include "presentation/race_cameras/start/intro_cameras.h"

#include "engine/camera/damping.h"
#include "engine/math/noise.h"
#include "engine/timeline/timeline_player.h"

DESCRIBE(RaceStartIntroAnchor) {
    FIELD(target).MayBeEmpty();
    FIELD(pitchSmoothTime);
}

DESCRIBE(RaceStartIntroHandheld) {
    FIELD(timeSource).MayBeEmpty();
    FIELD(rotationAmplitude);
    FIELD(rollAmplitude);
    FIELD(positionAmplitude);
    FIELD(frequency);
}

void RaceStartIntroAnchor::SetTarget(const Ref<Transform>& car) {
    target = car;
    pitchVelocity = 0;
    Follow(true);
}

float RaceStartIntroAnchor::TargetPitch() const { return target ? PitchOf(target->Forward()) : 0; }

void RaceStartIntroAnchor::Follow(bool snap) {
    if (!target || target->Forward().Flat().LengthSquared() < 0.0001f) return;
    const float slope = TargetPitch();
    pitch = snap || pitchSmoothTime <= 0 ? slope
                                         : SmoothDampAngle(pitch, slope, pitchVelocity, pitchSmoothTime, INFINITY, Time::Delta());
    transform->SetPose(target->Position(), Quaternion::Euler(pitch, YawOf(target->Forward()), 0));
}

float RaceStartIntroHandheld::Sample(float t, float seed) {
    return (2 * Noise(t, seed) - 1) + 0.35f * (2 * Noise(2.7f * t, seed + 17) - 1);
}

void RaceStartIntroHandheld::PostPipelineStageCallback(VirtualCamera&, CameraStage stage, CameraState& state,
                                                       const CameraFrame&) {
    if (stage != CameraStage::Finalize) return;
    const float t = (timeSource ? timeSource->Position() : static_cast<float>(Time::Now())) * frequency;
    const Vector3 angles{Sample(t, 1.3f) * rotationAmplitude, Sample(t, 7.1f) * rotationAmplitude,
                         Sample(t, 13.7f) * rollAmplitude};
    state.orientationCorrection = state.orientationCorrection * Quaternion::Euler(angles);
    state.positionCorrection += state.Orientation() * Vector3{Sample(t, 23.9f), Sample(t, 31.4f), 0} * positionAmplitude;
}
