/*
 * Hides the listed renderers while the race camera is in the cockpit. Bind subscribes to the
 * director's two events, and each of them leads to Apply.
 */
#include "presentation/driver/driver_visibility.h"

#include "engine/render/renderer.h"
#include "presentation/race_cameras/rig/camera_director.h"

DESCRIBE(DriverVisibility) { FIELD(hiddenInCockpit); }

void DriverVisibility::Bind(const Ref<RaceCameraDirector>& cameras) {
    // Drops the earlier director's handlers first, or a second Bind would leave them subscribed.
    Unbind();
    director = cameras;
    if (!director) return;
    director->ModeChanged += ::Bind<&DriverVisibility::OnModeChanged>(this);
    director->OverrideChanged += ::Bind<&DriverVisibility::OnOverrideChanged>(this);
    // The camera may already be in the cockpit, with no event to come.
    Apply();
}

void DriverVisibility::Unbind() {
    if (director) {
        director->ModeChanged -= ::Bind<&DriverVisibility::OnModeChanged>(this);
        director->OverrideChanged -= ::Bind<&DriverVisibility::OnOverrideChanged>(this);
    }
    director = nullptr;
    SetHeadVisible(true);
}

void DriverVisibility::Apply() { SetHeadVisible(!director->IsInCockpit()); }

void DriverVisibility::SetHeadVisible(bool visible) {
    for (const Ref<Renderer>& renderer : hiddenInCockpit)
        if (renderer) renderer->SetEnabled(visible);
}
