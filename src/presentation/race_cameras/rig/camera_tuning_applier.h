#pragma once

#include "foundation/holders/race_camera_tuning.h"

class CameraFollow;
class RaceCameraDirector;
class RaceCameraDynamics;
class RotationComposer;
class VirtualCamera;

// Moves a car's cameras as the player's sliders say. It always starts from how they were when it was made, so it may be applied
// any number of times.
class RaceCameraTuningApplier : public Object {
public:
    RaceCameraTuningApplier(const Ref<RaceCameraDirector>& director, const Ref<RaceCameraTuningRanges_SO>& ranges);

    void ApplyAll(const RaceCameraTuning& tuning) const;
    void ApplyMode(const RaceCameraTuning& tuning, RaceCameraMode mode) const;
    void ApplyShakeForActiveMode(const RaceCameraTuning& tuning) const;

    bool IsParameterSupported(RaceCameraMode mode, RaceCameraTuningParameter parameter) const;
    float GetBaseValue(RaceCameraMode mode, RaceCameraTuningParameter parameter) const;

private:
    struct ModeBaseValues {
        Ref<VirtualCamera> Camera;
        Ref<CameraFollow> Follow;        // none for the views that are fixed to the car
        Ref<RotationComposer> Composer;  // none for the cockpit
        Vector3 FollowOffset, RotationDamping;
        Vector2 ScreenPosition;
        float FieldOfView = 0;
    };
    void CacheBaseValues();

    Ref<RaceCameraDirector> director;
    Ref<RaceCameraTuningRanges_SO> ranges;
    Ref<RaceCameraDynamics> dynamics;
    OrderedMap<RaceCameraMode, ModeBaseValues> baseValues;
};
