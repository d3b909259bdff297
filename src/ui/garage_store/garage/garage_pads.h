#pragma once

#include "engine/objects/scene_object.h"

class BoxCollider;

// Turns above a pad while its car is on its way.
class LoadingCirclesController : public Component {
public:
    Ref<SceneObject> animatorContainer;
    float degreesPerSecond = 240;  // of each circle in it; every second one turns the other way

    bool IsShowing() const { return animatorContainer->IsActiveSelf(); }
    void ShowLoadingAnimation() { animatorContainer->SetActive(true); }
    void HideLoadingAnimation() { animatorContainer->SetActive(false); }
    void SetLookOfCircles();  // they face the camera

    void Update();
};

// A place for one car.
class InstantiatePosID : public Component {
public:
    Ref<LoadingCirclesController> loadingCirclesController;
    Ref<BoxCollider> boxColliderBottom, boxColliderTop;  // for a pad whose car can be clicked
    std::string instantiatedCarID;                       // empty: none belongs here
    Ref<Transform> carTransform;                         // once it is there

    void SetLoadingCirclesController(bool shown);
    void ResetInstantiate();
    Routine SetScaleAndPositions(Ref<BoxCollider> ofCar, Ref<BoxCollider> own);  // once the car has settled, alike
};

// Where the player's cars stand in the main menu.
class InstantiatePosHolder : public Component {
public:
    List<Ref<InstantiatePosID>> instantiatePosIdList;

    void SetLookOfCircles();  // after each frame's updates
};

// A camera with this keeps its own target when the others are pointed at a car.
class CamRigFixedTarget : public Component {};
