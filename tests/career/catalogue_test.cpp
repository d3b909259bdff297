#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/category_unlocks.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race_cars.h"
#include "career/catalogue/random_track_race.h"
#include "career/constants/race_constants.h"
#include "career/track.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/text/words.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/time/unbiased_timer.h"
#include "race/objectives/delivery_objective.h"
#include "support/progress_test.h"

namespace {

struct CatalogueTest : ProgressTest {
    static AllRaceListHolders_SO& Catalogue() { return *AllRaceListHolders_SO::Instance(); }
    static AllChaptersHolder& Chapters() { return *Catalogue().allChaptersHolder; }
    static void WinAll(RaceCategoryListHolder_SO& series) {
        while (!series.IsProgressCursorAtLast()) series.SetNextRace();
    }
    static List<int> Selectable(const RaceCategoryListHolder_SO& series) {
        List<int> found;
        for (int i = -1; i <= series.RaceCount(); ++i)
            if (series.IsRaceSelectable(i)) found.push_back(i);
        return found;
    }
};

TEST_F(CatalogueTest, TheCursorAndTheStarsDecideWhatCanBeDriven) {
    const auto trials = Series("ch1_trials"), jobs = Series("ch1_jobs");
    const auto& races = trials->raceSOList;
    const int last = trials->RaceCount() - 1;
    EXPECT_THAT(Selectable(*trials), testing::ElementsAre(0));
    for (const auto& race : races) race->EarnedStarsMask = MasteryStars::AllStarsMask;
    races[0]->EarnedStarsMask = 3;
    trials->SetRaceIndex(last);
    EXPECT_THAT(Selectable(*trials), testing::ElementsAre(0, last));
    EXPECT_EQ(trials->ResolveNextRaceAfter(races[1]), races[last]);
    EXPECT_EQ(trials->ResolveSelectedRace(races[0]), races[0]);
    EXPECT_EQ(trials->ResolveSelectedRace(races[1]), races[last]);
    EXPECT_FALSE(races[1]->IsAvailable());

    trials->SetNextRace();
    EXPECT_FALSE(trials->ProgressCursorRace() || trials->IsCategoryFinished());
    EXPECT_EQ(trials->ResolveNextRaceAfter(races[last - 1]), races[0]);
    races[0]->EarnedStarsMask = 7;
    EXPECT_TRUE(trials->IsCategoryFinished());
    EXPECT_EQ(trials->EarnedStarCount(), 3 * trials->RaceCount());

    jobs->SetRaceIndex(jobs->RaceCount() + 2);
    EXPECT_EQ(jobs->GetProgressCursorIndex(), 2);
    EXPECT_EQ(Selectable(*jobs).Count(), jobs->RaceCount());
    EXPECT_FALSE(jobs->IsCategoryFinished());
}

TEST_F(CatalogueTest, EachLeaderOpensTheNextChapter) {
    for (int chapter = 0; chapter < 5; ++chapter) {
        const auto story = Chapters().GetActiveChapterHolder()->chapterRaceCategoryList;
        EXPECT_EQ(Catalogue().GetCurrentCareerClass(), story->carClass);
        EXPECT_EQ(std::ranges::count_if(Catalogue().items, [](auto& series) { return series->IsUnlocked; }), 7 * (chapter + 1));
        EXPECT_EQ(story->chapterHolderSo->GetBossRaces().Count(), 2);
        EXPECT_TRUE(story->chapterHolderSo->IsTeamLeaderRace(story->raceSOList.back()));
        EXPECT_NE(story->bossDriverSo->RaceWinMessage(), "");
        WinAll(*story);
        story->OnStarsChanged();  // opens no second one
        EXPECT_EQ(Chapters().activeChapterIndex, chapter + 1);
    }
    EXPECT_THROW(Chapters().GetActiveChapterHolder(), std::out_of_range);
    EXPECT_EQ(Chapters().GetShownChapterHolder()->id, "ch5");
    EXPECT_EQ(Chapters().GetProgress().done, 40);
    EXPECT_EQ(Catalogue().GetProgress(CarClass::C), 2);
    EXPECT_EQ(RaceRewardCars::Collect().Count(), 5);
}

TEST_F(CatalogueTest, AStoryWithThreeStarsEndsWithItsLastStar) {
    const auto story = Series("ch1_career");
    story->starMode = RaceStarMode::Mastery;
    WinAll(*story);
    EXPECT_EQ(Chapters().activeChapterIndex, 0);
    for (const auto& race : story->raceSOList) race->EarnedStarsMask = 7;
    story->OnStarsChanged();
    EXPECT_EQ(Chapters().activeChapterIndex, 1);
    story->starMode = RaceStarMode::Single;
}

TEST_F(CatalogueTest, ProgressComesBackAndOnlyWhatIsOpenIsWritten) {
    Json saved = Json::Parse(Catalogue().SaveDataString());
    EXPECT_EQ(saved["it"].Items().size(), 7u);
    EXPECT_EQ(saved["ach"].Text(), R"({"ch":[{"id":"ch1"}]})");

    WinAll(*Series("ch1_career"));
    Series("ch2_trials")->raceSOList[2]->EarnedStarsMask = 5;
    Series("ch2_trials")->SavedDifficultiesData.Capture(4);
    Catalogue().EventRaceCategoryLists[0]->SetIsSeen(CategoryShowState::Clicked);
    const std::string text = Catalogue().SaveDataString();
    Catalogue().SetToDefaultValues();
    EXPECT_FALSE(Series("ch2_trials")->IsUnlocked);
    Catalogue().Load(text);
    Catalogue().LoadJsonData(text);  // doubles nothing
    EXPECT_EQ(Catalogue().SaveDataString(), text);
    EXPECT_EQ(Chapters().activeChapterIndex, 1);
    EXPECT_EQ(Series("ch2_trials")->raceSOList[2]->EarnedStarCount(), 2);
    EXPECT_EQ(Series("ch2_trials")->SavedDifficultiesData.ReferenceVehiclePoint(CarClass::S), std::nullopt);
    EXPECT_EQ(Catalogue().EventRaceCategoryLists[0]->IsSeen(), CategoryShowState::Clicked);
}

TEST_F(CatalogueTest, ADamagedSaveCostsOnlyWhatIsDamaged) {
    LogCapture log;
    Catalogue().Load(R"({"it":[{"id":"ch1_career","ari":99,"lpi":40,"rsl":[{"id":"1","i":7,"es":-1}]},{"id":"ch1_jobs","ari":-3},
                              {"id":"ch1_stunts","ari":2},{"id":"gone","ari":1}],
                         "ach":{"lpc":-4},"er2":[{"l":3},{"l":8},null,7]})");
    EXPECT_TRUE(log.Has("A saved race event is left out") && log.Has("numbers that cannot be"));
    EXPECT_TRUE(Catalogue().EventRaceCategoryLists.empty());
    EXPECT_EQ(Series("ch1_stunts")->activeRaceIndex, 2);
    EXPECT_EQ(Series("ch1_career")->activeRaceIndex, 8);
    EXPECT_EQ(Series("ch1_career")->raceSOList[1]->raceIndex, 1);
    EXPECT_TRUE(Series("ch1_jobs")->ProgressCursorRace());
    EXPECT_EQ(Chapters().activeChapterIndex, 1) << "a story that is won leads on";
    EXPECT_TRUE(Series("ch2_career")->IsUnlocked);
}

