// The access token: when it is fresh, how it is renewed, and the requests that need it.
#include "account/client/skarvolt_client.h"
#include "engine/time/clock.h"

namespace {

// A 401 with another code says nothing about the token, so it is handed to the caller without a
// renewal.
bool IsSessionRefused(const Reply& reply) { return reply.Is(401, "auth.token_expired") || reply.Is(401, "auth.unauthorized"); }

}  // namespace

// With a margin of 60 s, a token that expires at 3600 s is given out until 3540 s, so that it does
// not run out on the way.
OptionalText SkarvoltClient::FreshAccessToken() const {
    return Time::Real() < accessTokenExpiresAt - options.AccessTokenRefreshMargin.TotalSeconds() ? accessToken : std::nullopt;
}

SkarvoltClient::Call<std::string> SkarvoltClient::GetAccessTokenAsync(Cancellation cancel) {
    if (auto token = FreshAccessToken()) co_return *token;
    co_return co_await RecoverAsync(accessToken, cancel);
}

// The caller names the token that failed. A fresh one that differs comes from someone else's
// renewal and is used at once; the same one is renewed even if its time is not up.
SkarvoltClient::Call<std::string> SkarvoltClient::RecoverAsync(OptionalText failedToken, Cancellation cancel) {
    if (auto token = FreshAccessToken(); token && token != failedToken) co_return *token;  // renewed meanwhile
    // Callers share one renewal, so that the same refresh token is not sent twice at once. It
    // takes no cancel: a caller who gives up ends his own wait and not that of the others.
    if (!recovery || recovery.IsDone()) recovery = SharedRecovery();
    co_return co_await WaitAsync(recovery, cancel);
}

// An exception becomes an ordinary Offline error here, because several callers may be waiting for
// this one result.
SkarvoltClient::Call<std::string> SkarvoltClient::SharedRecovery() {
    try {
        co_return co_await RestoreSessionAsync();
    } catch (const std::exception& failure) {
        log->Warning("Skarvolt session renewal failed unexpectedly: " + TypeName(typeid(failure)));
        co_return SkarvoltError::Offline("unexpected " + TypeName(typeid(failure)));
    }
}

// Tries the refresh token, then the guest credential. SignedOut is returned when neither is left
// to try, and it is what lets SignInCoreAsync open a new session.
SkarvoltClient::Call<std::string> SkarvoltClient::RestoreSessionAsync() {
    // Not "signed out": that would register a new guest over credentials that may be good.
    if (!LoadCredentials()) co_return SkarvoltError::Offline("stored credentials unavailable");
    // A copy, since the credentials can change during the waits. Below, a value is cleared just if
    // it is still the one that was refused.
    const StoredCredentials tried = credentials;

    if (tried.RefreshToken) {
        const Reply reply = co_await Post("v1/auth/refresh", ContractJson::Write(RefreshRequest{tried.RefreshToken}));
        // One answer alone condemns the refresh token. A timeout or a server error goes back as it
        // is and leaves the token stored.
        if (!reply.Is(401, "auth.refresh_invalid")) co_return Renewed(reply);
        log->Info("Skarvolt: the session is no longer valid; signing in again.");
        if (credentials.RefreshToken == tried.RefreshToken) credentials.RefreshToken.reset();
        SaveCredentials();
    }
    if (!tried.GuestCredential) co_return SkarvoltError{SkarvoltErrorKind::SignedOut};

    const GuestLoginRequest login{tried.GuestCredential, options.DeviceModel};
    const Reply reply = co_await Post("v1/auth/guest/login", ContractJson::Write(login));
    if (!reply.Is(401, "auth.invalid_credentials")) co_return Renewed(reply);
    log->Warning("Skarvolt: the stored guest account no longer exists.");
    if (credentials.GuestCredential == tried.GuestCredential) {
        const auto waiting = credentials.DeletionPendingAccountId;
        // This clears the account id as well, which NewSession reads as the sign that the old
        // account was refused. A mark that names a different account is dropped with the rest.
        credentials = {};
        if (waiting == tried.AccountId) credentials.DeletionPendingAccountId = waiting;  // alone it tells that this one is gone
    }
    // Kept until Outcome reports it with the next successful sign-in.
    accountLost = true;
    SaveCredentials();
    co_return SkarvoltError{SkarvoltErrorKind::SignedOut, reply.Status, reply.Code()};
}

SkarvoltResult<std::string> SkarvoltClient::Renewed(const Reply& reply) {
    const auto auth = Read(reply, ContractJson::ReadAuth);
    if (!auth.IsSuccess()) return *auth.Error;
    ApplySession(*auth.Value);
    return auth.Value->AccessToken;
}

void SkarvoltClient::ApplySession(const AuthResponse& auth) {
    StoredCredentials& stored = Credentials();
    stored.AccountId = auth.AccountId;
    stored.RefreshToken = auth.RefreshToken;
    // An answer without a guest credential must not wipe the stored one, which may be the way back
    // into the account.
    if (!auth.GuestCredential.value_or("").empty()) stored.GuestCredential = auth.GuestCredential;
    accessToken = auth.AccessToken;
    accessTokenExpiresAt = Time::Real() + auth.AccessTokenExpiresInSeconds;
    SaveCredentials();
}

// Repeats a refused request once, with a renewed token. A second refusal goes to the caller, so
// this cannot loop. Each SendAsync gets its own copy of the body, which the repeat needs.
Task<SkarvoltClient::Sent> SkarvoltClient::SendAuthorizedAsync(std::string method, std::string path, OptionalText jsonBody,
                                                               Cancellation cancel) {
    auto token = co_await GetAccessTokenAsync(cancel);
    if (!token.IsSuccess()) co_return *token.Error;
    Reply reply = co_await SendAsync(method, path, jsonBody, token.Value, options.RequestTimeout, cancel);
    if (!IsSessionRefused(reply)) co_return reply;

    token = co_await RecoverAsync(token.Value, cancel);
    if (!token.IsSuccess()) co_return *token.Error;
    co_return co_await SendAsync(method, path, jsonBody, token.Value, options.RequestTimeout, cancel);
}
