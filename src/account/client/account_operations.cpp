// What the game asks of a client that runs.
#include "account/client/skarvolt_client.h"
#include "engine/text/utf8.h"

namespace {

// Takes 1 to 64 characters of the allowed set. The test for empty is needed, since a search in an
// empty text finds no forbidden character either.
bool IsValidOrvanAnalyticsUserId(std::string_view id) {
    constexpr std::string_view kAllowed = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789._:-";
    return !id.empty() && id.size() <= 64 && id.find_first_not_of(kAllowed) == id.npos;
}

}  // namespace

SkarvoltClient::Call<MeResponse> SkarvoltClient::GetMeAsync(Cancellation cancel) {
    co_return ReadAuthorized(co_await SendAuthorizedAsync("GET", "v1/me", {}, cancel), ContractJson::ReadMe);
}

SkarvoltClient::Call<ProfileResponse> SkarvoltClient::GetProfileAsync(Cancellation cancel) {
    co_return ReadAuthorized(co_await SendAuthorizedAsync("GET", "v1/profile", {}, cancel), ContractJson::ReadProfile);
}

SkarvoltClient::Call<ProfileResponse> SkarvoltClient::UpdateUsernameAsync(std::string username, Cancellation cancel) {
    // The name goes out in Unicode normalization form C, so that an e followed by a combining
    // accent is sent as the single letter é and equal names have equal bytes.
    const std::string body = ContractJson::Write(UpdateUsernameRequest{FormC(username)});
    co_return ReadAuthorized(co_await SendAuthorizedAsync("PUT", "v1/profile/username", body, cancel), ContractJson::ReadProfile);
}

// Ends the session on this device even if the server does not confirm it. With no fresh token the
// server is not told at all, since none is renewed just to be given up. A cancel during the
// request throws before anything is forgotten.
Task<> SkarvoltClient::LogoutAsync(bool forgetGuestCredential, Cancellation cancel) {
    if (const auto token = FreshAccessToken()) {
        const Reply reply = co_await SendAsync("POST", "v1/auth/logout", {}, token, options.RequestTimeout, cancel);
        if (!reply.IsSuccess())
            log->Info("Skarvolt logout was not confirmed by the API (" + reply.Detail +
                      "); the session is forgotten here anyway.");
    }
    accessToken.reset();
    Credentials().RefreshToken.reset();
    // Clears the account id and the remembered deletion too. Without this the guest credential
    // stays, and the next sign-in can return to the same account with it.
    if (forgetGuestCredential) credentials = {};
    SaveCredentials();
}

SkarvoltClient::Call<AccountDeletionResponse> SkarvoltClient::RequestAccountDeletionAsync(Cancellation cancel) {
    const std::string body = ContractJson::Write(AccountDeletionRequest{true, analyticsId.given});
    const Sent sent = co_await SendAuthorizedAsync("POST", "v1/account/deletion", body, cancel);
    const auto result = ReadAuthorized(sent, ContractJson::ReadAccountDeletion);
    // A failed request leaves the token, the mark and the connection as they were.
    if (!result.IsSuccess()) co_return result;
    // Later calls can no longer use the cached token and must go through renewal. The mark is
    // stored before the connection changes, so that a listener finds it in place.
    accessToken.reset();
    RememberDeletionPending();
    log->Info("Skarvolt: the account's deletion is scheduled.");
    SetConnection(SkarvoltConnection::DeletionPending);
    co_return result;
}

// Uses this device's guest credential if there is one, else the platform's proof.
SkarvoltClient::Call<SignInResult> SkarvoltClient::CancelAccountDeletionAsync(Platform platform, Cancellation cancel) {
    return TakeDeletionBack(Credentials().GuestCredential, platform, cancel);
}

// Moves the device to the platform's account by taking that account's deletion back. Until this
// has succeeded, the present session stays stored.
SkarvoltClient::Call<SignInResult> SkarvoltClient::RestorePlatformAccountAsync(Platform platform, Cancellation cancel) {
    // Copied first, because a successful TakeDeletionBack overwrites the access token through
    // ApplySession and may overwrite the credential.
    const OptionalText leftToken = FreshAccessToken(), leftCredential = Credentials().GuestCredential;
    const auto result = co_await TakeDeletionBack(std::nullopt, platform, cancel);
    if (!result.IsSuccess()) co_return result;
    // ApplySession replaces the credential just when the answer brings one, so an equal value here
    // is still the old one.
    if (credentials.GuestCredential == leftCredential)
        credentials.GuestCredential.reset();  // it leads to the account that is left
    SaveCredentials();
    // Logs out the session that was left, with its own token. Nobody waits for it, so its failure
    // does not change the result.
    if (leftToken) Observe(SendAsync("POST", "v1/auth/logout", {}, leftToken, options.RequestTimeout));
    co_return result;
}

