#pragma once

#include "engine/assets/layer_set.h"
#include "engine/camera/virtual_camera.h"

// For a camera that stands in the road: it rises over whatever is about to drive through it, and sinks again.
class CameraHop : public CameraExtension {
public:
    LayerSet layers;           // of the bodies that it watches
    float warningTime = 0.6f;  // s before one is there
    float watchRadius = 50;    // m
    float headroom = 0.7f;     // m above it
    float hopTime = 0.15f;     // s

    void PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                   const CameraFrame& frame) override;

private:
    float NeededLift(Vector3 place) const;

    float lift = 0, liftVelocity = 0;
};
