#include "engine/services/remote_configuration.h"

#include "engine/services/stand_in.h"

namespace {

// Its values stand in the device file: "remoteConfiguration": { "values": { "IsTrailEnabled": true } }.
class LocalRemoteConfiguration : public RemoteConfiguration, StandIn {
public:
    LocalRemoteConfiguration() : StandIn("remoteConfiguration") {}

    Task<> Prepare() override { return Answer("Prepare"); }
    Settings GetSettings() const override { return settings; }
    Task<> SetSettings(Settings next) override {
        co_await Answer("SetSettings", Json::MakeObject({{"fetchTimeout", next.fetchTimeout},
                                                         {"shortestFetchInterval", next.shortestFetchInterval}}));
        settings = next;
    }
    Task<> Activate() override {
        co_await Answer("Activate");
        Read(Remembered("fetched"));
    }
    Task<> FetchAndActivate() override {
        co_await Answer("FetchAndActivate");
        Remember("fetched", Facts()["values"]);
        Read(Facts()["values"]);
    }
    OrderedMap<std::string, Value> Values() const override { return values; }

private:
    void Read(const Json& from) {
        values.Clear();
        if (!from.IsObject()) return;
        for (const Json::Member& member : from.Members())
            values[member.name] = {member.value.IsText() ? member.value.AsText() : member.value.Text()};
    }

    Settings settings;
    OrderedMap<std::string, Value> values;
};
const RemoteConfiguration::Default<LocalRemoteConfiguration> localConfiguration;

}  // namespace
