#include "app/managers/tutorial_first_race_manager.h"

#include "cars/car_system_constants_holder.h"
#include "content/race_constants.h"
#include "engine/objects/scene.h"
#include "engine/ui/canvas_group.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/active_race_variables_holder.h"

DESCRIBE(TutorialFirstRaceManager::LockedButton) {
    Field("viewCategory", &TutorialFirstRaceManager::LockedButton::viewCategory);
    Field("viewName", &TutorialFirstRaceManager::LockedButton::viewName);
    Field("buttonCategory", &TutorialFirstRaceManager::LockedButton::buttonCategory);
    Field("buttonName", &TutorialFirstRaceManager::LockedButton::buttonName);
}
DESCRIBE(TutorialFirstRaceManager) {
    Field("skipTutorial", &TutorialFirstRaceManager::skipTutorial);
    Field("lockedButtons", &TutorialFirstRaceManager::lockedButtons);
}

Query<bool, Ref<Race_SO_Base>> TutorialFirstRaceManager::OnPrepareRace;

bool TutorialFirstRaceManager::TryPrepare() {
    if (skipTutorial) return false;
    const auto& race = CarSystemConstantsHolder_SO::Instance()->raceConstants->tutorialFirstRace;
    const auto& player = GlobalVariablesHolder_SO::Instance();
    return race && !player->TutorialFirstRaceDone && player->PlayedRaceCount == 0 && OnPrepareRace(race);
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
}
