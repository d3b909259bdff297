/*
 * Answers how far the player is in series, classes and events, and restores that progress without
 * letting a save change the authored content. Loading notes what the content says, reads the save
 * over it, puts right what does not fit, and then opens the chapters that have been reached. Saved
 * events pass through a converter of their own, which drops those that are over or broken. When an
 * event comes or goes, the list changes first, then the hub hears of it.
 */
#include "career/catalogue/all_race_list_holders.h"

#include "career/catalogue/race.h"
#include "foundation/events/car_system.h"
#include "foundation/time/unbiased_timer.h"

namespace {

// Reads only the events that still run. One that cannot be read costs no more than itself.
class EventCategoriesJsonConverter : public VectorValue<List<Ref<RaceEvent>>, Ref<RaceEvent>> {
public:
    void Read(void* value, const Json& from, Reading& by) const override {
        // Collected apart and moved into the target at the end, so the saved events replace what
        // was there instead of adding to it.
        List<Ref<RaceEvent>> running;
        for (const Json& element : from.Items()) {
            try {
                Ref<RaceEvent> event;
                Item().Read(&event, element, by);
                // The throw lands in the catch below, so a broken event is logged and skipped
                // while the loop goes on. The dates are checked before IsTimeFinished is asked.
                if (!event || !event->StartTime || !event->EndTime) throw JsonError("it lacks its dates", element.Line());
                if (event->CarClass < CarClass::D || event->CarClass > CarClass::S)
                    throw JsonError("it has no class", element.Line());
                // An event that is over is no error and goes without a warning.
                if (!event->IsTimeFinished()) running.push_back(event);
            } catch (const JsonError& error) {
                LogWarning(std::string("A saved race event is left out: ") + error.what());
            }
        }
        *static_cast<List<Ref<RaceEvent>>*>(value) = std::move(running);
    }
};
const EventCategoriesJsonConverter eventCategoriesJsonConverter;

// Tells whether the value had to change.
bool PutWithin(int& value, int low, int high) {
    // exchange stores the clamped value and returns the old one. Between 0 and 5, a 7 becomes 5
    // and gives true, while a 5 stays and gives false. low must not be above high.
    const int before = std::exchange(value, std::clamp(value, low, high));
    return value != before;
}

// What every save repeats or could add to, and only the content decides.
struct AuthoredSeries {
    Ref<RaceCategoryListHolder_SO> series;
    RaceCategory category;
    int raceCount;
};

bool RepairSnapshot(SavedDifficulties& snapshot) {
    if (snapshot.IsSound()) return false;
    // An unsound snapshot is reset as a whole, not mended field by field.
    snapshot = {};
    return true;
}

// Its races are not made yet, so nobody knows how many there are.
bool RepairEventSeries(RaceCategoryListHolder_SO& series) {
    // One below the largest int, so that adding one to the index cannot overflow.
    const bool repaired = PutWithin(series.activeRaceIndex, 0, INT_MAX - 1);
    // RepairSnapshot stands on the left because || would skip it once the index had been repaired.
    return RepairSnapshot(series.SavedDifficultiesData) || repaired;
}

bool RepairSeries(const AuthoredSeries& authored) {
    RaceCategoryListHolder_SO& series = *authored.series;
    // Compared before the next lines overwrite both, or the difference would go unnoticed.
    bool repaired = series.raceCategory != authored.category || series.RaceCount() != authored.raceCount;
    series.raceCategory = authored.category;
    series.raceSOList.resize(authored.raceCount);
    // Unlike ||, |= runs its right side even when something was repaired already, so no later
    // check is skipped.
    repaired |= RepairSnapshot(series.SavedDifficultiesData);
    // The index may equal the race count, which means that all are won: five races allow 0 to 5. A
    // series that is not progressable has no such end.
    repaired |= PutWithin(series.activeRaceIndex, 0, series.isProgressable ? series.RaceCount() : INT_MAX - 1);
    // A series without races gets the range -1 to -1, which clamp still accepts.
    repaired |= PutWithin(series.lastPlayedIndex, -1, series.RaceCount() - 1);
    for (int i = 0; i < series.RaceCount(); ++i) {
        // Equal bounds force each race to carry its own position, on which the comparison with
        // activeRaceIndex relies.
        repaired |= PutWithin(series.raceSOList[i]->raceIndex, i, i);
        repaired |= PutWithin(series.raceSOList[i]->EarnedStarsMask, 0, MasteryStars::AllStarsMask);
    }
    return repaired;
}

}  // namespace

DESCRIBE(EventClassTuple) {
    FIELD(CarClass).Saved("c");
    FIELD(RaceEventType).Saved("r");
    FIELD(ChapterIndex).Saved("ci");
    FIELD(CategoryShowState).Saved("s");
}
DESCRIBE(AllRaceListHolders_SO) {
    Base<SaveableDatabaseRootOnly<RaceCategoryListHolder_SO>>();
    FIELD(allChaptersHolder).Saved("ach");
    FIELD(allStreetRaceSos);
    FIELD(allDClassRaceSos);
    FIELD(allCClassRaceSos);
    FIELD(allBClassRaceSos);
    FIELD(allAClassRaceSos);
    FIELD(allSClassRaceSos);
    FIELD(EventRaceCategoryLists).Saved("er2").SavedAs(eventCategoriesJsonConverter);
    FIELD(EventPersistentData).Saved("ed");
    FIELD(SeenEvents).Saved("isl").ReplaceOnRead();
}

const Ref<AllRaceListHolders_SO>& AllRaceListHolders_SO::Instance() {
    return OnlyAsset<AllRaceListHolders_SO>("AllRaceListHolders_SO");
}

