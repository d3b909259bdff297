#pragma once

#include "engine/camera/virtual_camera.h"

// A line that bends through its points. Places on it count in points: 1.5 is half way from the second to the third.
class SmoothPath : public Component {
public:
    List<Vector3> waypoints;  // in its object's space

    Vector3 PositionAt(float place) const;  // in the world; beyond its ends, the end
};

// Puts the camera on a path.
class TrackedDolly : public CameraPart {
public:
    Ref<SmoothPath> path;
    float pathPosition = 0;
    Vector3 pathOffset;  // m: to the right of the path's direction, up, and along it

    CameraStage Stage() const override { return CameraStage::Body; }
    void Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) override;
};
