// A race ends in slow motion, until the car has passed the camera or a second has gone by. Then its results begin.
#pragma once

#include "engine/math/curve.h"
#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class MeshRenderer;
class StateDrivenCamera;
class Tween;

// A trigger beyond the finish.
class GameOverCameraFinishPoint : public Component {
public:
    Ref<StateDrivenCamera> camRigStateDrivenCamera;

    void SetSlowMoTween(const Ref<Tween>& slowMotion) { tween = slowMotion; }
    void ShowGameOverUIIfNotTriggered() { StartRoutine(WaitAndShowGameOverUI()); }

    void OnTriggerEnter(Collider& other);

private:
    Routine WaitAndShowGameOverUI();
    void StartUI();  // once

    bool isUIStarted = false;
    Ref<Tween> tween;
    Ref<SceneObject> lookAtMarker;
};

class GameOverCameraStartPoint : public Component {
public:
    float slowMotionStartDuration = 1;  // s of real time
    Curve timeScaleCurve;               // over them; above 0
    Ref<GameOverCameraFinishPoint> gameOverCameraFinishPoint;
    List<Ref<MeshRenderer>> disabledMeshRenderers;  // that would stand in the shot

    void OnEnable();
    void OnDisable();

private:
    void StartSlowMotion();
    void EndSlowMotion();

    Ref<Tween> slowMotionTween;
    float lastWrittenTimeScale = 1;
    Subscriptions subscriptions{this};
};
