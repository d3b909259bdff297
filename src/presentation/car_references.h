#pragma once

#include "engine/assets/layer_set.h"
#include "engine/objects/scene_object.h"
#include "foundation/scenes/reference_manager_base.h"

class CarDatabaseHolder;
class Collider;
class DriverSeat;
class InRaceCamRigCameraSwitcher;
class LODController;
class MeshRenderer;
class ParticleSystem;
class RaceCameraDirector;
class Renderer;

// A renderer that is drawn only while enough of a collider can be seen.
struct VisibilityRaycasterEntry {
    Ref<::Collider> Collider;  // a sphere or a box
    Ref<::Renderer> Renderer;
    LayerSet LayerMask;  // what blocks the view
};

// Where things are in a car's tree of objects, so that nobody has to search it. It stands on the root.
class CarReferenceHolderOnCarPrefab : public ReferenceManager_Base {
public:
    Ref<CarDatabaseHolder> carDatabaseHolder;
    Ref<MeshRenderer> BodyMeshRenderer;
    List<Ref<LODController>> lODControllers;
    Ref<Transform> checkPointTriggerCollider;

    // Race cameras
    Ref<SceneObject> cameraRig;
    Ref<InRaceCamRigCameraSwitcher> inRaceCamRigCameraSwitcher;
    Ref<RaceCameraDirector> raceCameraDirector;

    // Cockpit
    Ref<SceneObject> cockpit;  // the finer cabin, which is shown only from within
    List<Ref<Renderer>> hideInCockpitRenderers;
    List<Ref<SceneObject>> hideInCockpitSceneObjects;
    List<Vector3> cockpitMirrorCenters;    // in the car's space
    List<float> cockpitMirrorHalfHeights;  // m, one for each centre
    Ref<Transform> steeringWheel;
    Ref<DriverSeat> driverSeat;

    // Pictures of the car
    Ref<Transform> frontLeftCameraPosition, frontRightCameraPosition;
    float thumbnailFOV = 20;  // degrees

    // Effects
    List<Ref<ParticleSystem>> nitroParticles;
    List<Ref<Renderer>> brakeLightEffectsRenderers, tailLightEffectsRenderers, headLightEffectsRenderers;  // glows
    List<VisibilityRaycasterEntry> visibilityRaycasterColliders;
    List<Ref<ParticleSystem>> WheelSmokeTireParticlesInGarageForSmokeColor, WheelSmokeMainParticlesInGarageForSmokeColor;

    List<Ref<Transform>> FrontWheelPivots, RearWheelPivots;
};