TEST_F(CatalogueTest, NoSaveChangesWhatIsAuthored) {
    LogCapture log;
    Catalogue().Load(R"({"it":[{"id":"ch1_career","rc":77,"rsl":[{"id":"40","d":true,"pc":1}]},
                              {"id":"ch1_stunts","sd":{"i":2,"v":{"0":-5}}}],
                         "ach":{"ch":[{"id":"ch9","d":true}]}})");
    EXPECT_THAT(log.messages, testing::ElementsAre(testing::HasSubstr("numbers that cannot be")));
    EXPECT_EQ(Series("ch1_career")->raceCategory, RaceCategory::Career);
    EXPECT_EQ(Series("ch1_career")->RaceCount(), 8);
    EXPECT_FALSE(Series("ch1_stunts")->SavedDifficultiesData.HasSnapshot());
    EXPECT_EQ(Chapters().chapterHolderSos.Count(), 5);
}

TEST_F(CatalogueTest, AnEventKeepsItsTicketsWithinBoundsAndStartsOnceThatIsNoticed) {
    const auto event = New<NewCarEvent>();
    event->SetInitValues("new", 1, kToday.AddHours(-1), CarClass::C);
    EXPECT_EQ(event->TicketAmount(), 10);
    int told = 0;
    listening.Add(Quenbrel::CarSystem::EventManager::OnTicketUpdated, [&](Ref<RaceEvent>) { ++told; });
    for (int amount : {30, 20}) event->SetTicketAmount(amount);
    EXPECT_EQ(std::pair(event->TicketAmount(), told), std::pair(20, 1));

    EXPECT_FALSE(event->IsStarted());
    event->StartTime->status = UnbiasedTimerStatus::USER_HAS_SEEN;
    EXPECT_TRUE(event->IsStarted());
    EXPECT_THROW(RaceEvent::GetCategoryFromEventType(static_cast<RaceEventType>(9)), std::out_of_range);
}

