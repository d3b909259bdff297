/*
 * Chooses in each step what a real camera shows and copies that pose and lens onto it. The
 * favourite virtual camera goes through the blender, and the timeline's shots are laid over the
 * result in their order. The blender goes on stepping under the shots, so its blends are up to
 * date when they end.
 */
#include "engine/camera/camera_brain.h"

#include "engine/camera/manager_camera.h"
#include "engine/render/camera.h"
#include "engine/time/clock.h"

DESCRIBE(CameraBrain) {
    Order(1000);  // when everything has moved
    FIELD(defaultBlend);
    FIELD(manualUpdate);
    FIELD(only).MayBeEmpty();
}

void CameraBrain::LateUpdate() {
    if (!manualUpdate) Step();
}

void CameraBrain::Step() {
    Camera& camera = *Get<Camera>();
    VirtualCameraBase::BeginStep();
    state = Wanted({Time::Delta(), camera.Aspect()});
    if (!state) return;
    transform->SetPose(state->Position(), state->Orientation());
    camera.fieldOfView = state->lens.fieldOfView;
    camera.near = state->lens.near;
    camera.far = state->lens.far;
}

// A priority below 0 keeps a camera for timelines and for brains that ask for it by name.
Ref<VirtualCameraBase> CameraBrain::Favourite() const {
    if (only) return only;
    VirtualCameraBase* best = nullptr;
    // The bar is 0 at first, then the best so far, and a tie replaces it: of priorities 10, 20 and
    // 20 the third wins.
    for (VirtualCameraBase* camera : VirtualCameraBase::All())
        if (camera->priority >= (best ? best->priority : 0) && !camera->Manager()) best = camera;
    return best;
}

std::optional<CameraState> CameraBrain::Wanted(const CameraFrame& frame) {
    if (const Ref<VirtualCameraBase> favourite = Favourite(); favourite != blender.Current())
        blender.SwitchTo(favourite, defaultBlend);
    std::optional<CameraState> state;
    if (blender.Current()) state = blender.Step(frame);
    for (const Shot& shot : timelineShots) {
        if (!shot.camera || !shot.camera->IsActiveAndEnabled()) continue;
        const CameraState& seen = shot.camera->Evaluate(frame);
        // With nothing below it, the first shot shows in full, whatever its weight.
        state = state ? BlendStates(*state, seen, shot.weight) : seen;
    }
    return state;
}
