/*
 * Offers the rest of the game static calls that act on simulated cars. A call that is given a car
 * first checks it with Require, then, where it needs a part such as the gearbox, inputs or
 * recorder, fetches that through a helper which warns and returns null if the part is missing.
 * What remains is a field to set or a call to pass on to the car, its part or the scene manager.
 * Photo mode, crash camera and skid marks have managers of their own. The class keeps no state
 * itself.
 */
#include "vehicle/core/torvex.h"

#include "engine/core/log.h"
#include "engine/text/format.h"
#include "engine/text/words.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/damage_fx/cameras/crash_camera.h"
#include "vehicle/damage_fx/cameras/photo_mode.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/driving/input.h"
#include "vehicle/effects/skidmarks.h"
#include "vehicle/extras/recorder.h"

namespace {

// There is always a manager to refer to, because Instance makes one when the open scenes have
// none. So even a call that only clears something can add an object to the scene.
Torvex_SceneManager& Manager() { return *Torvex_SceneManager::Instance(); }

// Reads the asset directly and stays silent when there is none. The message is already built by
// then, whether or not it is logged.
void LogWhenVerbose(const std::string& message) {
    const Ref<Torvex_Settings>& settings = Torvex_Settings::Instance();
    if (settings && settings->verboseLog) LogInfo(message);
}

// The pointer is borrowed from the car's own reference, so use it at once and don't store it. A
// null result has already been reported under the caller's name.
Torvex_Gearbox* GearboxOf(Torvex::Car vehicle, std::string_view caller) {
    if (!Torvex::Require(vehicle, caller)) return nullptr;
    const Ref<Torvex_Gearbox>& gearbox = vehicle->Gearbox();
    return Torvex::Require(static_cast<bool>(gearbox), "Gearbox", vehicle, caller) ? gearbox.Get() : nullptr;
}

Torvex_Input* InputsOf(Torvex::Car vehicle, std::string_view caller) {
    if (!Torvex::Require(vehicle, caller)) return nullptr;
    const Ref<Torvex_Input>& inputs = vehicle->Inputs();
    return Torvex::Require(static_cast<bool>(inputs), "Inputs", vehicle, caller) ? inputs.Get() : nullptr;
}

// The recorder hangs two steps below the car, so each step is checked before the next is taken,
// and the warning names the first one that is missing.
Torvex_Recorder* RecorderOf(Torvex::Car vehicle, std::string_view caller) {
    if (!Torvex::Require(vehicle, caller)) return nullptr;
    const Ref<Torvex_OtherAddons>& addons = vehicle->OtherAddonsManager();
    if (!Torvex::Require(static_cast<bool>(addons), "OtherAddonsManager", vehicle, caller)) return nullptr;
    const Ref<Torvex_Recorder>& recorder = addons->Recorder();
    return Torvex::Require(static_cast<bool>(recorder), "Recorder", vehicle, caller) ? recorder.Get() : nullptr;
}

}  // namespace

bool Torvex::Require(Car vehicle, std::string_view caller) {
    if (vehicle) return true;
    LogWarning(Format("Torvex.{0} skipped: target vehicle is null.", caller));
    return false;
}
// The caller works out "exists" beforehand, usually by asking the car for the part, so the car
// itself must have been checked by then. An empty car is tolerated here only for the message,
// which then says "null".
bool Torvex::Require(bool exists, std::string_view partName, Car vehicle, std::string_view caller) {
    if (exists) return true;
    LogWarning(Format("Torvex.{0} skipped: no {1} on '{2}'.", caller, partName, vehicle ? vehicle->object->name : "null"));
    return false;
}

// --- vehicles ---

Ref<Torvex_CarController> Torvex::SpawnDravik(Car vehiclePrefab, Vector3 position, Quaternion rotation,
                                              bool registerAsPlayerVehicle, bool isControllable, bool isEngineRunning) {
    if (!vehiclePrefab) {
        LogError("Torvex: vehiclePrefab is null! Cannot spawn.");
        return {};
    }
    // This is static and not set on the new car, so it has to come before Clone. It is written on
    // each spawn, true or false, so the value from an earlier spawn doesn't linger.
    Torvex_CarController::SetPendingNeverAutoRegister(!registerAsPlayerVehicle);
    const Ref<SceneObject> object = Clone(Ref<SceneObject>(vehiclePrefab->object), position, rotation);
    // Makes sure the copy is switched on, whatever state the template is in.
    object->SetActive(true);
    const Ref<Torvex_CarController> car = object->Get<Torvex_CarController>();
    car->SetCanControl(isControllable);
    if (registerAsPlayerVehicle) Manager().RegisterPlayer(car);
    // Comes after the registration, so that the engine state asked for by the caller is the last
    // one applied here.
    car->SetEngine(isEngineRunning);
    return car;
}

