/*
 * Fills the garage's pads with cars and points its cameras at one of them. The pads' ids come from
 * the previewed car, if there is one, or else from the active garage; InstantiateCars starts a
 * spawner for each pad with an id, and OnCarInstantiated seats the car, reveals it once it is
 * dressed and may hand it to the cameras. A change of ids while cars are shown releases them and
 * spawns anew. StartInit must supply the pads before anything can appear.
 */
#include "ui/garage_store/garage/garage_cars.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/garage.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/paint/car_material_name.h"
#include "cars/spawning/car_database_holder.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "engine/camera/virtual_camera.h"
#include "engine/physics/physics.h"
#include "engine/physics/wheel_collider.h"
#include "engine/render/renderer.h"
#include "foundation/events/hubs.h"
#include "ui/garage_store/garage/garage_pads.h"

DESCRIBE(InstantiateCarsInGarage) { FIELD(garageSO); }

// --- which car stands where ---

void InstantiateCarsInGarage::OnEnableInit() {
    MonoInit_Base::OnEnableInit();
    subscriptions.Add(CarHub::OnGarageUpdated, Bind<&InstantiateCarsInGarage::UpdateCarIds>(this));
    subscriptions.Add(CarHub::OnActiveCarChanged, Bind<&InstantiateCarsInGarage::OnActiveCarChanged>(this));
    subscriptions.Add(CarHub::OnPreviewCarChanged, Bind<&InstantiateCarsInGarage::OnPreviewCarChanged>(this));
}

void InstantiateCarsInGarage::OnDisableInit() {
    MonoInit_Base::OnDisableInit();
    subscriptions.Clear();
    // A preview does not outlast the disabling; the next time the pads get the garage's own cars.
    previewCarId.clear();
    ReleaseCars();
}

void InstantiateCarsInGarage::StartInit(const Ref<InstantiatePosHolder>& places) {
    instantiatePositions = places->instantiatePosIdList;
    UpdateCarIds();
}

void InstantiateCarsInGarage::OnActiveCarChanged(Ref<CarDatabase_SO> car) {
    // After a preview the pads hold only the previewed car, so they must be filled again even if
    // the new active car stands on one of them. Otherwise turning the cameras is enough.
    const bool previewed = !std::exchange(previewCarId, {}).empty();
    const Ref<InstantiatePosID> pad = car ? PadOf(car->id) : nullptr;
    if (pad && !previewed) AssignGarageCameraTargets(pad->carTransform);
    else UpdateCarIds();
}

void InstantiateCarsInGarage::OnPreviewCarChanged(Ref<CarDatabase_SO> car) {
    // Previewing the active car counts as no preview, which brings the whole garage back.
    const std::string id = car && car != AllCarsDatabase_SO::Instance()->ActiveCarDatabase() ? car->id : "";
    if (std::exchange(previewCarId, id) != id) UpdateCarIds();
}

List<std::string> InstantiateCarsInGarage::WantedCarIds() const {
    return previewCarId.empty() ? garageSO->ActiveGarageCarIdList() : List<std::string>{previewCarId};
}

void InstantiateCarsInGarage::UpdateCarIds() {
    const List<std::string> ids = WantedCarIds();
    // With three pads and two ids the third pad gets an empty id and stays free; ids beyond the
    // last pad are not shown.
    for (size_t i = 0; i < instantiatePositions.size(); ++i)
        instantiatePositions[i]->instantiatedCarID = i < ids.size() ? ids[i] : "";
    // While nothing is shown only the ids are noted, and ShowCars spawns from them later.
    if (!isShowingNow) return;
    ReleaseCars();
    InstantiateCars();
}

Ref<InstantiatePosID> InstantiateCarsInGarage::PadOf(const std::string& carId) const {
    for (const Ref<InstantiatePosID>& pad : instantiatePositions)
        if (pad->instantiatedCarID == carId) return pad;
    return {};
}

// --- coming ---

void InstantiateCarsInGarage::ShowCars(bool show) {
    if (show) {
        // Showing again within the delay keeps the cars that are still there.
        releaseDelayedCoroutine.Stop();
        if (!isShowingNow) InstantiateCars();
    } else if (!releaseDelayedCoroutine && IsObjectActive()) {
        releaseDelayedCoroutine = StartRoutine(ReleaseDelayed());
    }
}

void InstantiateCarsInGarage::InstantiateCars() {
    loadedCarCount = 0;
    isShowingNow = true;
    for (const Ref<InstantiatePosID>& pad : instantiatePositions) {
        if (pad->instantiatedCarID.empty()) continue;
        pad->SetLoadingCirclesController(true);
        const Ref<CarDatabase_SO> car = AllCarsDatabase_SO::Instance()->GetCarSOByID(pad->instantiatedCarID);
        instantiateCarHelperList.push_back(New<CarInstantiateHelper>(car, CarPlayerType::PLAYER, pad->transform,
                                                                     Bind<&InstantiateCarsInGarage::OnCarInstantiated>(this)));
    }
    // With no car to wait for, no callback would come to raise this.
    if (instantiateCarHelperList.empty()) CarHub::AllCarsInGarageAreInstantiated();
}

