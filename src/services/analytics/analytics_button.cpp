/*
 * Sends each click of a button, with its screen and name, to the running AnalyticsManager. A
 * button without a name only logs a warning, and without a manager the click is dropped.
 */
#include "services/analytics/analytics_button.h"

#include "engine/core/log.h"
#include "engine/objects/scene_object.h"
#include "engine/ui/button.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(AnalyticsButton) {
    FIELD(analyticsScreenType);
    FIELD(buttonName);
}

void AnalyticsButton::Awake() { Get<Button>()->OnClick += Bind<&AnalyticsButton::OnClick>(this); }

void AnalyticsButton::OnClick() {
    if (buttonName.empty()) LogWarning("AnalyticsButton, button name is empty!");
    else if (auto analytics = AnalyticsManager::Instance()) analytics->LogButtonClick(analyticsScreenType, buttonName);
}
