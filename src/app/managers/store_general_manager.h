#pragma once

#include "foundation/scenes/reference_manager_base.h"

// What the parts of the store find each other by.
class ReferenceManager_Store : public ReferenceManager_Base {
public:
    static Ref<ReferenceManager_Store> Instance();  // empty outside the store
    void AwakeInit();
};

class StoreGeneralManager : public Component {
public:
    Ref<ReferenceManager_Store> referenceManagerStore;
    void Awake() { referenceManagerStore->AwakeInit(); }
};
