/*
 * Carries the start up to the report that the fetch of remote values has ended. Awake claims the
 * registry and gives the early managers InitAwake, OnEnable subscribes to the fetch and sends
 * OnEnableInit, and OnDisable takes both back. The report starts a routine that waits for this
 * component's first frame and for the third-party services, then clones the second part, hands it
 * the registry and switches it on. From there the clone runs by its own Start.
 */
#include "app/boot/global_manager.h"

#include "app/boot/global_manager_after_fetch.h"
#include "app/boot/manager_calls.h"
#include "app/boot/reference_manager_global.h"
#include "app/managers/universal_scroll_input.h"
#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_manager.h"
#include "services/startup/third_party_manager.h"

using namespace Quenbrel::Common;

DESCRIBE(GlobalManager) {
    FIELD(globalManager_AfterFetch);
    FIELD(referenceManager_Global);
}

void GlobalManager::Awake() {
    Scenes::KeepAcrossScenes(*object);
    Init();
}

void GlobalManager::Init() {
    // Stays false until GlobalManager_AfterFetch::Start raises it near its end, so a start
    // repeated in the same run does not begin with the true of the last one.
    GlobalVariablesHolder_SO::Instance()->InitCompleted = false;
    const auto& all = *referenceManager_Global;
    // Comes before the first hook, so that a manager which asks for the registry's instance in its
    // InitAwake finds this one.
    referenceManager_Global->AwakeInit();
    CallManagers(ManagerHook::InitAwake, {all.remoteConfigManager, all.coroutineHelper, all.internetConnectionManager,
                                          all.sceneOrvanEventManager, all.activeSceneController});
    // Init is none of the ManagerHook calls, so this manager goes past CallManagers and needs its
    // own check for an empty reference.
    if (all.analyticsManager) all.analyticsManager->Init();
    CallManagers(ManagerHook::InitAwake, {all.currencyTransactionManager, all.fullScreenUIController, all.onlyUIViewController,
                                          all.remoteOperationManager, all.generalSoundAndMusicManager, all.cacheClearManager,
                                          all.timeManager, all.inputGlyphsManager, all.universalScrollInput});
}

void GlobalManager::OnEnable() {
    subscriptions.Add(EventManager::OnRemoteConfigFetch, Bind<&GlobalManager::OnRemoteConfigFetch>(this));
    const auto& all = *referenceManager_Global;
    // The managers of Init without coroutineHelper and analyticsManager, which get neither the
    // enable nor the disable hook from here.
    CallManagers(
        ManagerHook::OnEnableInit,
        {all.internetConnectionManager, all.remoteConfigManager, all.currencyTransactionManager, all.sceneOrvanEventManager,
         all.activeSceneController, all.fullScreenUIController, all.onlyUIViewController, all.remoteOperationManager,
         all.generalSoundAndMusicManager, all.cacheClearManager, all.timeManager, all.inputGlyphsManager, all.universalScrollInput});
}

void GlobalManager::OnDisable() {
    subscriptions.Clear();
    // The registry can end before this component does. The subscriptions are dropped ahead of this
    // check, so they end in either case.
    if (!referenceManager_Global) return;
    const auto& all = *referenceManager_Global;
    CallManagers(
        ManagerHook::OnDisableInit,
        {all.internetConnectionManager, all.remoteConfigManager, all.currencyTransactionManager, all.sceneOrvanEventManager,
         all.fullScreenUIController, all.onlyUIViewController, all.activeSceneController, all.remoteOperationManager,
         all.generalSoundAndMusicManager, all.cacheClearManager, all.timeManager, all.inputGlyphsManager, all.universalScrollInput});
}

void GlobalManager::Update() { referenceManager_Global->universalScrollInput->UpdateInit(Time::UnscaledDelta()); }

void GlobalManager::OnRemoteConfigFetch(bool fetched) {
    // The exchange sets the flag and gives its old value: the first report reads false and goes
    // on, a second reads true and is logged. Without it a second clone would load the progress
    // again over a running game.
    if (std::exchange(afterFetchStarted, true))
        return LogError(std::string("[GlobalManager] Remote config fetch reported twice (second: ") +
                        (fetched ? "True" : "False") +
                        "), ignored. A fetch backend must set internal_HasFetch to true in RemoteConfigManager, otherwise the "
                        "boot does not wait for it.");
    StartRoutine(StartAfterFetch());
}

Routine GlobalManager::StartAfterFetch() {
    // The fetch can be reported before Start has set isInited, or before the services have an
    // instance. That is why the instance is asked for anew at each check and may be empty.
    co_await Until([this] {
        const Ref<ThirdPartyGeneralManager> services = ThirdPartyGeneralManager::Instance();
        return isInited && services && services->IsInited;
    });
    // The clone has to be inactive until the registry is set: its Start reads
    // ReferenceManager_Global in its first line.
    const Ref<SceneObject> second = CloneInactive(globalManager_AfterFetch->object, transform);
    second->Get<GlobalManager_AfterFetch>()->ReferenceManager_Global = referenceManager_Global;
    second->SetActive(true);
}
