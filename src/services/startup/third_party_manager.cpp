/*
 * Starts the listed managers in two passes. InitAwake runs for one manager a frame, in list order;
 * OnEnableInit then runs for all of them without a pause, so a manager being switched on can count
 * on the InitAwake calls of the others having been made.
 */
#include "services/startup/third_party_manager.h"

#include "engine/objects/life.h"

DESCRIBE(ThirdPartyManager) {}
DESCRIBE(ThirdPartyGeneralManager) { FIELD(_thirdPartyGeneralManagers); }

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
        Guarded(*manager, [&] { manager->InitAwake(); });  // the start of the game waits for this routine
        co_await NextFrame();
    }
    for (const Ref<ThirdPartyManager>& manager : _thirdPartyGeneralManagers) Guarded(*manager, [&] { manager->OnEnableInit(); });
    IsInited = true;
}

void ThirdPartyGeneralManager::OnDestroy() {
    // Entries may already be gone at this point, hence the test.
    for (const Ref<ThirdPartyManager>& manager : _thirdPartyGeneralManagers)
        if (manager) manager->OnDisableInit();
}
