// The scene Racing without menus and loading screen, for tests and measurements. Each throws when it does not come about.
#pragma once

#include "app/boot/on_game_loaded_prefab_instantiater.h"
#include "app/boot/reference_manager_global.h"
#include "career/active_race/active_race_variables_holder.h"
#include "engine/app/loop.h"
#include "engine/ui/views/game_event.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/scenes/race_load_steps.h"
#include "foundation/time/online_time.h"
#include "traffic/spawning/traffic_controller.h"
#include "ui/tutorial/tutorial_manager.h"

class BareRace {
public:
    static bool RunUntil(const std::function<bool()>& done, double mostSeconds = 30) {
        for (const double end = Time::UnscaledNow() + mostSeconds; !done(); Loop::RunFrame())
            if (Time::UnscaledNow() >= end) return false;
        return true;
    }

    // The game's managers, in an empty scene, without the tutorial.
    static void StartGame() {
        const Ref<GlobalVariablesHolder_SO> game = GlobalVariablesHolder_SO::Instance();
        game->InitCompleted = false;
        Scenes::SetActive(Scenes::Create("Dummy"));
        OnlineTime::Instance().Init();
        StartRoutine(OnGameLoadedPrefabInstantiater::InstantiatePrefabs());
        if (!RunUntil([&] { return game->InitCompleted; })) throw std::runtime_error("The game does not start");
        if (game->SessionCount > 1) return;
        ReferenceManager_Global::Instance()->tutorialManager->SkipAll();
        // Nobody is at the keys, so a new player's car holds the throttle by itself.
        game->settingsVariablesHolder_SO->carControlSettings->controlSettingType = CarControlSettingType::ONLY_STEERING_BUTTONS;
    }

    // For an empty scene.
    static void Leave() {
        GameEvents::Send(GameEventNameStrings::StartLoadScene);
        const Ref<Scene> next = Scenes::Create("Dummy");
        Scenes::Unload(Scenes::Active());
        Scenes::SetActive(next);
        Time::SetScale(1);
        for (int i = 0; i < 3; ++i) Loop::RunFrame();
    }

    // The race that has been chosen, until its intro begins.
    static void Load(bool withTraffic, bool withScreens) {
        Leave();
        const auto spawned = std::make_shared<bool>(false);
        const Handler<> onSpawned = [spawned] { *spawned = true; };
        CarHub::OnAllCarsInRaceAreSpawned += onSpawned;
        Scenes::LoadNow("Racing");
        if (const Ref<SceneObject> screens = Scenes::FindObject("Race Screens"); screens && !withScreens) DestroyNow(screens);
        RunUntil([&] {
            if (const auto traffic = Scenes::FindFirst<TrafficController>(); traffic && !withTraffic) DestroyNow(traffic->object);
            return *spawned;
        });
        CarHub::OnAllCarsInRaceAreSpawned -= onSpawned;
        if (!*spawned) throw std::runtime_error("The cars of the race do not come");

        const RunningRoutine steps = StartRoutine(RaceLoadSteps::RunAll());
        RunUntil([&] { return !steps; });
        CommonHub::SceneAboutToBeReady();
        CommonHub::SceneReadyToPlay();
    }

    // Until the clock runs.
    static void RunIntro() {
        if (!RunUntil([] { return ActiveRaceVariablesHolder_SO::Instance()->isRaceStarted->Value; }))
            throw std::runtime_error("The intro does not start the race");
    }
};
