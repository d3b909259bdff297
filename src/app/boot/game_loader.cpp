#include "app/boot/game_loader.h"

#include <filesystem>

#include "app/boot/manager_calls.h"
#include "app/boot/on_game_loaded_prefab_instantiater.h"
#include "app/boot/reference_manager_global.h"
#include "app/managers/tutorial_first_race_manager.h"
#include "app/save/save_manager.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/helpers/device_helpers.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/scenes/load_policy.h"
#include "foundation/scenes/load_timeline.h"
#include "foundation/time/online_time.h"

using Stage = LoadTimeline::Stage;

DESCRIBE(GameLoader) {}

namespace {

// What this version does not know is gone once it has saved.
void KeepProgressOfLaterVersion() {
    const std::string stamp = Preferences::GetText(LoadTimeline::LaunchStampKey), version = stamp.substr(0, stamp.find('|'));
    if (AppVersionHelper::CompareOrvanVersion(version) <= 0) return;
    std::string name = "later-version";  // an earlier one may hold what this one has lost
    for (int number = 2; std::filesystem::exists(Files::PersistentFolder() + "/preferences.sqlite." + name); ++number)
        name = "later-version-" + std::to_string(number);
    if (!Preferences::Copy(name)) return;
    Preferences::SetText(Preferences::LossKey, "POP_UP/LATER_VERSION");
    LogWarning("The progress comes from version " + version +
               " of the game. Cars and races that this one lacks will be missing; preferences.sqlite." + name + " keeps them.");
}

}  // namespace

void GameLoader::Awake() {
    Time::SetTargetFrameRate(24);
    LoadTimeline::Mark(Stage::Splash);
    KeepProgressOfLaterVersion();
    LoadTimeline::ResolveLaunch();
    OnlineTime::Instance().Init();
    Scenes::KeepAcrossScenes(*object);
}

Routine GameLoader::Start() {
    if (LoadPolicy::BootFrameRate > 0) Time::SetTargetFrameRate(LoadPolicy::BootFrameRate);
    co_await NextFrame();

    const Ref<SceneLoad> loadingScene = Scenes::Load(1);
    loadingScene->allowActivation = false;
    loadingScene->OnDone += +[](SceneLoad&) { LoadTimeline::Mark(Stage::FirstActive); };
    co_await Until([loadingScene] { return loadingScene->progress >= 0.8f; });
    LoadTimeline::Mark(Stage::FirstLoaded);
    co_await LoadSingletons();
    LoadTimeline::Mark(Stage::Singletons);
    co_await OnGameLoadedPrefabInstantiater::InstantiatePrefabs();
    LoadTimeline::Mark(Stage::Prefabs);

    const Ref<GlobalVariablesHolder_SO> variables = GlobalVariablesHolder_SO::Instance();
    co_await Until([variables] { return variables->InitCompleted; });
    LoadTimeline::Mark(Stage::Init);
    bool isTutorial = false;
    StartStep("The first race",
              [&] { isTutorial = ReferenceManager_Global::Instance()->tutorialFirstRaceManager->TryPrepare(); });
    variables->SecondSceneName = isTutorial
                                     ? TutorialFirstRaceManager::RacingSceneName
                                     : GlobalConstantsHolder_SO::Instance()->sceneNames.At(SceneNames::Main_Menu).SceneName;
    loadingScene->allowActivation = true;
    co_await NextFrame();
    Time::SetTargetFrameRate(61);
    Destroy(transform->Root()->object);
}

Routine GameLoader::LoadSingletons() {
    GlobalVariablesHolder_SO::Instance();
    co_await NextFrame();
    GlobalConstantsHolder_SO::Instance();
    co_await NextFrame();
    CarSystemConstantsHolder_SO::Instance();
    co_await NextFrame();
    LocalCurrencyManager_SO::Instance();
    co_await NextFrame();
    SaveManager::Instance();
    co_await NextFrame();
}
