#include "app/managers/tutorial_first_race_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "career/constants/race_constants.h"
#include "career/progression/calculate_difficulty.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/objects/scene.h"
#include "engine/services/device_file.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"

DESCRIBE(TutorialFirstRaceManager::LockedButton) {
    FIELD(view);
    FIELD(button);
}
DESCRIBE(TutorialFirstRaceManager) {
    FIELD(skipTutorial);
    FIELD(lockedButtons);
}

void TutorialFirstRaceManager::OnEnableInit() {
    subscriptions.Add(Quenbrel::Common::EventManager::OnSceneReadyToPlay,
                      Bind<&TutorialFirstRaceManager::OnSceneReadyToPlay>(this), kPopUpsWhenReady);
}
void TutorialFirstRaceManager::OnDisableInit() { subscriptions.Clear(); }

void TutorialFirstRaceManager::OnSceneReadyToPlay() {
    if (!IsPlaying() || IsSkippedByDevice()) return;
    if (GlobalVariablesHolder_SO::Instance()->TutorialFirstRaceDone) return;  // he runs it again, and is no beginner
    for (const LockedButton& locked : lockedButtons)
        for (const Ref<View>& view : View::Find(locked.view))
            for (const Ref<Button>& button : view->GetAllInChildren<Button>(true))
                if (button->id == locked.button) Lock(*button->object);
}

bool TutorialFirstRaceManager::IsSkippedByDevice() { return DeviceFile::Section("skipTutorial") == Json(true); }

bool TutorialFirstRaceManager::TryPrepare() {
    if (skipTutorial || IsSkippedByDevice()) return false;
    const auto& race = CarSystemConstantsHolder_SO::Instance()->raceConstants->tutorialFirstRace;
    const auto& player = GlobalVariablesHolder_SO::Instance();
    if (!race || player->TutorialFirstRaceDone || player->PlayedRaceCount > 0) return false;
    const auto car = RacePlayerCarResolver::Resolve(race, AllCarsDatabase_SO::Instance()->ActiveCarDatabase());
    if (!race->raceCategoryListHolder || !car) return false;

    ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    active.SelectRaceCategory(race->raceCategoryListHolder);
    active.SelectSinglePlayerRace(race);
    active.SetSelectedCarDatabase(car);
    active.DifficultyWithStrengthDifference = CalculateDifficulty::Calculate(car, race);
    active.FillCarListByAI(race->aICarHolderList);  // as they are written
    return true;
}

bool TutorialFirstRaceManager::IsPlaying() {
    const Ref<Scene> scene = Scenes::Active();
    return scene && scene->name == RacingSceneName &&
           CarSystemConstantsHolder_SO::Instance()->raceConstants->IsTutorialFirstRace(
               ActiveRaceVariablesHolder_SO::Instance()->PlayedRace);
}

void TutorialFirstRaceManager::Lock(SceneObject& object) {
    const Ref<CanvasGroup> group = object.GetOrAdd<CanvasGroup>();
    group->SetInteractable(false);
    group->SetBlocksRaycasts(false);
    group->SetAlpha(0.5f);
}
