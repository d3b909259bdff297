#include "ui/race/hud/race_start.h"

#include "career/catalogue/ai_car_holder.h"
#include "engine/ui/animator.h"
#include "engine/ui/world_text.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/track/track_constants.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(RaceStartGoAnimationUI) {
    FIELD(animator);
    Operation("DisableObject", &Self::DisableObject);
}
DESCRIBE(Countdown3DObjects::CountDownObject) {
    FIELD(parentTransform);
    FIELD(assignTo);
}
DESCRIBE(Countdown3DObjects) {
    FIELD(countDownObjects);
    FIELD(targetVerbText);
    FIELD(targetText);
}
DESCRIBE(SkipButtonUI) {
    FIELD(skipButton);
    Operation("OnClick", &Self::OnClick);
    Operation("OnPauseGame", &Self::OnPauseGame);
}

void RaceStartGoAnimationUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (ActiveRace().isRaceStarted->Value) Play();
    else subscriptions.Add(RaceHub::OnRaceStarted, Bind<&RaceStartGoAnimationUI::Play>(this));
}

void RaceStartGoAnimationUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void RaceStartGoAnimationUI::Play() {
    if (!std::exchange(played, true)) animator->SetTrigger("GO");
}

void RaceStartGoAnimationUI::Suspend() {
    if (!played || !object->IsActiveSelf()) return;
    suspended = true;
    object->SetActive(false);
}

void RaceStartGoAnimationUI::ReplayIfSuspended() {
    if (!std::exchange(suspended, false)) return;
    object->SetActive(true);
    animator->Play("GO");
}

void RaceStartGoAnimationUI::DisableObject() {
    object->SetActive(false);
    OnGoAnimationFinished();
}

void Countdown3DObjects::FirstInit() {
    MonoInit_Base::FirstInit();
    if (PlayedRace()->Objectives().empty()) return;
    const auto [verb, target] = PlayedRace()->Objectives()[0]->GetLocalizedVerbAndTarget(PlayedRace());
    targetVerbText->SetText(verb);
    targetText->SetText(target);

    const List<Ref<Transform>>& grid = ReferenceManager_RacingSystem::Instance()->trackConstants->spawnPositions;
    const Ref<BeatOpponentObjective> duel = PlayedObjective<BeatOpponentObjective>();
    const Ref<AICarHolder>& player = ActiveRace().CarList[0];
    const List<Ref<AICarHolder>> assignees{player, duel ? ActiveRace().OpponentCars[duel->opponentIndex] : player};
    for (const CountDownObject& sign : countDownObjects) {
        const Transform& slot = *grid[assignees[sign.assignTo]->SpawnIndex];
        sign.parentTransform->SetPose(slot.Position(), slot.Rotation());
    }
}

void SkipButtonUI::OnEnable() {
    isOffered = !ActiveRace().IsMultiPlayer && RaceHub::IsCinematicSkippable;
    skipButton->SetActive(isOffered);
    subscriptions.Add(RaceHub::OnCinematicSkippableChanged, Bind<&SkipButtonUI::OnCinematicSkippableChanged>(this));
    subscriptions.Add(RaceHub::OnBurnoutBeforeRace, Bind<&SkipButtonUI::OnBurnoutBeforeRace>(this));
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&SkipButtonUI::Withdraw>(this));
    subscriptions.Add(CommonHub::OnGamePaused, Bind<&SkipButtonUI::OnPauseGame>(this));
}

void SkipButtonUI::Withdraw() {
    isOffered = false;
    skipButton->SetActive(false);
}

void SkipButtonUI::OnClick() {
    Withdraw();
    RaceHub::SkipCinematic();
}

void SkipButtonUI::OnPauseGame(bool isPaused) { skipButton->SetActive(isOffered && !isPaused); }

void SkipButtonUI::OnCinematicSkippableChanged(bool skippable) {
    if (!skippable) Withdraw();
}

void SkipButtonUI::OnBurnoutBeforeRace(RaceType, bool fullThrottle) {
    if (!fullThrottle) return;
    Withdraw();
    object->SetActive(false);
}
