#pragma once

#include "engine/assets/layer_set.h"
#include "engine/camera/virtual_camera.h"

// Keeps a camera out of walls, roads and other cars: when something comes between it and what it follows, it moves in front
// of that at once, and eases back when the way is free.
class CameraClearance : public CameraExtension {
public:
    LayerSet layers;           // of what it avoids
    float pivotHeight = 1.5f;  // m above the target: it moves towards this point
    float radius = 0.25f;      // m that it keeps free around itself
    float returnTime = 0.4f;   // s

    void PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                   const CameraFrame& frame) override;

private:
    float FreeShare(const Transform& target, Vector3 pivot, Vector3 way) const;

    float share = 1;  // of its distance that it has now
};
