#pragma once

#include "engine/camera/manager_camera.h"
#include "engine/events/event.h"
#include "foundation/types/races.h"

struct RaceCameraSlot {
    RaceCameraMode Mode = RaceCameraMode::Unset;
    Ref<VirtualCameraBase> Camera;
};

struct RaceCameraOverrideSlot {
    RaceCameraOverrideMode Mode = RaceCameraOverrideMode::None;
    Ref<VirtualCameraBase> Camera;
};

// Decides which of a car's cameras is live: that of the mode which the player has chosen, unless an override such as looking
// back wins for a while. Whatever depends on the view (lights, sound, cockpit) listens to its two events.
class RaceCameraDirector : public ManagerCamera {
public:
    static constexpr int CutRequestLifetimeFrames = 2;
    static constexpr int NotLivePriority = 5;

    List<RaceCameraSlot> slots;  // of two for one mode the later holds
    List<RaceCameraOverrideSlot> overrideSlots;
    RaceCameraMode fallbackMode = RaceCameraMode::ChaseFar;  // while the active mode has no camera
    float moreArc = 0;                                       // m by which a way over the roof leads higher than its blend says

    RaceCameraMode ActiveMode = RaceCameraMode::Unset;
    RaceCameraOverrideMode ActiveOverride = RaceCameraOverrideMode::None;
    Event<RaceCameraMode, RaceCameraMode> ModeChanged;  // the one before, the present one
    Event<RaceCameraOverrideMode, RaceCameraOverrideMode> OverrideChanged;

    // What has no camera is refused with a warning.
    bool SetMode(RaceCameraMode mode, bool cut);
    void PushOverride(RaceCameraOverrideMode mode, bool cut);  // in place of any other
    void PopOverride(RaceCameraOverrideMode mode, bool cut);   // only when it is the active one
    void SetOverride(RaceCameraOverrideMode mode);             // without asking
    void RequestCut();                                         // for a change in this frame or the next two
    void SetTrackingTarget(const Ref<Transform>& car);
    void SetLive(bool live);
    void SetFilmed(bool on);  // other cameras show the car for a while; who listens for overrides hears of it

    Ref<VirtualCameraBase> GetCameraForMode(RaceCameraMode mode) const;
    Ref<VirtualCameraBase> GetCameraForOverride(RaceCameraOverrideMode mode) const;
    bool IsInCockpit() const;  // the player looks from his seat
    bool HasMode(RaceCameraMode mode) const { return static_cast<bool>(GetCameraForMode(mode)); }
    bool TryGetCamera(RaceCameraMode mode, Ref<VirtualCameraBase>& camera) const;
    std::optional<RaceCameraMode> TryGetMode(const VirtualCameraBase& camera) const;  // none for an override's

    Ref<VirtualCameraBase> ChooseCurrentCamera() override;
    CameraBlend LookupBlend(const VirtualCameraBase& from, const VirtualCameraBase& to) override;

private:
    bool isFilmed = false;
    std::optional<int> cutRequestFrame;
    std::optional<int> livePriority;  // as the content has it
};

class CamRigHelper {
public:
    static RaceCameraModeFlags ToFlag(RaceCameraMode mode) {
        return static_cast<RaceCameraModeFlags>(mode == RaceCameraMode::Unset ? 0 : 1 << static_cast<int>(mode));
    }
    static Quaternion GetYAxisOnlyQuaternion(Quaternion rotation) { return Quaternion::Euler(0, rotation.EulerAngles().y, 0); }
};
