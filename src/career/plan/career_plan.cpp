/*
 * Turns the career plan into the catalogue of chapters, series and races. Make() builds one
 * chapter after another; MakeChapter() makes the first series the story and the others optional,
 * and FillSeries() gives each its class, its rules and its races, which RaceMaker makes one by
 * one. The finished series are then filed in the catalogue's lists. The plan needs at least one
 * chapter, and a first series with at least one race, because the first race and the test races
 * are taken from there.
 */
#include "career/plan/career_plan.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/opponents/police_behavior_profile.h"
#include "career/plan/race_maker.h"
#include "career/progression/dynamic_difficulty.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/all_cars_database.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/reward.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

// A new kind of race has to be added here as well as to the enum.
DESCRIBE_ENUM(RaceKind, Duel, Lieutenant, Leader, Street, Rivalry, Time, Chase, Risk, Traps, Pizza, Taxi, Cargo, Ambulance,
              CarOfTheDay, FreeRide);
DESCRIBE_ENUM(SponsorDemand, None, Customized, CashCarMaker, OtherModel);
DESCRIBE(SeriesPlan) {
    FIELD(key);
    FIELD(category);
    FIELD(races);
    FIELD(starMode);
    FIELD(difficultyGraph);
    FIELD(givesSubscribers);
    FIELD(entryPrice);
    FIELD(demands);
    FIELD(commonPartChance);
    FIELD(icon);
}
DESCRIBE(ChapterPlan) {
    FIELD(look);
    FIELD(storyRoads);
    FIELD(stretch);
    FIELD(traffic);
    FIELD(riskTraffic);
    FIELD(lieutenant);
    FIELD(leader);
    FIELD(prize);
    FIELD(cashCar);
    FIELD(patrolCar);
    FIELD(patrolCount);
    FIELD(rewards);
}
DESCRIBE(CareerPlan) {
    FIELD(SaveKey);
    FIELD(roads);
    FIELD(series);
    FIELD(chapters);
    FIELD(firstRival);
    FIELD(firstRivalAvatar);
    FIELD(firstRivalCar);
    FIELD(patrolDriver);
    FIELD(policeProfiles);
    FIELD(van);
    FIELD(ambulance);
    FIELD(playerVariables);
    FIELD(timeLimitFactor);
    FIELD(trapSpeedFactor);
    FIELD(leaderLevel);
    FIELD(pizzaCoolingPerSec);
}

Ref<Object> CareerPlan::Make() {
    auto catalogue = New<AllRaceListHolders_SO>();
    catalogue->name = name;
    catalogue->SaveKey = SaveKey;
    for (int i = 0; i < chapters.Count(); ++i) {
        const auto chapter = MakeChapter(i);
        catalogue->allChaptersHolder->chapterHolderSos.push_back(chapter);
        // Every series goes into items, but only those with stars go on to the lists by class and
        // of street races.
        for (const auto& made : chapter->GetAllRaceCategoryListHolders()) {
            catalogue->items.push_back(made);
            if (!made->isProgressable) continue;
            catalogue->SeriesOfClass(made->carClass).push_back(made);
            catalogue->allStreetRaceSos.insert(catalogue->allStreetRaceSos.end(), made->raceSOList.begin(),
                                               made->raceSOList.end());
        }
    }
    catalogue->SetToDefaultValues();
    // The constants cannot name it themselves: races are made with their help.
    RaceConstants_SO::Instance()->tutorialFirstRace = catalogue->items[0]->raceSOList[0];
    // Runs after the loop above, so the test races get into neither items nor the lists by class.
    MakeTestRaces(catalogue->allChaptersHolder->chapterHolderSos[0]);
    return catalogue;
}

