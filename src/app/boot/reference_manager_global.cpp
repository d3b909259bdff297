/*
 * Describes the registry's references by name and carries out the two ways to end a run. Reloading
 * and exiting both tell the listeners first, while the managers still exist, and then hand over to
 * a routine that destroys the registry along with everything else. The header merely declares the
 * managers' classes, so their full types are included here.
 */
#include "app/boot/reference_manager_global.h"

#include "app/audio/general_sound_and_music_manager.h"
#include "app/boot/global_manager_after_fetch.h"
#include "app/boot/manager_calls.h"
#include "app/boot/on_game_loaded_prefab_instantiater.h"
#include "app/consent/consent_manager.h"
#include "app/managers/active_scene_controller.h"
#include "app/managers/cache_clear_manager.h"
#include "app/managers/cursor_manager.h"
#include "app/managers/full_screen_ui_controller.h"
#include "app/managers/game_pause_camera_disable_manager.h"
#include "app/managers/input_glyphs_manager.h"
#include "app/managers/internet_connection_manager.h"
#include "app/managers/only_ui_view_controller.h"
#include "app/managers/scene_orvan_event_manager.h"
#include "app/managers/tutorial_first_race_manager.h"
#include "app/managers/unbiased_timer_manager.h"
#include "app/managers/universal_scroll_input.h"
#include "app/remote_config/remote_config_manager.h"
#include "app/remote_config/remote_operation_manager.h"
#include "app/save/save_system_post_processor.h"
#include "app/segments/segment_manager.h"
#include "cars/upgrades/car_upgrade_manager.h"
#include "cars/upgrades/performance_parts_manager.h"
#include "economy/events/race_difficulty_save_manager.h"
#include "economy/events/race_events_manager.h"
#include "economy/offers/offer_runner.h"
#include "economy/rewards/card_resource_manager.h"
#include "economy/seasons/season_pass_manager.h"
#include "economy/spending/currency_transaction_manager.h"
#include "engine/app/loop.h"
#include "foundation/currency/fuel_currency_controller.h"
#include "foundation/events/common.h"
#include "foundation/helpers/coroutine_helper.h"
#include "foundation/holders/player_level_manager.h"
#include "foundation/time/time_manager.h"
#include "graphics/quality/auto_graphic_settings_manager.h"
#include "graphics/quality/game_settings_manager_global.h"
#include "services/analytics/analytics_manager.h"
#include "ui/tutorial/tutorial_manager.h"

using Registry = ReferenceManager_Global;

DESCRIBE(ThirdPartyController) {}
// Each reference of the class has its entry here, and a new one needs a line as well. The macro
// takes the name from the member, and the registry's children bear the same names, so renaming a
// member means renaming its child too. The order of the entries differs from that in the class,
// and the order in which managers are called is set by GlobalManager and GlobalManager_AfterFetch,
// not here.
DESCRIBE(ReferenceManager_Global) {
    FIELD(coroutineHelper);
    FIELD(unbiasedTimerManager);
    FIELD(performancePartsManager);
    FIELD(carUpgradeManager);
    FIELD(autoGraphicSettingsManager);
    FIELD(gameSettingsManager);
    FIELD(currencyTransactionManager);
    FIELD(cardResourceManager);
    FIELD(seasonPassManager);
    FIELD(offerRunner);
    FIELD(raceEventsManager);
    FIELD(raceDifficultySaveManager);
    FIELD(playerLevelManager);
    FIELD(fullScreenUIController);
    FIELD(onlyUIViewController);
    FIELD(activeSceneController);
    FIELD(fuelCurrencyController);
    FIELD(remoteOperationManager);
    FIELD(sceneOrvanEventManager);
    FIELD(generalSoundAndMusicManager);
    FIELD(cacheClearManager);
    FIELD(analyticsManager);
    // Gets no hook from either part of the start; it subscribes to its events in its own Awake.
    FIELD(consentManager);
    FIELD(globalRemoteConfigApplyManager);
    FIELD(remoteConfigManager);
    FIELD(tutorialManager);
    // Called by name rather than by hook: PreProcess between load and write, PostProcess near the
    // end of the start.
    FIELD(saveSystemPostProcessor);
    FIELD(timeManager);
    FIELD(segmentManager);
    FIELD(gamePauseCameraDisableManager);
    FIELD(tutorialFirstRaceManager);
    FIELD(internetConnectionManager);
    FIELD(inputGlyphsManager);
    // A list instead of a single reference. Its entries get their hooks one by one, after the
    // named managers of the second part.
    FIELD(thirdPartyControllers);
    FIELD(universalScrollInput);
    FIELD(cursorManager);
}

// Both go on after the end of the registry.
void Registry::ReloadGame(Handler<> onUnloaded) {
    // Raised before anything is unloaded, so listeners can still use the managers. It is guarded,
    // so a failing listener cannot keep the game from reloading.
    StartStep("A listener to the end of this start", [] { Quenbrel::Common::EventManager::ReloadGameStarted(); });
    ::StartRoutine(OnGameLoadedPrefabInstantiater::ReloadAllPrefabs(std::move(onUnloaded)));
}

void Registry::ExitGame() {
    // The same event as for a reload, so what listeners do at the end of a run is done here too.
    // Loop::OnQuit follows at once, while the managers that listen to it still exist; the routine
    // would reach Loop::Quit only after destroying them.
    StartStep("A listener to the end of this start", [] { Quenbrel::Common::EventManager::ReloadGameStarted(); });
    // The managers that count the session end before the program does.
    StartStep("A listener to the end of the game", [] { Loop::OnQuit(); });
    ::StartRoutine(OnGameLoadedPrefabInstantiater::Exit());
}
