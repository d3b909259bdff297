// Reports how the player meets the video that the results offer. It stands beside that button.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class GameOverRewardedAnalyticLogger : public ElementBase {
public:
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnButtonClick();
    void FollowLateVideo();

    bool isSystemEnabled = false;  // not for players who are shown no videos
    Subscriptions lateVideo{this};
};