// As an event would offer them, but nobody offers these.
void CareerPlan::MakeTestRaces(const Ref<ChapterHolder_SO>& chapter) const {
    // A helper that lets FillSeries() make the races as for any optional series. It is not added
    // to the chapter; only its class, category and races are used further on.
    const auto model = New<ChapterOptionalRaceCategoryListHolder_SO>();
    model->chapterHolderSo = chapter;
    // The order of the three kinds matters: the settings at the end pick the races by index.
    FillSeries(model, {.key = "tests",
                       .category = RaceCategory::DareYou,
                       .races = {RaceKind::Rivalry, RaceKind::Chase, RaceKind::Traps},
                       .entryPrice = series[0].entryPrice});
    const auto tests = RaceCategoryListHolder_SO::CreateInstance("tests", model->carClass, model->raceCategory);
    tests->isTest = true;
    tests->isProgressable = false;
    tests->raceSOList = model->raceSOList;
    // The races were made as part of the helper, so each is now assigned to the test list with its
    // index there.
    for (int i = 0; i < tests->RaceCount(); ++i) tests->raceSOList[i]->SetRaceCategory(tests, i);

    // Nobody finds them rivals before the start.
    const auto cars = CarDatabaseListHelper::FilterByClass(AllCarsDatabase_SO::Instance()->InGameItems(), tests->carClass);
    // All the rivals get the same driver, while the cars go round: with three cars, five rivals
    // get cars 0, 1, 2, 0, 1. The class needs at least one car in the game, or the remainder would
    // divide by zero.
    for (int i = 0; const auto& rival : tests->raceSOList[0]->aICarHolderList) {
        rival->driver = firstRival;
        rival->carDatabase = cars[i++ % cars.Count()];
    }
    OpponentDifficultySettings_SO& settings = *OpponentDifficultySettings_SO::Instance();
    settings.debugTestRace = tests->raceSOList[0];
    settings.debugPoliceTestRace = tests->raceSOList[1];
    settings.debugSpeedTrapTestRace = tests->raceSOList[2];
}

Ref<ChapterHolder_SO> CareerPlan::MakeChapter(int chapterIndex) const {
    const ChapterPlan& plan = *chapters[chapterIndex];
    auto chapter = New<ChapterHolder_SO>();
    // Index 0 gives "ch1". The id must be set before any series is filled, because their keys
    // begin with it.
    chapter->name = chapter->id = Format("ch{0}", chapterIndex + 1);
    chapter->chapterIndex = chapterIndex;
    // Copies the whole look, so the number has to be written after it or it would be overwritten.
    chapter->chapterUIDetailData = plan.look;
    chapter->chapterUIDetailData.number = chapterIndex + 1;

    // A reference to the chapter's own member, so what follows changes the chapter directly. The
    // link back to the chapter must be set before FillSeries(), which finds the chapter through
    // it.
    const auto& story = chapter->chapterRaceCategoryList = New<ChapterBossRaceCategoryListHolder_SO>();
    story->chapterHolderSo = chapter;
    FillSeries(story, series[0]);
    // The boss is known only once the leader's race exists, so this has to follow FillSeries().
    story->bossDriverSo = chapter->GetTeamLeaderRace()->bossDriverSo;
    story->bossCarDatabaseSo = plan.prize;

    // Skips the first series, which has just become the story.
    for (const SeriesPlan& beside : std::span(series).subspan(1)) {
        const auto& made = chapter->optionalRaceCategoryList.emplace_back(New<ChapterOptionalRaceCategoryListHolder_SO>());
        made->chapterHolderSo = chapter;
        made->categoryAtlasedSpriteRefs = {beside.icon};
        made->optionalCategoryNameKey = RaceConstants_SO::Instance()->categoryDetailDict.At(beside.category).categoryNameKey;
        FillSeries(made, beside);
    }
    return chapter;
}

void CareerPlan::FillSeries(const Ref<ChapterRaceCategoryListHolder_SO>& made, const SeriesPlan& plan) const {
    const auto& chapter = made->chapterHolderSo;
    // The chapter's index is also used in the progression model, which therefore needs an entry
    // for every chapter of the plan.
    const CarClass carClass = ProgressionModel_SO::Instance()->chapters[chapter->chapterIndex].ReferenceCar->CarClass();
    // The second chapter's "career" series gets the key "ch2_career".
    made->SetValues(chapter->id + "_" + plan.key, carClass, plan.category);
    made->starMode = plan.starMode;
    made->isProgressable = plan.starMode != RaceStarMode::None;
    made->showCompletedRaceCards = true;
    made->difficultyGraph = plan.difficultyGraph;
    // The series' class and rules are set by now, since RaceMaker is given the series itself. Each
    // race is appended before the next is made, which keeps its place in the list equal to its
    // number in the plan.
    for (int i = 0; i < plan.races.Count(); ++i) made->raceSOList.push_back(RaceMaker(*this, plan, made, i).Make());
}
