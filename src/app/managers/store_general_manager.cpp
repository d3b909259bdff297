#include "app/managers/store_general_manager.h"

#include "engine/core/log.h"

DESCRIBE(ReferenceManager_Store) {}
DESCRIBE(StoreGeneralManager) { Field("referenceManagerStore", &StoreGeneralManager::referenceManagerStore); }

namespace {
[[clang::no_destroy]] Ref<ReferenceManager_Store> instance;
}

Ref<ReferenceManager_Store> ReferenceManager_Store::Instance() { return instance; }

void ReferenceManager_Store::AwakeInit() {
    if (instance && instance != this) return LogError("RSReferenceManager is already on hierarchy!");
    instance = this;
}
