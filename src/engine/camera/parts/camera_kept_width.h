#pragma once

#include "engine/camera/virtual_camera.h"

// In a picture narrower than this one sees more above and below, instead of less at the sides.
class CameraKeptWidth : public CameraExtension {
public:
    float aspect = 16 / 9.f;  // width to height

    void PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                   const CameraFrame& frame) override;
};
