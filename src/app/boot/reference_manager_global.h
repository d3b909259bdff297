// The managers that are there for the whole run:
//
//     ReferenceManager_Global::Instance()->timeManager->SetTimeScale(0.5f);
//
// They are components below the registry's object, in children that have the names of its fields.
#pragma once

#include "engine/events/event.h"
#include "foundation/init/mono_init.h"
#include "foundation/scenes/reference_manager_base.h"

// Declarations are enough to hold references, and they spare users of the registry the headers of
// all managers. Code that calls a manager through its reference has to include that manager's own
// header.
class ActiveSceneController;
class AnalyticsManager;
class AutoGraphicSettingsManager;
class CacheClearManager;
class CarUpgradeManager;
class CardResourceManager;
class CoroutineHelper;
class CurrencyTransactionManager;
class CursorManager;
class FuelCurrencyController;
class FullScreenUIController;
class GamePauseCameraDisableManager;
class GameSettingsManager_Global;
class GeneralSoundAndMusicManager;
class GlobalRemoteConfigApplyManager;
class InputGlyphsManager;
class InternetConnectionManager;
class OfferRunner;
class OnlyUIViewController;
class PerformancePartsManager;
class PlayerLevelManager;
class RaceDifficultySaveManager;
class RaceEventsManager;
class RemoteConfigManager;
class RemoteOperationManager;
class SaveSystemPostProcessor;
class SceneOrvanEventManager;
class SeasonPassManager;
class SegmentManager;
class TimeManager;
class TutorialFirstRaceManager;
class TutorialManager;
class UnbiasedTimerManager;
class UniversalScrollInput;
namespace Quenbrel::Managers {
class ConsentManager;
}

// Of services that need the player's saved state.
class ThirdPartyController : public Component, public ISubManager {};

// Holds the references but calls no hooks itself: GlobalManager starts the managers that need no
// progress, and GlobalManager_AfterFetch starts the rest through the same registry.
class ReferenceManager_Global : public ReferenceManagerOf<ReferenceManager_Global> {
public:
    // Gets InitAwake from GlobalManager, but no enable or disable hook.
    Ref<CoroutineHelper> coroutineHelper;
    // Driven each frame by GlobalManager_AfterFetch once the game is ready.
    Ref<UnbiasedTimerManager> unbiasedTimerManager;
    Ref<PerformancePartsManager> performancePartsManager;
    Ref<CarUpgradeManager> carUpgradeManager;
    Ref<PlayerLevelManager> playerLevelManager;
    Ref<CurrencyTransactionManager> currencyTransactionManager;
    Ref<GameSettingsManager_Global> gameSettingsManager;
    Ref<FullScreenUIController> fullScreenUIController;
    Ref<OnlyUIViewController> onlyUIViewController;
    Ref<ActiveSceneController> activeSceneController;
    Ref<FuelCurrencyController> fuelCurrencyController;
    Ref<CardResourceManager> cardResourceManager;
    Ref<SeasonPassManager> seasonPassManager;
    Ref<OfferRunner> offerRunner;
    Ref<RemoteOperationManager> remoteOperationManager;
    Ref<SceneOrvanEventManager> sceneOrvanEventManager;
    // Served by both parts: GlobalManager sends its hooks, and the second part starts the music
    // with StartInit after the progress is loaded.
    Ref<GeneralSoundAndMusicManager> generalSoundAndMusicManager;
    Ref<CacheClearManager> cacheClearManager;
    // May be empty: GlobalManager checks it and calls its Init directly.
    Ref<AnalyticsManager> analyticsManager;
    Ref<Quenbrel::Managers::ConsentManager> consentManager;
    // The first manager that the second part calls, ahead of the loading of progress.
    Ref<GlobalRemoteConfigApplyManager> globalRemoteConfigApplyManager;
    Ref<RemoteConfigManager> remoteConfigManager;
    // Gets the enable and disable hooks and a frame update from the second part, but no InitAwake.
    Ref<TutorialManager> tutorialManager;
    Ref<AutoGraphicSettingsManager> autoGraphicSettingsManager;
    Ref<SaveSystemPostProcessor> saveSystemPostProcessor;
    Ref<RaceEventsManager> raceEventsManager;
    Ref<RaceDifficultySaveManager> raceDifficultySaveManager;
    Ref<TimeManager> timeManager;
    Ref<SegmentManager> segmentManager;
    Ref<GamePauseCameraDisableManager> gamePauseCameraDisableManager;
    Ref<TutorialFirstRaceManager> tutorialFirstRaceManager;
    Ref<InternetConnectionManager> internetConnectionManager;
    Ref<InputGlyphsManager> inputGlyphsManager;
    // Called after the progress is loaded, in the order of the list.
    List<Ref<ThirdPartyController>> thirdPartyControllers;
    // Updated each frame by GlobalManager from its first frame on, without waiting for the
    // progress.
    Ref<UniversalScrollInput> universalScrollInput;
    Ref<CursorManager> cursorManager;

    // Called by GlobalManager::Init rather than by the engine, which fixes its place: before the
    // first manager gets a hook.
    void AwakeInit() { BecomeInstance("ReferenceManager_Global"); }

    // Everything ends, and the game starts anew as if the program had; onUnloaded is called between the two.
    void ReloadGame(Handler<> onUnloaded = {});
    // Returns before the program ends, since scenes and objects are taken down over several frames
    // first.
    void ExitGame();
};
