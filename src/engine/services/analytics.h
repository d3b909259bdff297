// Where reports of what happens in the game go.
#pragma once

#include "engine/json/json.h"
#include "engine/services/service.h"

class Analytics : public Service<Analytics> {
public:
    virtual void LogEvent(const std::string& name, Json parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};
