#include "ui/race/hud/instruments.h"

#include "cars/spawning/dravik_proxy.h"
#include "engine/ui/label.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/unit_helper.h"
#include "foundation/save/variables.h"
#include "race/core/reference_manager_racing_system.h"
#include "ui/race/hud/segmented_arc.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(KMHAndMPHUI) {
    FIELD(speedVariable).MayBeEmpty();
    FIELD(kmhValueText);
    FIELD(kmhLabelText);
    FIELD(tabularDigitWidthEm);
}
DESCRIBE(RpmUI) {
    FIELD(RPMNeedle);
    FIELD(fakeRPM).MayBeEmpty();
    FIELD(gearLabel);
    FIELD(rpmArc).MayBeEmpty();
    FIELD(nitroArc).MayBeEmpty();
}
DESCRIBE(GearUI) { FIELD(gearText); }

namespace {

ActiveCarDravikVariablesHolder_SO& PlayerCarVariables() {
    return *ReferenceManager_RacingSystem::Instance()->playerActiveCarDravikValuesHolder;
}

std::string GearText(int fromOne) { return fromOne == 0 ? "N" : std::to_string(fromOne); }

}  // namespace

void KMHAndMPHUI::FirstInit() {
    ElementBaseUpdate::FirstInit();
    if (!speedVariable) speedVariable = PlayerCarVariables().speed;
    if (tabularDigitWidthEm > 0) tabularDigits.emplace(tabularDigitWidthEm, 1000);
}

void KMHAndMPHUI::OnEnableInit() {
    ElementBaseUpdate::OnEnableInit();
    kmhValueText->SetEnabled(true);
    kmhLabelText->SetEnabled(true);
    kmhLabelText->SetText(UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings());
}

void KMHAndMPHUI::OnDisableInit() {
    ElementBaseUpdate::OnDisableInit();
    kmhValueText->SetEnabled(false);
    kmhLabelText->SetEnabled(false);
}

void KMHAndMPHUI::UpdateInit(float) {
    const int speed = std::abs(UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(speedVariable->Value));
    if (std::exchange(oldSpeedValue, speed) == speed) return;
    if (tabularDigits) kmhValueText->SetText(tabularDigits->Get(speed));
    else kmhValueText->SetText(ToText(speed, "000"));
}

void RpmUI::FirstInit() {
    KMHAndMPHUI::FirstInit();
    if (!fakeRPM) fakeRPM = PlayerCarVariables().rpm;
    if (nitroArc) nitroFillAmount = PlayerCarVariables().nitroFillAmount;
}

void RpmUI::OnEnableInit() {
    KMHAndMPHUI::OnEnableInit();
    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&RpmUI::OnPlayerCarSpawned>(this));
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&RpmUI::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnGearChangedTo, Bind<&RpmUI::OnGearChangedTo>(this));
}

void RpmUI::OnDisableInit() {
    KMHAndMPHUI::OnDisableInit();
    subscriptions.Clear();
}

void RpmUI::UpdateInit(float deltaTime) {
    KMHAndMPHUI::UpdateInit(deltaTime);
    RPMNeedle->SetLocalAngles({0, 0, NeedleAngle(fakeRPM->Value)});
    if (rpmArc) rpmArc->SetPart(fakeRPM->Value / kScaleEnd);
    if (nitroArc) nitroArc->SetPart(nitroFillAmount->Value);
    const bool reverses = playerCarObj && playerCarObj->Dravik_IsInReverseGear();
    if (std::exchange(isReversing, reverses) != reverses) ShowGear(shownGear);
}

void RpmUI::ShowGear(int fromOne) {
    shownGear = fromOne;
    gearLabel->SetText(isReversing ? "R" : GearText(fromOne));
}

void RpmUI::OnPlayerCarSpawned(Ref<IDravikProxy> car) {
    playerCarObj = std::move(car);
    ShowGear(0);
}

// After a rolling start the car is in a higher gear already.
void RpmUI::OnRaceStarted() {
    ShowGear(playerCarObj ? std::max(playerCarObj->Dravik_CurrentGear() + 1, 1) : 1);
}

void RpmUI::OnGearChangedTo(Ref<IDravikProxy> car, int gear) {
    if (car == playerCarObj) ShowGear(gear + 1);
}

void GearUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(RaceHub::OnGearChangedTo, Bind<&GearUI::OnGearChangedTo>(this));
    Write();
}

void GearUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void GearUI::Write() { gearText->SetText(GearText(PlayerCarVariables().gear->Value)); }
