// The hubs whose events graphs can listen to.
#include "app/segments/named_event.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/events/in_game.h"
#include "foundation/events/managers.h"
#include "foundation/events/race_flow.h"
#include "race/scoring/crash_info.h"
#include "services/startup/third_party_manager.h"

#define EVENT_ROWS(event, ...) {#event, NamedEvent::Of(event)}, __VA_OPT__(EVENT_ROWS_AGAIN DESCRIBE_PARENS(__VA_ARGS__))
#define EVENT_ROWS_AGAIN() EVENT_ROWS
#define NAMED_EVENTS(hub, name, ...) \
    const NamedEvents hub(           \
        name, [] { return std::vector<std::pair<std::string, NamedEvent>>{DESCRIBE_EXPAND(EVENT_ROWS(__VA_ARGS__))}; }());

namespace {

namespace common_ {
using namespace Quenbrel::Common::EventManager;
NAMED_EVENTS(common, "Quenbrel.Common.EventManager", OnWillStartLoadingScene, OnAdditiveScenesLoaded, OnAdditiveScenesFailed,
             OnSceneAboutToBeReady, OnLoadScene, OnReturnPreviousScene, OnGotoStartNode, OnRegisterOrvanEventFunction,
             OnReloadGameStarted, OnRemoteConfigFetch, OnOnlineTimeFetch, OnInternetConnection, OnSaveLoaded, OnNewSaveWillLoaded,
             OnAllGameSystemsAreReady, OnExceptionOccurred, OnEnterSegment, OnExitSegment, OnAuthenticateNativeSocialPlatform,
             OnFirstConsentState, OnConsentStateChanged, OnOrvanEventOptIn, OnOrvanEventOptOut, OnGamePauseRequest, OnGamePaused,
             OnCurrencyChange, OnCurrencyEarn, OnCurrencySpend, OnStockHasChanged, OnFuelCapacityBought, OnUnlimitedFuelBought,
             OnTimeLimitedUnlimitedFuelBought, OnRewardedVideoStateChanged, OnShowRewardedVideo, OnDailyRewardClaimed,
             OnPlayerEarnedXp, OnPlayerLevelUp, OnSettingsChanged, OnGraphicsSettingChanged, OnTargetFPSChanged, OnKMHChanged,
             OnLanguageChanged, OnVibrationChanged, OnLaneAssistChanged, OnSteeringWeightChanged, OnAddUnbiasedTimedObjectToList,
             OnRemoveUnbiasedTimedObjectFromList, OnInGameNotification, OnTutorialActiveStateChanged,
             OnMainMenuCameraIdleMovement, OnMainMenuCameraBackFromIdleMovement, OnCamRigCameraChanged, OnCamRigCameraLive,
             OnActivatePhotoModeCamera)
}  // namespace common_

namespace carSystem_ {
using namespace Quenbrel::CarSystem::EventManager;
NAMED_EVENTS(carSystem, "Quenbrel.CarSystem.EventManager", OnLatePoliceCarSpawned, OnAllCarsInGarageAreInstantiated,
             OnCarsInstantiateInShowroom, OnAllCarsInRaceAreSpawned, OnAllCarsInRaceDestroyed, OnGarageUpdated,
             OnActiveCarChanged, OnActiveCarChangedForRace, OnPreviewCarChanged, OnActiveRaceCategoryListChanged, OnUpgradeCar,
             OnCarUpgraded, OnCarUpgradeTimerStarted, OnUpgradeCooldownRemoveBought, OnPerformancePartInstalled,
             OnPerformancePartRemoved, OnUnlockCar, OnCarStarEarned, OnUnlockCar_Request, OnCarReadyToUnlock, OnCarReadyToStarUp,
             OnCustomizationApplied, OnEnableAndDisableDravikCarControllerFor1Frame, OnCustomizationItemBuy,
             OnCustomizationItemCardEarned, OnCustomizationPanelClosed, OnSetSelectedCustomizationFromMenuForCamera,
             OnChangeDecalCamera, OnChangeDecalLookAtPosition, OnSetCamRigCamWhenUpgradeButtonClicked, OnUpgradeBackButtonClicked,
             OnIgnoreDistanceForHeadLight, SetCamRigCamWhenStoreListButtonClicked, OnStoreListBackButtonClicked,
             OnCarShowRoomCamSet, OnCinematicPlayed, OnCarSnapshotProgressStarted, OnCarSnapshotProgressFinished,
             OnCarControlSettingsChanged, OnRaceCategoriesUnlocked, OnEventRegistered, OnEventStarted, OnEventFinished,
             OnEventBought, OnTicketUpdated)
}  // namespace carSystem_

namespace inGame_ {
using namespace Quenbrel::InGameSystem::EventManager;
NAMED_EVENTS(inGame, "Quenbrel.InGameSystem.EventManager", OnObjectiveFailedTerminally, OnFinalizeObjectiveStates,
             OnPlayerCollisionImpact, OnPlayerCrash, OnPlayerScrape, OnPlayerVehicleContact, OnPlayerTradingPaint,
             OnPlayerNearMiss, OnCarGrounded, OnCarDamage, OnPlayerBustedByPolice, OnPlayerCaptureCompleted,
             OnRaceContinueOffered, OnInRaceBonusActivationStateChanged, OnInRaceBonusAwarded, OnRiskScoreComboHit,
             OnUpdatePositionTexts, OnFadeCarMasterAudio, OnSetCarAudioEnvironment, OnRaceAudioZoneChanged,
             OnRaceCategoryUpdatedAfterRace, OnGameOverSnapshotsTaken, OnGameOverSnapshotPhaseEnded, OnGameOverViewCovered,
             OnReleaseRaceWorld, OnRaceWorldReleased, OnCinematicIntroCamEnded, OnCloudGetProfileSuccess, OnCloudLoginSuccess,
             OnCloudLoginFail, OnSavedDataLoadSuccess, OnSavedDataLoadFail, OnSaveDataToCloud, OnUpdatePushNotificationSettings)
}  // namespace inGame_

namespace raceFlow_ {
using namespace Quenbrel::InGameSystem::Events::EventManager;
NAMED_EVENTS(raceFlow, "Quenbrel.InGameSystem.Events.EventManager", OnRaceIntroStarted, OnCinematicSkippableChanged,
             OnSetRaceType, OnBurnoutBeforeRace, OnStartWheelSpin, OnSkipCinematic, OnShowButtonsBeforeRaceStart, OnRaceStarted,
             OnRaceIsOverForCar, OnRaceEnd, OnStartGameOverCam, OnGameOverCameraIsDone, OnStartGameOverUISequence,
             OnRaceResultSet, OnGameOverSequenceFinished, OnQuitRace, OnShowFinishLineObjects, OnPhotoFinishAreaEnter,
             OnPhotoFinishAreaExit, OnGearChangedTo, OnPlayerCarUseNitro, OnPlayerCarGearShift, OnPlayerCarToggleNitro,
             OnResetPlayerCar, OnPlayerCarResetPlaced, OnPlayerCarCrash, OnSetCarBehaviour, OnBrakeZoneEntered,
             OnAirTimeCompleted, OnCheckPointFoundByRaycast, OnCheckPointPassed, OnSpeedTrapGatePassed, OnCheckPointEntered,
             OnRoadGuideSet, OnChangeCamera, OnLookBackCamera, OnActivateDravikCamera, OnChangeDravikCameraFOV,
             OnCarControlSettingTypeChanged, OnGroundMaterialChange, OnStopGroundParticle, OnShadowAreaEnter, OnShadowAreaExit)
}  // namespace raceFlow_

namespace managers_ {
using namespace Quenbrel::Managers::EventManager;
NAMED_EVENTS(managers, "Quenbrel.Managers.EventManager", OnFullscreenViewEnabled, OnOnlyUIViewEnabled,
             OnShowRemoteOperationProgress, OnCarUnlockTimelineCompleted)
}  // namespace managers_

namespace storeCarList_ {
using namespace Quenbrel::Managers::StoreCarListScene::EventManager;
NAMED_EVENTS(storeCarList, "Quenbrel.Managers.StoreCarListScene.EventManager", OnCarSpawnRequest, OnReleaseSpawnedCar,
             OnCarSpawned)
}  // namespace storeCarList_

namespace thirdParty_ {
using namespace Quenbrel::ThirdParty::EventManager;
NAMED_EVENTS(thirdParty, "Quenbrel.ThirdParty.EventManager", OnFirebaseInitialized)
}  // namespace thirdParty_

}  // namespace
