// The game's one client of the backend: it connects, signs in, keeps the session, and does what the account's screens ask.
// All of it runs on the main thread. It must outlive its operations; those that take a cancellation throw Cancelled.
#pragma once

#include <random>

#include "account/client/platform_proof.h"
#include "account/client/server_clock.h"
#include "account/client/sign_in_result.h"
#include "account/client/skarvolt_options.h"
#include "account/client/stored_credentials.h"
#include "account/protocol/reply.h"
#include "engine/core/type_name.h"
#include "engine/events/event.h"

enum class SkarvoltConnection { Connecting, Offline, Online, Maintenance, UpdateRequired, Banned, DeletionPending };

class SkarvoltClient {
public:
    template <class T>
    using Call = Task<SkarvoltResult<T>>;
    using Platform = std::shared_ptr<IPlatformSignIn>;  // null: none is offered

    // Without a log it is silent. Throws std::invalid_argument.
    SkarvoltClient(SkarvoltOptions options, std::shared_ptr<IHttpTransport> transport, std::shared_ptr<ISecretStore> store,
                   std::shared_ptr<ISkarvoltLog> log = {});

    // A listener that throws is logged and changes nothing.
    Event<const SkarvoltError&> Blocked;  // the backend refuses this client or account for now
    Event<SkarvoltConnection> ConnectionChanged;
    Event<const SignInResult&> SignedIn;
    ServerClock ServerTime;

    SkarvoltConnection Connection() const { return connection; }
    std::optional<int64_t> AccountId() { return Credentials().AccountId; }
    const std::optional<BootstrapResponse>& LastBootstrap() const { return lastBootstrap; }

    // connection.cpp. The start goes on until it is online, or refused for good.
    Task<> StartAsync(Platform platform, Cancellation cancel = {});
    Call<BootstrapResponse> BootstrapAsync(Cancellation cancel = {});
    TimeSpan Backoff(int attempt, std::optional<TimeSpan> retryAfter);
    TimeSpan MaintenanceWait(const SkarvoltError& error) const;
    TimeSpan MaintenanceWait(std::optional<int64_t> endsAtUnixMs) const;

    // sign_in.cpp. Who asks during a sign-in gets the result of that one.
    Call<SignInResult> SignInAsync(Platform platform, Cancellation cancel = {});
    Call<MeResponse> LinkAsync(PlatformProof proof, Cancellation cancel = {});

    // account_operations.cpp
    Call<MeResponse> GetMeAsync(Cancellation cancel = {});
    Call<ProfileResponse> GetProfileAsync(Cancellation cancel = {});
    Call<ProfileResponse> UpdateUsernameAsync(std::string username, Cancellation cancel = {});
    Task<> LogoutAsync(bool forgetGuestCredential, Cancellation cancel = {});
    Call<AccountDeletionResponse> RequestAccountDeletionAsync(Cancellation cancel = {});
    Call<SignInResult> CancelAccountDeletionAsync(Platform platform, Cancellation cancel = {});
    // Leaves the present account for the platform's, whose deletion it takes back. A failure leaves the present one as it is.
    Call<SignInResult> RestorePlatformAccountAsync(Platform platform, Cancellation cancel = {});
    const OptionalText& OrvanAnalyticsUserId() const { return analyticsId.given; }
    void SetOrvanAnalyticsUserId(OptionalText id);

private:
    static constexpr TimeSpan kTransportGrace{TimeSpan::kSecond / 2};  // for the transport to give up by itself
    using Sent = SkarvoltResult<Reply>;                                // an error: there was no session to send it with

    // requests.cpp
    Task<Reply> SendAsync(std::string method, std::string path, OptionalText jsonBody, OptionalText accessToken,
                          TimeSpan timeout, Cancellation cancel = {});
    Task<Reply> Post(std::string path, std::string jsonBody, Cancellation cancel = {});  // as nobody
    SkarvoltError MapError(const Reply& reply) const;
    SkarvoltError ToError(const Reply& reply);  // and does what follows from it
    template <class T>
    SkarvoltResult<T> Read(const Reply& reply, std::optional<T> (*read)(const Json&));
    template <class T>
    SkarvoltResult<T> ReadAuthorized(const Sent& sent, std::optional<T> (*read)(const Json&));
    template <class... Arguments>
    void Raise(Event<Arguments...>& event, const char* name, std::type_identity_t<Arguments>... arguments);
    template <class T>
    static Task<T> WaitAsync(Task<T> shared, Cancellation cancel);

