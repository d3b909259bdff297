#pragma once

#include "career/catalogue/race_types.h"
#include "engine/text/date_time.h"
#include "foundation/init/mono_init.h"

class Currency;
class RaceCategoryListHolder_SO;
class RaceEvent;

// Makes the timed events of one type, and gives them their races again in every run of the program.
class RaceEventControllerBase : public MonoInit_Base {
public:
    struct Duration {
        DateTime start, end;
    };

    virtual ::RaceEventType RaceEventType() const = 0;
    ::RaceCategory RaceCategory() const;

    virtual void OnEventStarted(const Ref<RaceEvent>&) {}
    virtual void OnEventFinished(const Ref<RaceEvent>&) {}
    virtual void OnEventBought(const Ref<RaceEvent>&) {}
    virtual void CategoriesUnlocked(const List<Ref<RaceCategoryListHolder_SO>>&) {}

    virtual Ref<Currency> GetEntryPrice(const Ref<RaceEvent>&) const { return {}; }  // without one it counts as bought
    virtual Duration GetDuration(const std::string& id, CarClass carClass) const = 0;
    virtual int GetSeed(CarClass carClass, DateTime start, int seedModifier) const;

protected:
    virtual Ref<RaceEvent> NewEvent() const = 0;
    virtual void SetRaceData(const Ref<RaceEvent>& event);
    void TryCreateOrUpdateCategory(const std::string& id, CarClass carClass, int seedModifier, int chapterIndex);
    Ref<RaceEvent> CreateCategory(const std::string& id, CarClass carClass, int seedModifier, int chapterIndex);
};