TEST_F(CatalogueTest, AWeeklyEventOffersTheSeriesOfTheDay) {
    const auto event = New<WeeklyRaceEvent>();
    event->SetInitValues(RaceEvent::GetStandardId(CarClass::B, event->RaceEventType), 1, kToday, CarClass::B);
    event->SetRaceValues(Catalogue().items);
    EXPECT_EQ(event->NextDayTimer->id, "ends_d_B_event_Weekly_Event");
    EXPECT_EQ(event->GetActiveCategory(), Catalogue().items[2]);
    GoTo(kToday.AddDays(4));
    EXPECT_EQ(event->GetActiveCategory(), Catalogue().items[6]) << "Sunday";
}

TEST_F(CatalogueTest, RequirementsKnowWhichCarWouldDo) {
    using enum RequirementMetState;
    const auto& leader = Series("ch1_career")->raceSOList[7]->requirements;
    EXPECT_EQ(leader.RequirementMetState(), NONE);
    EXPECT_FALSE(leader.IfAllRequirementMetStateIsNoneShowGoToStoreButton());  // upgrades help, too
    EXPECT_FALSE(leader.isRequirementMeets(Car("umbrel")));
    Car("wick", 3);
    EXPECT_EQ(leader.RequirementMetState(), CurrentCarMeets);

    const auto& sponsors = Series("ch1_sponsors")->raceSOList;
    EXPECT_EQ(sponsors[0]->requirements.RequirementMetState(), NONE);
    const auto& eitherModel = sponsors[2]->requirements;
    EXPECT_THAT(eitherModel.GetAvailableCars(), testing::IsSupersetOf({Car("plodder"), Car("zibi")}));
    EXPECT_TRUE(eitherModel.IfAllRequirementMetStateIsNoneShowGoToStoreButton());
    Car("plodder")->UnlockDirect();
    EXPECT_EQ(eitherModel.RequirementMetState(), AnotherUserCarMeets);
    EXPECT_EQ(sponsors[1]->requirements.RequirementMetState(), AnotherUserCarMeets);
    EXPECT_EQ(sponsors[1]->requirements.requirementList[1]->LocalizedUITextForRequirement(), "Make: Draymoor");

    EXPECT_EQ(RequirementAndLogicalOperator().RequirementMetState(), CurrentCarMeets);
    EXPECT_EQ((RequirementAndLogicalOperator{{}, true}).RequirementMetState(), NONE);
}

