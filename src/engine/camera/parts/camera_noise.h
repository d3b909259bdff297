#pragma once

#include "engine/assets/asset.h"
#include "engine/camera/virtual_camera.h"

// How a camera shakes: layers of smooth noise, each with a strength for the three axes.
class NoiseProfile : public DataAsset {
public:
    struct Layer {
        Vector3 amplitude;
        float frequency = 1;  // swings a second, about
    };
    List<Layer> position;     // m
    List<Layer> orientation;  // degrees

    void Shake(CameraState& state, float time, float amplitude) const;
};

class CameraNoise : public CameraPart {
public:
    Ref<NoiseProfile> profile;
    float amplitudeGain = 1, frequencyGain = 1;

    CameraStage Stage() const override { return CameraStage::Noise; }
    void Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) override;

private:
    float time = 0;
};
