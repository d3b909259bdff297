/*
 * Each mode of play decides here which camera closes the race, whether the clock counts down and
 * what stays of the finish line. The base subscribes to two hub events while it is enabled and
 * passes them to virtual hooks that the modes override. FirstInit chooses a camera for the start,
 * and in the countdown modes OnRaceEnd chooses again once the objectives are judged. The choice is
 * left in the shared ActiveRaceVariablesHolder_SO, which must already hold a played race when the
 * countdown modes ask for its objectives.
 */
#include "race/modes/game_mode_controllers.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "foundation/events/hubs.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/track/check_points.h"
#include "race/track/finish_line.h"

DESCRIBE(StandardStreetRaceGameModeController) {}
DESCRIBE(HeadToHeadGameModeController) {}
DESCRIBE(DeliveryGameModeController) {}
DESCRIBE(RiskScoreGameModeController) {}
DESCRIBE(TimeTrialGameModeController) {}
DESCRIBE(PoliceGameModeController) {}
DESCRIBE(FreeRideGameModeController) {}

void GameModeController_Base::OnEnableInit() {
    MonoInit_Base::OnEnableInit();
    // The objective controllers settle their verdicts on this same event, so OnRaceEnd can read
    // them only because GameModeManager enables those controllers first.
    subscriptions.Add(InGameHub::OnFinalizeObjectiveStates, Bind<&GameModeController_Base::OnRaceEnd>(this));
    subscriptions.Add(CommonHub::OnSceneReadyToPlay, Bind<&GameModeController_Base::OnSceneReadyToPlay>(this), kWhenReady);
}

void GameModeController_Base::OnDisableInit() {
    subscriptions.Clear();
    MonoInit_Base::OnDisableInit();
}

void GameModeController_Base::OnSceneReadyToPlay() {
    if (!FinishLineSwitch::Enabled) FinishLineSwitch::DisableInScene();
}

int GameModeController_Base::CompareFinalPositions(const CarRacePositionCalculator::CarPosition& x,
                                                   const CarRacePositionCalculator::CarPosition& y) const {
    const auto seconds = [](const FloatVariable& time) {
        // A time of 0 or less means not finished and becomes the largest float: 92.4 against 0
        // gives -1, and two unfinished cars give 0.
        return time.Value > 0 ? time.Value : std::numeric_limits<float>::max();
    };
    const float first = seconds(*x.finishTime), second = seconds(*y.finishTime);
    return (first > second) - (first < second);
}

const Race_SO_Base& GameModeController_Base::PlayedRace() { return *ActiveRaceVariablesHolder_SO::Instance()->PlayedRace; }

void GameModeController_Base::UseCamera(GameOverCamType camera) {
    ActiveRaceVariablesHolder_SO::Instance()->GameOverCameraType = camera;
}

// The last camera begins before the verdict, and must not be that of the race before.
void CountdownGameModeController::FirstInit() {
    UseCamera(GameOverCamType::FINISH_LINE);
    // Without a time objective, as a delivery may be, the timer is left as it is.
    if (const auto time = PlayedRace().GetObjectiveByType<TimeTrialObjective>())
        ReferenceManager_RacingSystem::Instance()->raceTimeManager->SetAsBackwardsTimer(time->TargetFinishSeconds());
}

void CountdownGameModeController::OnRaceEnd() {
    UseCamera(HasSucceeded() ? GameOverCamType::FINISH_LINE : GameOverCamType::LAST_CAR_POSITION);
}

bool CountdownGameModeController::HasSucceeded() const { return PlayedRace().IsAllObjectivesSuccess(); }

// The race's other objectives do not count here, so the finish line camera can follow a met time
// though another one failed.
bool TimeTrialGameModeController::HasSucceeded() const {
    const auto time = PlayedRace().GetObjectiveByType<TimeTrialObjective>();
    return time && time->IsAchieved;
}

bool PoliceGameModeController::HasSucceeded() const {
    const auto escape = PlayedRace().GetObjectiveByType<EscapeFromPoliceObjective>();
    return escape && escape->IsAchieved;
}

// It has no end: the finish goes.
void FreeRideGameModeController::OnSceneReadyToPlay() {
    GameModeController_Base::OnSceneReadyToPlay();
    const Ref<SceneObject> finish = Scenes::FindWithTag(TrackTags::Finish);
    Transform* finishPoint = finish ? finish->transform->Parent() : nullptr;
    // Either object may be absent. The parent is hidden only under this exact name, so a finish
    // that hangs elsewhere does not take its parent along.
    if (finishPoint && finishPoint->object->name == "FinishPoint") finishPoint->object->SetActive(false);
    for (const Ref<ShowFinishLineObjects>& trigger : Scenes::FindAll<ShowFinishLineObjects>(true))
        trigger->object->SetActive(false);
}