void Torvex::RegisterPlayerVehicle(Car vehicle) {
    if (Require(vehicle, "RegisterPlayerVehicle")) Manager().RegisterPlayer(vehicle);
}
void Torvex::RegisterPlayerVehicle(Car vehicle, bool isControllable) {
    if (Require(vehicle, "RegisterPlayerVehicle")) Manager().RegisterPlayer(vehicle, isControllable);
}
void Torvex::RegisterPlayerVehicle(Car vehicle, bool isControllable, bool engineState) {
    if (Require(vehicle, "RegisterPlayerVehicle")) Manager().RegisterPlayer(vehicle, isControllable, engineState);
}
void Torvex::DeRegisterPlayerVehicle() { Manager().DeRegisterPlayer(); }

void Torvex::SetControl(Car vehicle, bool isControllable) {
    if (Require(vehicle, "SetControl")) vehicle->canControl = isControllable;
}
void Torvex::SetExternalControl(Car vehicle, bool isExternal) {
    if (Require(vehicle, "SetExternalControl")) vehicle->externalControl = isExternal;
}
void Torvex::SetEngine(Car vehicle, bool engineState) {
    if (Require(vehicle, "SetEngine")) vehicle->SetEngine(engineState);
}

// True means Automatic and false Manual; the car and its gearbox are checked in the overload.
void Torvex::SetAutomaticGear(Car vehicle, bool state) {
    SetAutomaticGear(vehicle, state ? TransmissionType::Automatic : TransmissionType::Manual);
}
void Torvex::SetAutomaticGear(Car vehicle, TransmissionType type) {
    if (Torvex_Gearbox* gearbox = GearboxOf(vehicle, "SetAutomaticGear")) gearbox->transmissionType = type;
}
void Torvex::SetHillStartAssist(Car vehicle, bool state) {
    if (Torvex_Input* inputs = InputsOf(vehicle, "SetHillStartAssist")) inputs->hillStartAssist = state;
}
void Torvex::SetCruiseControl(Car vehicle, bool state) {
    if (Torvex_Input* inputs = InputsOf(vehicle, "SetCruiseControl")) inputs->SetCruiseControl(state);
}
void Torvex::SetCruiseControl(Car vehicle, bool state, float targetSpeed) {
    if (Torvex_Input* inputs = InputsOf(vehicle, "SetCruiseControl")) inputs->SetCruiseControl(state, targetSpeed);
}

void Torvex::Transport(Vector3 position, Quaternion rotation) { Manager().Transport(position, rotation); }
void Torvex::Transport(Car vehicle, Vector3 position, Quaternion rotation) {
    if (Require(vehicle, "Transport")) Manager().Transport(vehicle, position, rotation);
}
void Torvex::Transport(Car vehicle, Vector3 position, Quaternion rotation, bool resetVelocity) {
    if (Require(vehicle, "Transport")) Manager().Transport(vehicle, position, rotation, resetVelocity);
}

// Only raises a flag on the damage part; nothing is mended within this call. The && matters: the
// car is asked for its damage part only once it is known to exist.
void Torvex::Repair(Car car) {
    if (Require(car, "Repair") && Require(static_cast<bool>(car->Damage()), "Damage", car, "Repair"))
        car->Damage()->repairNow = true;
}
// Without a player's car this passes an empty reference on, and the overload warns and returns.
void Torvex::Repair() { Repair(Manager().activePlayerVehicle); }

// --- recording ---

void Torvex::StartStopRecord(Car vehicle) {
    if (Torvex_Recorder* recorder = RecorderOf(vehicle, "StartStopRecord")) recorder->Record();
}
void Torvex::StartStopReplay(Car vehicle) {
    if (Torvex_Recorder* recorder = RecorderOf(vehicle, "StartStopReplay")) recorder->Play();
}
void Torvex::StartStopReplay(Car vehicle, const Ref<RecordedClip>& recordedClip) {
    if (Torvex_Recorder* recorder = RecorderOf(vehicle, "StartStopReplay")) recorder->Play(recordedClip);
}
void Torvex::StopRecordReplay(Car vehicle) {
    if (Torvex_Recorder* recorder = RecorderOf(vehicle, "StopRecordReplay")) recorder->Stop();
}

