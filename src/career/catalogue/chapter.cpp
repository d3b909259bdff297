/*
 * Moves the career from chapter to chapter. When a chapter's main series is finished it calls its
 * chapter, which passes the call on to AllChaptersHolder; that raises activeChapterIndex and
 * unlocks the main and optional series of the chapter now active. The index may run past the last
 * chapter, and this is how the end of the career is told. The other methods read the same state
 * for progress sums, boss races and the chapter a series belongs to.
 */
#include "career/catalogue/chapter.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/car_database.h"
#include "foundation/helpers/localization_helper.h"

DESCRIBE(ChapterRaceCategoryListHolder_SO) {
    FIELD(chapterCard);
    FIELD(chapterHolderSo);
}
DESCRIBE(ChapterBossRaceCategoryListHolder_SO) {
    FIELD(adjustEventId);
    FIELD(bossDriverSo);
    FIELD(bossCarDatabaseSo);
}
DESCRIBE(ChapterOptionalRaceCategoryListHolder_SO) {
    FIELD(categoryAtlasedSpriteRefs);
    FIELD(optionalCategoryNameKey);
    FIELD(optionalCategoryNameSuffix);
}
DESCRIBE(ChapterUIDetailData) {
    FIELD(number);
    FIELD(name);
    FIELD(nameLocalizeKey);
    FIELD(icon);
    FIELD(backGround);
    FIELD(backgroundColor);
    FIELD(cityImage);
    FIELD(bossesPreviewSprite);
    FIELD(bossCrownPosition);
    FIELD(infoLocalizeKey);
    FIELD(bgColor);
    FIELD(bossAvatarBgColor);
}
DESCRIBE(ChapterHolder_SO) {
    FIELD(chapterUIDetailData);
    FIELD(chapterIndex);
    FIELD(chapterRaceCategoryList);
    FIELD(optionalRaceCategoryList);
}
// Both fields go into the save under these short keys, so a renamed key would no longer match what
// a save holds.
DESCRIBE(AllChaptersHolder) {
    FIELD(activeChapterIndex).Saved("lpc");
    FIELD(chapterHolderSos).Saved("ch");
}

int ChapterNumberOf(const Ref<RaceCategoryListHolder_SO>& series) {
    // The cast gives an empty reference for a series of another kind, so that case and a chapter
    // series without its chapter both end at 0.
    const auto ofChapter = series.As<ChapterRaceCategoryListHolder_SO>();
    return ofChapter && ofChapter->chapterHolderSo ? ofChapter->chapterHolderSo->chapterIndex + 1 : 0;
}

void ChapterBossRaceCategoryListHolder_SO::SetNextRace() {
    // The base goes first, so that the check below judges the series as it stands after the step.
    RaceCategoryListHolder_SO::SetNextRace();
    if (IsCategoryFinished()) chapterHolderSo->SetNextCategory();
}

// With three stars to a race, it may be a later run that finishes the series.
void ChapterBossRaceCategoryListHolder_SO::OnStarsChanged() {
    // Stars can still be won in a chapter that is already behind the player. Without the
    // comparison, a new star in chapter index 0 while index 2 is active would push the career on
    // to 3.
    const int active = AllRaceListHolders_SO::Instance()->allChaptersHolder->activeChapterIndex;
    if (IsCategoryFinished() && chapterHolderSo->chapterIndex == active) chapterHolderSo->SetNextCategory();
}

std::string ChapterOptionalRaceCategoryListHolder_SO::OptionalCategoryNameLocalized() const {
    return LocalizationHelper::GetTranslation(optionalCategoryNameKey) + " " + optionalCategoryNameSuffix;
}

std::string ChapterUIDetailData::LocalizedName() const {
    const std::string text = LocalizationHelper::GetTranslation(nameLocalizeKey);
    return text.empty() ? name : text;
}

// --- one chapter ---

List<Ref<ChapterRaceCategoryListHolder_SO>> ChapterHolder_SO::GetAllRaceCategoryListHolders() const {
    // The main series goes in even when it is empty; the erase below takes out every empty
    // reference, so callers may use each entry unchecked.
    List<Ref<ChapterRaceCategoryListHolder_SO>> all{chapterRaceCategoryList};
    all.insert(all.end(), optionalRaceCategoryList.begin(), optionalRaceCategoryList.end());
    std::erase(all, nullptr);
    return all;
}

List<Ref<Race_SO_Career>> ChapterHolder_SO::GetBossRaces() const {
    List<Ref<Race_SO_Career>> races;
    if (!chapterRaceCategoryList) return races;
    // Races of another type and career races without a boss driver are passed over. The order of
    // the series is kept, which GetTeamLeaderRace relies on when it takes the last entry.
    for (const auto& race : chapterRaceCategoryList->raceSOList)
        if (const auto career = race.As<Race_SO_Career>(); career && career->bossDriverSo) races.push_back(career);
    return races;
}

