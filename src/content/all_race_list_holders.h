#pragma once

#include "content/chapter_holder.h"
#include "content/race_series.h"

// Every race series, and how far the player is.
class AllRaceListHolders_SO : public SaveableDatabaseRootOnly<RaceCategoryListHolder_SO> {
public:
    static const Ref<AllRaceListHolders_SO>& Instance();

    Ref<AllChaptersHolder> allChaptersHolder;
    std::optional<Json> chapters, events, eventData, seenEvents;  // as they were saved
    void SetToDefaultValues() override;
};