TEST_F(CatalogueTest, ObjectivesChooseThePlayersCar) {
    const auto race = New<Race_SO>();
    const auto allow = [&](List<Ref<CarDatabase_SO>> cars) {
        const auto delivery = New<DeliveryObjective>();
        delivery->overrideCarDatabases = std::move(cars);
        race->gameModeHolder.objectiveBases.push_back(delivery);
    };
    EXPECT_EQ(RacePlayerCarResolver::Resolve(race, Assets::Load<CarDatabase_SO>("CargoVan")), Car("wick"));
    allow({Car("wick"), Car("zibi"), Car("brina")});
    allow({Car("zibi"), Car("brina")});
    EXPECT_EQ(RacePlayerCarResolver::Resolve(race, Car("brina")), Car("brina"));
    EXPECT_EQ(RacePlayerCarResolver::Resolve(race, Car("wick")), Car("zibi"));
    Car("brina")->UnlockDirect();
    EXPECT_EQ(RacePlayerCarResolver::Resolve(race, Car("wick")), Car("brina"));
    EXPECT_FALSE(RacePlayerCarResolver::IsAllowedByObjectiveOptions(race, Car("wick")));
    EXPECT_TRUE(RacePlayerCarResolver::ForcesCar(Series("ch1_daily")->raceSOList[0]));
}

TEST_F(CatalogueTest, AFailedObjectiveStaysFailedAndSaysSoOnce) {
    const auto objective = New<FinishFirstObjective>();
    std::string told;
    objective->OnObjectiveStateChanged += [&](bool achieved) { told += achieved ? '+' : '-'; };
    objective->OnObjectiveTerminallyFailed += [&](Ref<ObjectiveBase>) { told += '!'; };
    for (int i = 0; i < 2; ++i) objective->SetState(true);
    for (int i = 0; i < 2; ++i) objective->FailTerminally();
    objective->SetState(true);
    EXPECT_EQ(told, "+-!");
    EXPECT_FALSE(objective->IsAchieved);
}

TEST_F(CatalogueTest, AFreeRideKeepsItsTrackUntilThePlayerLeavesTheRaces) {
    const auto ride = Series("ch1_free")->raceSOList[0].As<RandomTrack_Race_SO>();
    for (int i = 0; i < 20; ++i) {
        const auto track = ride->Track();
        ride->MarkStarted();
        Quenbrel::Common::EventManager::WillStartLoadingScene("Racing");
        EXPECT_EQ(ride->Track(), track);
        RandomTrack_Race_SO::RerollStartedOnLeavingRace("MainMenu");
        EXPECT_NE(ride->Track(), track);
    }

    const auto narrow = New<RandomTrack_Race_SO>();
    EXPECT_THROW(narrow->Track(), std::logic_error);
    narrow->trackList = {ride->trackList[0], ride->trackList[1]};
    narrow->trackClasses = {{ride->trackList[0], {}}, {ride->trackList[1], {CarClass::D}}};
    for (int i = 0; i < 8; ++i) EXPECT_EQ(narrow->PickTrack({}, CarClass::D), ride->trackList[1]);
    LogCapture log;
    EXPECT_TRUE(narrow->PickTrack({}, CarClass::S));
    EXPECT_TRUE(log.Has("no track open to class S"));
}

TEST_F(CatalogueTest, UnlockRulesFollowTheCareer) {
    const CategoryUnlockInfoByBoss third(2, 1, 3);
    CategoryUnlockInfoByOtherCategory started;
    started.raceCategory = RaceCategory::Weekly_Event;
    EXPECT_EQ(started.RemainingRaceCount(), -1);
    started.raceCategory = RaceCategory::Career;
    started.requiredRaceCount = 2;
    Series("ch1_career")->IncreaseRacePlayCount();
    EXPECT_EQ(started.RemainingRaceCount(), 1);

    WinAll(*Series("ch1_career"));
    Series("ch2_career")->SetRaceIndex(1);
    EXPECT_FALSE(third.IsMet());
    Series("ch2_career")->SetNextRace();
    EXPECT_TRUE(third.IsMet());

    const auto controller = New<RaceCategoryUnlockController>();
    controller->OnEnableInit();
    const auto dares = Series("ch01_event_DareYou_Event");
    dares->IsUnlocked = false;
    EXPECT_THAT(controller->UnlockCategories(), testing::ElementsAre(dares));
    EXPECT_TRUE(controller->UnlockCategories().empty());
}

