/*
 * Gives the client its HTTP transport, secret store and log on top of the engine. CreateClient
 * fills the options from the device and hands these three over; the transport then sends the
 * requests, and the store keeps secrets as sealed preferences. Transport, store and CreateClient
 * first call MainThread::Ensure, which compares with the thread that Capture noted at the engine's
 * start.
 */
#include "account/client/skarvolt_orvan.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "engine/storage/secrets.h"

namespace {

constexpr std::string_view kSealed = "k1:", kPlain = "p1:";  // the second is only read
constexpr size_t kLongestAnswer = 3 * JsonParser::kLongestText;  // bytes; a 16-bit unit takes up to three

// Empty until Capture has run; until then Ensure lets every thread pass.
std::optional<std::thread::id> mainThread;
const AtStart captureMainThread(StartMoment::ResetStatics, MainThread::Capture);

// Read must hand Secrets the same name that Write sealed with, so this prefix has to stay while
// sealed values are in use.
std::string SealedFor(const std::string& key) { return "skarvolt.sdk.secrets.v1/" + key; }

class OrvanSkarvoltLog : public ISkarvoltLog {
    void Info(const std::string& message) override { LogInfo("[Skarvolt] " + message); }
    void Warning(const std::string& message) override { LogWarning("[Skarvolt] " + message); }
};

// Takes the call by value, so that it lives as long as the wait. The status is passed on unjudged;
// a NetworkError becomes a SkarvoltTransportException.
Task<SkarvoltHttpResponse> AnswerTo(HttpCall call, Cancellation cancel) {
    Observe(call.response);
    co_await DoneOrCancelled(call.response, cancel);
    // Not done yet means that the cancellation ended the wait; without the abort the request would
    // run on for nobody.
    if (!call.response.IsDone()) call.Abort();
    // Cancellation wins even over an answer that has already come.
    cancel.ThrowIfFired();
    try {
        const HttpResponse& response = call.response.Result();
        co_return SkarvoltHttpResponse{response.status, response.body, response.Header("Content-Type"),
                                       response.Header("Retry-After")};
    } catch (const NetworkError& error) {
        throw SkarvoltTransportException(*error.what() ? error.what() : "no response");
    }
}

}  // namespace

void MainThread::Capture() { mainThread = std::this_thread::get_id(); }

void MainThread::Ensure() {
    if (mainThread && mainThread != std::this_thread::get_id())
        throw std::logic_error("The Skarvolt SDK must be used from the engine's main thread, not from a background task.");
}

// Not a coroutine itself: the checks throw at the call, not when the task is awaited, and a
// cancellation that has already fired sends nothing.
Task<SkarvoltHttpResponse> OrvanWebRequestTransport::SendAsync(SkarvoltHttpRequest request, Cancellation cancel) {
    MainThread::Ensure();
    cancel.ThrowIfFired();
    if (request.JsonBody) request.Headers.insert(request.Headers.begin(), {"Content-Type", "application/json"});
    // A timeout of 2.5 s gives a limit of 3 + 1 = 4 s here.
    return AnswerTo(SendHttp({.address = request.Url,
                              .method = request.Method,
                              .headers = request.Headers,
                              .body = request.JsonBody.value_or(""),
                              .timeLimit = std::ceil(request.Timeout.TotalSeconds()) + 1,  // the client's own comes first
                              .longestBody = kLongestAnswer}),
                    cancel);
}

OptionalText KeystoreSecretStore::Read(const std::string& key) {
    MainThread::Ensure();
    const std::string stored = Preferences::GetText(key);
    if (stored.starts_with(kPlain)) return stored.substr(kPlain.size());
    // An absent value or an unknown prefix counts as nothing stored.
    if (!stored.starts_with(kSealed)) return std::nullopt;
    try {
        const OptionalText opened = Secrets::Open(SealedFor(key), stored.substr(kSealed.size()));
        if (!opened)
            LogWarning(
                "[Skarvolt] Stored credentials could not be decrypted on this device (restored from a backup?); starting over.");
        return opened;
    } catch (const FileError& failure) {
        LogWarning("[Skarvolt] Keystore unavailable while reading: " + TypeName(typeid(failure)));
        // Passed on, since an empty result would look as if nothing were stored.
        throw;
    }
}

void KeystoreSecretStore::Write(const std::string& key, const std::string& value) {
    MainThread::Ensure();
    // Sealing comes first: when it throws, the old value stays.
    Preferences::SetText(key, std::string(kSealed) + Secrets::Seal(SealedFor(key), value));
    Preferences::Flush();
}

void KeystoreSecretStore::Delete(const std::string& key) {
    MainThread::Ensure();
    Preferences::Delete(key);
    Preferences::Flush();
}

std::string SkarvoltOrvan::ReadBuild() { return Device::Get().BuildId(); }

std::unique_ptr<SkarvoltClient> SkarvoltOrvan::CreateClient(std::string baseUrl,
                                                            std::function<void(SkarvoltOptions&)> configure) {
    MainThread::Ensure();
    const Device& device = Device::Get();
    SkarvoltOptions options{.BaseUrl = std::move(baseUrl),
                            .Platform = CurrentPlatform,
                            .ClientVersion = device.ApplicationVersion(),
                            .Build = ReadBuild(),
                            .DeviceModel = device.Model()};
    // Runs after the defaults and before the client is built, so the caller can override each
    // value above.
    if (configure) configure(options);
    return std::make_unique<SkarvoltClient>(options, std::make_shared<OrvanWebRequestTransport>(), CreateSecretStore(),
                                            std::make_shared<OrvanSkarvoltLog>());
}
