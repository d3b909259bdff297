#include "presentation/race_cameras/rig/camera_director.h"

DESCRIBE(RaceCameraSlot) {
    FIELD(Mode);
    FIELD(Camera);
}

DESCRIBE(RaceCameraOverrideSlot) {
    FIELD(Mode);
    FIELD(Camera);
}

DESCRIBE(RaceCameraDirector) {
    FIELD(slots);
    FIELD(overrideSlots);
    FIELD(fallbackMode);
}

namespace {

template <class Slot, class Mode>
Ref<VirtualCameraBase> CameraInLastSlot(const List<Slot>& slots, Mode mode) {
    const auto found = std::find_if(slots.rbegin(), slots.rend(), [mode](const Slot& slot) { return slot.Mode == mode; });
    return found == slots.rend() ? nullptr : found->Camera;
}

}  // namespace

Ref<VirtualCameraBase> RaceCameraDirector::GetCameraForMode(RaceCameraMode mode) const { return CameraInLastSlot(slots, mode); }

Ref<VirtualCameraBase> RaceCameraDirector::GetCameraForOverride(RaceCameraOverrideMode mode) const {
    return CameraInLastSlot(overrideSlots, mode);
}

bool RaceCameraDirector::TryGetCamera(RaceCameraMode mode, Ref<VirtualCameraBase>& camera) const {
    camera = GetCameraForMode(mode);
    return static_cast<bool>(camera);
}

std::optional<RaceCameraMode> RaceCameraDirector::TryGetMode(const VirtualCameraBase& camera) const {
    for (const RaceCameraSlot& slot : slots)
        if (slot.Camera == &camera) return slot.Mode;
    return std::nullopt;
}

bool RaceCameraDirector::SetMode(RaceCameraMode mode, bool cut) {
    if (mode == ActiveMode) return true;
    if (!HasMode(mode)) {
        LogWarning(Format("RaceCameraDirector: {0} icin slot yok.", mode));
        return false;
    }
    if (cut) {
        DropBlend();
        RequestCut();
    }
    ModeChanged(std::exchange(ActiveMode, mode), mode);
    return true;
}

void RaceCameraDirector::PushOverride(RaceCameraOverrideMode mode, bool cut) {
    if (mode == RaceCameraOverrideMode::None || mode == ActiveOverride) return;
    if (!GetCameraForOverride(mode)) return LogWarning(Format("RaceCameraDirector: {0} icin override slot yok.", mode));
    if (cut) RequestCut();
    SetOverride(mode);
}

void RaceCameraDirector::PopOverride(RaceCameraOverrideMode mode, bool cut) {
    if (mode != ActiveOverride) return;
    if (cut) RequestCut();
    SetOverride(RaceCameraOverrideMode::None);
}

void RaceCameraDirector::SetOverride(RaceCameraOverrideMode mode) { OverrideChanged(std::exchange(ActiveOverride, mode), mode); }
void RaceCameraDirector::RequestCut() { cutRequestFrame = Time::Frame(); }

void RaceCameraDirector::SetTrackingTarget(const Ref<Transform>& car) {
    follow = car;
    lookAt = nullptr;
    previousStateIsValid = false;
}

void RaceCameraDirector::SetLive(bool live) {
    if (!livePriority) livePriority = priority;
    priority = live ? *livePriority : NotLivePriority;
}

void RaceCameraDirector::SetFilmed(bool on) {
    if (std::exchange(isFilmed, on) == on || ActiveMode != RaceCameraMode::Cockpit) return;
    RequestCut();
    SetOverride(ActiveOverride);
}

bool RaceCameraDirector::IsInCockpit() const {
    return ActiveMode == RaceCameraMode::Cockpit && ActiveOverride == RaceCameraOverrideMode::None && !isFilmed;
}

Ref<VirtualCameraBase> RaceCameraDirector::ChooseCurrentCamera() {
    if (ActiveOverride != RaceCameraOverrideMode::None)
        if (Ref<VirtualCameraBase> camera = GetCameraForOverride(ActiveOverride)) return camera;
    // The way from those other cameras to one on the car would lead through its body.
    const bool waitsBehind = isFilmed && (ActiveMode == RaceCameraMode::Bonnet || ActiveMode == RaceCameraMode::Cockpit);
    for (RaceCameraMode mode : {waitsBehind ? fallbackMode : ActiveMode, fallbackMode})
        if (Ref<VirtualCameraBase> camera = GetCameraForMode(mode)) return camera;
    const List<Ref<VirtualCameraBase>> children = ChildCameras();
    return children.empty() ? nullptr : children[0];
}

CameraBlend RaceCameraDirector::LookupBlend(const VirtualCameraBase& from, const VirtualCameraBase& to) {
    if (cutRequestFrame && Time::Frame() - *cutRequestFrame <= CutRequestLifetimeFrames) {
        cutRequestFrame.reset();
        return CameraBlend::Cut();
    }
    CameraBlend blend = ManagerCamera::LookupBlend(from, to);
    if (blend.arc > 0) blend.arc += moreArc;
    return blend;
}
