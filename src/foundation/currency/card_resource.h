#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class Currency;
class Reward_Base;

// What cards can come from, and what can be shown as one.
class ICardResource {
public:
    virtual ~ICardResource() = default;
    virtual std::string GetResourceName() const = 0;
    virtual List<Ref<Reward_Base>> GetRewards() const = 0;
    virtual int Order() const { return 0; }
    virtual bool IsAvailable() const { return true; }
    virtual Ref<Currency> ResourcePrice() const { return {}; }  // empty when it costs nothing
};
