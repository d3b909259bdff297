/*
 * Names the fields of the car's reference holder and of its raycaster entries, so that the engine
 * can handle them by name. The text after FIELD must match the member in the header. Nothing is
 * computed here.
 */
#include "presentation/car_references.h"

#include "cars/spawning/car_database_holder.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/collider.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "presentation/race_cameras/rig/camera_switcher.h"
#include "vehicle_bridge/parts/lod_controller.h"

DESCRIBE(VisibilityRaycasterEntry) {
    FIELD(Collider);
    FIELD(Renderer);
    FIELD(LayerMask);
}

DESCRIBE(CarReferenceHolderOnCarPrefab) {
    FIELD(carDatabaseHolder);
    FIELD(BodyMeshRenderer);
    FIELD(lODControllers);
    FIELD(checkPointTriggerCollider);
    FIELD(cameraRig);
    FIELD(inRaceCamRigCameraSwitcher);
    FIELD(raceCameraDirector);
    // This reference, driverSeat and frontRightCameraPosition are the ones marked as allowed to be
    // empty, so code that uses them has to test them first.
    FIELD(cockpit).MayBeEmpty();
    FIELD(hideInCockpitRenderers);
    FIELD(hideInCockpitSceneObjects);
    // Centres and half heights are parallel lists: entry 1 here belongs to entry 1 there, so both
    // must be changed together.
    FIELD(cockpitMirrorCenters);
    FIELD(cockpitMirrorHalfHeights);
    FIELD(steeringWheel);
    FIELD(driverSeat).MayBeEmpty();
    FIELD(frontLeftCameraPosition);
    FIELD(frontRightCameraPosition).MayBeEmpty();
    FIELD(thumbnailFOV);
    FIELD(nitroParticles);
    FIELD(brakeLightEffectsRenderers);
    FIELD(tailLightEffectsRenderers);
    FIELD(headLightEffectsRenderers);
    FIELD(visibilityRaycasterColliders);
    FIELD(WheelSmokeTireParticlesInGarageForSmokeColor);
    FIELD(WheelSmokeMainParticlesInGarageForSmokeColor);
    FIELD(FrontWheelPivots);
    FIELD(RearWheelPivots);
}
