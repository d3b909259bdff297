#pragma once

#include "engine/camera/damping.h"
#include "engine/camera/virtual_camera.h"

// Turns the camera so that what it looks at stands at a point of the picture. The horizon stays level.
class RotationComposer : public CameraPart {
public:
    Vector3 targetOffset;          // m, in the target's space
    bool levelOffset = true;       // the offset turns only with the target's heading, not with its pitch and roll
    Vector2 screenPosition;        // from the middle of the picture, -0.5 to 0.5; positive: to the right, down
    Vector2 damping;               // s by which it turns after the target: sideways, up and down
    float lookaheadTime = 0;       // s: it aims where the target will be then
    float lookaheadSmoothing = 0;  // s over which the target's speed is measured

    CameraStage Stage() const override { return CameraStage::Aim; }
    void Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) override;

private:
    Vector3 Ahead(Vector3 point, const CameraFrame& frame);

    Lagging<float> yaw, pitch;
    Lagging<Vector3> velocity;
    Vector3 lastPoint;
};
