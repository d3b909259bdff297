// The handles by which the selected decal is moved, turned and sized.
#pragma once

#include "engine/math/shapes.h"
#include "engine/ui/selectable.h"
#include "ui/framework/core/element_base.h"

class DecalData;
class DecalListManager;
struct DecalCameraData;

// The body of the active car, as far as decals are dragged over it.
class DecalSurface {
public:
    static constexpr float kReach = 0.5f;  // m by which a decal's middle may leave it

    static Ref<SceneObject> Holder();  // of its colliders
    // Where the ray meets it. A ray that misses ends on the plane through `near` that faces the view, drawn close to the body.
    static Vector3 Under(const Ray& ray, Vector3 view, Vector3 near);
};

// Is held by a pointer, or from one press of Enter or A to the next: then arrows and stick move it in place of the focus.
class DecalGrip : public Selectable, public PotentialDragHandler, public DragHandler {
public:
    Ref<SceneObject> heldMark;
    Event<bool> OnHeld;

    bool IsHeld() const { return isHeld; }
    void Hold(bool held);
    Vector2 TakeMovement(float seconds);  // pixels since it was last asked

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.usesDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnSubmit() override { Hold(!isHeld); }
    void OnBlur() override { Hold(false); }
    bool OnMove(Vector2) override { return isHeld; }
    bool OnCancel() override;

private:
    bool isHeld = false;
    Vector2 pointer, lastFrameMove;
};

// Stands beside a grip.
class DecalTransformButton : public ElementBaseUpdate {
public:
    float speed = 1;
    Ref<DecalListManager> decalListManager;
    Event<Ref<DecalTransformButton>> OnActived;

    virtual void ApplyTransform(DecalCameraData& projector, Vector2 movement) = 0;  // pixels
    void Release() { Get<DecalGrip>()->Hold(false); }

    void FirstInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    virtual void OnPressStarted() {}
    virtual void OnPressStopped() {}

private:
    void OnHeld(bool held);
};

// Only the way to the right counts.
class DecalCenterDistanceTransformButton : public DecalTransformButton {
public:
    void ApplyTransform(DecalCameraData& projector, Vector2 movement) override;

protected:
    virtual void OnDistanceChange(DecalCameraData& projector, float change) = 0;
};

class DecalTransformScaleXButton : public DecalCenterDistanceTransformButton {
    void OnDistanceChange(DecalCameraData& projector, float change) override;
};

class DecalTransformScaleYButton : public DecalCenterDistanceTransformButton {
    void OnDistanceChange(DecalCameraData& projector, float change) override;
};

class DecalTransformScaleXYButton : public DecalCenterDistanceTransformButton {
    void OnDistanceChange(DecalCameraData& projector, float change) override;
};

// Its speed is degrees for the width of the screen.
class DecalTransformRotateButton : public DecalTransformButton {
public:
    void ApplyTransform(DecalCameraData& projector, Vector2 movement) override;
};

// Rests in the middle of the screen, where the camera keeps the decal.
class DecalMoveButton : public DecalTransformButton {
public:
    void ApplyTransform(DecalCameraData& projector, Vector2 movement) override;

private:
    void OnPressStarted() override;
    void OnPressStopped() override;

    Vector2 totalDelta;  // the point of the screen to which it was dragged
};

// Only the handle that was taken last is held.
class DecalTransformButtonController : public ElementBaseUpdate {
public:
    List<Ref<DecalTransformButton>> decalTransformButtons;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnOnActived(Ref<DecalTransformButton> taken);
};
