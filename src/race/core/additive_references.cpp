/*
 * Passes the references of a loaded track to the race scene's registry. Each of the two components
 * hands itself over in Awake, through the Fill method for its own type.
 */
#include "race/core/additive_references.h"

#include "engine/render/renderer.h"
#include "presentation/race_cameras/finish/game_over_camera.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/check_points.h"
#include "race/track/track_constants.h"

DESCRIBE(ReferenceManager_RacingSystem_Additive) {
    FIELD(trackConstants);
    FIELD(checkPoints);
    FIELD(roadGuideMeshRenderer).MayBeEmpty();
    FIELD(gameOverFinishLineStateDrivenCamera);
    FIELD(nearestCheckPoint).MayBeEmpty();
    FIELD(finishPointGO);
}
DESCRIBE(ReferenceManager_RacingSystem_Base_Additive) {
    FIELD(trackBaseSceneConstants);
    FIELD(hideOnLowGOs);
}

void ReferenceManager_RacingSystem_Additive::Awake() {
    // This is the single attempt: a registry that appears after this Awake is not filled from
    // here.
    if (const auto registry = ReferenceManager_RacingSystem::Instance()) registry->FillFromAdditive(*this);
}

void ReferenceManager_RacingSystem_Base_Additive::Awake() {
    if (const auto registry = ReferenceManager_RacingSystem::Instance()) registry->FillFromBaseAdditive(*this);
}
