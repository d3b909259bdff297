#include "presentation/race_cameras/rig/camera_tuning_applier.h"

#include "engine/camera/parts/camera_follow.h"
#include "engine/camera/parts/rotation_composer.h"
#include "presentation/race_cameras/feel/camera_dynamics.h"
#include "presentation/race_cameras/rig/camera_director.h"

RaceCameraTuningApplier::RaceCameraTuningApplier(const Ref<RaceCameraDirector>& director,
                                                 const Ref<RaceCameraTuningRanges_SO>& ranges)
    : director(director), ranges(ranges), dynamics(director->Get<RaceCameraDynamics>()) {
    CacheBaseValues();
}

void RaceCameraTuningApplier::CacheBaseValues() {
    for (const RaceCameraSlot& slot : director->slots) {
        const Ref<VirtualCamera> camera = slot.Camera.As<VirtualCamera>();
        if (!camera) continue;
        ModeBaseValues base{.Camera = camera, .FieldOfView = camera->lens.fieldOfView};
        if (slot.Mode != RaceCameraMode::Cockpit) base.Composer = camera->Get<RotationComposer>();
        if (slot.Mode != RaceCameraMode::Cockpit && slot.Mode != RaceCameraMode::Bonnet)
            base.Follow = camera->Get<CameraFollow>();
        if (base.Follow) {
            base.FollowOffset = base.Follow->followOffset;
            base.RotationDamping = base.Follow->rotationDamping;
        }
        if (base.Composer) base.ScreenPosition = base.Composer->screenPosition;
        baseValues[slot.Mode] = base;
    }
}

void RaceCameraTuningApplier::ApplyAll(const RaceCameraTuning& tuning) const {
    for (const auto& [mode, base] : baseValues) ApplyMode(tuning, mode);
    ApplyShakeForActiveMode(tuning);
}

void RaceCameraTuningApplier::ApplyMode(const RaceCameraTuning& tuning, RaceCameraMode mode) const {
    using enum RaceCameraTuningParameter;
    const ModeBaseValues* base = baseValues.Find(mode);
    if (!base) return;
    const auto tuned = [&](RaceCameraTuningParameter parameter) {
        return ranges->Apply(parameter, GetBaseValue(mode, parameter), tuning.Get(mode, parameter));
    };
    base->Camera->lens.fieldOfView = tuned(Fov);
    if (base->Follow) {
        base->Follow->followOffset = {base->FollowOffset.x, tuned(Height), tuned(Distance)};
        base->Follow->rotationDamping = base->RotationDamping * ranges->Evaluate(Damping, tuning.Get(mode, Damping));
    }
    if (base->Composer) base->Composer->screenPosition = {base->ScreenPosition.x, tuned(Pitch)};
    base->Camera->previousStateIsValid = false;  // while the race is paused nothing would follow
    if (mode == director->ActiveMode) ApplyShakeForActiveMode(tuning);
}

void RaceCameraTuningApplier::ApplyShakeForActiveMode(const RaceCameraTuning& tuning) const {
    constexpr auto kShake = RaceCameraTuningParameter::Shake;
    if (dynamics) dynamics->ShakeMultiplier = ranges->Evaluate(kShake, tuning.Get(director->ActiveMode, kShake));
}

bool RaceCameraTuningApplier::IsParameterSupported(RaceCameraMode mode, RaceCameraTuningParameter parameter) const {
    using enum RaceCameraTuningParameter;
    const ModeBaseValues* base = baseValues.Find(mode);
    if (!base) return false;
    switch (parameter) {
        case Height:
        case Distance: return static_cast<bool>(base->Follow);
        case Pitch: return static_cast<bool>(base->Composer);
        case Shake: return dynamics && mode != RaceCameraMode::Cockpit;
        case Fov: return true;
        case Damping: return base->RotationDamping != Vector3::Zero();
    }
    return false;
}

float RaceCameraTuningApplier::GetBaseValue(RaceCameraMode mode, RaceCameraTuningParameter parameter) const {
    using enum RaceCameraTuningParameter;
    const ModeBaseValues* base = baseValues.Find(mode);
    if (!base) return 0;
    switch (parameter) {
        case Height: return base->FollowOffset.y;
        case Distance: return base->FollowOffset.z;
        case Pitch: return base->ScreenPosition.y;
        case Shake: return 1;
        case Fov: return base->FieldOfView;
        case Damping: return base->RotationDamping.y;
    }
    return 0;
}
