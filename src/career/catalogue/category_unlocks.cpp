/*
 * Decides when a race series opens, and marks it as open. The constants find the rule by category
 * and class, the rule itself tells whether it is met, and the controller writes the result into
 * the series. That mark outlives the rule: a series once opened stays open whatever the rule says
 * later. FirstInit must run before the controller is asked about a series, as it fetches the
 * constants.
 */
#include "career/catalogue/category_unlocks.h"

#include "career/catalogue/all_race_list_holders.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "foundation/events/car_system.h"

DESCRIBE_ENUM(CategoryUnlockInfoType, ByCar, ByBoss, ByOtherCategory);
// Saved even at its default value, because the reader needs it to choose the class to build.
DESCRIBE(CategoryUnlockInfo) { Property("UnlockInfoType", &Self::UnlockInfoType).Saved("l").AlwaysSaved(); }
DESCRIBE(CategoryUnlockInfoByCar) { FIELD(carClass).Saved("c"); }
DESCRIBE(CategoryUnlockInfoByBoss) {
    FIELD(chapterNo).Saved("c");
    FIELD(bossNo).Saved("b");
    FIELD(raceNo).Saved("r");
}
DESCRIBE(CategoryUnlockInfoByOtherCategory) {
    FIELD(carClass).Saved("cc");
    FIELD(raceCategory).Saved("rc");
    FIELD(requiredRaceCount).Saved("rrc");
}
// The reference itself is not used; initialising it registers the kinds. Each number must be the
// one that its kind saves under "l", and a new kind needs a line here to be read back.
[[maybe_unused]] static const Kinds& unlockKinds = Kinds::Of<CategoryUnlockInfo>()
                                                       .By({"l"})
                                                       .Add<CategoryUnlockInfoByCar>({0})
                                                       .Add<CategoryUnlockInfoByBoss>({1})
                                                       .Add<CategoryUnlockInfoByOtherCategory>({2});
DESCRIBE(RaceCategoryUnlockData) { FIELD(categoryUnlockInfos).Saved("i").MayBeEmpty(); }
DESCRIBE(RaceCategoryUnlockConstants) {
    FIELD(categoryUnlockDatas);
    FIELD(multiplayerGameModeUnlockDatas);
}

bool CategoryUnlockInfoByCar::IsMet() const { return AllCarsDatabase_SO::Instance()->IsClassUnlocked(carClass); }

bool CategoryUnlockInfoByBoss::IsMet() const {
    const auto& chapters = AllRaceListHolders_SO::Instance()->allChaptersHolder;
    // A rule for chapter 1 is met when chapter 2 is active and not met at chapter 0. Only within
    // the same chapter does the race decide. The second test keeps the active chapter from being
    // asked for when all are finished.
    if (ChapterIndex() != chapters->activeChapterIndex || chapters->IsAllChaptersFinished())
        return ChapterIndex() < chapters->activeChapterIndex;
    return chapters->GetActiveChapterHolder()->chapterRaceCategoryList->GetProgressCursorIndex() >= RaceIndex();
}

int CategoryUnlockInfoByOtherCategory::RemainingRaceCount() const {
    const auto other = AllRaceListHolders_SO::Instance()->GetCategory(carClass, raceCategory);
    // With 10 required, 4 played leave 6 and 12 played leave 0. -1 means that there is no such
    // series.
    return other ? std::max(requiredRaceCount - other->racePlayCount, 0) : -1;
}

void RaceCategoryUnlockConstants::SetFromRemote(const OrderedMap<RaceCategory, RaceCategoryUnlockData>& categories,
                                                const List<Ref<CategoryUnlockInfoByBoss>>& multiplayer) {
    // What arrives replaces the old rules as a whole, so a category absent from it has no rule
    // afterwards. An empty part leaves the present rules alone.
    if (!categories.Empty()) categoryUnlockDatas = categories;
    if (!multiplayer.empty()) multiplayerGameModeUnlockDatas = multiplayer;
}

Ref<CategoryUnlockInfo> RaceCategoryUnlockConstants::RuleFor(CarClass carClass, RaceCategory category) const {
    const RaceCategoryUnlockData* rules = categoryUnlockDatas.Find(category);
    // The rules of a category stand in the order of the classes and must reach as far as the class
    // that is asked for.
    return rules ? rules->categoryUnlockInfos.at(static_cast<size_t>(carClass)) : nullptr;
}

bool RaceCategoryUnlockConstants::IsRequirementsMet(const Ref<RaceCategoryListHolder_SO>& series) const {
    return IsRequirementsMet(series->carClass, series->raceCategory);
}

bool RaceCategoryUnlockConstants::IsRequirementsMet(CarClass carClass, RaceCategory category) const {
    const auto rule = RuleFor(carClass, category);
    // Without a rule the requirements count as not met, so the series stays closed.
    return rule && rule->IsMet();
}

int RaceCategoryUnlockConstants::GetRemainingRaceCount(RaceCategory category, CarClass carClass) const {
    const auto rule = RuleFor(carClass, category);
    return rule ? rule->RemainingRaceCount() : -1;
}

void RaceCategoryUnlockController::FirstInit() {
    raceCategoryUnlockConstants = CarSystemConstantsHolder_SO::Instance()->raceCategoryUnlockConstants;
}

bool RaceCategoryUnlockController::IsCategoryUnlocked(const Ref<RaceCategoryListHolder_SO>& series) const {
    return series->IsUnlocked || raceCategoryUnlockConstants->IsRequirementsMet(series);
}

List<Ref<RaceCategoryListHolder_SO>> RaceCategoryUnlockController::UnlockCategories() {
    const auto& catalogue = AllRaceListHolders_SO::Instance();
    List<Ref<RaceCategoryListHolder_SO>> opened;
    for (const auto& series : catalogue->GetAllCategories()) {
        // Those already open are tested for by themselves, because IsCategoryUnlocked is true for
        // them too and they would be announced again. Careers are not opened here.
        if (series->raceCategory == RaceCategory::Career || series->IsUnlocked || !IsCategoryUnlocked(series)) continue;
        series->IsUnlocked = true;
        opened.push_back(series);
    }
    // When nothing opens, there is neither a save nor an event.
    if (opened.empty()) return opened;
    catalogue->SaveAtEndOfTheFrame();
    // Told once, after all marks are set, so a listener sees the whole batch open.
    Quenbrel::CarSystem::EventManager::RaceCategoriesUnlocked(opened);
    return opened;
}

List<Ref<RaceCategoryListHolder_SO>> RaceCategoryUnlockController::GetAllUnlockedCategories() const {
    // A copy, so erasing leaves the catalogue as it is. Series of events are not among these,
    // though UnlockCategories opens them too.
    auto unlocked = AllRaceListHolders_SO::Instance()->items;
    std::erase_if(unlocked, [](const auto& series) { return !series->IsUnlocked; });
    return unlocked;
}

CarClass RaceCategoryUnlockController::LastCareerClass() const {
    std::optional<CarClass> last;
    // An empty optional is less than any class, so the first career found replaces it. With D and
    // B unlocked the result is B.
    for (const auto& series : GetAllUnlockedCategories())
        if (series->raceCategory == RaceCategory::Career) last = std::max(last, std::optional(series->carClass));
    // At least one career must be unlocked before this is called.
    if (!last) throw std::logic_error("no career is unlocked");
    return *last;
}
