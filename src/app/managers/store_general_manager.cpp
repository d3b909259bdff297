#include "app/managers/store_general_manager.h"

DESCRIBE(ReferenceManager_Store) {}
DESCRIBE(StoreGeneralManager) { Field("referenceManagerStore", &StoreGeneralManager::referenceManagerStore); }
