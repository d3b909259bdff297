// The client's beginning, and its way from there to being online.
#include "account/client/skarvolt_client.h"
#include "engine/network/web_address.h"

namespace {

// Takes the place of a log that was not given, so that the client can write to its log without
// testing for null.
class SilentLog : public ISkarvoltLog {
    void Info(const std::string&) override {}
    void Warning(const std::string&) override {}
};

bool MustUpdate(const BootstrapResponse& bootstrap) { return bootstrap.VersionStatus == VersionStatus::UpdateRequired; }

}  // namespace

SkarvoltClient::SkarvoltClient(SkarvoltOptions chosen, std::shared_ptr<IHttpTransport> transport,
                               std::shared_ptr<ISecretStore> store, std::shared_ptr<ISkarvoltLog> log)
    : options(std::move(chosen)), transport(transport), store(store), log(log ? log : std::make_shared<SilentLog>()) {
    if (!transport) throw std::invalid_argument("transport");
    if (!store) throw std::invalid_argument("store");
    // Must come before the next line, which dereferences the parsed address without a test.
    options.Validate();
    const WebAddress address = *WebAddress::Parse(options.BaseUrl);
    // Request paths such as v1/me are appended directly, so the base has to end in a slash: a path
    // /api becomes /api/.
    baseUrl = address.Text() + (address.path.ends_with('/') ? "" : "/");
    storeKey = StoredCredentials::KeyFor(address);
}

// The new state is stored before the event is raised, so a listener that asks for the connection
// sees it. Setting the same state again raises nothing.
void SkarvoltClient::SetConnection(SkarvoltConnection next) {
    if (std::exchange(connection, next) != next) Raise(ConnectionChanged, "ConnectionChanged", next);
}

// Works with or without a session, since the token is sent just if it is fresh. A good answer is
// kept in lastBootstrap, where MapError finds the store's address and MaintenancePhase the state
// of the maintenance.
SkarvoltClient::Call<BootstrapResponse> SkarvoltClient::BootstrapAsync(Cancellation cancel) {
    const Reply reply = co_await SendAsync("GET", "v1/bootstrap", {}, FreshAccessToken(), options.BootstrapTimeout, cancel);
    const auto result = Read(reply, ContractJson::ReadBootstrap);
    if (!result.IsSuccess()) co_return result;

    const BootstrapResponse& answer = *result.Value;
    lastBootstrap = answer;
    // MaintenanceWait counts from this clock, so it is set before anyone acts on the answer.
    ServerTime.Observe(answer.ServerTimeUnixMs, reply.RoundTrip);
    // The request itself succeeded, hence the status 200, but listeners get the same kind of error
    // as for a refused request. One answer can raise both this and the maintenance below.
    if (MustUpdate(answer))
        Raise(Blocked, "Blocked",
              {.Kind = SkarvoltErrorKind::UpdateRequired, .HttpStatus = 200, .Code = "client.update_required",
               .StoreUrl = answer.StoreUrl});
    if (answer.Maintenance.Active)
        Raise(Blocked, "Blocked",
              {.Kind = SkarvoltErrorKind::Maintenance, .HttpStatus = 200, .Code = "maintenance.active",
               .MaintenanceMessageKey = answer.Maintenance.MessageKey,
               .MaintenanceEndsAtUnixMs = answer.Maintenance.EndsAtUnixMs});
    co_return result;
}

// Each phase returns the state in which the start ends, or nothing to let the next one run. The
// last one has no empty result, so the dereference at the end holds.
Task<> SkarvoltClient::StartAsync(Platform platform, Cancellation cancel) {
    std::optional<SkarvoltConnection> end = co_await BootstrapPhase(cancel);
    if (!end) end = co_await SignInPhase(platform, cancel);
    if (!end) end = co_await MaintenancePhase(cancel);
    SetConnection(*end);
}

// Repeats until the server has answered. Maintenance is shown but does not end the phase: signing
// in is still tried, and MaintenancePhase does the waiting afterwards.
Task<std::optional<SkarvoltConnection>> SkarvoltClient::BootstrapPhase(Cancellation cancel) {
    for (int attempt = 0;; ++attempt) {
        const auto result = co_await BootstrapAsync(cancel);
        if (result.IsSuccess() ? MustUpdate(*result.Value) : result.FailedWith(SkarvoltErrorKind::UpdateRequired))
            co_return SkarvoltConnection::UpdateRequired;
        if (result.IsSuccess()) {
            if (result.Value->Maintenance.Active) SetConnection(SkarvoltConnection::Maintenance);
            co_return std::nullopt;
        }
        SetConnection(SkarvoltConnection::Offline);
        co_await Delay(Backoff(attempt, result.Error->RetryAfter), cancel);
    }
}

