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

#define NAMED(event) {#event, event}

namespace {

namespace common {
using namespace Quenbrel::Common::EventManager;
constexpr NamedEvent kEvents[] = {
    NAMED(OnWillStartLoadingScene), NAMED(OnAdditiveScenesLoaded), NAMED(OnAdditiveScenesFailed), NAMED(OnSceneAboutToBeReady),
    NAMED(OnLoadScene), NAMED(OnReturnPreviousScene), NAMED(OnGotoStartNode), NAMED(OnRegisterOrvanEventFunction),
    NAMED(OnReloadGameStarted), NAMED(OnRemoteConfigFetch), NAMED(OnOnlineTimeFetch), NAMED(OnInternetConnection),
    NAMED(OnSaveLoaded), NAMED(OnNewSaveWillLoaded), NAMED(OnAllGameSystemsAreReady), NAMED(OnExceptionOccurred),
    NAMED(OnEnterSegment), NAMED(OnExitSegment), NAMED(OnAuthenticateNativeSocialPlatform), NAMED(OnFirstConsentState),
    NAMED(OnConsentStateChanged), NAMED(OnOrvanEventOptIn), NAMED(OnOrvanEventOptOut), NAMED(OnGamePauseRequest),
    NAMED(OnGamePaused), NAMED(OnCurrencyChange), NAMED(OnCurrencyEarn), NAMED(OnCurrencySpend), NAMED(OnStockHasChanged),
    NAMED(OnFuelCapacityBought), NAMED(OnUnlimitedFuelBought), NAMED(OnTimeLimitedUnlimitedFuelBought),
    NAMED(OnRewardedVideoStateChanged), NAMED(OnShowRewardedVideo), NAMED(OnDailyRewardClaimed), NAMED(OnPlayerEarnedXp),
    NAMED(OnPlayerLevelUp), NAMED(OnSettingsChanged), NAMED(OnGraphicsSettingChanged), NAMED(OnTargetFPSChanged),
    NAMED(OnKMHChanged), NAMED(OnLanguageChanged), NAMED(OnVibrationChanged), NAMED(OnLaneAssistChanged),
    NAMED(OnSteeringWeightChanged), NAMED(OnAddUnbiasedTimedObjectToList), NAMED(OnRemoveUnbiasedTimedObjectFromList),
    NAMED(OnInGameNotification), NAMED(OnTutorialActiveStateChanged), NAMED(OnMainMenuCameraIdleMovement),
    NAMED(OnMainMenuCameraBackFromIdleMovement), NAMED(OnCamRigCameraChanged), NAMED(OnCamRigCameraLive),
    NAMED(OnActivatePhotoModeCamera),
};
}  // namespace common

namespace carSystem {
using namespace Quenbrel::CarSystem::EventManager;
constexpr NamedEvent kEvents[] = {
    NAMED(OnProxyCarSpawned), NAMED(OnPlayerCarSpawned), NAMED(OnAICarSpawned), NAMED(OnGhostCarSpawned),
    NAMED(OnMultiplayerClientCarSpawned),
    NAMED(OnLatePoliceCarSpawned), NAMED(OnAllCarsInGarageAreInstantiated), NAMED(OnCarsInstantiateInShowroom),
    NAMED(OnAllCarsInRaceAreSpawned), NAMED(OnAllCarsInRaceDestroyed), NAMED(OnGarageUpdated), NAMED(OnActiveCarChanged),
    NAMED(OnActiveCarChangedForRace), NAMED(OnPreviewCarChanged), NAMED(OnActiveRaceCategoryListChanged), NAMED(OnUpgradeCar),
    NAMED(OnCarUpgraded), NAMED(OnCarUpgradeTimerStarted), NAMED(OnUpgradeCooldownRemoveBought),
    NAMED(OnPerformancePartInstalled), NAMED(OnPerformancePartRemoved), NAMED(OnUnlockCar), NAMED(OnCarStarEarned),
    NAMED(OnUnlockCar_Request), NAMED(OnCarReadyToUnlock), NAMED(OnCarReadyToStarUp), NAMED(OnCustomizationApplied),
    NAMED(OnEnableAndDisableDravikCarControllerFor1Frame), NAMED(OnCustomizationItemBuy), NAMED(OnCustomizationItemCardEarned),
    NAMED(OnCustomizationPanelClosed), NAMED(OnSetSelectedCustomizationFromMenuForCamera), NAMED(OnChangeDecalCamera),
    NAMED(OnChangeDecalLookAtPosition), NAMED(OnSetCamRigCamWhenUpgradeButtonClicked), NAMED(OnUpgradeBackButtonClicked),
    NAMED(OnIgnoreDistanceForHeadLight), NAMED(SetCamRigCamWhenStoreListButtonClicked), NAMED(OnStoreListBackButtonClicked),
    NAMED(OnCarShowRoomCamSet), NAMED(OnCinematicPlayed), NAMED(OnCarSnapshotProgressStarted),
    NAMED(OnCarSnapshotProgressFinished), NAMED(OnCarControlSettingsChanged), NAMED(OnRaceCategoriesUnlocked),
    NAMED(OnEventRegistered), NAMED(OnEventStarted), NAMED(OnEventFinished), NAMED(OnEventBought), NAMED(OnTicketUpdated),
};
}  // namespace carSystem

namespace inGame {
using namespace Quenbrel::InGameSystem::EventManager;
constexpr NamedEvent kEvents[] = {
    NAMED(OnObjectiveFailedTerminally), NAMED(OnFinalizeObjectiveStates), NAMED(OnPlayerCollisionImpact), NAMED(OnPlayerCrash),
    NAMED(OnPlayerScrape), NAMED(OnPlayerVehicleContact), NAMED(OnPlayerTradingPaint), NAMED(OnPlayerNearMiss),
    NAMED(OnCarGrounded), NAMED(OnCarDamage), NAMED(OnPlayerBustedByPolice), NAMED(OnPlayerCaptureCompleted),
    NAMED(OnRaceContinueOffered), NAMED(OnInRaceBonusActivationStateChanged), NAMED(OnInRaceBonusAwarded),
    NAMED(OnRiskScoreComboHit), NAMED(OnUpdatePositionTexts), NAMED(OnFadeCarMasterAudio), NAMED(OnSetCarAudioEnvironment),
    NAMED(OnRaceAudioZoneChanged), NAMED(OnRaceCategoryUpdatedAfterRace), NAMED(OnGameOverSnapshotsTaken),
    NAMED(OnGameOverSnapshotPhaseEnded), NAMED(OnGameOverViewCovered), NAMED(OnReleaseRaceWorld), NAMED(OnRaceWorldReleased),
    NAMED(OnCinematicIntroCamEnded), NAMED(OnCloudGetProfileSuccess), NAMED(OnCloudLoginSuccess), NAMED(OnCloudLoginFail),
    NAMED(OnSavedDataLoadSuccess), NAMED(OnSavedDataLoadFail), NAMED(OnSaveDataToCloud), NAMED(OnUpdatePushNotificationSettings),
};
}  // namespace inGame

namespace raceFlow {
using namespace Quenbrel::InGameSystem::Events::EventManager;
constexpr NamedEvent kEvents[] = {
    NAMED(OnRaceIntroStarted), NAMED(OnCinematicSkippableChanged), NAMED(OnSetRaceType), NAMED(OnBurnoutBeforeRace),
    NAMED(OnStartWheelSpin), NAMED(OnSkipCinematic), NAMED(OnShowButtonsBeforeRaceStart), NAMED(OnRaceStarted),
    NAMED(OnRaceIsOverForCar), NAMED(OnRaceEnd), NAMED(OnStartGameOverCam), NAMED(OnGameOverCameraIsDone),
    NAMED(OnStartGameOverUISequence), NAMED(OnRaceResultSet), NAMED(OnGameOverSequenceFinished), NAMED(OnQuitRace),
    NAMED(OnShowFinishLineObjects), NAMED(OnPhotoFinishAreaEnter), NAMED(OnPhotoFinishAreaExit), NAMED(OnGearChangedTo),
    NAMED(OnPlayerCarUseNitro), NAMED(OnPlayerCarGearShift), NAMED(OnPlayerCarToggleNitro), NAMED(OnResetPlayerCar),
    NAMED(OnPlayerCarResetPlaced), NAMED(OnPlayerCarCrash), NAMED(OnSetCarBehaviour), NAMED(OnBrakeZoneEntered),
    NAMED(OnAirTimeCompleted), NAMED(OnCheckPointFoundByRaycast), NAMED(OnCheckPointPassed), NAMED(OnSpeedTrapGatePassed),
    NAMED(OnCheckPointEntered), NAMED(OnRoadGuideSet), NAMED(OnChangeCamera), NAMED(OnLookBackCamera),
    NAMED(OnActivateDravikCamera), NAMED(OnChangeDravikCameraFOV), NAMED(OnCarControlSettingTypeChanged),
    NAMED(OnGroundMaterialChange), NAMED(OnStopGroundParticle), NAMED(OnShadowAreaEnter), NAMED(OnShadowAreaExit),
};
}  // namespace raceFlow

namespace managers {
using namespace Quenbrel::Managers::EventManager;
constexpr NamedEvent kEvents[] = {
    NAMED(OnFullscreenViewEnabled), NAMED(OnOnlyUIViewEnabled), NAMED(OnShowRemoteOperationProgress),
    NAMED(OnCarUnlockTimelineCompleted),
};
}  // namespace managers

namespace storeCarList {
using namespace Quenbrel::Managers::StoreCarListScene::EventManager;
constexpr NamedEvent kEvents[] = {
    NAMED(OnCarSpawnRequest), NAMED(OnReleaseSpawnedCar), NAMED(OnCarSpawned),
};
}  // namespace storeCarList

namespace thirdParty {
using namespace Quenbrel::ThirdParty::EventManager;
constexpr NamedEvent kEvents[] = {
    NAMED(OnFirebaseInitialized),
};
}  // namespace thirdParty

constexpr NamedHub kHubs[] = {
    {"Quenbrel.Common.EventManager", common::kEvents},
    {"Quenbrel.CarSystem.EventManager", carSystem::kEvents},
    {"Quenbrel.InGameSystem.EventManager", inGame::kEvents},
    {"Quenbrel.InGameSystem.Events.EventManager", raceFlow::kEvents},
    {"Quenbrel.Managers.EventManager", managers::kEvents},
    {"Quenbrel.Managers.StoreCarListScene.EventManager", storeCarList::kEvents},
    {"Quenbrel.ThirdParty.EventManager", thirdParty::kEvents},
};

}  // namespace

const NamedEvent* FindNamedEvent(std::string_view hub, std::string_view event) {
    for (const NamedHub& candidate : kHubs)
        if (candidate.name == hub)
            for (const NamedEvent& named : candidate.events)
                if (named.Name() == event) return &named;
    return nullptr;
}