    // connection.cpp. Each phase tells the state in which the start ends, or nothing when it goes on.
    Task<std::optional<SkarvoltConnection>> BootstrapPhase(Cancellation cancel);
    Task<std::optional<SkarvoltConnection>> SignInPhase(Platform platform, Cancellation cancel);
    Task<SkarvoltConnection> MaintenancePhase(Cancellation cancel);
    void SetConnection(SkarvoltConnection next);

    // credentials.cpp
    StoredCredentials& Credentials();
    bool LoadCredentials();  // false while the store cannot be read
    void SaveCredentials();
    void RememberDeletionPending();
    void ForgetDeletionPending(std::optional<int64_t> remembered);

    // session.cpp
    OptionalText FreshAccessToken() const;
    Call<std::string> GetAccessTokenAsync(Cancellation cancel);
    Call<std::string> RecoverAsync(OptionalText failedToken, Cancellation cancel);
    Call<std::string> SharedRecovery();
    Call<std::string> RestoreSessionAsync();
    SkarvoltResult<std::string> Renewed(const Reply& reply);
    void ApplySession(const AuthResponse& auth);
    Task<Sent> SendAuthorizedAsync(std::string method, std::string path, OptionalText jsonBody, Cancellation cancel);

    // sign_in.cpp
    struct Attempt {
        std::string name = "session";
        bool isNewAccount = false;
        bool wasRememberedRefused = false;              // the account that is remembered as waiting, if there is one
        std::optional<SkarvoltError> platformDeletion;  // the platform's account waits to be deleted
    };
    struct Linking {
        SkarvoltResult<MeResponse> result;
        bool identityBanned = false;
    };
    Call<SignInResult> SharedSignIn(Platform platform);
    Call<SignInResult> SignInCoreAsync(Platform platform);
    Call<Attempt> NewSession(Platform platform);
    SignInResult Outcome(const Attempt& attempt);
    Task<SignInResult> LinkDuringSignInAsync(Platform platform, SignInResult result);
    Task<Linking> LinkCoreAsync(PlatformProof proof, Cancellation cancel);
    Task<std::optional<PlatformProof>> GetProofAsync(Platform platform);
    std::string ProofBody(const PlatformProof& proof, bool cancelDeletion) const;

    // account_operations.cpp
    Call<SignInResult> TakeDeletionBack(OptionalText guestCredential, Platform platform, Cancellation cancel);
    Task<> ReportOrvanAnalyticsUserIdAsync();

    SkarvoltOptions options;
    std::string baseUrl;  // ends in "/"
    std::shared_ptr<IHttpTransport> transport;
    std::shared_ptr<ISecretStore> store;
    std::shared_ptr<ISkarvoltLog> log;
    std::string storeKey;
    std::mt19937_64 jitter{std::random_device()()};  // not the game's generator: devices must not retry in step

    SkarvoltConnection connection = SkarvoltConnection::Connecting;
    std::optional<BootstrapResponse> lastBootstrap;
    StoredCredentials credentials;
    bool credentialsLoaded = false;
    OptionalText accessToken;
    double accessTokenExpiresAt = 0;  // s of real time
    bool accountLost = false;         // until the next sign-in tells it
    Call<std::string> recovery;       // the last one; all share it while it runs
    Call<SignInResult> signIn;
    struct {
        OptionalText given;
        std::string reported, sending;  // with the account: "42|id"
    } analyticsId;
};

template <class T>
SkarvoltResult<T> SkarvoltClient::Read(const Reply& reply, std::optional<T> (*read)(const Json&)) {
    if (!reply.IsSuccess()) return ToError(reply);
    if (auto answer = read(reply.Json)) return std::move(*answer);
    return ToError(Reply::Unreadable());
}

template <class T>
SkarvoltResult<T> SkarvoltClient::ReadAuthorized(const Sent& sent, std::optional<T> (*read)(const Json&)) {
    return sent.Error ? *sent.Error : Read(*sent.Value, read);
}

template <class... Arguments>
void SkarvoltClient::Raise(Event<Arguments...>& event, const char* name, std::type_identity_t<Arguments>... arguments) {
    try {
        event(arguments...);
    } catch (const std::exception& failure) {
        log->Warning(std::string("Skarvolt: a ") + name + " handler threw " + TypeName(typeid(failure)) + ".");
    }
}

template <class T>
Task<T> SkarvoltClient::WaitAsync(Task<T> shared, Cancellation cancel) {
    co_await DoneOrCancelled(shared, cancel);
    if (!shared.IsDone()) throw Cancelled();
    co_return shared.Result();
}
