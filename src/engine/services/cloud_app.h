// The game as its maker's cloud knows it: what remote values, reports and push messages stand on.
#pragma once

#include "engine/events/event.h"
#include "engine/services/service.h"

// Named and spelt as the service does.
enum class DependencyStatus {
    Available,
    UnavailableDisabled,
    UnavailableInvalid,
    UnavilableMissing,
    UnavailablePermission,
    UnavailableUpdaterequired,
    UnavailableUpdating,
    UnavailableOther,
};

struct PushMessage {
    std::string from, id;
};

class CloudApp : public Service<CloudApp> {
public:
    virtual Task<DependencyStatus> CheckAndFixDependencies() = 0;
    virtual void SetLogLevel(const std::string& level) = 0;  // "Verbose", "Assert"
    virtual Task<std::string> InstanceId() = 0;              // of this installation

    Event<const std::string&> OnTokenReceived;  // by which push messages find this device
    Event<const PushMessage&> OnMessageReceived;
};
