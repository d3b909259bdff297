#pragma once

#include "engine/camera/damping.h"
#include "engine/camera/virtual_camera.h"

// Keeps the camera at an offset from what it follows. The offset turns after the target's heading and slope, never with its
// roll; the distance does not lag, however fast the target is.
class CameraFollow : public CameraPart {
public:
    Vector3 followOffset{0, 2, -6};  // m, in the target's space
    Vector3 rotationDamping;         // s by which it turns after the target: x its slope, y its heading
    float heightDamping = 0;         // s over which the target's bumps are smoothed away
    float steepestSlope = 25;        // degrees that it follows: beyond them the target is tumbling

    CameraStage Stage() const override { return CameraStage::Body; }
    void Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) override;

private:
    Lagging<float> yaw, pitch, height;
};
