#include "presentation/race_cameras/rig/camera_rig_fit.h"

#include "engine/camera/parts/camera_clearance.h"
#include "engine/camera/parts/camera_follow.h"
#include "engine/camera/parts/rotation_composer.h"
#include "engine/physics/collider.h"
#include "presentation/car_references.h"
#include "presentation/race_cameras/rig/camera_director.h"

DESCRIBE(CameraRigFit) {
    FIELD(usualHeight);
    FIELD(rise);
    FIELD(setBack);
    FIELD(aimRise);
    FIELD(arcRise);
}

void CameraRigFit::Awake() {
    const Ref<CarReferenceHolderOnCarPrefab> car = GetInParents<CarReferenceHolderOnCarPrefab>();
    if (!car) return;
    const BoxCollider& whole = *car->checkPointTriggerCollider->Get<BoxCollider>();
    const float taller = std::max(whole.Center().y + whole.Size().y / 2 - usualHeight, 0.f);
    Get<RaceCameraDirector>()->moreArc = arcRise * taller;
    for (const Ref<CameraFollow>& follower : GetAllInChildren<CameraFollow>(true)) {
        follower->followOffset += Vector3{0, rise, Sign(follower->followOffset.z) * setBack} * taller;
        follower->Get<RotationComposer>()->targetOffset.y += aimRise * taller;
        follower->Get<CameraClearance>()->pivotHeight += taller;
    }
}