// Signs in with the request to cancel the deletion set. Without a guest credential, the path, the
// body and the name prepared for the guest are replaced by the platform's; without a proof either,
// it ends as signed out and sends nothing.
SkarvoltClient::Call<SignInResult> SkarvoltClient::TakeDeletionBack(OptionalText guestCredential, Platform platform,
                                                                    Cancellation cancel) {
    std::string name = "guest", path = "v1/auth/guest/login";
    std::string body = ContractJson::Write(GuestLoginRequest{guestCredential, options.DeviceModel, true});
    if (!guestCredential) {
        const auto proof = co_await GetProofAsync(platform);
        if (!proof) co_return SkarvoltError{SkarvoltErrorKind::SignedOut};
        name = proof->Provider;
        path = "v1/auth/" + proof->PathEnding();
        body = ProofBody(*proof, true);
    }
    const Reply reply = co_await Post(path, body, cancel);
    // Only a refusal tells that it still waits. Any other answer, or none, may hide that it does not.
    const bool isRefused = reply.Status >= 400 && reply.Status <= 499;
    // A 409 keeps the mark, while a 200 or a 503 drops it.
    if (!isRefused) ForgetDeletionPending(Credentials().DeletionPendingAccountId);
    if (!reply.IsSuccess()) co_return MapError(reply);  // it may be about another account than the one signed in
    const auto auth = Read(reply, ContractJson::ReadAuth);
    if (!auth.IsSuccess()) co_return *auth.Error;

    ApplySession(*auth.Value);
    log->Info("Skarvolt: the account's deletion was taken back; signed in (" + name + ").");
    co_return SignInResult{.AccountId = auth.Value->AccountId, .IsNewAccount = auth.Value->IsNewAccount, .SignedInWith = name};
}

void SkarvoltClient::SetOrvanAnalyticsUserId(OptionalText id) {
    // An invalid id returns here and leaves the earlier one in force. An empty optional passes and
    // clears it, after which nothing is reported.
    if (id && !IsValidOrvanAnalyticsUserId(*id))
        return log->Warning(
            "Skarvolt: the Orvan Analytics user id was ignored: it is not 1-64 characters of A-Z a-z 0-9 . _ : -.");
    analyticsId.given = std::move(id);
    Observe(ReportOrvanAnalyticsUserIdAsync());
}

// Sends the id once per account. It does not renew a token for this: without a fresh one it
// returns, and SharedSignIn calls it again after the next successful sign-in.
Task<> SkarvoltClient::ReportOrvanAnalyticsUserIdAsync() {
    const OptionalText token = FreshAccessToken();
    if (!analyticsId.given || !token || !AccountId()) co_return;
    // Account 42 with the id abc gives "42|abc", so that a change of either half counts as
    // something new to report.
    const std::string pair = std::to_string(*AccountId()) + "|" + *analyticsId.given;
    if (pair == analyticsId.reported || pair == analyticsId.sending) co_return;

    analyticsId.sending = pair;
    const std::string body = ContractJson::Write(OrvanAnalyticsIdRequest{analyticsId.given});
    const Reply reply = co_await SendAsync("PUT", "v1/account/orvan-analytics-id", body, token, options.RequestTimeout);
    // During the wait another call may have begun to send a newer pair, which must not be cleared
    // here.
    if (analyticsId.sending == pair) analyticsId.sending.clear();
    // After a failure the pair is not recorded, so the next call sends it again.
    if (reply.IsSuccess()) analyticsId.reported = pair;
    log->Info(reply.IsSuccess() ? "Skarvolt: the Orvan Analytics user id was reported."
                                : "Skarvolt: the Orvan Analytics user id was not reported (" + reply.Detail +
                                      "); tried again on the next sign-in.");
}
