/*
 * Owns the one client of the backend and drives its sign-in. At launch an address from the
 * settings makes the client; Begin attaches the handlers and then starts it, and Restart can run
 * the same start again later. What the client reports is logged here and handed to
 * SkarvoltAccount, which keeps what the game can see.
 */
#include "account/skarvolt_startup.h"

#include "account/account_log.h"
#include "account/client/skarvolt_orvan.h"
#include "account/skarvolt_account.h"
#include "engine/app/loop.h"
#include "engine/members/describe.h"
#include "engine/routines/raised_flag.h"
#include "engine/text/format.h"
#include "engine/text/utf8.h"
#include "foundation/helpers/settings.h"

DESCRIBE_ENUM(SkarvoltConnection, Connecting, Offline, Online, Maintenance, UpdateRequired, Banned, DeletionPending);
DESCRIBE_ENUM(LinkOutcome, NotAttempted, AlreadyLinked, Linked, PlatformUnavailable, Conflict, Failed, PendingDeletion, Banned);

namespace Quenbrel::Backend {
namespace {

[[clang::no_destroy]] std::unique_ptr<SkarvoltClient> runningClient;
// Up during RunAsync. A Restart in that time is dropped, not put off until later.
bool connecting = false;

const AtStart createOnLaunch(StartMoment::AfterFirstScene, SkarvoltStartup::CreateOnLaunch);

Task<> RunAsync(SkarvoltClient& client) {
    const RaisedFlag running(connecting);
    co_await client.StartAsync(SkarvoltStartup::CreatePlatformSignIn());
    // The other states need nothing here: OnConnectionChanged and OnBlocked deal with them.
    if (client.Connection() != SkarvoltConnection::Online) co_return;
    AccountLog::Info(Format("Online as account {0}.", client.AccountId().value_or(0)));
    // It may have been online all along, with another account: then no change of the connection asks for the profile.
    if (SkarvoltAccount::DisplayName().empty()) SkarvoltAccount::RefreshAsync();
}

void OnConnectionChanged(SkarvoltConnection state) {
    AccountLog::Info(Format("Connection: {0}", state));
    // RunAsync may ask for the profile as well; RefreshAsync lets only one request run at a time.
    if (state == SkarvoltConnection::Online) SkarvoltAccount::RefreshAsync();
}

// The game can be played without the backend, so only a deletion gets a screen.
void OnBlocked(const SkarvoltError& error) {
    if (error.Kind == SkarvoltErrorKind::UpdateRequired) {
        AccountLog::Warning("Update required.");
        // An absent address becomes an empty text, which IsStoreLink refuses, so StoreUrl is read
        // only when it holds something.
        if (SkarvoltStartup::IsStoreLink(error.StoreUrl.value_or(""))) AccountLog::Info("Store link: " + *error.StoreUrl);
    } else if (error.Kind == SkarvoltErrorKind::Maintenance) {
        AccountLog::Warning("Maintenance: " + error.MaintenanceMessageKey.value_or("(no message)") +
                            AccountLog::Until(error.MaintenanceEndsAtUnixMs, ""));
    } else if (error.Kind == SkarvoltErrorKind::Banned) {
        AccountLog::Warning("Account banned" + AccountLog::Until(error.BannedUntilUnixMs) + ".");
    } else if (error.Kind == SkarvoltErrorKind::DeletionPending && error.DeletionAtUnixMs) {
        // Without a time nothing is reported, since the event and the state behind it both need
        // one.
        SkarvoltAccount::ReportDeletionPending(*error.DeletionAtUnixMs);
    }
}

void LogLink(const SignInResult& result) {
    // Without a LinkError the default stands in, and a failure is then logged as "Offline (0)".
    const SkarvoltError error = result.LinkError.value_or(SkarvoltError());
    const auto warn = [](const std::string& text) { AccountLog::Warning("Link (sign-in): " + text); };
    switch (result.Link) {
        case LinkOutcome::PlatformUnavailable: return AccountLog::Info("Link (sign-in): platform unavailable, not linked.");
        case LinkOutcome::Conflict: return warn(AccountLog::Conflict(error));
        case LinkOutcome::Failed: return warn("failed (" + error.ToString() + "); retried on the next sign-in.");
        case LinkOutcome::PendingDeletion: return warn("the platform's account waits to be deleted, not linked.");
        case LinkOutcome::Banned:
            return warn("the platform identity is banned" + AccountLog::Until(error.BannedUntilUnixMs) + ", not linked.");
        // NotAttempted, AlreadyLinked and Linked end here.
        default: return AccountLog::Info(Format("Signed in ({0}), link: {1}.", result.SignedInWith, result.Link));
    }
}

void OnSignedIn(const SignInResult& result) {
    LogLink(result);
    if (result.PreviousAccountPendingDeletion && result.LinkError && result.LinkError->DeletionAtUnixMs)
        SkarvoltAccount::ReportPreviousAccountPendingDeletion(*result.LinkError->DeletionAtUnixMs);
    // Comes before ReportSignedIn, so that the old profile is cleared by the time listeners hear
    // of the new account.
    if (result.PreviousAccountDeleted) {
        AccountLog::Info("The account this device waited on was deleted; the local progress is deleted.");
        SkarvoltAccount::ReportPreviousAccountDeleted();
    }
    SkarvoltAccount::ReportSignedIn(result.AccountId);
}

}  // namespace

SkarvoltClient* SkarvoltStartup::Client() { return runningClient.get(); }

std::shared_ptr<IPlatformSignIn> SkarvoltStartup::CreatePlatformSignIn() {
    return PlatformSignInFactory ? PlatformSignInFactory() : nullptr;
}

void SkarvoltStartup::CreateOnLaunch() {
    const std::string apiBaseUrl = Setting("backend").Get("address", "");
    // No address means no client, and the methods of SkarvoltAccount then end at their own tests
    // for one.
    if (apiBaseUrl.empty()) return;
    try {
        Begin(SkarvoltOrvan::CreateClient(apiBaseUrl));
    } catch (const std::invalid_argument& error) {
        // Only an invalid argument is caught, and the game goes on without a backend; other
        // exceptions pass through.
        LogError(std::string("[Skarvolt] No backend: ") + error.what());
    }
}

void SkarvoltStartup::Begin(std::unique_ptr<SkarvoltClient> client) {
    // The first client stays; a second one is destroyed when this returns.
    if (runningClient) return;
    runningClient = std::move(client);
    // The handlers must be attached before Restart, or what the start reports straight away would
    // be lost.
    runningClient->Blocked += OnBlocked;
    runningClient->ConnectionChanged += OnConnectionChanged;
    runningClient->SignedIn += OnSignedIn;
    // The id may have been set before there was a client; it has to be in place before the sign-in
    // begins.
    SkarvoltAccount::ApplyOrvanAnalyticsUserId(*runningClient);
    Restart();
}

void SkarvoltStartup::Restart() {
    // Not awaited: the sign-in goes on by itself and reports through the events.
    if (runningClient && !connecting) RunAsync(*runningClient);
}

bool SkarvoltStartup::IsStoreLink(const std::string& address) {
    const std::string scheme = ToLower(address.substr(0, address.find("://")));
    return address.size() > scheme.size() + 3 && (scheme == "https" || scheme == "market" || scheme == "itms-apps");
}

void SkarvoltStartup::ResetStatics() { runningClient.reset(); }

}  // namespace Quenbrel::Backend
