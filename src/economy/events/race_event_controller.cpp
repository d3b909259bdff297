#include "economy/events/race_event_controller.h"

#include "career/catalogue/all_race_list_holders.h"

DESCRIBE(RaceEventControllerBase) {}

RaceCategory RaceEventControllerBase::RaceCategory() const { return RaceEvent::GetCategoryFromEventType(RaceEventType()); }

int RaceEventControllerBase::GetSeed(CarClass carClass, DateTime start, int seedModifier) const {
    return (start.Day() + 30 * start.Month() + 360 * start.Year()) ^ (seedModifier + 17 * static_cast<int>(carClass) + 17);
}

void RaceEventControllerBase::SetRaceData(const Ref<RaceEvent>& event) {
    event->EntryPrice = GetEntryPrice(event);
    if (!event->EntryPrice) event->IsBought = true;
}

void RaceEventControllerBase::TryCreateOrUpdateCategory(const std::string& id, CarClass carClass, int seedModifier,
                                                        int chapterIndex) {
    const auto& catalogue = AllRaceListHolders_SO::Instance();
    for (const auto& event : catalogue->EventRaceCategoryLists)
        if (event->id == id) return SetRaceData(event);
    catalogue->RegisterEventCategory(CreateCategory(id, carClass, seedModifier, chapterIndex));
}

Ref<RaceEvent> RaceEventControllerBase::CreateCategory(const std::string& id, CarClass carClass, int seedModifier,
                                                       int chapterIndex) {
    const auto [start, end] = GetDuration(id, carClass);
    const Ref<RaceEvent> event = NewEvent();
    event->RaceEventType = RaceEventType();
    event->ChapterIndex = chapterIndex;
    event->SetInitValues(id, GetSeed(carClass, start, seedModifier), start, carClass);
    event->SetEndTime(end);
    SetRaceData(event);
    return event;
}
