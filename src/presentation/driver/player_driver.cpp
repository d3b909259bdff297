/*
 * Seats the chosen character's figure in the car and connects its arms to the wheel, the steering
 * input and the gearbox. Init collects the references and picks the first character, SetCharacter
 * starts a load, and Apply exchanges the figures once it is done. These steps share `pending`: a
 * finished load counts only while its character is still the pending one. Steering input, gear
 * source and camera director are kept here and handed to each new rig, because they can be there
 * before any figure is.
 */
#include "presentation/driver/player_driver.h"

#include "cars/catalogue/driver_characters.h"
#include "presentation/car_references.h"
#include "presentation/driver/driver_character_loader.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/driver/driver_visibility.h"
#include "presentation/driver/rig/player_driver_ik.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(PlayerDriver) { FIELD(catalog); }

namespace {

void WarnOfPlayerDriver(const std::string& about, const char* text) { LogWarning("PlayerDriver: " + about + text); }

}  // namespace

void PlayerDriver::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    holder = controller->Get<CarReferenceHolderOnCarPrefab>();
    seat = holder->driverSeat;
    if (seat && seat->noDriver) return;
    if (!HasAllItNeeds()) return WarnOfPlayerDriver(holder->object->name, " icin koltuk / karakter katalogu / direksiyon eksik.");
    // Read before a figure is bound, and kept for those that come later, when the wheel may
    // already be turned.
    wheelNeutralLocalRotation = holder->steeringWheel->LocalRotation();
    controller->TryGetCarComponent(gearSource);
    director = holder->raceCameraDirector;
    const Ref<DriverCharacter_SO> selected = DriverCharacterLoader::PlayerSelected();
    SetCharacter(selected ? selected : seat->character);
}

bool PlayerDriver::HasAllItNeeds() const { return seat && catalog && holder && holder->steeringWheel; }

void PlayerDriver::SetActiveCarDravikVariables(const Ref<ActiveCarDravikVariablesHolder_SO>& variables) {
    RaceCarComponent::SetActiveCarDravikVariables(variables);
    steerInput = variables->steerInput;
    // Without a rig the input just stays in steerInput, and Apply passes it on.
    if (driverIK) driverIK->SetSteerInput(steerInput);
}

void PlayerDriver::OnEnableInit() {
    RaceCarComponent::OnEnableInit();
    // Apply reads this flag, so a figure that arrives while the component is disabled is bound
    // only at the next enable.
    enabledInit = true;
    if (visibility) visibility->Bind(director);
}

void PlayerDriver::OnDisableInit() {
    RaceCarComponent::OnDisableInit();
    enabledInit = false;
    if (visibility) visibility->Unbind();
}

void PlayerDriver::SetCharacter(const Ref<DriverCharacter_SO>& character) {
    if (!HasAllItNeeds() || seat->noDriver) return;
    const Ref<DriverCharacter_SO> resolved = catalog->Resolve(character);
    if (!DriverCharacterLoader::HasPrefab(resolved))
        return WarnOfPlayerDriver(holder->object->name, " icin karakterin oyuncu prefab'i yok.");
    // Also the one who sits there already calls off another who is still loading.
    pending = resolved == Character && driverIK ? nullptr : resolved;
    if (pending) ::StartRoutine(ApplyWhenLoaded(this, resolved));
}

// Both arguments are taken by value, since the routine can outlive the call that started it.
Routine PlayerDriver::ApplyWhenLoaded(Ref<PlayerDriver> self, Ref<DriverCharacter_SO> character) {
    const Ref<AssetLoad> load = DriverCharacterLoader::Load(character);
    if (!load->IsDone()) co_await *load;
    // Things may have changed during the wait. If B and then C are chosen, pending is C and B's
    // load is dropped, whichever ends first. If B is chosen twice it is applied once, because
    // Apply clears pending.
    if (self && self->pending == character && load->GetStatus() != AssetLoad::Status::Released)
        self->Apply(character, load->Result<SceneObject>());
}

void PlayerDriver::Apply(const Ref<DriverCharacter_SO>& character, const Ref<SceneObject>& figure) {
    pending = nullptr;
    if (!figure) return WarnOfPlayerDriver(character->name, " prefab'i yuklenemedi.");
    // Must be read before RemoveDriver empties driverIK, so that the new hands start at the angle
    // the old ones had reached. A failed load has returned by now and leaves the old figure
    // seated.
    const float startAngle = driverIK ? driverIK->CurrentWheelAngle() : 0;
    RemoveDriver();
    Character = character;
    driverIK = Spawn(*character, figure, startAngle);
    if (!driverIK) return;
    driverIK->SetGearSource(gearSource);
    driverIK->SetSteerInput(steerInput);
    visibility = driverIK->Get<DriverVisibility>();
    if (enabledInit && visibility) visibility->Bind(director);
}

Ref<PlayerDriverIK> PlayerDriver::Spawn(const DriverCharacter_SO& character, const Ref<SceneObject>& figure, float startAngle) {
    const Ref<PlayerDriverIK> rig = seat->Receive(figure, -character.pelvisOffset, holder->object->layer)->Get<PlayerDriverIK>();
    if (rig) rig->Bind(holder->steeringWheel, seat->leftHandGrip, seat->rightHandGrip, wheelNeutralLocalRotation, startAngle);
    else WarnOfPlayerDriver(character.name, " prefab'inda PlayerDriverIK yok.");
    return rig;
}

// Does nothing if nobody sits there. The members are emptied before the figure is switched off and
// destroyed, so that no later call reaches it through them.
void PlayerDriver::RemoveDriver() {
    if (const Ref<DriverVisibility> leaving = std::exchange(visibility, nullptr)) leaving->Unbind();
    const Ref<PlayerDriverIK> leaving = std::exchange(driverIK, nullptr);
    if (!leaving) return;
    leaving->object->SetActive(false);
    Destroy(leaving->object);
}
