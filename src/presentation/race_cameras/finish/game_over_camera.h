#pragma once

#include "engine/assets/layer_set.h"
#include "engine/math/curve.h"
#include "engine/objects/scene_object.h"
#include "engine/tween/tween.h"
#include "foundation/events/subscriptions.h"

class SmoothPath;
class StateDrivenCamera;
class VirtualCamera;

// The last shot of a race, which stands on every stretch: from beside the finish, from ahead of where the car stopped, or gliding
// along the road towards it. In a close finish it takes over early, and time slows down.
class CamRigGameOverFinishLine : public Component {
public:
    Ref<StateDrivenCamera> camRigStateDrivenCamera;  // with the states "Game Over", "Game Over Drift" and "Photo Finish"

    Ref<SceneObject> gameoverCamRigVirtualCamera;  // beside the finish, or moved to the car
    LayerSet layerMaskForLastCarPositionCam;

    Ref<VirtualCamera> gameOverVirtualCameraDrift;  // on its dolly
    Ref<SmoothPath> camRigSmoothPath;
    float minDistanceFromCar = 30, maxDistanceFromCar = 60;  // m at which the glide ends and begins
    float changingPathPositionDuration = 0;                  // s
    Ease changingPathPositionEase = Ease::OutQuad;

    Curve speedAndTimeScaleCurve;       // of a photo finish, by km/h
    float slowMotionStartDuration = 1;  // s, divided by the km/h
    Ease slowMotionStartEase = Ease::OutCirc;
    float photoFinishPatience = 1.5f;  // s of the game's time after which a player who has not finished gets his camera back

    void FirstInit();  // when the race is ready
    void EnableSceneObject(bool on);
    void StartGameOverCam();
    // The places on the path at which the glide begins and ends; -1 where it never comes so close.
    std::pair<float, float> EvaluatePathPositionsByCar(const SmoothPath& path, Vector3 car) const;

    void Awake();
    void OnDisable();

private:
    void OnPhotoFinishAreaEnter();
    Routine GiveUpPhotoFinish();
    void StopPhotoFinishSlowMotion();
    void StartFinishLineShot();
    void PlaceAheadOf(const Transform& car);
    std::optional<Vector3> RoadBeforeNoseOf(const Transform& car) const;
    void MoveGameOverCamera();
    void StartDollyShot();

    bool isPhotoFinishActive = false;
    bool isGameOver = false;
    Ref<Tween> startSlowMotionTween;
    Subscriptions subscriptions{this};
};

// A place from which the results can show the track, blurred.
class GameOverBlurCameraSetter : public Component {
public:
    float fov = 20;  // degrees

    std::tuple<float, Vector3, Quaternion> GetValues() const { return {fov, transform->Position(), transform->Rotation()}; }
};
