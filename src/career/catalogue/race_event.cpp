/*
 * Keeps the state that timed events share, such as timers, tickets and the seen mark, and adds
 * what differs between events with one series and weekly ones. An event first gets its id, seed
 * and start through SetInitValues, then its races through SetRaceValues, which marks it as ready.
 * Names and icons come from the series, the car model or the race constants. The seen mark lives
 * in the catalogue's SeenEvents list and not in the event.
 */
#include "career/catalogue/race_event.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_model.h"
#include "foundation/currency/currency.h"
#include "foundation/events/car_system.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/unbiased_timer.h"

DESCRIBE(RaceEvent) {
    // Stored under "l", the key that raceEventKinds selects on, so the two must change together.
    FIELD(RaceEventType).Saved("l").AlwaysSaved();
    FIELD(StartTime).Saved("st");
    FIELD(EndTime).Saved("et");
    FIELD(_ticketAmount).Saved("ta");
    FIELD(Seed).Saved("sd");
    FIELD(TicketUnbiasedTimer).Saved("tut").MayBeEmpty();
    FIELD(WatchedRewardedBeforeForTicket).Saved("rv");
    FIELD(CarClass).Saved("cc");
    FIELD(ChapterIndex).Saved("chi").AlwaysSaved();
    FIELD(IsBought).Saved("ib");
    FIELD(EntryPrice).MayBeEmpty();
}
DESCRIBE(StandardRaceEvent) { FIELD(raceCategoryListHolderSo).Saved("rc"); }
DESCRIBE(DareYouRaceEvent) {}
DESCRIBE(NewCarEvent) { FIELD(CarModelSO); }
DESCRIBE(WeeklyRaceEvent) {
    FIELD(NextDayTimer).Saved("ndt");
    FIELD(raceCategoryListHolderSos).Saved("rcl");
}
// 8 is the value of the DareYou type, the same place that it has in kByType below.
[[maybe_unused]] static const Kinds& raceEventKinds = Kinds::Of<RaceEvent>().By({"l"}).Add<DareYouRaceEvent>({8});

namespace {

// Type, class and chapter together identify an entry. The pointer leads into the SeenEvents list
// itself, so use it before anything is added there; null means that nothing has been recorded yet.
EventClassTuple* SeenStateOf(const RaceEvent& event) {
    for (EventClassTuple& seen : AllRaceListHolders_SO::Instance()->SeenEvents)
        if (seen.RaceEventType == event.RaceEventType && seen.CarClass == event.CarClass &&
            seen.ChapterIndex == event.ChapterIndex)
            return &seen;
    return nullptr;
}

const WeeklyCategoryDetail& WeeklyDetail(CarClass carClass) {
    return RaceConstants_SO::Instance()->weeklyCategoryDetails.At(carClass);
}

}  // namespace

RaceCategory RaceEvent::GetCategoryFromEventType(::RaceEventType raceEventType) {
    using enum RaceCategory;
    // Indexed by the number of the event type, so the order here must follow that enum: type 2
    // gives Weekly_Event.
    constexpr std::array kByType{Daily_Event,          Pooled_Event,   Weekly_Event,  NewCar_Event, CustomWeekly_Event,
                                 CustomStandard_Event, NightMap_Event, LoanCar_Event, DareYou};
    const auto index = static_cast<size_t>(raceEventType);
    // A negative value turns into a huge one in the cast to size_t, so this one comparison catches
    // both ends.
    if (index >= kByType.size()) throw std::out_of_range(Format("raceEventType: {0} is no type of event", raceEventType));
    return kByType[index];
}

std::string RaceEvent::GetStandardId(::CarClass carClass, ::RaceEventType type) {
    return Format("{0}_event_{1}", carClass, type);
}

std::string RaceEvent::GetChapterId(int chapterIndex, ::RaceEventType type) {
    // The index counts from 0 and the id from 1: chapter 0 gives an id that starts with
    // "ch01_event_".
    return Format("ch{0:D2}_event_{1}", chapterIndex + 1, type);
}

void RaceEvent::SetInitValues(std::string newId, int seed, DateTime start, ::CarClass carClass) {
    // The id has to be in place before SetStartTime, which builds the timer's name from it.
    id = std::move(newId);
    Seed = seed;
    SetStartTime(start);
    CarClass = carClass;
    // Written directly and not through SetTicketAmount, so that setting up an event sends no
    // TicketUpdated.
    _ticketAmount = InitialTicket();
}

void RaceEvent::SetStartTime(DateTime date) { StartTime = UnbiasedTimerObject::CreateTimerObject("starts_" + id, date); }
void RaceEvent::SetEndTime(DateTime date) { EndTime = UnbiasedTimerObject::CreateTimerObject("ends_" + id, date); }
// A start time that has passed is not enough; the timer must also be marked as seen by the user.
bool RaceEvent::IsStarted() const { return StartTime->IsTimerZero() && StartTime->status == UnbiasedTimerStatus::USER_HAS_SEEN; }
bool RaceEvent::IsTimeFinished() const { return EndTime->IsTimerZero(); }

