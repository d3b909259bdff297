#pragma once

#include "engine/camera/camera_blend.h"

// On a real camera: puts it where the active virtual camera with the highest priority is. Among equals the newest wins.
class CameraBrain : public Component {
public:
    // What a timeline shows in place of that, from the first camera to the last: each fades in over those before it.
    struct Shot {
        Ref<VirtualCameraBase> camera;
        float weight = 1;
    };

    CameraBlend defaultBlend = CameraBlend::Cut();
    bool manualUpdate = false;    // its owner calls Step, when everything has moved
    Ref<VirtualCameraBase> only;  // for a camera beside the main one: it shows this and nothing else
    std::vector<Shot> timelineShots;

    Ref<VirtualCameraBase> ActiveCamera() const {
        return timelineShots.empty() ? blender.Current() : timelineShots.back().camera;
    }
    bool IsBlending() const { return blender.IsBlending() || timelineShots.size() > 1; }
    const std::optional<CameraState>& State() const { return state; }  // of the last step

    void Step();

    void LateUpdate();

private:
    Ref<VirtualCameraBase> Favourite() const;
    std::optional<CameraState> Wanted(const CameraFrame& frame);

    CameraBlender blender;
    std::optional<CameraState> state;
};
