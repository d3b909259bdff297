#include "engine/services/analytics.h"

#include "engine/services/stand_in.h"

namespace {

class LocalAnalytics : public Analytics, StandIn {
public:
    LocalAnalytics() : StandIn("analytics") {}
    void LogEvent(const std::string& name, Json parameters) override { Note(name, parameters); }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        Note("SetUserProperty", Json::MakeObject({{"name", name}, {"value", value}}));
    }
};
const Analytics::Default<LocalAnalytics> localAnalytics;

}  // namespace
