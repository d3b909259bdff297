// Binds the client to the engine: its network, its log, its sealed preferences, and what it knows of the device.
#pragma once

#include "account/client/skarvolt_client.h"

class MainThread {
public:
    static void Capture();
    static void Ensure();  // throws std::logic_error on any other
};

class OrvanWebRequestTransport : public IHttpTransport {
public:
    Task<SkarvoltHttpResponse> SendAsync(SkarvoltHttpRequest request, Cancellation cancel) override;
};

class KeystoreSecretStore : public ISecretStore {
public:
    OptionalText Read(const std::string& key) override;
    void Write(const std::string& key, const std::string& value) override;
    void Delete(const std::string& key) override;
};

class SkarvoltOrvan {
public:
    static constexpr ClientPlatform CurrentPlatform = ClientPlatform::Android;  // the backend knows this game as that
    static std::unique_ptr<SkarvoltClient> CreateClient(std::string baseUrl,
                                                        std::function<void(SkarvoltOptions&)> configure = {});
    static std::string ReadBuild();  // empty when the device tells none
    static std::shared_ptr<ISecretStore> CreateSecretStore() { return std::make_shared<KeystoreSecretStore>(); }
};
