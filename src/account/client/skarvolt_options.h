// Where the backend is, who asks, and how patient the client is.
#pragma once

#include "account/protocol/contracts.h"
#include "engine/text/date_time.h"

struct SkarvoltOptions {
    std::string BaseUrl;
    ClientPlatform Platform = ClientPlatform::Unknown;
    std::string ClientVersion;  // "0.1.95"
    std::string Build;          // not sent when empty
    OptionalText DeviceModel;
    bool AllowInsecureHttp = false;  // plain http to other hosts than this machine
    TimeSpan BootstrapTimeout = TimeSpan::FromSeconds(5);
    TimeSpan RequestTimeout = TimeSpan::FromSeconds(10);
    TimeSpan PlatformTimeout = TimeSpan::FromSeconds(10);           // for a platform's proof
    TimeSpan AccessTokenRefreshMargin = TimeSpan::FromSeconds(60);  // a token with no more than this left is renewed
    TimeSpan RetryBaseDelay = TimeSpan::FromSeconds(2);
    TimeSpan RetryMaxDelay = TimeSpan::FromMinutes(5);
    TimeSpan MaintenancePollInterval = TimeSpan::FromMinutes(1);

    std::string PlatformHeader() const;
    void Validate() const;  // throws std::invalid_argument
};

class ISkarvoltLog {
public:
    virtual ~ISkarvoltLog() = default;
    virtual void Info(const std::string& message) = 0;
    virtual void Warning(const std::string& message) = 0;
};
