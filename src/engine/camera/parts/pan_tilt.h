#pragma once

#include "engine/camera/parts/input_axis.h"
#include "engine/camera/virtual_camera.h"

// Turns the camera by two angles of the world, whatever it follows.
class PanTilt : public CameraPart, public IInputAxisOwner {
public:
    InputAxis panAxis{0, 0, {-180, 180}, true};  // degrees to the right
    InputAxis tiltAxis{0, 0, {-70, 70}};         // degrees down

    Quaternion Orientation() const { return Quaternion::Euler(tiltAxis.value, panAxis.value, 0); }

    InputAxis* FindAxis(std::string_view name) override;
    CameraStage Stage() const override { return CameraStage::Aim; }
    void Move(VirtualCamera&, CameraState& state, const CameraFrame&) override { state.rawOrientation = Orientation(); }
};

// Moves the camera, as it is turned, until what it follows is in the middle of the picture. With a PanTilt it goes round it.
class PositionComposer : public CameraPart {
public:
    Vector3 targetOffset;      // m, in the target's space
    float cameraDistance = 5;  // m

    CameraStage Stage() const override { return CameraStage::Body; }
    void Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) override;
};
