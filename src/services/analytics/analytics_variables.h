#pragma once

#include "foundation/save/saveable.h"

// Which events were reported that are reported only once.
class AnalyticsVariables_SO : public SaveableDatabaseRootOnly_Base {
public:
    List<std::string> sentEvents;

    bool IsEventSent(const std::string& event) const { return sentEvents.Contains(event); }
    void AddEvent(std::string event) {
        sentEvents.push_back(std::move(event));
        SaveAtEndOfTheFrame();
    }
    void SetToDefaultValues() override { sentEvents.clear(); }

    // Left out of saves that are made for elsewhere.
    std::optional<List<std::string>> SavedEvents() const;
    void SetSavedEvents(const std::optional<List<std::string>>& events) { sentEvents = events.value_or(List<std::string>()); }
};
