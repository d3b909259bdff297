#pragma once

#include "vehicle/core/drivetrain_types.h"
#include "vehicle/core/settings.h"

class RecordedClip;
class Torvex_CarController;
enum class PhotoCameraMode;

// What other parts of the game do with simulated cars. Where the car or the part that it takes is missing, each of these
// warns and does nothing.
class Torvex {
public:
    using Car = const Ref<Torvex_CarController>&;

    // Empty when there is no template.
    static Ref<Torvex_CarController> SpawnDravik(Car vehiclePrefab, Vector3 position, Quaternion rotation,
                                                 bool registerAsPlayerVehicle, bool isControllable, bool isEngineRunning);

    static void RegisterPlayerVehicle(Car vehicle);
    static void RegisterPlayerVehicle(Car vehicle, bool isControllable);
    static void RegisterPlayerVehicle(Car vehicle, bool isControllable, bool engineState);
    static void DeRegisterPlayerVehicle();

    static void SetControl(Car vehicle, bool isControllable);
    static void SetExternalControl(Car vehicle, bool isExternal);
    static void SetEngine(Car vehicle, bool engineState);
    static void SetAutomaticGear(Car vehicle, bool state);
    static void SetAutomaticGear(Car vehicle, TransmissionType type);
    static void SetHillStartAssist(Car vehicle, bool state);
    static void SetCruiseControl(Car vehicle, bool state);
    static void SetCruiseControl(Car vehicle, bool state, float targetSpeed);  // km/h

    static void Transport(Vector3 position, Quaternion rotation);  // the player's vehicle
    static void Transport(Car vehicle, Vector3 position, Quaternion rotation);
    static void Transport(Car vehicle, Vector3 position, Quaternion rotation, bool resetVelocity);

    static void Repair(Car car);
    static void Repair();  // the player's vehicle

    static void StartStopRecord(Car vehicle);
    static void StartStopReplay(Car vehicle);
    static void StartStopReplay(Car vehicle, const Ref<RecordedClip>& recordedClip);
    static void StopRecordReplay(Car vehicle);

    // Handling presets, by their place in the settings or by name, whatever the case of its letters.
    static void SetBehavior(int behaviorIndex);
    static void SetBehavior(std::string_view behaviorName);
    static void ClearBehavior();
    static int GetBehaviorIndexByName(std::string_view behaviorName);  // -1: there is none
    static Ref<Torvex_BehaviorType> GetBehaviorByName(std::string_view behaviorName);

    static void SetMobileController(Torvex_Settings::MobileController mode);
    static void ChangeCamera();
    static void CleanSkidmarks();
    static void CleanSkidmarks(int index);  // of one kind of ground

    static void EnterPhotoMode();
    static void ExitPhotoMode();
    static void CapturePhoto();
    static void CyclePhotoCameraMode();
    static void SetPhotoCameraMode(PhotoCameraMode mode);
    static void SetPhotoFieldOfView(float fieldOfView);

    static bool TriggerCrashCam();  // of the player's vehicle; false: it can't now
    static void CancelCrashCam();
    static bool IsCrashCamActive();

    static bool Require(Car vehicle, std::string_view caller);
    static bool Require(bool exists, std::string_view partName, Car vehicle, std::string_view caller);
};
