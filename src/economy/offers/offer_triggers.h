#pragma once

#include "foundation/holders/remote_config.h"

// What brings an offer before the player; each kind knows when.
class OfferTriggerBase : public Object {
public:
    ~OfferTriggerBase() override = 0;
};
class OfferTriggersData : public Object {
public:
    List<Ref<OfferTriggerBase>> offerTriggers;
};
class RemoteConfig_OfferTriggersData_SO : public RemoteConfig_Class_SO<OfferTriggersData> {};
