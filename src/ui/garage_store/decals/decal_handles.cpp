/*
 * Lets the player move, stretch, scale and turn the selected decal by dragging handles. Pointer
 * events only store a position in the grip; once a frame the controller updates its handles, and a
 * held one takes the movement since the last frame and applies it to the decal's projector. A real
 * change is then reported through UiHub. Taking one handle releases the others, so two do not edit
 * the decal together. When the move handle is let go, the camera is aimed at the decal's new
 * place.
 */
#include "ui/garage_store/decals/decal_handles.h"

#include "cars/looks/lettering_managers.h"
#include "cars/paint/decals.h"
#include "engine/assets/content.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/ui/pointer_input.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/decals/decal_list.h"

DESCRIBE(DecalGrip) { FIELD(heldMark); }
DESCRIBE(DecalTransformButton) {
    FIELD(speed);
    FIELD(decalListManager);
}
DESCRIBE(DecalCenterDistanceTransformButton) {}
DESCRIBE(DecalTransformScaleXButton) {}
DESCRIBE(DecalTransformScaleYButton) {}
DESCRIBE(DecalTransformScaleXYButton) {}
DESCRIBE(DecalTransformRotateButton) {}
DESCRIBE(DecalMoveButton) {}
DESCRIBE(DecalTransformButtonController) { FIELD(decalTransformButtons); }

namespace {

constexpr float kStickPixelsPerSecond = 100;

// The step is in proportion to the scale, so a drag feels the same on small and large decals. A
// positive change shrinks: scale 1 with change 0.02 gives 1 - 0.15 = 0.85. The lower limit keeps
// the scale from reaching zero or turning negative.
float Stretched(float scale, float change) {
    constexpr float kLeast = 0.025f;
    const float next = scale - scale * change * 7.5f;
    return next >= kLeast ? next : kLeast;
}

}  // namespace

Ref<SceneObject> DecalSurface::Holder() {
    const auto liveries = EditedCar::ManagerOf(CustomizationType::Decal).As<SetDecalToMaterialCustomizationApplyManager>();
    return liveries ? liveries->decalEditorMoveMeshColliderHolder : nullptr;
}

Vector3 DecalSurface::Under(const Ray& ray, Vector3 view, Vector3 near) {
    // A hit on the car's surface within 100 units is used as it is; the rest handles a ray that
    // misses.
    if (RayHit hit; Physics::Raycast(ray, hit, 100, LayerMask({"SnapshotLayer"}))) return hit.point;
    // The point where the ray crosses the plane through near that faces the view. If near lies 3
    // deep and the ray's direction has 0.6 along the view, the ray is followed for 3 / 0.6 = 5.
    const Vector3 beside = ray.At(Dot(near - ray.origin, view) / Dot(ray.direction, view));
    Vector3 nearest = near;
    float distance = INFINITY;
    for (const auto& collider : Holder()->GetAllInChildren<Collider>()) {
        const Vector3 point = collider->ClosestPoint(beside);
        if (Distance(point, beside) >= distance) continue;
        nearest = point;
        distance = Distance(point, beside);
    }
    // From the closest surface point it goes at most kReach towards the ray, so a decal can hang
    // over an edge but cannot drift off the car. Without colliders it starts from near.
    return MoveTowards(nearest, beside, kReach);
}

// --- the grip ---

void DecalGrip::Hold(bool held) {
    // Repeated calls with the same state do nothing, so OnHeld is raised once for each real
    // change. The new state is stored before the listeners run.
    if (std::exchange(isHeld, held) == held) return;
    heldMark->SetActive(held);
    OnHeld(held);
}

void DecalGrip::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    // Both positions start equal, so the first frame of a press gives no jump.
    pointer = lastFrameMove = event.position;
    Hold(true);
}

void DecalGrip::OnPointerUp(PointerEvent& event) {
    Selectable::OnPointerUp(event);
    Hold(false);
}

void DecalGrip::OnDrag(PointerEvent& event) { pointer = event.position; }

bool DecalGrip::OnCancel() {
    // Read before Hold clears it, so the caller learns whether the cancel ended a drag.
    const bool wasHeld = isHeld;
    Hold(false);
    return wasHeld;
}

Vector2 DecalGrip::TakeMovement(float seconds) {
    // Taking the movement uses it up: the pointer's part is zero until the next drag event. The
    // stick adds to it by time, so full tilt for 0.02 s gives 2 pixels.
    return pointer - std::exchange(lastFrameMove, pointer) + UiInput::Now().navigate * (seconds * kStickPixelsPerSecond);
}

// --- the handles ---

void DecalTransformButton::FirstInit() {
    ElementBaseUpdate::FirstInit();
    Get<DecalGrip>()->OnHeld += Bind<&DecalTransformButton::OnHeld>(this);
}

void DecalTransformButton::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    // A handle hidden in the middle of a drag must not still be held when it is shown again.
    Release();
}

