#pragma once

#include "services/analytics/analytics_controller.h"

// The second mediation of adverts reports by itself; it only needs to know who plays.
class AdmostAnalyticsController : public AnalyticsController_Base {
public:
    std::string userId;

    void Init() override {}
    void SetUserId(Text id) override { userId = id; }
};