List<Ref<RaceCategoryListHolder_SO>> AllRaceListHolders_SO::GetAllCategories() const {
    List<Ref<RaceCategoryListHolder_SO>> all = items;
    for (const auto& event : EventRaceCategoryLists)
        for (const auto& series : event->GetCategories())
            if (!all.Contains(series)) all.push_back(series);
    return all;
}

// The first match wins. The catalogue's own series come first in the list, so one of an event is
// returned only if none of them fits.
Ref<RaceCategoryListHolder_SO> AllRaceListHolders_SO::GetCategory(CarClass carClass, RaceCategory category) const {
    for (const auto& series : GetAllCategories())
        if (series->carClass == carClass && series->raceCategory == category) return series;
    return {};
}

void AllRaceListHolders_SO::RegisterEventCategory(Ref<RaceEvent> event) {
    EventRaceCategoryLists.push_back(event);
    Quenbrel::CarSystem::EventManager::EventRegistered(event);
    SaveAtEndOfTheFrame();
}

void AllRaceListHolders_SO::UnRegisterEventCategory(Ref<RaceEvent> event) {
    // The event is held by the parameter too, so it is still there for the hub after the list has
    // let it go.
    EventRaceCategoryLists.Remove(event);
    Quenbrel::CarSystem::EventManager::EventFinished(event);
    SaveAtEndOfTheFrame();
}

int AllRaceListHolders_SO::GetSeriesWinCount() const {
    int wins = 0;
    for (const auto& chapter : allChaptersHolder->chapterHolderSos)
        for (const auto& series : chapter->optionalRaceCategoryList) wins += series->activeRaceIndex;
    return wins;
}

// One class above the highest finished career, whether or not those below it are finished. With D
// (0) and B (2) finished it is 3, so A; with none it is D; after S the 5 is cut back to S.
CarClass AllRaceListHolders_SO::GetCurrentCareerClass() const {
    int next = 0;
    for (const auto& series : items)
        if (series->raceCategory == RaceCategory::Career && series->IsCategoryFinished())
            next = std::max(next, static_cast<int>(series->carClass) + 1);
    return std::min(static_cast<CarClass>(next), CarClass::S);
}

List<Ref<RaceCategoryListHolder_SO>>& AllRaceListHolders_SO::SeriesOfClass(CarClass carClass) {
    // The order must be that of the enum, since the class is the index. The pointers lead to
    // members, so the returned reference outlives this array.
    const std::array lists{&allDClassRaceSos, &allCClassRaceSos, &allBClassRaceSos, &allAClassRaceSos, &allSClassRaceSos};
    // The cast turns a negative class into a huge number, so the one comparison below catches both
    // ends.
    const auto index = static_cast<size_t>(carClass);
    if (index >= lists.size()) throw std::out_of_range(Format("carClass: {0} is no class", carClass));
    return *lists[index];
}

float AllRaceListHolders_SO::GetProgress(CarClass carClass) {
    const auto& all = SeriesOfClass(carClass);
    const auto finished = std::ranges::count_if(all, [](const auto& series) { return series->IsCategoryFinished(); });
    // Three of four finished series give 6. An empty class gives 0 and is not divided by.
    return all.empty() ? 0 : 8 * static_cast<float>(finished) / static_cast<float>(all.size());
}

std::array<float, 3> AllRaceListHolders_SO::GetProgress() const {
    // At an active index of 3, the races 0, 1 and 2 count as won.
    const auto won = std::ranges::count_if(
        allStreetRaceSos, [](const auto& race) { return race->raceIndex < race->raceCategoryListHolder->activeRaceIndex; });
    // The two shares that are not named here are 0.
    return {allStreetRaceSos.empty() ? 0 : static_cast<float>(won) / static_cast<float>(allStreetRaceSos.size())};
}

void AllRaceListHolders_SO::Load(const std::string& json) {
    // Copied before the save is read, because reading may overwrite the list, the categories and
    // the race counts.
    const auto chapters = allChaptersHolder->chapterHolderSos;
    List<AuthoredSeries> authored;
    for (const auto& series : items) authored.push_back({series, series->raceCategory, series->RaceCount()});
    SaveableDatabaseRootOnly::Load(json);

    // exchange puts the authored chapters back and returns what the save had left there, which is
    // then compared.
    bool repaired = std::exchange(allChaptersHolder->chapterHolderSos, chapters) != chapters;
    // One past the last chapter is allowed.
    repaired |= PutWithin(allChaptersHolder->activeChapterIndex, 0, chapters.Count());
    for (const AuthoredSeries& series : authored) repaired |= RepairSeries(series);
    // These series come with the save, so no authored counterpart was noted for them and only
    // their own bounds can be checked.
    for (const auto& event : EventRaceCategoryLists)
        for (const auto& series : event->GetCategories()) repaired |= RepairEventSeries(*series);
    if (repaired) LogWarning("The saved race progress held numbers that cannot be; the nearest that can are taken.");

    // Opens also what a later version has added, and leaves nobody behind a story that he has won.
    for (const auto& chapter : allChaptersHolder->chapterHolderSos) {
        // Relies on the chapters standing in the order of their index: at active chapter 2, the
        // chapters 0, 1 and 2 are opened.
        if (chapter->chapterIndex > allChaptersHolder->activeChapterIndex) break;
        chapter->UnlockChapter();
        chapter->chapterRaceCategoryList->OnStarsChanged();
    }
}

void AllRaceListHolders_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    // The hub is not told of events that vanish here, unlike in UnRegisterEventCategory.
    EventRaceCategoryLists.clear();
    SeenEvents.clear();
    EventPersistentData.Clear();
    allChaptersHolder->SetToDefaultValues();
}
