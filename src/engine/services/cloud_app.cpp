/*
 * Plays the cloud service from the facts under "cloudApp" in the device file. The dependency check
 * leads: when it ends in Available and a push token is given, it starts Push, which raises the
 * token event and then one message event for each listed message. With any other status, or
 * without a token, neither event is raised.
 */
#include "engine/services/cloud_app.h"

#include "engine/members/describe.h"
#include "engine/services/stand_in.h"

DESCRIBE_ENUM(DependencyStatus, Available, UnavailableDisabled, UnavailableInvalid, UnavilableMissing, UnavailablePermission,
              UnavailableUpdaterequired, UnavailableUpdating, UnavailableOther);
DESCRIBE(PushMessage) {
    FIELD(from);
    FIELD(id);
}

namespace {

// "cloudApp": { "status": "Available", "instanceId": "..", "pushToken": "..", "pushMessages": [{ "from": "..", "id": ".." }] }
class LocalCloudApp : public CloudApp, StandIn {
public:
    LocalCloudApp() : StandIn("cloudApp", Reached::OnTheDevice) {}

    Task<DependencyStatus> CheckAndFixDependencies() override {
        co_await Answer("CheckAndFixDependencies");
        const DependencyStatus status = Fact("status", DependencyStatus::Available);
        // Push is not awaited, so the caller gets its status without waiting for the token.
        if (status == DependencyStatus::Available && Facts().Has("pushToken")) Push();
        co_return status;
    }
    void SetLogLevel(const std::string& level) override { Note("SetLogLevel", level); }
    Task<std::string> InstanceId() override {
        co_await Answer("InstanceId");
        co_return Fact("instanceId", std::string("local"));
    }

private:
    Task<> Push() {
        // Listeners that are added within this second still hear the token.
        co_await RealSeconds(1);
        OnTokenReceived(Fact("pushToken", std::string()));
        for (const PushMessage& message : Fact("pushMessages", List<PushMessage>())) OnMessageReceived(message);
    }
};
const CloudApp::Default<LocalCloudApp> localCloudApp;

}  // namespace