// An outdated client, a ban and a pending deletion end the start, since waiting would not change
// them. Any other failure is tried again after a pause, without a limit on the attempts.
Task<std::optional<SkarvoltConnection>> SkarvoltClient::SignInPhase(Platform platform, Cancellation cancel) {
    for (int attempt = 0;; ++attempt) {
        const auto result = co_await SignInAsync(platform, cancel);
        if (result.IsSuccess()) co_return std::nullopt;
        if (result.FailedWith(SkarvoltErrorKind::UpdateRequired)) co_return SkarvoltConnection::UpdateRequired;
        if (result.FailedWith(SkarvoltErrorKind::Banned)) co_return SkarvoltConnection::Banned;
        if (result.FailedWith(SkarvoltErrorKind::DeletionPending)) co_return SkarvoltConnection::DeletionPending;

        const bool maintenance = result.FailedWith(SkarvoltErrorKind::Maintenance);
        SetConnection(maintenance ? SkarvoltConnection::Maintenance : SkarvoltConnection::Offline);
        const TimeSpan wait = maintenance ? MaintenanceWait(*result.Error) : Backoff(attempt, result.Error->RetryAfter);
        co_await Delay(wait, cancel);
    }
}

// Relies on lastBootstrap, which is set because BootstrapPhase lets the start go on just after a
// successful answer. The first new question is asked at once, as signing in may have taken a
// while.
Task<SkarvoltConnection> SkarvoltClient::MaintenancePhase(Cancellation cancel) {
    if (!lastBootstrap->Maintenance.Active) co_return SkarvoltConnection::Online;
    for (int attempt = 0;; ++attempt) {
        const auto result = co_await BootstrapAsync(cancel);
        if (!result.IsSuccess()) {
            // A failed question leaves the shown connection as it is and is repeated after the
            // backoff.
            co_await Delay(Backoff(attempt, result.Error->RetryAfter), cancel);
            continue;
        }
        if (MustUpdate(*result.Value)) co_return SkarvoltConnection::UpdateRequired;
        if (!result.Value->Maintenance.Active) co_return SkarvoltConnection::Online;
        SetConnection(SkarvoltConnection::Maintenance);
        co_await Delay(MaintenanceWait(result.Value->Maintenance.EndsAtUnixMs), cancel);
    }
}

// The delay doubles with each attempt up to the maximum, then takes a random share of 50 to 100
// percent, so that many clients do not return together. With a base of 1 s and a maximum of 30 s,
// attempt 3 waits 4 to 8 s and attempt 5 waits 15 to 30 s.
TimeSpan SkarvoltClient::Backoff(int attempt, std::optional<TimeSpan> retryAfter) {
    // The exponent stops at 20, so a long outage cannot make the number grow without bound.
    const double doubled = std::ldexp(options.RetryBaseDelay.TotalMilliseconds(), std::min(attempt, 20));
    const double share = std::uniform_real_distribution(0.5, 1.0)(jitter);
    const TimeSpan delay =
        TimeSpan::FromMilliseconds(std::round(std::min(options.RetryMaxDelay.TotalMilliseconds(), doubled) * share));
    // The server's wish is a lower limit: with a RetryAfter of 60 s, a computed 8 s becomes 60 s.
    return std::max(delay, retryAfter.value_or(delay));
}

TimeSpan SkarvoltClient::MaintenanceWait(const SkarvoltError& error) const {
    // An empty optional compares as less than zero time, so both a missing and a zero RetryAfter
    // fall through to the announced end.
    return error.RetryAfter > TimeSpan() ? *error.RetryAfter : MaintenanceWait(error.MaintenanceEndsAtUnixMs);
}

// Never waits longer than the poll interval, since the end may be moved. With an interval of 60 s,
// 300 s left give 60 s, 20 s left give 21 s, and an end already past gives 1 s.
TimeSpan SkarvoltClient::MaintenanceWait(std::optional<int64_t> endsAtUnixMs) const {
    const auto now = ServerTime.TryGetNowUnixMs();
    if (!endsAtUnixMs || !now) return options.MaintenancePollInterval;
    const TimeSpan left =
        TimeSpan::FromMilliseconds(std::max(0.0, static_cast<double>(*endsAtUnixMs) - static_cast<double>(*now)));
    // The extra second puts the next question just after the announced end rather than on it.
    return left < options.MaintenancePollInterval ? left + TimeSpan::FromSeconds(1) : options.MaintenancePollInterval;
}
