#pragma once

#include "career/catalogue/chapter.h"
#include "career/catalogue/race_event.h"

// Whether the player has seen the events of one type, class and chapter.
struct EventClassTuple {
    ::CarClass CarClass = ::CarClass::D;
    ::RaceEventType RaceEventType = ::RaceEventType::Daily_Event;
    int ChapterIndex = 0;
    ::CategoryShowState CategoryShowState = ::CategoryShowState::NotSeen;
};

// The catalogue: every series (its items), chapter and running event, and how far the player is in them.
class AllRaceListHolders_SO : public SaveableDatabaseRootOnly<RaceCategoryListHolder_SO> {
public:
    static const Ref<AllRaceListHolders_SO>& Instance();

    Ref<AllChaptersHolder> allChaptersHolder = New<AllChaptersHolder>();
    List<Ref<Race_SO_Base>> allStreetRaceSos;
    List<Ref<RaceCategoryListHolder_SO>> allDClassRaceSos, allCClassRaceSos, allBClassRaceSos, allAClassRaceSos, allSClassRaceSos;
    List<Ref<RaceEvent>> EventRaceCategoryLists;  // the running ones
    OrderedMap<std::string, Json> EventPersistentData;
    List<EventClassTuple> SeenEvents;

    List<Ref<RaceCategoryListHolder_SO>> GetAllCategories() const;  // with those of the events
    Ref<RaceCategoryListHolder_SO> GetCategory(CarClass carClass, RaceCategory category) const;

    // The first running event of that kind; empty when there is none.
    template <class T = RaceEvent>
    Ref<T> GetEvent(const Ref<RaceCategoryListHolder_SO>& series) const {
        return FindEvent<T>([&](const RaceEvent& event) { return event.IsContainsCategory(series); });
    }
    template <class T = RaceEvent>
    Ref<T> GetEvent(CarClass carClass, RaceEventType type) const {
        return FindEvent<T>([&](const RaceEvent& event) { return event.CarClass == carClass && event.RaceEventType == type; });
    }
    // Both tell the car system's hub, and save.
    void RegisterEventCategory(Ref<RaceEvent> event);
    void UnRegisterEventCategory(Ref<RaceEvent> event);

    int GetSeriesWinCount() const;  // in the optional series
    CarClass GetCurrentCareerClass() const;
    float GetProgress(CarClass carClass);        // 0 to 8, by finished series
    std::array<float, 3> GetProgress() const;    // the first: the share of street races won
    List<Ref<RaceCategoryListHolder_SO>>& SeriesOfClass(CarClass carClass);

    using SaveableDatabaseRootOnly::Load;
    void Load(const std::string& json) override;  // puts right what no game can have led to
    void SetToDefaultValues() override;

private:
    template <class T, class Fits>
    Ref<T> FindEvent(Fits fits) const {
        for (const Ref<RaceEvent>& event : EventRaceCategoryLists)
            if (Ref<T> found = event.As<T>(); found && fits(*event)) return found;
        return {};
    }
};
