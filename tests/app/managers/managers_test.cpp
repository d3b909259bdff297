#include "app/managers/active_scene_controller.h"
#include "app/managers/cache_clear_manager.h"
#include "app/managers/cursor_manager.h"
#include "app/managers/game_pause_camera_disable_manager.h"
#include "app/managers/internet_connection_manager.h"
#include "app/managers/landscape_orientation_guard.h"
#include "app/managers/scene_orvan_event_manager.h"
#include "app/managers/tutorial_first_race_manager.h"
#include "app/managers/unbiased_timer_manager.h"
#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "career/track.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/services/device.h"
#include "engine/services/device_file.h"
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/views/game_event.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/time_manager.h"
#include "support/engine_test.h"

namespace {

using namespace Quenbrel::Common;

class ManagersTest : public EngineTest {
protected:
    template <class T>
    Ref<T> Begin() {
        Ref<T> manager = SceneObject::Make("Manager")->Add<T>();
        Scenes::KeepAcrossScenes(*manager->object);
        return manager;
    }
    template <class T>
    static void SwitchOn(const Ref<T>& manager) {
        manager->InitAwake();
        manager->OnEnableInit();
    }
    void TearDown() override {
        variables->IsRaceScene = false;
        EngineTest::TearDown();
    }
    Ref<GlobalVariablesHolder_SO> variables = GlobalVariablesHolder_SO::Instance();
};

// --- pause ---

struct PauseTest : ManagersTest {
    void SetUp() override {
        ManagersTest::SetUp();
        manager = Begin<TimeManager>();
        manager->activeRaceVariablesHolderSo = ActiveRaceVariablesHolder_SO::Instance();
        SwitchOn(manager);
        EventManager::OnGamePaused += told;
    }
    void TearDown() override {
        EventManager::OnGamePaused -= told;
        ActiveRaceVariablesHolder_SO::Instance()->IsMultiPlayer = false;
        Time::SetScale(1);
        ManagersTest::TearDown();
    }
    std::string heard;
    Handler<bool> told{[this](bool paused) { heard += paused ? "p" : "r"; }};
    Ref<TimeManager> manager;
};

TEST_F(PauseTest, LastsUntilNobodyWantsIt) {
    EventManager::PauseGame(true);
    EventManager::PauseGame(true);
    EventManager::PauseGame(false);
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_EQ(heard, "pp");
    EventManager::PauseGame(false);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(heard, "ppr");
}

TEST_F(PauseTest, EndsEvenWhenSomebodyEndedItTooOften) {
    EventManager::PauseGame(false);
    EventManager::PauseGame(true);
    EventManager::PauseGame(false);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(heard, "pr");
}

TEST_F(PauseTest, ARaceWithOthersGoesOn) {
    variables->IsRaceScene = ActiveRaceVariablesHolder_SO::Instance()->IsMultiPlayer = true;
    EventManager::PauseGame(true);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(heard, "p");
}

// --- countdowns ---

struct TimerListTest : ManagersTest {
    void SetUp() override {
        ManagersTest::SetUp();
        SwitchOn(manager = Begin<UnbiasedTimerManager>());
    }
    // That runs out after so many seconds, and then does something.
    Ref<UnbiasedTimerObject> Add(const char* id, float seconds, std::function<void(UnbiasedTimerObject&)> finished) {
        auto timer = UnbiasedTimerObject::CreateTimerObject(id, seconds);
        timer->OnTimerFinished += [=, this](const Ref<UnbiasedTimerObject>& over) { ends += over->id, finished(*over); };
        EventManager::AddUnbiasedTimedObjectToList(timer, false);
        return timer;
    }
    void Run(double seconds) {
        for (int i = 0; i < seconds * 60; ++i) RunFrames(), manager->UpdateInit(Time::UnscaledDelta());
    }
    Ref<UnbiasedTimerManager> manager;
    std::string ends;
};

TEST_F(TimerListTest, OwnersSayWhatFollowsTheEnd) {
    auto close = [](UnbiasedTimerObject& timer) { timer.SetStatus(UnbiasedTimerStatus::USER_HAS_SEEN); };
    auto closed = Add("a", 1, close);
    auto renewed = Add("b", 1, [](UnbiasedTimerObject& timer) {
        timer.SetEndDateTime(OnlineTime::Instance().Now().AddSeconds(2));
        timer.SetStatus(UnbiasedTimerStatus::IN_PROG);
    });
    auto ignored = Add("c", 1, [](UnbiasedTimerObject&) {});
    EXPECT_EQ(EventManager::GetUnbiasedTimer("a"), closed);
    EXPECT_FALSE(EventManager::GetUnbiasedTimer("z"));

    Run(0.9);
    EXPECT_EQ(ends, "");
    Run(0.5);
    EXPECT_EQ(ends, "cba");
    EXPECT_FALSE(manager->IsTimerExists(closed) || closed->IsTimerOnList);
    EXPECT_TRUE(manager->IsTimerExists(ignored));
    EXPECT_EQ(ignored->Status(), UnbiasedTimerStatus::COMPLETED_NOT_SHOWN);
    EXPECT_EQ(manager->inProgressUnbiasedTimerObjects, List<Ref<UnbiasedTimerObject>>{renewed});
    Run(2.5);
    EXPECT_EQ(ends, "cbab");
}

TEST_F(TimerListTest, OwnersMayTakeOthersOffMeanwhile) {
    auto removeAll = [this](UnbiasedTimerObject&) {
        for (const auto& timer : List<Ref<UnbiasedTimerObject>>(manager->allUnbiasedTimerObjects))
            EventManager::RemoveUnbiasedTimedObjectFromList(timer);
    };
    for (const char* id : {"a", "b", "c", "d"}) Add(id, 0.1f, removeAll);
    Run(0.5);
    EXPECT_EQ(ends, "d");
    EXPECT_TRUE(manager->allUnbiasedTimerObjects.empty() && manager->inProgressUnbiasedTimerObjects.empty());
}

// --- scenes ---

TEST_F(ManagersTest, TheCurrentSceneIsKnown) {
    Scenes::LoadNow("MainMenu");
    const Ref<ActiveSceneController> controller = Begin<ActiveSceneController>();
    SwitchOn(controller);
    EXPECT_TRUE(variables->IsMainMenuScene);
    EXPECT_EQ(variables->CurrentSceneBaseNameEnum, SceneNames::Main_Menu);

    Scenes::SetActive(Scenes::Create("Dummy"));  // the menu is still there
    EXPECT_EQ(variables->CurrentSceneName, "MainMenu");
    Scenes::LoadNow("FirstScene");
    EXPECT_EQ(variables->CurrentSceneName, "FirstScene");
    EXPECT_FALSE(variables->IsMainMenuScene);

    const auto& race = ActiveRaceVariablesHolder_SO::Instance();
    race->trackSo = New<Track_SO>();
    race->trackSo->sceneName = SceneNames::Map_3D;
    controller->DealWithActiveScene("Racing");
    EXPECT_TRUE(variables->IsRaceScene);
    EXPECT_EQ(variables->CurrentSceneBaseNameEnum, SceneNames::Map_3D);  // that of the track
    race->trackSo = nullptr;

    EXPECT_THROW(controller->DealWithActiveScene("Nowhere"), std::logic_error);
    EXPECT_FALSE(variables->IsRaceScene);
}

TEST_F(ManagersTest, ManagersOfASceneEndInTheirOrder) {
    SwitchOn(Begin<SceneOrvanEventManager>());
    struct Part : Component {};
    std::string ended;
    List<Ref<Part>> parts;
    auto add = [&](const char* name) {
        const Ref<Part> part = SceneObject::Make(name)->Add<Part>();
        parts.push_back(part);
        EventManager::RegisterOrvanEventFunction(OrvanEventFunction::Disable, part, Handler<>([&ended, name, part, parts] {
                                                     for (const Ref<Part>& earlier : parts)
                                                         if (earlier != part) EXPECT_FALSE(earlier->IsEnabled());
                                                     EXPECT_TRUE(part->IsEnabled());
                                                     ended += name;
                                                 }));
    };
    add("a"), add("b"), add("c");
    EventManager::ReloadGameStarted();
    EXPECT_EQ(ended, "abc");
    for (const Ref<Part>& part : parts) part->SetEnabled(true);
    GameEvents::Send("AnotherEvent");
    GameEvents::Send("StartLoadScene");
    EXPECT_EQ(ended, "abcabc");
    GameEvents::Send("StartLoadScene");
    EXPECT_EQ(ended, "abcabc");
}

TEST_F(ManagersTest, AFailingStepOfAScenesEndKeepsNoOtherFromRunning) {
    LogCapture log;
    SwitchOn(Begin<SceneOrvanEventManager>());
    int ended = 0;
    for (const bool fails : {true, false}) {
        const Ref<Component> part = SceneObject::Make("Part")->Add<CursorManager>();
        EventManager::RegisterOrvanEventFunction(OrvanEventFunction::Disable, part, Handler<>([&ended, fails] {
                                                     if (fails) throw std::runtime_error("it is stuck");
                                                     ++ended;
                                                 }));
    }
    GameEvents::Send("StartLoadScene");
    GameEvents::Send("StartLoadScene");
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(log.Has("it is stuck"));
}

// --- the device ---

TEST_F(ManagersTest, TheNetworkIsAnnouncedOnce) {
    const Ref<InternetConnectionManager> manager = Begin<InternetConnectionManager>();
    SwitchOn(manager);
    EXPECT_FALSE(variables->IsConnectedToInternetOnAnyTime);
    int times = 0;
    Handler<> count([&] { ++times; });
    EventManager::OnInternetConnection += count;
    EventManager::OnlineTimeFetch();
    EventManager::OnlineTimeFetch();
    EventManager::OnInternetConnection -= count;
    EXPECT_TRUE(variables->IsConnectedToInternetOnAnyTime);
    EXPECT_EQ(times, 1);
}

TEST_F(ManagersTest, TheGameTurnsBackToLandscape) {
    Device& device = Device::Get();
    device.AllowRotation(ScreenOrientation::Portrait, true);
    device.SetOrientation(ScreenOrientation::Portrait);
    ASSERT_EQ(device.Orientation(), ScreenOrientation::Portrait);
    Loop::OnFocus(false);
    EXPECT_EQ(device.Orientation(), ScreenOrientation::Portrait);
    Loop::OnFocus(true);
    EXPECT_EQ(device.Orientation(), ScreenOrientation::LandscapeLeft);
    RunFrames(3);
    EXPECT_EQ(device.Orientation(), ScreenOrientation::LandscapeLeft);
}

TEST_F(ManagersTest, TheMainCameraRestsInTheBackground) {
    Begin<GamePauseCameraDisableManager>();
    Loop::OnPause(true);  // without a camera
    Loop::OnPause(false);
    const Ref<Camera> camera = SceneObject::Make("Camera")->Add<Camera>();
    Loop::OnPause(true);
    EXPECT_FALSE(camera->IsEnabled());
    Loop::OnPause(false);
    EXPECT_TRUE(camera->IsEnabled());
}

TEST_F(ManagersTest, MemoryIsGivenBackOnceADeviceAsksForIt) {
    LogCapture log;
    const auto starts = [&log] { return std::ranges::count_if(log.messages, [](auto& line) { return line.find("BRAKE start") != line.npos; }); };
    Loop::OnLowMemory();
    const Ref<CacheClearManager> manager = Begin<CacheClearManager>();
    SwitchOn(manager);
    EXPECT_EQ(starts(), 0);
    Loop::OnLowMemory();
    Loop::OnLowMemory();
    RunFrames();
    EXPECT_EQ(starts(), 1);
    manager->OnDisableInit();
    Loop::OnLowMemory();
    RunFrames();
    EXPECT_EQ(starts(), 1);
}

TEST_F(ManagersTest, MemoryIsGivenBackWhereNobodyTellsThatItRunsShort) {
    LogCapture log;
    SwitchOn(Begin<CacheClearManager>());
    RunSeconds(11);
    EXPECT_FALSE(log.Has("BRAKE start"));
    DeviceFile::Use(Json::Parse(R"({"device":{"memory":{"total":100,"available":1}}})"));
    RunSeconds(11);
    DeviceFile::Use({});
    EXPECT_TRUE(log.Has("BRAKE start reason=lowMemory"));
    GameEvents::Send("StartLoadScene");
}

TEST_F(ManagersTest, TheLastOneWhoAsksDecidesAboutTheCursor) {
    const Ref<CursorManager> manager = Begin<CursorManager>();
    EXPECT_EQ(manager->Request(false), 1);
    EXPECT_EQ(manager->Request(true), 2);
    manager->Release(1);
    manager->Release(1);
    EXPECT_TRUE(manager->IsVisible());
    manager->Request(false);
    EXPECT_FALSE(manager->IsVisible());
}

// --- the first race ---

struct FirstRaceTest : ManagersTest {
    void SetUp() override {
        ManagersTest::SetUp();
        races->tutorialFirstRace = lesson;
        races->GameModeDifficultiesData = variables->GetRemoteValue<GameModeDifficultyData>("gamemode_difficulties");
        SwitchOn(manager = Begin<TutorialFirstRaceManager>());
    }
    void TearDown() override {
        manager->OnDisableInit();
        races->tutorialFirstRace = lesson;
        ActiveRaceVariablesHolder_SO::Instance()->PlayedRace = nullptr;
        variables->TutorialFirstRaceDone = false;
        variables->PlayedRaceCount = 0;
        ManagersTest::TearDown();
    }
    Ref<RaceConstants_SO> races = CarSystemConstantsHolder_SO::Instance()->raceConstants;
    Ref<Race_SO_Base> lesson = AllRaceListHolders_SO::Instance()->items[0]->raceSOList[0];
    Ref<TutorialFirstRaceManager> manager;
};

TEST_F(FirstRaceTest, OnlyANewPlayerBeginsInIt) {
    variables->TutorialFirstRaceDone = false;
    variables->PlayedRaceCount = 0;
    EXPECT_TRUE(manager->TryPrepare());
    EXPECT_EQ(ActiveRaceVariablesHolder_SO::Instance()->raceSO, lesson);
    EXPECT_EQ(ActiveRaceVariablesHolder_SO::Instance()->CarList.Count(), 2);
    const std::function<void()> reasons[] = {
        [&] { manager->skipTutorial = true; },
        [&] { manager->skipTutorial = false, variables->TutorialFirstRaceDone = true; },
        [&] { variables->TutorialFirstRaceDone = false, variables->PlayedRaceCount = 1; },
        [&] { variables->PlayedRaceCount = 0, races->tutorialFirstRace = New<Race_SO>(); },
        [&] { races->tutorialFirstRace = nullptr; },
    };
    for (const auto& reason : reasons) {
        reason();
        EXPECT_FALSE(manager->TryPrepare()) << &reason - reasons;
    }
}

TEST_F(FirstRaceTest, WhatTheLessonDoesNotNeedCannotBePressed) {
    manager->lockedButtons = {{{"Race", "Pause"}, {"Race", "Quit"}}};
    const Ref<SceneObject> screen = RectTransform::Make("Screen", nullptr)->object;
    screen->Add<View>()->id = {"Race", "Pause"};
    auto addButton = [&](const char* name) {
        const Ref<Button> button = RectTransform::Make(name, screen->transform)->object->Add<Button>();
        button->id = {"Race", name};
        return button;
    };
    const Ref<Button> quit = addButton("Quit"), resume = addButton("Resume");
    screen->SetActive(false);

    ActiveRaceVariablesHolder_SO::Instance()->PlayedRace = lesson;
    EventManager::SceneReadyToPlay();
    EXPECT_FALSE(quit->Get<CanvasGroup>());  // that race is not here
    scene->name = TutorialFirstRaceManager::RacingSceneName;
    EventManager::SceneReadyToPlay();
    ASSERT_TRUE(quit->Get<CanvasGroup>());
    EXPECT_FALSE(quit->Get<CanvasGroup>()->IsInteractable() || quit->Get<CanvasGroup>()->BlocksRaycasts());
    EXPECT_FALSE(resume->Get<CanvasGroup>());
}

}  // namespace