void InstantiateCarsInGarage::OnCarInstantiated(Ref<SceneObject> car) {
    const std::string id = car->Get<CarDatabaseHolder>()->CarDatabaseSO->id;
    if (const Ref<InstantiatePosID> pad = PadOf(id)) {
        pad->carTransform = car->transform;
        SeatCarOnSpawnPlane(*car, pad->transform->Position().y);
        StartRoutine(RevealWhenCustomized(pad, car->GetInChildren<CarCustomizationManager>(true)));
    }
    // Comes after the seating, so the cameras get a car that already stands at its final height.
    if (ShouldUseAsCameraTarget(id)) AssignGarageCameraTargets(car->transform);
    // The last of the started cars raises the event: with three spawners, the third callback.
    if (++loadedCarCount == instantiateCarHelperList.Count()) CarHub::AllCarsInGarageAreInstantiated();
}

// A frozen car does not sink onto its springs: they are shortened to where it would rest.
void InstantiateCarsInGarage::SeatCarOnSpawnPlane(const SceneObject& car, float padHeight) {
    float lowest = INFINITY;
    for (const Ref<WheelCollider>& wheel : car.GetAllInChildren<WheelCollider>(true)) {
        // A distance of 0.2 with a target position of 0.5 becomes 0.1. The result is stored in the
        // wheel, so a second call for the same car would shorten it again, to 0.05.
        wheel->suspensionDistance = std::max(wheel->suspensionDistance * wheel->suspensionSpring.targetPosition, 0.0001f);
        lowest = std::min(lowest, wheel->transform->ToWorld(wheel->center).y - wheel->suspensionDistance - wheel->radius);
    }
    // A car without wheel colliders has no lowest point and stays where it was spawned.
    if (std::isinf(lowest)) return;
    // Moves the car so that its lowest wheel ends GroundSinkMeters below the pad's height.
    car.transform->SetPosition(car.transform->Position() + Vector3::Up() * (padHeight - GroundSinkMeters - lowest));
    Physics::SyncTransforms();
}

// Renderers may still appear while it is being dressed, so they are looked for in every frame.
Routine InstantiateCarsInGarage::RevealWhenCustomized(Ref<InstantiatePosID> pad, Ref<CarCustomizationManager> looks) {
    const Ref<Transform> car = pad->carTransform;
    List<Ref<Renderer>> hidden;
    while (car && looks && !looks->IsCustomizationApplied()) {
        // Only renderers that were not off before are noted, so those switched off elsewhere stay
        // off at the end, and none is noted twice.
        for (const Ref<Renderer>& renderer : car->GetAllInChildren<Renderer>(true))
            if (!std::exchange(renderer->forcedOff, true)) hidden.push_back(renderer);
        co_await NextFrame();
        // The pad may already belong to another car, so its loading circles are left alone.
        if (pad->carTransform != car) co_return;  // it was released meanwhile
    }
    for (const Ref<Renderer>& renderer : hidden)
        if (renderer) renderer->forcedOff = false;
    ReflectionContent::MarkChanged();
    pad->SetLoadingCirclesController(false);
}

bool InstantiateCarsInGarage::ShouldUseAsCameraTarget(const std::string& carId) const {
    if (!previewCarId.empty()) return carId == previewCarId;
    // The first car to arrive gets the cameras, and the active car takes them over when it comes;
    // the others do not.
    return !currentCameraTarget || carId == AllCarsDatabase_SO::Instance()->activeCarID;
}

void InstantiateCarsInGarage::AssignGarageCameraTargets(const Ref<Transform>& car) {
    if (!car) return;
    currentCameraTarget = car;
    for (const Ref<VirtualCameraBase>& camera : GetAllInChildren<VirtualCameraBase>(true)) {
        // Cameras with a fixed target keep what they follow.
        if (!camera->Get<CamRigFixedTarget>()) camera->follow = car;
        // Marks the state from before the change as no longer valid, since it belongs to the
        // earlier target.
        if (camera.As<VirtualCamera>()) camera->previousStateIsValid = false;
    }
}

// --- going ---

Routine InstantiateCarsInGarage::ReleaseDelayed() {
    co_await RealSeconds(ReleaseDelay);
    ReleaseCars();
}

void InstantiateCarsInGarage::ReleaseCars() {
    // Until the next car is there the cameras stay where they are, on the pad.
    if (!instantiatePositions.empty() && instantiatePositions[0]) AssignGarageCameraTargets(instantiatePositions[0]->transform);
    // The list is emptied first, so the next InstantiateCars counts only its own spawners.
    for (const Ref<CarInstantiateHelper>& spawner : std::exchange(instantiateCarHelperList, {})) spawner->ReleaseInstance();
    for (const Ref<InstantiatePosID>& pad : instantiatePositions) {
        if (!pad) continue;
        pad->ResetInstantiate();
        pad->SetLoadingCirclesController(false);
    }
    // The call above made the pad the target. Left so, the first car to arrive would no longer get
    // the cameras, only the active or previewed one.
    currentCameraTarget = nullptr;
    isShowingNow = false;
    ReflectionContent::MarkChanged();
}
