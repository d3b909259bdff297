/*
 * Runs the second half of the start as one routine: remote values are applied, progress is loaded,
 * changed and written back, and then the managers that depend on it are started and enabled. Steps
 * that may fail without stopping the game go through StartStep or CallManagers, which log the
 * error and go on. The waits for the next frame spread the work, so the screen can be drawn in
 * between. Two flags mark how far it came: areManagersEnabled tells OnDestroy whether there is
 * anything to disable, and isReady lets Update drive the timers and the tutorial.
 */
#include "app/boot/global_manager_after_fetch.h"

#include "app/audio/general_sound_and_music_manager.h"
#include "app/boot/manager_calls.h"
#include "app/boot/reference_manager_global.h"
#include "app/managers/unbiased_timer_manager.h"
#include "app/save/local_progress.h"
#include "app/save/save_manager.h"
#include "app/save/save_system_post_processor.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "challenges/game/daily_challenge_service.h"
#include "economy/events/race_events_manager.h"
#include "economy/offers/offer_runner.h"
#include "economy/seasons/season_pass_manager.h"
#include "economy/store/analytics_game_state.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/scenes/load_policy.h"
#include "foundation/scenes/load_timeline.h"
#include "foundation/time/online_time.h"
#include "graphics/adaptation/thermal_auto_scaler.h"
#include "services/analytics/analytics_manager.h"
#include "ui/tutorial/tutorial_manager.h"

using namespace Quenbrel::Common;
using Quenbrel::Managers::LocalProgress;
using Second = GlobalManager_AfterFetch;

DESCRIBE(GlobalRemoteConfigApplyManager) {}
// The template carries no registry; GlobalManager sets it in the clone before switching that on.
DESCRIBE(GlobalManager_AfterFetch) { FIELD(ReferenceManager_Global).MayBeEmpty(); }

// Start calls this before the progress is loaded, so whatever reads the difficulties or the
// thermal lock from then on gets the remote values.
void GlobalRemoteConfigApplyManager::InitAwake() {
    const auto& variables = GlobalVariablesHolder_SO::Instance();
    const auto remoteDifficulties = variables->GetRemoteVariable<RemoteConfig_GameModeDifficultyData_SO>("gamemode_difficulties");
    RaceConstants_SO::Instance()->GameModeDifficultiesData = remoteDifficulties->SoundValue();
    ThermalAutoScaler::IosLock = variables->GetRemoteValue<bool>("ios_thermal_lock");
}

