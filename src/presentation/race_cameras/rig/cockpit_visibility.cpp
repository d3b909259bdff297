#include "presentation/race_cameras/rig/cockpit_visibility.h"

#include "engine/render/renderer.h"
#include "presentation/car_references.h"
#include "presentation/race_cameras/rig/camera_director.h"

DESCRIBE(RaceCameraCockpitVisibility) {}

void RaceCameraCockpitVisibility::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    car = controller->Get<CarReferenceHolderOnCarPrefab>();
}

void RaceCameraCockpitVisibility::OnEnableInit() {
    car->raceCameraDirector->ModeChanged += Bind<&RaceCameraCockpitVisibility::OnModeChanged>(this);
    car->raceCameraDirector->OverrideChanged += Bind<&RaceCameraCockpitVisibility::OnOverrideChanged>(this);
    Apply();
}

void RaceCameraCockpitVisibility::OnDisableInit() {
    car->raceCameraDirector->ModeChanged -= Bind<&RaceCameraCockpitVisibility::OnModeChanged>(this);
    car->raceCameraDirector->OverrideChanged -= Bind<&RaceCameraCockpitVisibility::OnOverrideChanged>(this);
    SetVisible(true);
}

void RaceCameraCockpitVisibility::Apply() { SetVisible(!car->raceCameraDirector->IsInCockpit()); }

void RaceCameraCockpitVisibility::SetVisible(bool visible) {
    for (const Ref<Renderer>& renderer : car->hideInCockpitRenderers) renderer->SetEnabled(visible);
    for (const Ref<SceneObject>& hidden : car->hideInCockpitSceneObjects) hidden->SetActive(visible);
    if (car->cockpit) car->cockpit->SetActive(!visible);
}
