#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/types/races.h"

class RaceCameraDirector;
class Renderer;

// Takes a driver's head out of the way while the player looks from within it.
class DriverVisibility : public Component {
public:
    List<Ref<Renderer>> hiddenInCockpit;

    void Bind(const Ref<RaceCameraDirector>& cameras);
    void Unbind();  // all is shown again
    void SetHeadVisible(bool visible);

    void OnDestroy() { Unbind(); }

private:
    void OnModeChanged(RaceCameraMode, RaceCameraMode) { Apply(); }
    void OnOverrideChanged(RaceCameraOverrideMode, RaceCameraOverrideMode) { Apply(); }
    void Apply();

    Ref<RaceCameraDirector> director;
};
