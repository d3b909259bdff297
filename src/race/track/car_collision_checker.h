#pragma once

#include "foundation/events/subscriptions.h"
#include "race/track/car_material_changer.h"

// A car that was put back on the road may land inside another one. So it is a ghost for a while, through which cars pass, and
// stays one until it is clear of all of them.
class CarWithCarCollisionChecker : public Component {
public:
    Ref<Transform> wheelCollidersParentTransform;
    Ref<Transform> carColliderTransformParent;  // of the colliders whose box must be clear
    CarMaterialChanger carMaterialChanger;
    float cooldownSecs = 4;               // s as a ghost at least
    float overlapRecheckInterval = 0.2f;  // s
    float overlapMargin = 0.3f;           // m around the box

    bool IsOverlappingOtherCar() const;

    void Awake();
    void OnEnable();
    void OnDisable();

private:
    void InitColliders();
    void CacheLocalBodyBounds();
    void OnResetPlayerCar(Ref<Transform> car);
    void OnCustomizationApplied(Ref<Transform> car);
    Routine GhostAfterReset();
    Routine WaitForOpenCollidersAgain();
    void ChangeLayerAndMakeCarGhost(bool isGhost);

    Ref<Transform> rootTransform;
    List<Ref<SceneObject>> dravikColliders, wheelColliders;
    std::optional<Bounds> localBodyBounds;  // in the root's space
    RunningRoutine ghostRoutine;
    bool isGhostDue = false;  // from the reset until the car is solid again
    Subscriptions subscriptions{this}, firstLook{this};
};
