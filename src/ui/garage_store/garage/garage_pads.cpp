/*
 * Turns the loading circles above the pads and keeps them facing the main camera. Update spins
 * them, while SetLookOfCircles is called from outside and goes through the pads of the holder.
 * Both do nothing for circles whose container is inactive, since its active flag is the only
 * record of whether they show.
 */
#include "ui/garage_store/garage/garage_pads.h"

#include "engine/physics/collider.h"
#include "engine/render/camera.h"

DESCRIBE(LoadingCirclesController) {
    FIELD(animatorContainer);
    FIELD(degreesPerSecond);
}

DESCRIBE(InstantiatePosID) {
    FIELD(loadingCirclesController);
    FIELD(boxColliderBottom).MayBeEmpty();
    FIELD(boxColliderTop).MayBeEmpty();
}

DESCRIBE(InstantiatePosHolder) { FIELD(instantiatePosIdList); }
DESCRIBE(CamRigFixedTarget) {}

void LoadingCirclesController::SetLookOfCircles() {
    const Ref<Camera> camera = IsShowing() ? Camera::Main() : nullptr;
    if (!camera) return;
    Transform& circles = *animatorContainer->transform;
    circles.SetRotation(Quaternion::LookRotation((circles.Position() - camera->transform->Position()).Flat()));
}

void LoadingCirclesController::Update() {
    if (!IsShowing()) return;
    float degrees = degreesPerSecond * Time::UnscaledDelta();
    // The sign flips before each use, so at 240 degrees per second and a frame of 0.02 s the
    // circles get -4.8, 4.8, -4.8 and so on.
    for (Transform* circle : animatorContainer->transform->Children()) circle->Rotate({0, 0, degrees = -degrees});
}

void InstantiatePosID::SetLoadingCirclesController(bool shown) {
    if (shown) loadingCirclesController->ShowLoadingAnimation();
    else loadingCirclesController->HideLoadingAnimation();
}

void InstantiatePosID::ResetInstantiate() {
    carTransform = nullptr;
    StopAllRoutines();
}

Routine InstantiatePosID::SetScaleAndPositions(Ref<BoxCollider> ofCar, Ref<BoxCollider> own) {
    co_await Seconds(1);
    own->SetCenter(ofCar->Center());
    own->SetSize(ofCar->Size());
    // The pose is copied in world space but the scale is local, so the boxes coincide only under
    // parents of equal scale.
    own->transform->SetPose(ofCar->transform->Position(), ofCar->transform->Rotation());
    own->transform->SetLocalScale(ofCar->transform->LocalScale());
}

void InstantiatePosHolder::SetLookOfCircles() {
    for (const Ref<InstantiatePosID>& pad : instantiatePosIdList) pad->loadingCirclesController->SetLookOfCircles();
}