void DecalTransformButton::OnHeld(bool held) {
    if (!held) return OnPressStopped();
    // Raised first, so that the other handles are let go before this one starts its press.
    OnActived(this);
    OnPressStarted();
}

void DecalTransformButton::UpdateInit(float deltaTime) {
    DecalGrip& grip = *Get<DecalGrip>();
    const Ref<DecalData> decal = decalListManager->SelectedDecal();
    // Movement is not taken on this path, so the pointer's part waits and arrives in one step if
    // the grip is still held later.
    if (!grip.IsHeld() || !decal || !Camera::Main()) return;  // that is off while the window is minimised
    if (const Vector2 movement = grip.TakeMovement(deltaTime); movement != Vector2())
        ApplyTransform(decal->decalCameraData, movement);
}

void DecalCenterDistanceTransformButton::ApplyTransform(DecalCameraData& projector, Vector2 movement) {
    // Only sideways movement counts; a purely vertical drag does not mark the decal dirty.
    if (movement.x == 0) return;
    OnDistanceChange(projector, movement.x * speed);
    UiHub::SelectedDecalDirtied();
}

void DecalTransformScaleXButton::OnDistanceChange(DecalCameraData& projector, float change) {
    projector.Scale.x = Stretched(projector.Scale.x, change);
}

void DecalTransformScaleYButton::OnDistanceChange(DecalCameraData& projector, float change) {
    projector.Scale.y = Stretched(projector.Scale.y, change);
}

void DecalTransformScaleXYButton::OnDistanceChange(DecalCameraData& projector, float change) {
    // The sign is opposite to that of the stretch handles: a change of 0.02 asks for 0.5 more.
    projector.SetFov(projector.fov + change * 25);
}

void DecalTransformRotateButton::ApplyTransform(DecalCameraData& projector, Vector2 movement) {
    if (movement.x == 0) return;
    // Dividing by the screen width makes the turn independent of resolution. A drag of 192 pixels
    // on a width of 1920 turns by a tenth of speed.
    projector.decalRotation -= speed * movement.x / Camera::Main()->TargetSize().x;
    UiHub::SelectedDecalDirtied();
}

// In spite of its name this is a screen position. It starts at the centre, not under the pointer,
// and only the movement is added.
void DecalMoveButton::OnPressStarted() { totalDelta = Camera::Main()->TargetSize() / 2; }

void DecalMoveButton::ApplyTransform(DecalCameraData& projector, Vector2 movement) {
    const Camera& camera = *Camera::Main();
    const Transform& car = *EditedCar::Place();
    totalDelta += movement;
    transform->SetPosition({totalDelta.x, totalDelta.y, 0});
    const Vector3 view = camera.transform->Forward();
    const Vector3 spot = DecalSurface::Under(camera.FromScreen(totalDelta), view, car.ToWorld(projector.PivotPoint()));
    // The projector stands back from the surface against the view, and is stored in the car's
    // space so that it stays with the car.
    const Vector3 next = car.ToLocal(spot - view * DecalCameraData::DecalProjectDistance);
    // Pressing on against a limit can give the same spot again, which needs no repaint.
    if (Distance(next, projector.Position) < 1e-5f) return;
    projector.Position = next;
    UiHub::SelectedDecalDirtied();
}

void DecalMoveButton::OnPressStopped() {
    // The handle returns to its resting place even if no decal is left to aim at.
    Get<DecalGrip>()->Place().SetAnchoredPosition({});
    const Ref<DecalData> decal = decalListManager->SelectedDecal();
    if (!decal || !Camera::Main()) return;
    const Vector3 pivot = EditedCar::Place()->ToWorld(decal->decalCameraData.PivotPoint());
    // Passing the camera's present rotation keeps the viewing angle, so only the look-at point
    // moves.
    CarHub::ChangeDecalLookAtPosition(pivot, Camera::Main()->transform->Rotation(), true);
}

// --- all of them ---

void DecalTransformButtonController::FirstInit() {
    ElementBaseUpdate::FirstInit();
    for (const auto& handle : decalTransformButtons)
        handle->OnActived += Bind<&DecalTransformButtonController::OnOnActived>(this);
}

void DecalTransformButtonController::OnOnActived(Ref<DecalTransformButton> taken) {
    // A handle missing from this list would not be released here, nor get the enable, disable and
    // frame calls below.
    for (const auto& handle : decalTransformButtons)
        if (handle != taken) handle->Release();
}

void DecalTransformButtonController::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    for (const auto& handle : decalTransformButtons) handle->OnEnableInit();
}

void DecalTransformButtonController::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    for (const auto& handle : decalTransformButtons) handle->OnDisableInit();
}

void DecalTransformButtonController::UpdateInit(float deltaTime) {
    for (const auto& handle : decalTransformButtons) handle->UpdateInit(deltaTime);
}
