#include "economy/events/dare_you_event_controller.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/objective_base.h"
#include "economy/events/event_rewards.h"
#include "foundation/events/car_system.h"
#include "foundation/events/in_game.h"
#include "foundation/helpers/random_helper.h"
#include "foundation/time/online_time.h"
#include "race/track/track_lists.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(DareYouEventController::AuthoredGameModeObjectives) {
    FIELD(gameMode);
    FIELD(objectives);
}
DESCRIBE(DareYouEventController) {
    FIELD(playerActiveCarDravikValuesHolder);
    FIELD(gameModeTrackHolderSo);
    FIELD(eventRewardsSo);
    FIELD(raceCount);
    FIELD(playableGameModes);
    FIELD(authoredGameModeObjectives);
    FIELD(entryFuelPrice);
    FIELD(durationHours);
    FIELD(testDurationMinutes);
}

void DareYouEventController::OnEnableInit() {
    RaceEventControllerBase::OnEnableInit();
    const auto sync = [this](const auto&...) { SyncChapterEvents(); };
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnRaceCategoriesUnlocked, {Ref<Object>(this), sync});
    subscriptions.Add(Quenbrel::InGameSystem::EventManager::OnRaceCategoryUpdatedAfterRace, {Ref<Object>(this), sync});
}

void DareYouEventController::OnDisableInit() {
    RaceEventControllerBase::OnDisableInit();
    subscriptions.Clear();
}

void DareYouEventController::SyncChapterEvents() {
    const auto& chapters = AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos;
    for (int i = 0; i < chapters.Count(); ++i)
        if (const auto& story = chapters[i]->chapterRaceCategoryList; story && story->IsUnlocked)
            TryCreateOrUpdateCategory(RaceEvent::GetChapterId(i, RaceEventType()), story->carClass, i * 7919, i);
}

RaceEventControllerBase::Duration DareYouEventController::GetDuration(const std::string&, CarClass) const {
    const DateTime now = OnlineTime::Instance().Now();
    const int window = testDurationMinutes >= 1 ? testDurationMinutes : std::clamp(durationHours, 1, 24) * 60;  // minutes
    const DateTime start = now.Date().AddMinutes(ToInt(now.TimeOfDay().TotalMinutes()) / window * window);
    return {start, start.AddMinutes(window)};
}

int DareYouEventController::GetSeed(CarClass carClass, DateTime start, int seedModifier) const {
    return RaceEventControllerBase::GetSeed(carClass, start, seedModifier) ^ (start.Hour() * 7919 + 7919) ^
           (start.Minute() * 104729);
}

Ref<RaceEvent> DareYouEventController::NewEvent() const { return New<DareYouRaceEvent>(); }

void DareYouEventController::SetRaceData(const Ref<RaceEvent>& event) {
    if (event->IsDataReady || playableGameModes.empty() || raceCount <= 0) return;
    RaceEventControllerBase::SetRaceData(event);
    const auto series = event->GetActiveCategory() ? event->GetActiveCategory() : New<RaceCategoryListHolder_SO>();
    series->SetValues(event->id, event->CarClass, RaceCategory());

    RaceSOListCreator creator{eventRewardsSo, playerActiveCarDravikValuesHolder, gameModeTrackHolderSo, entryFuelPrice, {}};
    for (const auto& [gameMode, objectives] : authoredGameModeObjectives) creator.authoredObjectives[gameMode] = objectives;
    const BorrowedRandom borrowed;
    RandomHelper::SetRandomSeed(event->Seed);
    series->raceSOList =
        creator.GetList(raceCount, series, [this](int i) { return playableGameModes[i % playableGameModes.Count()]; });
    if (!series->raceSOList.empty()) event.As<StandardRaceEvent>()->SetRaceValues(series);
}
