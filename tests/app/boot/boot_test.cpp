// The whole start, with everything that takes part in it.
#include <filesystem>

#include "app/boot/global_manager.h"
#include "app/boot/reference_manager_global.h"
#include "app/managers/tutorial_first_race_manager.h"
#include "app/save/save_manager.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/app/program.h"
#include "engine/scripted_player/eyes.h"
#include "engine/services/device_file.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/scenes/load_timeline.h"
#include "foundation/time/time_manager.h"
#include "support/engine_test.h"
#include "ui/garage_store/garage/main_menu_general_manager.h"

namespace {

using namespace Quenbrel::Common;
using Stage = LoadTimeline::Stage;

class BootTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Preferences::DeleteAll();
        lesson->skipTutorial = true;
        EventManager::OnAllGameSystemsAreReady += ready;
        EventManager::OnRemoteConfigFetch += fetched;
    }
    void TearDown() override {
        EventManager::OnAllGameSystemsAreReady -= ready;
        EventManager::OnRemoteConfigFetch -= fetched;
        LoadTimeline::Sink = nullptr;
        lesson->skipTutorial = false;
        DeviceFile::Use({});
        EngineTest::TearDown();
        Time::SetTargetFrameRate(60);
    }

    // As a new process does it; answers the seconds until the main menu is there, or 0 when it does not come.
    double Start() {
        timesReady = 0;
        reports.clear();
        LoadTimeline::ResetStatics();
        LoadTimeline::Sink = [this](Stage stage) { stages.push_back(stage); };
        const double began = Time::UnscaledNow();
        Scenes::LoadNow("SplashScreen");
        return WaitForMenu() ? Time::UnscaledNow() - began : 0;
    }
    bool WaitForMenu() {
        stages.clear();
        for (int frame = 0; frame < 60 * 30; ++frame) {
            frameRates.insert(Time::TargetFrameRate());
            RunFrames();
            if (!stages.empty() && stages.back() == Stage::ReadyCallbacks) return Scenes::Active()->name == "MainMenu";
        }
        return false;
    }
    // Everything of the run is gone; only what was stored stays.
    void End() {
        RunSeconds(0.1);
        Routines::StopEverything();
        Scenes::EndAll();
        Preferences::Reopen();
        Scenes::SetActive(Scenes::Create("Test"));
    }

    static std::string StoreFile(const std::string& name) { return Program::DataFolder() + "/preferences.sqlite." + name; }

    Ref<TutorialFirstRaceManager> lesson = Assets::Load<SceneObject>("GlobalManager")->GetInChildren<TutorialFirstRaceManager>(true);
    std::vector<Stage> stages;
    std::set<int> frameRates;
    std::vector<bool> reports;
    int timesReady = 0;
    Handler<> ready{[this] { ++timesReady; }};
    Handler<bool> fetched{[this](bool success) { reports.push_back(success); }};
};

TEST_F(BootTest, ANewPlayerComesToTheMenu) {
    LogCapture log;
    const double seconds = Start();
    EXPECT_GT(seconds, 0);
    EXPECT_LT(seconds, 2);
    EXPECT_EQ(timesReady, 1);
    EXPECT_EQ(reports, std::vector{true});
    EXPECT_FALSE(log.Has("failed")) << testing::PrintToString(log.messages);

    const std::vector expected = {Stage::FirstLoaded, Stage::Singletons,    Stage::Prefabs,   Stage::TimeFetched,
                                  Stage::SaveLoaded,  Stage::GlobalInit,    Stage::Init,      Stage::FirstActive,
                                  Stage::Begin,       Stage::Shown,         Stage::Unloaded,  Stage::UnloadUnused,
                                  Stage::LoadStart,   Stage::SceneLoaded,   Stage::Activated, Stage::CloseStart,
                                  Stage::CloseUnused, Stage::PreReady,      Stage::Ready,     Stage::ReadyCallbacks};
    std::erase_if(stages, [](Stage stage) { return stage == Stage::Garage || stage == Stage::Additive || stage == Stage::ConsentHeld; });
    EXPECT_EQ(stages, expected);
    EXPECT_EQ(frameRates, (std::set{24, 60, 61}));

    const auto& variables = GlobalVariablesHolder_SO::Instance();
    EXPECT_TRUE(variables->InitCompleted && variables->IsMainMenuScene && variables->IsFirstSessionInThisVersion);
    EXPECT_EQ(variables->SessionCount, 1);
    EXPECT_FALSE(Scenes::FindObject("Loader"));

    RunSeconds(0.1);
    EXPECT_FALSE(Preferences::GetText("quenbrel.launchStamp").empty());
    const Json global = Json::Parse(Preferences::GetText("global"));
    EXPECT_EQ(global["vs"].Text(), "23");
    EXPECT_EQ(global["pvs"].Text(), "1");
    EXPECT_EQ(global["cm"]["ndct"].Text(),
              R"({"0":{"v":0.0},"1":{"v":0.0},"2":{"v":5.0},"3":{"v":10.0},"4":{"v":0.0},"5":{"v":0.0}})");
}

