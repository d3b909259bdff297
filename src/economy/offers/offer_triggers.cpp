#include "economy/offers/offer_triggers.h"

DESCRIBE(OfferTriggerBase) {}
DESCRIBE(OfferTriggersData) { Field("offerTriggers", &OfferTriggersData::offerTriggers).Saved("l").ReplaceOnRead(); }
DESCRIBE(RemoteConfig_OfferTriggersData_SO) { Base<RemoteConfig_Class_SO<OfferTriggersData>>(); }

OfferTriggerBase::~OfferTriggerBase() = default;
