// Series of races that are there for some time only, and are entered with tickets.
#pragma once

#include "career/catalogue/race_series.h"
#include "engine/text/date_time.h"
#include "foundation/helpers/sprite_provider.h"

class CarModel_SO;
class Currency;
class UnbiasedTimerObject;

// The common part of all events: identity, timers, tickets and the seen mark. Subclasses supply
// the series through GetActiveCategory and GetCategories, and the shared checks such as IsUnlocked
// and IsContainsCategory work on those. StartTime and EndTime are null until their setters have
// run or a save has been loaded, and the time checks read them directly.
class RaceEvent : public RaceHolderBase {
public:
    static RaceCategory GetCategoryFromEventType(::RaceEventType raceEventType);
    static std::string GetStandardId(::CarClass carClass, ::RaceEventType type);
    static std::string GetChapterId(int chapterIndex, ::RaceEventType type);

    // Saved
    Ref<UnbiasedTimerObject> StartTime, EndTime;
    // Change it through SetTicketAmount once the event is set up; a direct write skips both the
    // limit and the notification.
    int _ticketAmount = 0;
    int Seed = 0;  // of its races
    Ref<UnbiasedTimerObject> TicketUnbiasedTimer;
    bool WatchedRewardedBeforeForTicket = false;
    ::RaceEventType RaceEventType = ::RaceEventType::Daily_Event;
    ::CarClass CarClass = ::CarClass::D;
    int ChapterIndex = -1;  // -1: it belongs to none
    bool IsBought = false;  // or has no price

    // Set by its controller in every run of the program
    bool IsDataReady = false;  // its races are made
    // Has no save key, unlike IsBought, so it has to be supplied again after loading.
    Ref<Currency> EntryPrice;

    // Sets the start but not the end; SetEndTime is a separate call that has to come after it,
    // because the end timer's name uses the id as well.
    virtual void SetInitValues(std::string newId, int seed, DateTime start, ::CarClass carClass);
    void SetStartTime(DateTime date);
    void SetEndTime(DateTime date);
    bool IsStarted() const;
    bool IsTimeFinished() const;
    bool IsUnlocked() const;

    virtual int MaxTicket() const;
    virtual int InitialTicket() const;
    int TicketAmount() const { return _ticketAmount; }
    void SetTicketAmount(int amount);  // at most MaxTicket; tells the hub of a change

    // The series to be driven now, whereas GetCategories gives all that belong to the event. They
    // differ only in events with several series.
    virtual Ref<RaceCategoryListHolder_SO> GetActiveCategory() const = 0;
    virtual List<Ref<RaceCategoryListHolder_SO>> GetCategories() const = 0;
    bool IsContainsCategory(const Ref<RaceCategoryListHolder_SO>& series) const { return GetCategories().Contains(series); }

    virtual std::string EventName() const = 0;
    virtual std::string CoskuPopUpName() const { return EventName(); }  // on the pop-up that celebrates it
    virtual std::string EventInfo() const = 0;
    virtual SpriteProvider EventIcon() const = 0;
    virtual SpriteProvider EventCoverImage() const = 0;
    virtual std::string CoverPopupName() const { return {}; }

    // Kept by the catalogue, so that it outlives the event.
    CategoryShowState IsSeen() const override;
    void SetIsSeen(CategoryShowState state) override;
    bool IsDefault() const override { return false; }
};

// An event with exactly one series, which is therefore always the active one. It is also the base
// for events that change only tickets or presentation.
class StandardRaceEvent : public RaceEvent {
public:
    // Constructors of subclasses run after this one and overwrite the type with their own.
    StandardRaceEvent() { RaceEventType = ::RaceEventType::CustomStandad_Event; }

    Ref<RaceCategoryListHolder_SO> raceCategoryListHolderSo;

    void SetRaceValues(Ref<RaceCategoryListHolder_SO> series);
    // Gives null while there is no series, where GetCategories gives an empty list.
    Ref<RaceCategoryListHolder_SO> GetActiveCategory() const override { return raceCategoryListHolderSo; }
    List<Ref<RaceCategoryListHolder_SO>> GetCategories() const override;
    std::string EventName() const override;
    std::string EventInfo() const override;
    SpriteProvider EventIcon() const override;
    SpriteProvider EventCoverImage() const override { return {}; }
};

class DareYouRaceEvent : public StandardRaceEvent {
public:
    DareYouRaceEvent() { RaceEventType = ::RaceEventType::DareYou_Event; }

    // Serves as both the limit and the starting amount, so the remote ticket setting has no say in
    // this event.
    static constexpr int TicketlessAmount = 999;
    int MaxTicket() const override { return TicketlessAmount; }
    int InitialTicket() const override { return TicketlessAmount; }
};

// Takes its name, info and icon from the car or from fixed text, so unlike its base it can show
// these before the series is set.
class NewCarEvent : public StandardRaceEvent {
public:
    NewCarEvent() { RaceEventType = ::RaceEventType::NewCar_Event; }

    // Must be set before the name or icon is asked for. It has no save key, so loading does not
    // bring it back.
    Ref<CarModel_SO> CarModelSO;

    int MaxTicket() const override { return 20; }
    // Half of the maximum, which leaves room for 10 more tickets at the start.
    int InitialTicket() const override { return 10; }
    std::string EventName() const override;
    std::string EventInfo() const override;
    SpriteProvider EventIcon() const override;
    std::string CoverPopupName() const override { return "NewCarEventCoverPopUp"; }
};

// Holds one series for each weekday and picks the active one from the online clock at every call.
// The answer changes at midnight without any call to the event, so don't hold on to it across
// days.
class WeeklyRaceEvent : public RaceEvent {
public:
    WeeklyRaceEvent() { RaceEventType = ::RaceEventType::Weekly_Event; }

    // Made by SetInitValues for the coming midnight. GetActiveCategory does not look at it but
    // reads the clock itself.
    Ref<UnbiasedTimerObject> NextDayTimer;
    List<Ref<RaceCategoryListHolder_SO>> raceCategoryListHolderSos;  // seven, from Monday on

    void SetInitValues(std::string newId, int seed, DateTime start, ::CarClass carClass) override;
    void SetRaceValues(List<Ref<RaceCategoryListHolder_SO>> series);
    Ref<RaceCategoryListHolder_SO> GetActiveCategory() const override;  // today's
    List<Ref<RaceCategoryListHolder_SO>> GetCategories() const override { return raceCategoryListHolderSos; }
    std::string EventName() const override;
    std::string EventInfo() const override;
    SpriteProvider EventIcon() const override;
    SpriteProvider EventCoverImage() const override;
    std::string CoverPopupName() const override { return "WeeklyEventCoverPopUp"; }
};
