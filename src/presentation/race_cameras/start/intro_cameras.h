#pragma once

#include "engine/camera/virtual_camera.h"

class TimelinePlayer;

// Rides along with a car, with its heading and, smoothed, its slope, but never its roll. The intro's cameras hang on it.
class RaceStartIntroAnchor : public Component {
public:
    Ref<Transform> target;
    float pitchSmoothTime = 0.3f;  // s

    void SetTarget(const Ref<Transform>& car);
    float TargetPitch() const;  // degrees, positive with the nose down
    void LateUpdate() { Follow(false); }

private:
    void Follow(bool snap);

    float pitch = 0, pitchVelocity = 0;
};

// Sways a camera as if somebody held it.
class RaceStartIntroHandheld : public CameraExtension {
public:
    Ref<TimelinePlayer> timeSource;                         // none: the game's time
    float rotationAmplitude = 0.5f, rollAmplitude = 0.25f;  // degrees
    float positionAmplitude = 0.02f;                        // m
    float frequency = 0.6f;

    static float Sample(float t, float seed);
    void PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                   const CameraFrame& frame) override;
};