Routine Second::Start() {
    const auto& all = *ReferenceManager_Global;
    try {
        // A failed wait costs no more than a warning, and the start goes on with the clock it has.
        // An answer that comes once the managers are enabled is taken up by FollowTrustedTime.
        co_await OnlineTime::Instance().WaitUntilFetchInitial(LoadPolicy::BootTimeWaitJoinsFetch);
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
    LoadTimeline::Mark(LoadTimeline::Stage::TimeFetched);
    co_await NextFrame();
    CallManagers(ManagerHook::InitAwake, {all.globalRemoteConfigApplyManager});
    co_await NextFrame();

    // Has to run before the load, which would otherwise bring in the progress that is to be
    // deleted.
    StartStep("The deletion of progress", &LocalProgress::BeforeSaveLoad);
    // Not guarded, in contrast to the write below: an error here ends the routine, so progress
    // that was not loaded is not written back.
    co_await SaveManager::Instance()->LoadAllAsync();
    co_await NextFrame();
    // Stands between the load and the write, so that the changed form is stored before the
    // listeners and managers work with it.
    StartStep("The change of older progress", [&] { all.saveSystemPostProcessor->PreProcess(); });
    co_await NextFrame();
    try {
        co_await SaveManager::Instance()->SaveAllAsync();
    } catch (const std::exception& error) {  // the game can be played all the same
        LogError(std::string("Progress cannot be written back: ") + error.what());
    }
    co_await NextFrame();
    // ConsentManager listens to this event and holds back the answer about consent until it has
    // come.
    StartStep("A listener to loaded progress", [] { EventManager::SaveLoaded(); });
    LoadTimeline::Mark(LoadTimeline::Stage::SaveLoaded);
    co_await NextFrame();

    // The hooks go out in the order of the list. tutorialManager is not in it and gets its first
    // call from CallAll, while performancePartsManager gets this hook and is not in CallAll.
    CallManagers(ManagerHook::InitAwake,
                 {all.autoGraphicSettingsManager, all.unbiasedTimerManager, all.performancePartsManager, all.carUpgradeManager,
                  all.playerLevelManager, all.gameSettingsManager, all.fuelCurrencyController, all.seasonPassManager, all.raceEventsManager,
                  all.raceDifficultySaveManager, all.offerRunner, all.cardResourceManager, all.gamePauseCameraDisableManager,
                  all.tutorialFirstRaceManager, all.segmentManager});
    for (const auto& controller : all.thirdPartyControllers) CallManagers(ManagerHook::InitAwake, {controller});
    LoadTimeline::Mark(LoadTimeline::Stage::GlobalInit);
    co_await NextFrame();
    // Set before the calls, so OnDestroy sends the disable hook even if the object ends soon after
    // them. If it ends earlier in the routine, managers that were not enabled are not disabled.
    areManagersEnabled = true;
    CallAll(ManagerHook::OnEnableInit);
    // Waits until the managers are enabled, because FollowTrustedTime calls straight into them.
    subscriptions.Add(EventManager::OnOnlineTimeFetch, Bind<&Second::FollowTrustedTime>(this));
    co_await NextFrame();

    StartStep("The music", [&] { all.generalSoundAndMusicManager->StartInit(); });
    // Raised before the steps below, so the listeners to the end of the start already read true.
    GlobalVariablesHolder_SO::Instance()->InitCompleted = true;
    // Must stay ahead of SetPlayedVersion, which reads the count that this step raises.
    StartStep("The count of sessions", &SetSessionCount);
    StartStep("The list of played versions", &SetPlayedVersion);
    StartStep("The change of older progress", [&] { all.saveSystemPostProcessor->PostProcess(); });
    // Among others, this brings up the question for permission to send messages.
    StartStep("A listener to the end of the start", [] { EventManager::AllGameSystemsAreReady(); });
    // Comes last, so no manager gets UpdateInit before the steps above are through. As those are
    // guarded, a failing one does not keep the game from becoming ready.
    isReady = true;
}

// Serves both enabling and disabling, so the two lists cannot drift apart. The disable hook
// therefore goes out in the same order as the enable hook, not in reverse.
void Second::CallAll(ManagerHook hook) {
    const auto& all = *ReferenceManager_Global;
    CallManagers(hook, {all.autoGraphicSettingsManager,
                        all.tutorialManager,
                        all.unbiasedTimerManager,
                        all.carUpgradeManager,
                        all.playerLevelManager,
                        all.gameSettingsManager,
                        all.fuelCurrencyController,
                        all.seasonPassManager,
                        all.raceEventsManager,
                        all.raceDifficultySaveManager,
                        all.offerRunner,
                        all.cardResourceManager,
                        all.gamePauseCameraDisableManager,
                        all.tutorialFirstRaceManager,
                        all.segmentManager});
    for (const auto& controller : all.thirdPartyControllers) CallManagers(hook, {controller});
}

// A time server has answered, and the clock may have been wrong until now: whatever goes by it is looked through.
void Second::FollowTrustedTime() {
    const auto& all = *ReferenceManager_Global;
    // Each correction is a step of its own, so an error in the countdowns still lets the season,
    // the events and the offers follow the new time.
    StartStep("The countdowns' new time", [&] { all.unbiasedTimerManager->KeepWithinDurations(); });
    StartStep("The season's new time", [&] { all.seasonPassManager->FollowCalendar(); });
    StartStep("The events' new time", [&] { all.raceEventsManager->EndEventsOfTheFuture(); });
    StartStep("The offers' new time", [&] { all.offerRunner->FollowCalendar(); });
    StartStep("The daily goals' new time", [] {
        // The time can arrive before the service has been set up; then there is nothing to refresh
        // yet.
        if (DailyChallengeService::IsInitialized()) DailyChallengeService::Refresh();
    });
}

void Second::Update() {
    if (!isReady) return;
    const auto& all = *ReferenceManager_Global;
    // Unscaled time, so countdowns and tutorial keep their pace while the game's time is slowed or
    // stopped.
    all.unbiasedTimerManager->UpdateInit(Time::UnscaledDelta());
    all.tutorialManager->UpdateInit(Time::UnscaledDelta());
}

void Second::OnDestroy() {
    subscriptions.Clear();
    // Nothing is sent if the object ends before the managers were enabled, or if the registry has
    // ended first.
    if (areManagersEnabled && ReferenceManager_Global) CallAll(ManagerHook::OnDisableInit);
}

void Second::SetSessionCount() {
    // Counts first and reports the new number: a stored 0 becomes 1, so the first session is
    // session 1.
    const int count = ++GlobalVariablesHolder_SO::Instance()->SessionCount;
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogSession(count);
    AnalyticsGameState::OnSession();
}

void Second::SetPlayedVersion() {
    const auto& variables = GlobalVariablesHolder_SO::Instance();
    const std::string version = Device::Get().ApplicationVersion();
    // With a list of 1.0 and a running 1.1, 1.1 is added, the flag is set and the list is saved.
    // At the next start 1.1 is found and the count is above 1, so the flag is left as it is. A
    // version that is found while the count is still 1 belongs to the very first session and sets
    // the flag too.
    if (!variables->PlayedVersions.Contains(version)) {
        variables->PlayedVersions.push_back(version);
        variables->IsFirstSessionInThisVersion = true;
        variables->SaveAtEndOfTheFrame();
    } else if (variables->SessionCount <= 1) {
        variables->IsFirstSessionInThisVersion = true;
    }
    // Sent after the change, so the list includes the running version.
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogPlayedVersions(variables->PlayedVersions);
}
