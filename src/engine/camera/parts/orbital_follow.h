#pragma once

#include "engine/camera/parts/input_axis.h"
#include "engine/camera/virtual_camera.h"

// Three level circles round a target, through which the camera rises from the lowest to the highest.
struct CameraOrbits {
    struct Ring {
        float radius = 4, height = 2;  // m
    };
    Ring top{2, 4}, center{4, 2}, bottom{4, 0.3f};
    float splineCurvature = 0.5f;  // 0: one even bow through all three; 1: straight lines between them

    Ring At(float share) const;  // from 0, the lowest, to 1
};
CameraOrbits Lerp(const CameraOrbits& from, const CameraOrbits& to, float t);

// Puts the camera on an orbit round what it follows.
class OrbitalFollow : public CameraPart, public IInputAxisOwner {
public:
    enum class Style { Sphere, ThreeRing };

    Style style = Style::Sphere;
    Vector3 targetOffset;  // m: the orbit's middle, in the target's space
    float radius = 6;      // m, of the sphere
    CameraOrbits orbits;
    InputAxis horizontalAxis{0, 0, {-180, 180}, true};  // degrees; at 0 it is behind the target
    InputAxis verticalAxis{15, 15, {0, 60}};            // degrees above it; for rings only the place within the range counts
    InputAxis radialAxis{1, 1, {1, 1}};                 // factor on the orbit

    InputAxis* FindAxis(std::string_view name) override;
    CameraStage Stage() const override { return CameraStage::Body; }
    void Move(VirtualCamera& camera, CameraState& state, const CameraFrame& frame) override;

private:
    Vector3 OffsetBehind() const;
};
