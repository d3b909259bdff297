/*
 * Leads the listed managers through InitAwake, one a frame, and then through OnEnableInit in a
 * single pass. The Firebase manager among these types uses its InitAwake to launch a coroutine
 * that prepares remote configuration, then sets a flag and raises an event.
 */
#include "services/third_party_manager.h"

#include "engine/core/log.h"
#include "engine/services/remote_configuration.h"

DESCRIBE(ThirdPartyManager) {}
DESCRIBE(ThirdPartyGeneralManager) { Field("_thirdPartyGeneralManagers", &ThirdPartyGeneralManager::_thirdPartyGeneralManagers); }
DESCRIBE(FirebaseManager) { Field("IsFirebaseInitialized", &FirebaseManager::IsFirebaseInitialized); }

namespace {
[[clang::no_destroy]] Ref<ThirdPartyGeneralManager> generalManager;
}

Ref<ThirdPartyGeneralManager> ThirdPartyGeneralManager::Instance() { return generalManager; }

void ThirdPartyGeneralManager::Awake() {
    generalManager = this;
    IsInited = false;
}

Routine ThirdPartyGeneralManager::Start() {
    co_await NextFrame();
    for (const Ref<ThirdPartyManager>& manager : _thirdPartyGeneralManagers) {
        // Work that a manager launches here isn't awaited, so IsInited can become true while the
        // Firebase coroutine is still under way.
        manager->InitAwake();
        co_await NextFrame();
    }
    for (const Ref<ThirdPartyManager>& manager : _thirdPartyGeneralManagers) manager->OnEnableInit();
    IsInited = true;
}

void ThirdPartyGeneralManager::OnDestroy() {
    for (const Ref<ThirdPartyManager>& manager : _thirdPartyGeneralManagers)
        if (manager) manager->OnDisableInit();
}

void FirebaseManager::InitAwake() {
    ClearState();
    InitFirebase();
}

Task<> FirebaseManager::InitFirebase() {
    try {
        co_await RemoteConfiguration::Get().Prepare();
    } catch (const ServiceError& error) {
        LogError(std::string("[Firebase] Init Firebase Failed: UnavailableOther ") + error.what());
        // Leaves the flag as ClearState set it and raises no event, so listeners stay idle after a
        // failure.
        co_return;
    }
    IsFirebaseInitialized->Value = true;
    LogInfo("[Firebase] Init Firebase Success");
    Quenbrel::ThirdParty::EventManager::FirebaseInitialized();
}
