#include "ui/garage_store/store/store_general_manager.h"

DESCRIBE(ReferenceManager_Store) {}
DESCRIBE(StoreGeneralManager) { FIELD(referenceManagerStore); }
