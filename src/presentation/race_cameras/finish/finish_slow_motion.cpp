#include "presentation/race_cameras/finish/finish_slow_motion.h"

#include "career/active_race/active_race_variables_holder.h"
#include "engine/camera/manager_camera.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/tween/value_tween.h"
#include "foundation/events/hubs.h"
#include "foundation/time/time_manager.h"
#include "vehicle_bridge/parts/track_tags.h"

DESCRIBE(GameOverCameraFinishPoint) { FIELD(camRigStateDrivenCamera); }

DESCRIBE(GameOverCameraStartPoint) {
    FIELD(slowMotionStartDuration);
    FIELD(timeScaleCurve);
    FIELD(gameOverCameraFinishPoint);
    FIELD(disabledMeshRenderers);
}

void GameOverCameraStartPoint::OnEnable() {
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&GameOverCameraStartPoint::StartSlowMotion>(this));
    subscriptions.Add(RaceHub::OnGameOverSequenceFinished, Bind<&GameOverCameraStartPoint::EndSlowMotion>(this));
}

void GameOverCameraStartPoint::OnDisable() {
    subscriptions.Clear();
    EndSlowMotion();
}

void GameOverCameraStartPoint::StartSlowMotion() {
    if (slowMotionTween) slowMotionTween->Kill();
    slowMotionTween = TweenValue(0, slowMotionStartDuration, slowMotionStartDuration,
                                 [this](float at) { TimeManager::SetPlaySpeed(lastWrittenTimeScale = timeScaleCurve.At(at)); });
    slowMotionTween->SetUnscaled()->BindTo(this);
    gameOverCameraFinishPoint->SetSlowMoTween(slowMotionTween);
    gameOverCameraFinishPoint->ShowGameOverUIIfNotTriggered();
    for (const Ref<MeshRenderer>& renderer : disabledMeshRenderers) renderer->SetEnabled(false);
}

void GameOverCameraStartPoint::EndSlowMotion() {
    if (!slowMotionTween) return;
    std::exchange(slowMotionTween, nullptr)->Kill();
    if (Approximately(TimeManager::PlaySpeed(), lastWrittenTimeScale)) TimeManager::SetPlaySpeed(1);
}

Routine GameOverCameraFinishPoint::WaitAndShowGameOverUI() {
    co_await RealSeconds(1);
    StartUI();
}

// The shot stops turning with the car, and lets it drive out of the picture.
void GameOverCameraFinishPoint::OnTriggerEnter(Collider& other) {
    if (other.object->tag != TrackTags::Player || !ActiveRaceVariablesHolder_SO::Instance()->isRaceEnded->Value) return;
    if (!lookAtMarker) lookAtMarker = SceneObject::Make("Temp Look At", transform);
    lookAtMarker->transform->SetPosition(camRigStateDrivenCamera->lookAt->Position());
    camRigStateDrivenCamera->lookAt = lookAtMarker->transform;
    StartUI();
}

void GameOverCameraFinishPoint::StartUI() {
    if (std::exchange(isUIStarted, true)) return;
    if (tween) tween->Kill();
    TimeManager::SetPlaySpeed(1);
    RaceHub::StartGameOverUISequence();
}
