#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class CarCustomizationManager;
class CarDatabase_SO;
class CarInstantiateHelper;
class Garage_SO;
class InstantiatePosHolder;
class InstantiatePosID;

// Puts the player's car on its pad in the main menu, or the one that he looks at in the store, and points the cameras at it.
// A car is only seen once it wears its looks.
class InstantiateCarsInGarage : public MonoInit_Base {
public:
    static constexpr float GroundSinkMeters = 0.004f;  // so that no light shows below the tyres
    static constexpr float ReleaseDelay = 1;           // s of real time: screens that hand over to each other keep the cars

    Ref<Garage_SO> garageSO;

    void StartInit(const Ref<InstantiatePosHolder>& places);  // in the first frame
    void ShowCars(bool show);
    static void SeatCarOnSpawnPlane(const SceneObject& car, float padHeight);

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnActiveCarChanged(Ref<CarDatabase_SO> car);
    void OnPreviewCarChanged(Ref<CarDatabase_SO> car);
    void UpdateCarIds();
    List<std::string> WantedCarIds() const;

    void InstantiateCars();
    void OnCarInstantiated(Ref<SceneObject> car);
    Routine RevealWhenCustomized(Ref<InstantiatePosID> pad, Ref<CarCustomizationManager> looks);
    Ref<InstantiatePosID> PadOf(const std::string& carId) const;
    bool ShouldUseAsCameraTarget(const std::string& carId) const;
    void AssignGarageCameraTargets(const Ref<Transform>& car);

    Routine ReleaseDelayed();
    void ReleaseCars();

    List<Ref<InstantiatePosID>> instantiatePositions;
    List<Ref<CarInstantiateHelper>> instantiateCarHelperList;
    std::string previewCarId;  // in place of the garage's
    int loadedCarCount = 0;
    bool isShowingNow = false;
    Ref<Transform> currentCameraTarget;
    RunningRoutine releaseDelayedCoroutine;
    Subscriptions subscriptions{this};
};
