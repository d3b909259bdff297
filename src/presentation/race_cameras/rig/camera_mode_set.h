#pragma once

#include "engine/camera/camera_blend.h"
#include "foundation/types/races.h"

// The views that a game mode offers.
class RaceCameraModeSet_SO : public DataAsset {
public:
    RaceCameraMode defaultMode = RaceCameraMode::ChaseFar;
    List<RaceCameraMode> cyclableModes = {RaceCameraMode::ChaseFar, RaceCameraMode::ChaseNear, RaceCameraMode::Bonnet,
                                          RaceCameraMode::Cockpit};  // in the order of the camera button
    bool allowPlayerPreference = true;                               // a race may start in the mode of his settings
    CameraBlend defaultBlend;
    Ref<CameraBlendTable> customBlends;

    bool Contains(RaceCameraMode mode) const { return cyclableModes.Contains(mode); }
    RaceCameraMode ResolveStartMode(RaceCameraMode preferred) const;  // always one of the list, unless that is empty
    std::optional<RaceCameraMode> TryGetNext(RaceCameraMode current) const;
};
