#include "presentation/race_cameras/rig/camera_mode_set.h"

DESCRIBE(RaceCameraModeSet_SO) {
    FIELD(defaultMode);
    FIELD(cyclableModes);
    FIELD(allowPlayerPreference);
    FIELD(defaultBlend);
    FIELD(customBlends).MayBeEmpty();
}

RaceCameraMode RaceCameraModeSet_SO::ResolveStartMode(RaceCameraMode preferred) const {
    if (allowPlayerPreference && preferred != RaceCameraMode::Unset && Contains(preferred)) return preferred;
    return Contains(defaultMode) || cyclableModes.empty() ? defaultMode : cyclableModes[0];
}

std::optional<RaceCameraMode> RaceCameraModeSet_SO::TryGetNext(RaceCameraMode current) const {
    if (cyclableModes.empty()) return std::nullopt;
    const int at = cyclableModes.IndexOf(current);
    return at < 0 ? ResolveStartMode(RaceCameraMode::Unset) : cyclableModes[(at + 1) % cyclableModes.Count()];
}