// --- handling presets ---

void Torvex::SetBehavior(int behaviorIndex) {
    Manager().SetBehavior(behaviorIndex);
    LogWhenVerbose(Format("Behavior has been changed to {0}", behaviorIndex));
}
void Torvex::SetBehavior(std::string_view behaviorName) {
    const int index = GetBehaviorIndexByName(behaviorName);
    // Place 0 is a valid preset, so only negative results count as not found. A missing settings
    // asset ends in the same warning.
    if (index >= 0) SetBehavior(index);
    else LogWarning(Format("Behavior preset '{0}' not found.", behaviorName));
}
void Torvex::ClearBehavior() { Manager().ClearBehavior(); }

// Searches the asset's list from the front, so of two presets with the same name the first is
// found. With presets named "A" and "B", "b" gives 1.
int Torvex::GetBehaviorIndexByName(std::string_view behaviorName) {
    if (behaviorName.empty() || !Torvex_Settings::Instance()) return -1;
    const List<Ref<Torvex_BehaviorType>>& presets = Torvex_Settings::Instance()->behaviorTypes;
    auto found = std::ranges::find_if(presets, [&](const Ref<Torvex_BehaviorType>& preset) {
        // Empty entries are skipped but still counted, so the result is the true place in the
        // list.
        return preset && EqualIgnoringCase(preset->behaviorName, behaviorName);
    });
    return found == presets.end() ? -1 : static_cast<int>(found - presets.begin());
}
Ref<Torvex_BehaviorType> Torvex::GetBehaviorByName(std::string_view behaviorName) {
    const int index = GetBehaviorIndexByName(behaviorName);
    // An index of 0 or more also proves that the settings asset exists, since the search returns
    // -1 without it.
    return index < 0 ? nullptr : Torvex_Settings::Instance()->behaviorTypes[static_cast<size_t>(index)];
}

// --- controls, cameras, the ground ---

void Torvex::SetMobileController(Torvex_Settings::MobileController mode) {
    Manager().SetMobileController(mode);
    LogWhenVerbose(Format("Mobile Controller has been changed to {0}", mode));
}
void Torvex::ChangeCamera() { Manager().ChangeCamera(); }

void Torvex::CleanSkidmarks() {
    // Without a skid mark manager there is nothing to wipe, so this does nothing and gives no
    // warning.
    if (const Ref<Torvex_SkidmarksManager>& skidmarks = Torvex_SkidmarksManager::Instance()) skidmarks->CleanSkidmarks();
}
void Torvex::CleanSkidmarks(int index) {
    if (const Ref<Torvex_SkidmarksManager>& skidmarks = Torvex_SkidmarksManager::Instance()) skidmarks->CleanSkidmarks(index);
}

void Torvex::EnterPhotoMode() { Torvex_PhotoMode::Instance()->EnterPhotoMode(); }
void Torvex::ExitPhotoMode() { Torvex_PhotoMode::Instance()->ExitPhotoMode(); }
void Torvex::CapturePhoto() { Torvex_PhotoMode::Instance()->CapturePhoto(); }
void Torvex::CyclePhotoCameraMode() { Torvex_PhotoMode::Instance()->CyclePhotoCameraMode(); }
void Torvex::SetPhotoCameraMode(PhotoCameraMode mode) { Torvex_PhotoMode::Instance()->SetCameraMode(mode); }
void Torvex::SetPhotoFieldOfView(float fieldOfView) { Torvex_PhotoMode::Instance()->SetFieldOfView(fieldOfView); }

// Returns false without a warning when there is no player's car; otherwise the answer is that of
// BeginSequence.
bool Torvex::TriggerCrashCam() {
    const Ref<Torvex_CarController>& car = Manager().activePlayerVehicle;
    if (!car) return false;
    const Vector3 forward = car->transform->Forward();
    // Passes a point two units ahead of the car and the direction from there back to it. A car at
    // (0, 0, 10) that faces +z gives (0, 0, 12) and (0, 0, -1).
    return Torvex_CrashCamera::Instance()->BeginSequence(car, car->transform->Position() + forward * 2, -forward);
}
void Torvex::CancelCrashCam() {
    // Ends only a sequence that is running; otherwise the crash camera's instance isn't even asked
    // for.
    if (IsCrashCamActive()) Torvex_CrashCamera::Instance()->EndSequence();
}
// Read from the class itself, so asking needs no instance.
bool Torvex::IsCrashCamActive() { return Torvex_CrashCamera::IsActive; }
