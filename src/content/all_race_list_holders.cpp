#include "content/all_race_list_holders.h"

DESCRIBE(AllRaceListHolders_SO) {
    Base<SaveableDatabaseRootOnly<RaceCategoryListHolder_SO>>();
    Field("allChaptersHolder", &AllRaceListHolders_SO::allChaptersHolder).MayBeEmpty();
    Field("chapters", &AllRaceListHolders_SO::chapters).Saved("ach");
    Field("events", &AllRaceListHolders_SO::events).Saved("er2");
    Field("eventData", &AllRaceListHolders_SO::eventData).Saved("ed");
    Field("seenEvents", &AllRaceListHolders_SO::seenEvents).Saved("isl");
}

const Ref<AllRaceListHolders_SO>& AllRaceListHolders_SO::Instance() {
    return OnlyAsset<AllRaceListHolders_SO>("AllRaceListHolders_SO");
}

void AllRaceListHolders_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    for (auto* part : {&chapters, &events, &eventData, &seenEvents}) part->reset();
}
