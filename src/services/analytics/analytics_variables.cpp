/*
 * Saves sentEvents through a getter that yields no value while SerializationDisabledForConditional
 * is set; the setter turns a missing value into an empty list.
 */
#include "services/analytics/analytics_variables.h"

#include "app/save/save_manager.h"

DESCRIBE(AnalyticsVariables_SO) {
    Property("sentEvents", &AnalyticsVariables_SO::SavedEvents, &AnalyticsVariables_SO::SetSavedEvents).Saved("e");
}

std::optional<List<std::string>> AnalyticsVariables_SO::SavedEvents() const {
    const auto& manager = SaveManager::Instance();
    if (manager && manager->SerializationDisabledForConditional) return std::nullopt;
    return sentEvents;
}
