// One request, from its headers to its error.
#include "account/client/skarvolt_client.h"
#include "engine/time/clock.h"

Task<Reply> SkarvoltClient::SendAsync(std::string method, std::string path, OptionalText jsonBody, OptionalText token,
                                      TimeSpan timeout, Cancellation cancel) {
    SkarvoltHttpRequest request{std::move(method), baseUrl + path, {}, std::move(jsonBody), timeout};
    request.Headers = {
        {"X-Platform", options.PlatformHeader()}, {"X-Client-Version", options.ClientVersion}, {"Accept", "application/json"}};
    if (!options.Build.empty()) request.Headers.push_back({"X-Build", options.Build});
    if (token) request.Headers.push_back({"Authorization", "Bearer " + *token});

    const double begun = Time::Real();
    // At the timeout the first source asks the transport to stop. The second ends our own wait a
    // little later, in case the transport does not react.
    const CancellationSource limit(cancel, timeout), guard(cancel, timeout + kTransportGrace);
    Task<SkarvoltHttpResponse> send;
    try {
        send = transport->SendAsync(std::move(request), limit.Token());
        // The task can outlive this method when the guard ends the wait.
        Observe(send);
        co_await DoneOrCancelled(send, guard.Token());
        if (send.IsDone()) co_return Reply::From(send.Result(), TimeSpan::FromSeconds(Time::Real() - begun));
    } catch (const std::exception& failure) {
        // A failure before the limit fired is the network's, or the transport's own if it threw
        // before it gave back a task. A later one is the result of the stop and is handled below.
        if (!limit.Token().HasFired())
            co_return Reply::Unreached((send ? "network error: " : "transport failed: ") + TypeName(typeid(failure)));
    }
    // The caller's own cancel leaves as an exception, while a timeout becomes an ordinary reply
    // that can be retried.
    cancel.ThrowIfFired();
    co_return Reply::Unreached("timed out");
}

// Sends no token and so does not enter the renewal, which itself uses this method.
Task<Reply> SkarvoltClient::Post(std::string path, std::string jsonBody, Cancellation cancel) {
    return SendAsync("POST", std::move(path), std::move(jsonBody), std::nullopt, options.RequestTimeout, cancel);
}

// Translates without side effects; callers use it where an error must not raise Blocked.
SkarvoltError SkarvoltClient::MapError(const Reply& reply) const {
    return reply.ToError(lastBootstrap ? lastBootstrap->StoreUrl : std::nullopt);
}

SkarvoltError SkarvoltClient::ToError(const Reply& reply) {
    using enum SkarvoltErrorKind;
    const SkarvoltError error = MapError(reply);
    const bool ownDeletion = error.Kind == DeletionPending && error.HttpStatus == 403;  // 409 tells of another account
    // Stored before Blocked is raised, so that a listener already finds the mark.
    if (ownDeletion) RememberDeletionPending();
    if (ownDeletion || error.Kind == UpdateRequired || error.Kind == Maintenance || error.Kind == Banned)
        Raise(Blocked, "Blocked", error);
    if (error.Kind == Offline) log->Info("Skarvolt API not reached: " + error.Detail.value_or("unexpected answer") + ".");
    return error;
}
