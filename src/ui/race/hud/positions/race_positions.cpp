#include "ui/race/hud/positions/race_positions.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/driver.h"
#include "cars/spawning/dravik_proxy.h"
#include "engine/ui/label.h"
#include "foundation/events/hubs.h"
#include "foundation/save/variables.h"
#include "foundation/types/races.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "ui/account/user_profile_avatar_ui.h"
#include "ui/race/hud/played_race.h"
#include "ui/race/hud/positions/checkpoint_progress.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(CarPositionsUI) { FIELD(sliders); }
DESCRIBE(OpponentPositionBarUI) {
    FIELD(playerSlider);
    FIELD(opponentSlider);
    FIELD(root);
}
DESCRIBE(RacePositionsUI) {
    FIELD(myCarPosition).MayBeEmpty();
    FIELD(racePositionsText);
    FIELD(positionLabelText);
    FIELD(positionSlashText);
    FIELD(totalCarCountText);
}
DESCRIBE(DriverUserProfileSetter) {
    FIELD(isOpponent);
    FIELD(opponentIndex);
    FIELD(userProfileAvatarUI);
}

void CarPositionsUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&CarPositionsUI::OnPlayerCarSpawned>(this));
    for (auto* spawned : {&CarHub::OnAICarSpawned, &CarHub::OnMultiplayerClientCarSpawned, &CarHub::OnGhostCarSpawned})
        subscriptions.Add(*spawned, Bind<&CarPositionsUI::OnOtherCarSpawned>(this));
}

void CarPositionsUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void CarPositionsUI::OnPlayerCarSpawned(Ref<IDravikProxy> car) { sliders[0]->Prepare(car->carTransform()); }
void CarPositionsUI::OnOtherCarSpawned(Ref<IDravikProxy> car) { sliders[1]->Prepare(car->carTransform()); }

void OpponentPositionBarUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&OpponentPositionBarUI::OnPlayerCarSpawned>(this));
    subscriptions.Add(CarHub::OnAICarSpawned, Bind<&OpponentPositionBarUI::OnAICarSpawned>(this));
    const bool hasRival = PlayedObjective<BeatOpponentObjective>() || PlayedObjective<FinishFirstObjective>();
    opponentSlider->ToggleSliderHandleRect((hasRival && PlayedRace()->RaceType() == RaceType::STREET) ||
                                           PlayedObjective<EscapeFromPoliceObjective>());
}

void OpponentPositionBarUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void OpponentPositionBarUI::OnPlayerCarSpawned(Ref<IDravikProxy> car) {
    root->SetActive(true);
    playerSlider->Prepare(car->carTransform());
}

void OpponentPositionBarUI::OnAICarSpawned(Ref<IDravikProxy> car) {
    root->SetActive(true);
    opponentSlider->Prepare(car->carTransform());
}

void RacePositionsUI::FirstInit() {
    ElementBase::FirstInit();
    if (!myCarPosition) myCarPosition = ReferenceManager_RacingSystem::Instance()->playerActiveCarDravikValuesHolder->position;
    totalCarCountText->SetText(std::to_string(ActiveRace().CarList.Count()));
    OnUpdatePositionTexts();
}

void RacePositionsUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    ShowTexts(true);
    subscriptions.Add(InGameHub::OnUpdatePositionTexts, Bind<&RacePositionsUI::OnUpdatePositionTexts>(this));
}

void RacePositionsUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    ShowTexts(false);
    subscriptions.Clear();
}

void RacePositionsUI::OnUpdatePositionTexts() { racePositionsText->SetText(std::to_string(myCarPosition->Value)); }

void RacePositionsUI::ShowTexts(bool show) {
    for (const Ref<Label>& text : {racePositionsText, positionLabelText, positionSlashText, totalCarCountText})
        text->SetEnabled(show);
}

void DriverUserProfileSetter::OnEnableInit() {
    ElementBase::OnEnableInit();
    userProfileAvatarUI->OnEnableInit();
    if (!isOpponent) return userProfileAvatarUI->InitAsLocalPlayer();
    const List<Ref<AICarHolder>>& opponents = ActiveRace().OpponentCars;
    const Ref<Driver_SO> driver = opponentIndex < opponents.Count() ? opponents[opponentIndex]->driver : nullptr;
    if (driver) userProfileAvatarUI->Init(driver->userProfileAvatar, driver->userProfileAvatarFrame);
}

void DriverUserProfileSetter::OnDisableInit() {
    ElementBase::OnDisableInit();
    userProfileAvatarUI->OnDisableInit();
}
