// Levels that are made of several parts, and what is prepared before a race.
#include "engine/app/loop.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/scenes/additive_scene_loader.h"
#include "foundation/scenes/race_load_steps.h"
#include "support/engine_test.h"

using namespace Quenbrel::Common;

namespace {

using Controller = AdditiveSceneLoaderController;

// Handlers append words to one string, so a comparison checks which events came, in what order and
// how often. The handlers keep a pointer to the fixture and must not be called after it is gone.
struct ScenesTest : EngineTest {
    Ref<Controller> Make(List<SceneInfo> scenes, bool spread = false) { return New<Controller>(std::move(scenes), spread); }
    Handler<> Tell(std::string what) {
        return [this, what] { told += what + " "; };
    }
    std::string told;
    const SceneInfo scene{SceneNames::Store, "TestPart"};
    // Names several templates: with UseRuntimePrefabScenes off the main part is TestPlate, with it
    // on it is Cylinder, and a late part is announced too.
    const SceneInfo prefab{SceneNames::Garage, "Garage", SceneType::PrefabAddressed, "TestPlate", "Cylinder", "Sphere"};
};

TEST_F(ScenesTest, AllPartsArriveAndLeave) {
    Handler<SceneNames, Ref<SceneObject>> main([&](SceneNames name, const Ref<SceneObject>& object) {
        EXPECT_EQ(name, SceneNames::Garage);
        told += object->name + " ";
    });
    Handler<SceneNames, Ref<SceneObject>> late([&](SceneNames, const Ref<SceneObject>&) { told += "late "; });
    // These events are static. The handlers refer to locals of this test, so both have to be
    // removed before it ends.
    Controller::OnAddressedPrefabSceneLoaded += main, Controller::OnLatePrefabSceneLoaded += late;
    const std::string runtime = Assets::Load<SceneObject>("Cylinder")->name;

    // Spreading the work may change when the parts arrive, but not what is told or what is left
    // afterwards.
    for (bool spread : {false, true}) {
        told.clear();
        Ref<Controller> controller = Make({scene, prefab}, spread);
        controller->LoadScenes(Tell("all"));
        // Nothing is told from within LoadScenes, not even for parts that could be ready at once.
        EXPECT_EQ(told, "");
        RunFrames(8);
        EXPECT_EQ(told, "late " + runtime + " all ");
        EXPECT_TRUE(Scenes::Find("TestPart") && Scenes::FindObject("Part") && Scenes::FindObject(runtime));
        EXPECT_EQ(Scenes::Active(), EngineTest::scene);

        told.clear();
        // The callback comes before UnloadScenes returns, also the second time when nothing is
        // left to unload. The objects themselves are gone a frame later.
        controller->UnloadScenes(Tell("gone"));
        controller->UnloadScenes(Tell("again"));
        EXPECT_EQ(told, "gone again ");
        RunFrames(1);
        EXPECT_FALSE(Scenes::Find("TestPart") || Scenes::FindObject("Part") || Scenes::FindObject(runtime));
    }
    Controller::UseRuntimePrefabScenes = false;
    told.clear();
    Make({prefab})->LoadScenes(Tell("all"));
    RunFrames(4);
    EXPECT_EQ(told, "Plate all ");
    // The flag is static as well and would otherwise stay off for later tests.
    Controller::UseRuntimePrefabScenes = true;
    Controller::OnAddressedPrefabSceneLoaded -= main, Controller::OnLatePrefabSceneLoaded -= late;
}

TEST_F(ScenesTest, WhatArrivesTooLateIsUnloaded) {
    // Unloads after 0 to 4 frames, to meet the load at different stages.
    for (int frames = 0; frames < 5; ++frames) {
        Ref<Controller> controller = Make({scene, prefab}, true);
        controller->LoadScenes(Tell("all"));
        RunFrames(frames);
        // Forgets an "all" that was told in time. One that comes after the unloading would still
        // show up in the comparison.
        told.clear();
        controller->UnloadScenes(Tell("gone"));
        RunFrames(8);
        // Only the test's own scene may remain, and without any objects in it.
        EXPECT_EQ(Scenes::Count(), 1) << "left after " << frames;
        EXPECT_TRUE(EngineTest::scene->Roots().empty()) << "left after " << frames;
        EXPECT_EQ(told, "gone ") << "left after " << frames;
    }
}

// A loading screen that waits for a part that never comes would stay for ever.
TEST_F(ScenesTest, AMissingPartIsReportedOnce) {
    LogCapture log;
    const SceneInfo noScene{SceneNames::Store, "Nowhere"}, noPrefab{SceneNames::Store, "", SceneType::PrefabAddressed, "Nothing"};
    // The first list lacks a scene, the second lacks the same template twice. Each gives one
    // report of failure, and "all" is never told.
    for (const List<SceneInfo>& scenes : {List<SceneInfo>{noScene, scene}, List<SceneInfo>{scene, noPrefab, noPrefab}}) {
        told.clear();
        Ref<Controller> controller = Make(scenes);
        controller->LoadScenes(Tell("all"), [this](const std::string& part) { told += "no " + part + " "; });
        RunFrames(6);
        EXPECT_EQ(told, scenes[0].SceneName == "Nowhere" ? "no Nowhere " : "no Nothing ");
        // Parts that did arrive before the failure are still there and have to be unloaded.
        controller->UnloadScenes();
        EXPECT_EQ(Scenes::Count(), 1);
    }
    EXPECT_TRUE(log.Has("A part of the level cannot be loaded: Nothing"));
}

TEST_F(ScenesTest, TheLoaderTellsTheHub) {
    const Handler<> loaded = Tell("loaded");
    const Handler<std::string> failed([this](const std::string& part) { told += "failed " + part + " "; });
    EventManager::OnAdditiveScenesLoaded += loaded;
    EventManager::OnAdditiveScenesFailed += failed;
    // A reference into the shared constants, so the entry is changed for everyone. The old value
    // is put back at the end of the test.
    SceneInfo& store = GlobalConstantsHolder_SO::Instance()->sceneNames.At(SceneNames::Store);
    const SceneInfo before = std::exchange(store, scene);

    // The fields are filled in before InitAwake, which begins to load what they name.
    auto loader = [&](List<SceneNames> names) {
        Ref<ListAdditiveSceneLoader> made = SceneObject::Make("Loader")->Add<ListAdditiveSceneLoader>();
        made->sceneNamesToLoad = std::move(names);
        made->setActiveScene = true;
        made->activeScene = SceneNames::Store;
        made->InitAwake();
        return made;
    };
    // An empty list counts as loaded, but this is told in the next frame and not from within
    // InitAwake.
    loader({});
    EXPECT_EQ(told, "");
    RunFrames(1);
    EXPECT_EQ(told, "loaded ");
    Ref<ListAdditiveSceneLoader> full = loader({SceneNames::Store});
    RunFrames(6);
    EXPECT_EQ(told, "loaded loaded ");
    EXPECT_EQ(Scenes::Active()->name, "TestPart");
    // Disabling the loader unloads its scenes, though TestPart was the active one.
    full->OnDisableInit();
    EXPECT_EQ(Scenes::Count(), 1);

    LogCapture log;
    // A loader whose part is missing tells the failure with the name of that part, and does not
    // tell that it has loaded.
    store.SceneName = "Nowhere";
    loader({SceneNames::Store});
    RunFrames(4);
    EXPECT_EQ(told, "loaded loaded failed Nowhere ");
    store = before;
    EventManager::OnAdditiveScenesLoaded -= loaded;
    EventManager::OnAdditiveScenesFailed -= failed;
}

// --- preparations ---

struct Police : Component {
    std::string log;
    // Writes a small letter at the start and the capital at the end. A small letter alone means
    // that the step was cut off.
    Routine Warm(char name, double seconds) {
        log += name;
        co_await Seconds(seconds);
        log += static_cast<char>(std::toupper(name));
    }
    Routine Quick() { return Warm('q', 0.1); }
    Routine Long() { return Warm('l', 5); }
    Routine Longer() { return Warm('m', 5); }
    Routine Last() { return Warm('z', 0); }
    // Contains no co_await, so it is a plain function and throws when it is called, not when a
    // routine is resumed.
    Routine Broken() { throw std::runtime_error("no cars"); }
};
DESCRIBE(Police) {}

TEST_F(ScenesTest, PreparationsHaveOneTimeLimit) {
    Ref<Police> police = SceneObject::Make("Police")->Add<Police>();
    EXPECT_FALSE(RaceLoadSteps::Any());
    RaceLoadSteps::Register<&Police::Broken>(police.Get());
    RaceLoadSteps::Register<&Police::Quick>(police.Get());
    // Registering the same step twice runs it once, or the log would hold "qQqQ". The failure of
    // the step before it does not stop the others.
    RaceLoadSteps::Register<&Police::Quick>(police.Get());
    LogCapture log;
    RunningRoutine all = StartRoutine(RaceLoadSteps::RunAll());
    RunSeconds(1);
    EXPECT_FALSE(all.IsRunning());
    EXPECT_EQ(police->log, "qQ");
    EXPECT_TRUE(log.Has("Police.Broken failed: no cars"));

    RaceLoadSteps::Unregister<&Police::Broken>(police.Get());
    // Taking a step away that is no longer registered is allowed.
    RaceLoadSteps::Unregister<&Police::Broken>(police.Get());
    RaceLoadSteps::Register<&Police::Long>(police.Get());
    RaceLoadSteps::Register<&Police::Longer>(police.Get());
    RaceLoadSteps::Register<&Police::Last>(police.Get());
    log.Clear(), police->log.clear();
    all = StartRoutine(RaceLoadSteps::RunAll());
    RaceLoadSteps::Unregister<&Police::Quick>(police.Get());  // too late for this run
    RunSeconds(7.9);
    EXPECT_TRUE(all.IsRunning());
    RunSeconds(3);
    EXPECT_FALSE(all.IsRunning());
    // The limit of 8 seconds is for all steps together: Quick takes 0.1 and Long 5, so Longer has
    // about 2.9 of its 5 left and is cut off. Last never begins, and only the step that was cut is
    // reported.
    EXPECT_EQ(police->log, "qQlLm");
    EXPECT_EQ(log.messages, (std::vector<std::string>{"[RaceLoadSteps] Police.Longer 8 sn'de bitmedi; kesildi."}));
    // The list of steps is static and outlives the test, which itself began by checking that it
    // was empty.
    RaceLoadSteps::Unregister<&Police::Long>(police.Get());
    RaceLoadSteps::Unregister<&Police::Longer>(police.Get());
    RaceLoadSteps::Unregister<&Police::Last>(police.Get());
    EXPECT_FALSE(RaceLoadSteps::Any());
}

}  // namespace
