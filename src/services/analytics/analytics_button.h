#pragma once

#include "engine/objects/component.h"
#include "services/analytics/analytics_types.h"

// Reports the clicks of the button on its object.
class AnalyticsButton : public Component {
public:
    AnalyticsScreenType analyticsScreenType = AnalyticsScreenType::main_menu;
    std::string buttonName;

    const std::string& ButtonName() const { return buttonName; }
    void SetButtonName(std::string name) { buttonName = std::move(name); }
    void Awake();

private:
    void OnClick();
};
