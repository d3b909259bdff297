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

bool RaceCameraTuningApplier::Allows(RaceCameraMode mode, RaceCameraTuningParameter parameter) {
    using enum RaceCameraTuningParameter;
    if (mode == RaceCameraMode::Cockpit) return parameter == Fov;
    if (mode == RaceCameraMode::Bonnet) return parameter == Fov || parameter == Pitch || parameter == Shake;
    return true;
}

void RaceCameraTuningApplier::CacheBaseValues() {
    for (const RaceCameraSlot& slot : director->slots) {
        const Ref<VirtualCamera> camera = slot.Camera.As<VirtualCamera>();
        if (!camera) continue;
        ModeBaseValues base{.Camera = camera, .FieldOfView = camera->lens.fieldOfView};
        if (Allows(slot.Mode, RaceCameraTuningParameter::Pitch)) base.Composer = camera->Get<RotationComposer>();
        if (Allows(slot.Mode, RaceCameraTuningParameter::Distance)) base.Follow = camera->Get<CameraFollow>();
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
        case Shake: return dynamics && Allows(mode, Shake);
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
