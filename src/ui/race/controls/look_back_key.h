#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

// While its screen is shown, the race's camera looks back for as long as the driver's key for that is held.
class LookBackKey : public ElementBase {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void SetHeld(bool held);
    bool isHeld = false;
    Subscriptions subscriptions{this};
};
