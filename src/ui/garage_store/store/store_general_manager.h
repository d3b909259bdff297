#pragma once

#include "foundation/scenes/reference_manager_base.h"

// What the parts of the store find each other by.
class ReferenceManager_Store : public ReferenceManagerOf<ReferenceManager_Store> {
public:
    void AwakeInit() { BecomeInstance(); }
};

class StoreGeneralManager : public Component {
public:
    Ref<ReferenceManager_Store> referenceManagerStore;
    void Awake() { referenceManagerStore->AwakeInit(); }
};