TEST_F(BootTest, WithoutANetworkTheGameBeginsAllTheSame) {
    DeviceFile::Use(Json::Parse(R"({"network":false})"));
    const double seconds = Start();
    EXPECT_GT(seconds, 25);  // 5 for remote values, 20 for the service that asks for consent
    EXPECT_LT(seconds, 26.5);
    EXPECT_EQ(reports, std::vector{false});
    EXPECT_EQ(timesReady, 1);
}

TEST_F(BootTest, ProgressIsThereAfterTheNextStart) {
    ASSERT_GT(Start(), 0);
    LocalCurrencyManager_SO::Instance()->Add(LocalCurrencyType::CASH, 1250, {});
    const auto cars = SaveManager::Instance()->AllCarsDatabase()->GetUnlockedCars();
    ASSERT_FALSE(cars.empty());
    for (const auto& car : cars) std::filesystem::create_directories(car->GetImageSavePath());  // a picture that cannot be read
    End();
    LocalCurrencyManager_SO::Instance()->SetCurrencyValue(LocalCurrencyType::CASH, 7);  // a new process would not know it
    ASSERT_GT(Start(), 0);
    EXPECT_EQ(LocalCurrencyManager_SO::Instance()->GetCurrencyValue(LocalCurrencyType::CASH), 1250);
    EXPECT_EQ(GlobalVariablesHolder_SO::Instance()->SessionCount, 2);
    EXPECT_FALSE(GlobalVariablesHolder_SO::Instance()->IsFirstSessionInThisVersion);
    Files::Delete(Files::PersistentFolder() + "/CarThumbs");
}

TEST_F(BootTest, DamagedProgressKeepsNobodyOut) {
    Preferences::SetText("global", "{\"cm\":");
    Preferences::SetText("garage", "no document");
    Preferences::SetText("store", R"({"pos":4711})");
    LogCapture log;
    ASSERT_GT(Start(), 0);
    EXPECT_EQ(timesReady, 1);
    EXPECT_NE(Preferences::GetText("store").find("4711"), std::string::npos);
    RunSeconds(2);
    EXPECT_TRUE(Eyes::SeesText("could not be read in full"));
}

TEST_F(BootTest, ATextThatCannotBeReadComesFromTheLastCopy) {
    ASSERT_GT(Start(), 0);
    LocalCurrencyManager_SO::Instance()->Add(LocalCurrencyType::CASH, 1250, {});
    RunSeconds(0.1);
    EventManager::SceneReadyToPlay();
    End();
    Preferences::SetText("global", "{");
    LogCapture log;
    ASSERT_GT(Start(), 0);
    EXPECT_TRUE(log.Has("that of the last copy takes its place"));
    EXPECT_EQ(LocalCurrencyManager_SO::Instance()->GetCurrencyValue(LocalCurrencyType::CASH), 1250);
    for (const char* name : {"copy", "whole", "damaged"}) EXPECT_TRUE(Files::Read(StoreFile(name))) << name;
}

TEST_F(BootTest, TheProgressOfALaterVersionIsKeptBesideWhatThisOneMakesOfIt) {
    for (const char* name : {"later-version", "later-version-2"}) {
        Preferences::SetText("quenbrel.launchStamp", "99.1.0|build");
        Preferences::SetText("global", R"({"ss":4,"ws":3,"vs":99,"sts":{"qs":9}})");
        LogCapture log;
        ASSERT_GT(Start(), 0) << "with a quality of the picture that does not exist yet";
        EXPECT_EQ(GlobalVariablesHolder_SO::Instance()->WinStreak, 3);
        EXPECT_TRUE(log.Has("The progress comes from version 99.1.0"));
        EXPECT_TRUE(Files::Read(StoreFile(name)));
        RunSeconds(2);
        EXPECT_TRUE(Eyes::SeesText("later version"));
        End();
    }
}

TEST_F(BootTest, ADeletionThatWasAskedForIsFinished) {
    ASSERT_GT(Start(), 0);
    LocalCurrencyManager_SO::Instance()->Add(LocalCurrencyType::GOLD, 30, {});
    GlobalVariablesHolder_SO::Instance()->ConsentState = ConsentState::Approved;
    End();
    for (const char* name : {"kept", "damaged", "later-version"}) EXPECT_TRUE(Preferences::Copy(name));
    Preferences::SetInt("quenbrel.local_progress.wipe_pending.v1", 1);
    LogCapture log;
    ASSERT_GT(Start(), 0);
    for (const char* name : {"kept", "damaged", "later-version"}) EXPECT_FALSE(Files::Read(StoreFile(name))) << name;
    EXPECT_TRUE(log.Has("[LocalProgress] Pending deletion finished before the save load."));
    EXPECT_FALSE(Preferences::Has("quenbrel.local_progress.wipe_pending.v1"));
    EXPECT_EQ(LocalCurrencyManager_SO::Instance()->GetCurrencyValue(LocalCurrencyType::GOLD), 0);
    EXPECT_EQ(GlobalVariablesHolder_SO::Instance()->ConsentState, ConsentState::Approved);
}