bool RaceEvent::IsUnlocked() const {
    // One locked series is enough to keep a weekly event locked.
    return std::ranges::all_of(GetCategories(), [](const auto& series) { return series->IsUnlocked; });
}

int RaceEvent::MaxTicket() const { return GlobalVariablesHolder_SO::Instance()->GetRemoteValue<int>("event_max_ticket_size"); }
// The qualified call bypasses overrides: a subclass that changes only MaxTicket would still start
// with the remote value, so it has to override both.
int RaceEvent::InitialTicket() const { return RaceEvent::MaxTicket(); }

void RaceEvent::SetTicketAmount(int amount) {
    // Only the upper end is limited. With a maximum of 20 and 20 in hand, setting 25 leaves 20,
    // and no event is sent because nothing has changed.
    const int before = std::exchange(_ticketAmount, std::min(amount, MaxTicket()));
    if (_ticketAmount != before) Quenbrel::CarSystem::EventManager::TicketUpdated(this);
}

CategoryShowState RaceEvent::IsSeen() const {
    const EventClassTuple* seen = SeenStateOf(*this);
    return seen ? seen->CategoryShowState : CategoryShowState::NotSeen;
}

void RaceEvent::SetIsSeen(CategoryShowState state) {
    // Changes the entry in place if there is one, so that each combination of type, class and
    // chapter is added only once.
    if (EventClassTuple* seen = SeenStateOf(*this)) seen->CategoryShowState = state;
    else AllRaceListHolders_SO::Instance()->SeenEvents.push_back({CarClass, RaceEventType, ChapterIndex, state});
}

// --- with one series ---

void StandardRaceEvent::SetRaceValues(Ref<RaceCategoryListHolder_SO> series) {
    raceCategoryListHolderSo = std::move(series);
    IsDataReady = true;
}

List<Ref<RaceCategoryListHolder_SO>> StandardRaceEvent::GetCategories() const {
    if (!raceCategoryListHolderSo) return {};  // a locked one is not saved
    return {raceCategoryListHolderSo};
}

// Name, info and icon read the series without a check, so SetRaceValues must have run or the
// series must have been loaded.
std::string StandardRaceEvent::EventName() const { return raceCategoryListHolderSo->CategoryName(); }
std::string StandardRaceEvent::EventInfo() const { return raceCategoryListHolderSo->CategoryInfo(); }

SpriteProvider StandardRaceEvent::EventIcon() const {
    return RaceConstants_SO::Instance()->categoryDetailDict.At(raceCategoryListHolderSo->raceCategory).categoryIconProvider;
}

std::string NewCarEvent::EventName() const { return CarModelSO->FullCarName(); }
std::string NewCarEvent::EventInfo() const { return LocalizationHelper::GetTranslation("EVENTS/LOOPED_EVENT_INFO"); }
SpriteProvider NewCarEvent::EventIcon() const { return {.sprite = CarModelSO->CarBrandBigLogo()}; }

// --- with one for each day of the week ---

void WeeklyRaceEvent::SetInitValues(std::string newId, int seed, DateTime start, ::CarClass carClass) {
    // The base goes first: it sets the id that the timer's name needs, and newId is empty-handed
    // after the move.
    RaceEvent::SetInitValues(std::move(newId), seed, start, carClass);
    // Date() drops the time of day, so at 15:00 on a Wednesday the timer is set to Thursday 00:00.
    NextDayTimer = UnbiasedTimerObject::CreateTimerObject("ends_d_" + id, OnlineTime::Instance().Now().Date().AddDays(1));
}

void WeeklyRaceEvent::SetRaceValues(List<Ref<RaceCategoryListHolder_SO>> series) {
    raceCategoryListHolderSos = std::move(series);
    IsDataReady = true;
}

Ref<RaceCategoryListHolder_SO> WeeklyRaceEvent::GetActiveCategory() const {
    // DayOfWeek counts from Sunday as 0. Monday gives (1 + 6) % 7 = 0 and Sunday gives (0 + 6) % 7
    // = 6.
    const int daysSinceMonday = (OnlineTime::Instance().Now().DayOfWeek() + 6) % 7;
    // The list is indexed without a check, so it must already hold all seven series.
    return raceCategoryListHolderSos[daysSinceMonday];
}

std::string WeeklyRaceEvent::EventName() const {
    return LocalizationHelper::GetTranslation(WeeklyDetail(CarClass).categoryNameKey);
}

std::string WeeklyRaceEvent::EventInfo() const {
    // The translated event name is filled in for the placeholder X.
    return LocalizationHelper::GetTranslation(WeeklyDetail(CarClass).categoryInfoKey, {{"X", EventName()}});
}

SpriteProvider WeeklyRaceEvent::EventIcon() const { return WeeklyDetail(CarClass).categoryIconProvider; }
SpriteProvider WeeklyRaceEvent::EventCoverImage() const { return {.address = WeeklyDetail(CarClass).weekCoverImage}; }
