// What a track hands to the race scene's registry when it appears. Without a race scene nothing happens.
#pragma once

#include "foundation/scenes/reference_manager_base.h"

class CamRigGameOverFinishLine;
class CheckPoints;
class MeshRenderer;
class TrackBaseSceneConstants;
class TrackConstants;

// On the stretch.
class ReferenceManager_RacingSystem_Additive : public ReferenceManager_Base {
public:
    Ref<TrackConstants> trackConstants;
    Ref<CheckPoints> checkPoints;
    Ref<MeshRenderer> roadGuideMeshRenderer;  // may be empty
    Ref<CamRigGameOverFinishLine> gameOverFinishLineStateDrivenCamera;
    Ref<Transform> nearestCheckPoint;  // may be empty
    Ref<Transform> finishPointGO;

    void Awake();
};

// On the road.
class ReferenceManager_RacingSystem_Base_Additive : public ReferenceManager_Base {
public:
    Ref<TrackBaseSceneConstants> trackBaseSceneConstants;
    List<Ref<SceneObject>> hideOnLowGOs;

    void Awake();
};