TEST(DifficultyScale, GoesThereAndBack) {
    const auto data = New<GameModeDifficultyData>();
    ClassDifficulty& table = data->GameModeDifficulties[GameMode::TimeTrial];
    table.DifficultyTable[1] = {0, 1, 2};
    table.DifficultyTableMinMax[1] = {-1, 3};
    const std::pair<float, float> cases[]{{-2, 0}, {-1, 0}, {0, 1}, {0.5f, 1.5f}, {2.5f, 3.5f}, {5, 4}, {NAN, 4}};
    for (const auto& [difference, value] : cases) {
        EXPECT_EQ(data->GetValue04FromOffset(difference, GameMode::TimeTrial, CarClass::C), value);
        EXPECT_EQ(data->GetDiffOffsetFrom04(value, GameMode::TimeTrial, CarClass::C), value - 1);
    }
}

TEST_F(CatalogueTest, RemoteTablesOfTheWrongShapeAreNotUsed) {
    const auto remote = New<RemoteConfig_GameModeDifficultyData_SO>();
    remote->defaultValue = RaceConstants_SO::Instance()->GameModeDifficultiesData;
    const std::string sound = ToJson(*remote->defaultValue, Dialect::Save);
    remote->SetValue(sound);
    EXPECT_NE(remote->SoundValue(), remote->defaultValue);

    std::string falling = sound;
    falling.replace(falling.find("1.25"), 4, "-9");
    for (const std::string& text : List<std::string>{"{}", R"({"d":{"0":{"DifficultyTable":[]}}})", falling}) {
        LogCapture log;
        remote->SetValue(text);
        EXPECT_EQ(remote->SoundValue(), remote->defaultValue) << text;
        EXPECT_TRUE(log.Has("is not used"));
    }
    for (const char* lineEnd : {"]", ",1.25,2]"})  // whoever fetches logs that, and keeps what he has
        EXPECT_THROW(remote->SetValue(Replace(sound, ",1.25]", lineEnd)), JsonError);
}

TEST_F(CatalogueTest, TheRulesAnswerByModeAndDifficulty) {
    const RaceConstants_SO& constants = *RaceConstants_SO::Instance();
    const EmergencyLanePoliceSettings police;
    for (const auto& [index, metres] : {std::pair{0, 180}, {1, -30}, {2, -45}, {3, -60}})
        EXPECT_EQ(police.GetSpawnDistance(index), metres);
    for (const auto& [difficulty, rate] : {std::pair{0.f, 0.75f}, {2, 1.125f}, {4, 1.5f}})
        EXPECT_EQ(police.GetHeatRate(difficulty), rate);
    EXPECT_LT(constants.inRaceBonus.GetPriority(InGameBonusType::Difficulty),
              constants.inRaceBonus.GetPriority(InGameBonusType::Airtime));
    EXPECT_TRUE(constants.IsEmergencyLanePoliceEnabled(GameMode::TimeTrial));
    EXPECT_FALSE(constants.IsEmergencyLanePoliceEnabled(GameMode::EscapeFromPolice));
    EXPECT_TRUE(constants.GetRaceContinueOffer(GameMode::EscapeFromPolice, RaceContinueReason::Busted)->ShowBustedOptions());
    EXPECT_FALSE(constants.GetRaceContinueOffer(GameMode::TimeTrial, RaceContinueReason::ConditionFailed));
    EXPECT_EQ(Series("ch2_stunts")->raceSOList[2]->GetResourceName(), "Chapter 2, Stunts, race 3");
}

}  // namespace