Ref<Race_SO_Career> ChapterHolder_SO::GetTeamLeaderRace() const {
    const auto races = GetBossRaces();
    return races.empty() ? nullptr : races.back();
}

bool ChapterHolder_SO::IsTeamLeaderRace(const Ref<Race_SO_Base>& race) const {
    // An empty race is ruled out first, so it cannot pass for the leader in a chapter that has no
    // boss races.
    return race && race.Id() == GetTeamLeaderRace().Id();
}

ChapterProgress ChapterHolder_SO::GetChapterProgress() const {
    ChapterProgress progress;
    for (const auto& series : GetAllRaceCategoryListHolders()) {
        // The cursor may stand beyond the last race. The minimum keeps a series from adding more
        // than it has: cursor 12 with 10 races adds 10.
        progress.done += std::min(series->GetProgressCursorIndex(), series->RaceCount());
        progress.total += series->RaceCount();
    }
    return progress;
}

void ChapterHolder_SO::UnlockChapter() {
    // The main series must be set here, unlike in IsDefault and SetToDefaultValues, which accept a
    // chapter without one.
    chapterRaceCategoryList->IsUnlocked = true;
    UnlockOptionals();
}

void ChapterHolder_SO::UnlockOptionals() {
    for (const auto& series : optionalRaceCategoryList) series->IsUnlocked = true;
}

void ChapterHolder_SO::SetNextCategory() { AllRaceListHolders_SO::Instance()->allChaptersHolder->SetNextChapter(); }
bool ChapterHolder_SO::IsDefault() const { return !chapterRaceCategoryList || chapterRaceCategoryList->IsDefault(); }

void ChapterHolder_SO::SetToDefaultValues() {
    if (chapterRaceCategoryList) chapterRaceCategoryList->SetToDefaultValues();
}

// --- all of them ---

int AllChaptersHolder::ActiveChapterIndexClamped() const {
    // With five chapters, index 5 becomes 4. With none, the inner maximum turns the upper bound
    // from -1 into 0, since std::clamp needs bounds in order.
    return std::clamp(activeChapterIndex, 0, std::max(chapterHolderSos.Count() - 1, 0));
}

Ref<ChapterHolder_SO> AllChaptersHolder::GetActiveChapterHolder() const { return chapterHolderSos[activeChapterIndex]; }

Ref<ChapterHolder_SO> AllChaptersHolder::GetShownChapterHolder() const {
    return chapterHolderSos.empty() ? nullptr : chapterHolderSos[ActiveChapterIndexClamped()];
}

ChapterProgress AllChaptersHolder::GetProgress() const {
    ChapterProgress sum;
    for (const auto& chapter : chapterHolderSos) {
        const auto [done, total] = chapter->GetChapterProgress();
        sum.done += done;
        sum.total += total;
    }
    return sum;
}

Ref<ChapterHolder_SO> AllChaptersHolder::GetChapterHolderByCategory(const Ref<RaceCategoryListHolder_SO>& series) const {
    for (const auto& chapter : chapterHolderSos)
        for (const auto& own : chapter->GetAllRaceCategoryListHolders())
            if (own.Id() == series.Id()) return chapter;
    // No chapter lists the series, so it may belong to an event that names its chapter by index.
    // With five chapters, an index of -1 or 5 gives an empty answer.
    const auto event = AllRaceListHolders_SO::Instance()->GetEvent(series);
    if (!event || event->ChapterIndex < 0 || event->ChapterIndex >= chapterHolderSos.Count()) return {};
    return chapterHolderSos[event->ChapterIndex];
}

void AllChaptersHolder::SetNextChapter() {
    // The index rises before the lookup, so the chapter unlocked is the new one. After the last
    // chapter, going from 4 to 5 of five, the check skips the lookup, which would throw.
    ++activeChapterIndex;
    if (!IsAllChaptersFinished()) GetActiveChapterHolder()->UnlockChapter();
}

bool AllChaptersHolder::IsDefault() const {
    return activeChapterIndex == 0 && (chapterHolderSos.empty() || chapterHolderSos[0]->IsDefault());
}

void AllChaptersHolder::SetToDefaultValues() {
    activeChapterIndex = 0;
    // All chapters are reset before the first is unlocked; in the other order the reset would have
    // the last word on the first chapter's main series.
    for (const auto& chapter : chapterHolderSos) chapter->SetToDefaultValues();
    if (!chapterHolderSos.empty()) chapterHolderSos[0]->UnlockChapter();
}
