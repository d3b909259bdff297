/*
 * Shows or hides a button through its canvas group, as the light controller allows or forbids the
 * flash. A hidden button takes no input either.
 */
#include "presentation/lights/high_beam/high_beam_button_visibility.h"

#include "engine/ui/canvas_group.h"
#include "presentation/lights/car_light_controller.h"

DESCRIBE(HighBeamButtonVisibility) { FIELD(group).MayBeEmpty(); }

void HighBeamButtonVisibility::OnEnable() {
    if (!group) group = object->GetOrAdd<CanvasGroup>();
    subscriptions.Add(CarLightController::HighBeamFlashAllowedChanged, Bind<&HighBeamButtonVisibility::Show>(this));
    // The event tells only of changes, so the present state is fetched once.
    Show(CarLightController::HighBeamFlashAllowed);
}

void HighBeamButtonVisibility::OnDisable() { subscriptions.Clear(); }

void HighBeamButtonVisibility::Show(bool allowed) {
    group->SetAlpha(allowed ? 1 : 0);
    group->SetInteractable(allowed);
    group->SetBlocksRaycasts(allowed);
}