TEST_F(BootTest, TheGameCanBeginAnewInTheSameRun) {
    ASSERT_GT(Start(), 0);
    const Ref<ReferenceManager_Global> first = ReferenceManager_Global::Instance();
    EventManager::PauseGame(true);
    Scenes::LoadNow("Empty", SceneMode::Additive);
    const size_t persistent = Scenes::Persistent()->Roots().size();
    bool allGone = false;
    LogCapture log;
    first->ReloadGame(Handler<>([&] { allGone = Scenes::Count() == 1 && !first; }));
    EXPECT_TRUE(WaitForMenu());
    EXPECT_TRUE(allGone);
    EXPECT_TRUE(ReferenceManager_Global::Instance() && ReferenceManager_Global::Instance() != first);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(timesReady, 2);
    EXPECT_EQ(Scenes::Persistent()->Roots().size(), persistent);
    EXPECT_FALSE(log.Has("already on hierarchy")) << testing::PrintToString(log.messages);
    EXPECT_FALSE(log.Has("failed")) << testing::PrintToString(log.messages);
}

TEST_F(BootTest, ThePlayerMayLeaveAtAnyMoment) {
    LogCapture log;
    for (int frames = 1; frames < 70; frames += 3) {
        Scenes::LoadNow("SplashScreen");
        RunFrames(frames);
        End();
        EXPECT_FALSE(log.Has("failed")) << frames << testing::PrintToString(log.messages);
        log.Clear();
    }
}

TEST_F(BootTest, ASceneThatDoesNotExistChangesNothing) {
    ASSERT_GT(Start(), 0);
    LogCapture log;
    EventManager::LoadScene("Nowhere");
    RunSeconds(0.5);
    EXPECT_TRUE(log.Has("There is no scene \"Nowhere\""));
    EXPECT_EQ(Scenes::Active()->name, "MainMenu");
    EXPECT_TRUE(Scenes::FindObject("MainMenu")->Get<MainMenuGeneralManager>()->IsEnabled());
    EventManager::LoadScene("TestTrack");
    RunSeconds(2);
    EXPECT_EQ(Scenes::Active()->name, "TestTrack");
    EXPECT_FALSE(ReferenceManager_MainMenu::Instance());
}

TEST_F(BootTest, ANewPlayerBeginsInHisFirstRaceAndAgainWhenHeHasNotFinishedIt) {
    lesson->skipTutorial = false;
    for (int start = 0; start < 2; ++start) {
        Start();
        RunSeconds(1);
        EXPECT_TRUE(TutorialFirstRaceManager::IsPlaying());
        EXPECT_EQ(GlobalVariablesHolder_SO::Instance()->ActiveTutorialGroup, "Welcome");
        EXPECT_EQ(Time::Scale(), 0);
        End();
    }
}

TEST_F(BootTest, ABrokenPartKeepsNobodyOutOfTheGameNorInAScene) {
    const auto& races = CarSystemConstantsHolder_SO::Instance()->raceConstants;
    const Ref<Race_SO_Base> first = AllRaceListHolders_SO::Instance()->items[0]->raceSOList[0];
    races->tutorialFirstRace = New<Race_SO>();
    races->tutorialFirstRace->raceCategoryListHolder = New<RaceCategoryListHolder_SO>();  // that has no difficulty
    lesson->skipTutorial = false;
    LogCapture log;
    EXPECT_GT(Start(), 0);
    EXPECT_TRUE(log.Has("The first race failed: "));
    races->tutorialFirstRace = first;

    EventManager::RegisterOrvanEventFunction(OrvanEventFunction::Disable, ReferenceManager_MainMenu::Instance(),
                                             Handler<>([] { throw std::runtime_error("no lamp"); }));
    EventManager::LoadScene("TestTrack");
    RunSeconds(2);
    EXPECT_TRUE(log.Has("The end of the old scene failed: no lamp"));
    EXPECT_EQ(Scenes::Active()->name, "TestTrack");
}

TEST_F(BootTest, ASecondReportAndASecondRegistryAreRefused) {
    ASSERT_GT(Start(), 0);
    const Ref<ReferenceManager_Global> registry = ReferenceManager_Global::Instance();
    LogCapture log;
    EventManager::RemoteConfigFetch(false);
    EXPECT_TRUE(log.Has("[GlobalManager] Remote config fetch reported twice (second: False), ignored."));
    SceneObject::Make("Other")->Add<ReferenceManager_Global>()->AwakeInit();
    EXPECT_TRUE(log.Has("ReferenceManager_Global is already on hierarchy!"));
    EXPECT_EQ(ReferenceManager_Global::Instance(), registry);
}

}  // namespace
