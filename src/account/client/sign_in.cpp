// Signing in: by the stored session, else by the platform's proof, else as a new guest; then linking the platform.
#include "account/client/skarvolt_client.h"

namespace {

// A new guest without his credential could never come back.
std::optional<AuthResponse> ReadNewGuest(const Json& json) {
    return AsFilledString(json["guestCredential"]) ? ContractJson::ReadAuth(json) : std::nullopt;
}

// Keeps the platform for as long as it takes, which may be longer than we wait.
Task<std::optional<PlatformProof>> Ask(SkarvoltClient::Platform platform, Cancellation cancel) {
    co_return co_await platform->GetProofAsync(cancel);
}

// Kinds other than these two, such as Offline, count as a plain failure.
LinkOutcome OutcomeOfFailedLink(SkarvoltErrorKind kind) {
    if (kind == SkarvoltErrorKind::Conflict) return LinkOutcome::Conflict;
    return kind == SkarvoltErrorKind::DeletionPending ? LinkOutcome::PendingDeletion : LinkOutcome::Failed;
}

// With 7 remembered and 9 signed in this is true. With nothing remembered the account is compared
// with itself, which gives false.
bool RemembersAnother(const SignInResult& result) {
    return result.RememberedDeletionPending.value_or(result.AccountId) != result.AccountId;
}

// Only the server's plain word that the remembered account is gone counts, since it wipes the progress on the device: its own
// credential opens nothing any more, or the platform's player was free for this account.
bool IsRememberedGone(const SignInResult& result, bool wasRefused) {
    const bool playerHasAnother = result.Link == LinkOutcome::PendingDeletion || result.Link == LinkOutcome::Conflict;
    // A new account opened by the platform's proof shows that the player had none. A new guest
    // shows nothing of the kind, so it is excluded.
    const bool playerWasFree = result.Link == LinkOutcome::Linked || (result.IsNewAccount && result.SignedInWith != "new_guest");
    // With 7 remembered and 9 signed in, a successful link is enough. A refused credential is
    // enough too, unless the link ended in a conflict or a pending deletion, where the player's
    // other account may be the remembered one.
    return RemembersAnother(result) && (playerWasFree || (wasRefused && !playerHasAnother));
}

// A conflict: its deletion was taken back, perhaps from here, and only the answer to that was lost.
bool IsNothingToWaitFor(const SignInResult& result) {
    return !RemembersAnother(result) || result.PreviousAccountDeleted || result.Link == LinkOutcome::Conflict;
}

}  // namespace

// A call during a running sign-in joins it, and its own platform is then not used. Its cancel ends
// the wait, not the shared sign-in.
SkarvoltClient::Call<SignInResult> SkarvoltClient::SignInAsync(Platform platform, Cancellation cancel) {
    if (!signIn || signIn.IsDone()) signIn = SharedSignIn(platform);
    return WaitAsync(signIn, cancel);
}

SkarvoltClient::Call<SignInResult> SkarvoltClient::SharedSignIn(Platform platform) {
    try {
        const auto result = co_await SignInCoreAsync(platform);
        if (!result.IsSuccess()) co_return result;
        // The event comes before the mark is dropped: if the program ends in between, the next
        // sign-in finds the mark and can report the deletion again.
        Raise(SignedIn, "SignedIn", *result.Value);
        if (IsNothingToWaitFor(*result.Value)) ForgetDeletionPending(result.Value->RememberedDeletionPending);
        Observe(ReportOrvanAnalyticsUserIdAsync());
        co_return result;
    } catch (const std::exception& failure) {
        log->Warning("Skarvolt sign-in failed unexpectedly: " + TypeName(typeid(failure)));
        co_return SkarvoltError::Offline("unexpected " + TypeName(typeid(failure)));
    }
}

SkarvoltClient::Call<SignInResult> SkarvoltClient::SignInCoreAsync(Platform platform) {
    // The default value stands for a stored session that still works; NewSession replaces it if
    // there is none.
    SkarvoltResult<Attempt> attempt = Attempt();
    // Nothing but SignedOut opens a new session. Being offline ends the sign-in here, so that no
    // second guest is made while the stored account is merely out of reach.
    const auto token = co_await GetAccessTokenAsync({});
    if (token.FailedWith(SkarvoltErrorKind::SignedOut)) attempt = co_await NewSession(platform);
    else if (!token.IsSuccess()) co_return *token.Error;
    if (!attempt.IsSuccess()) co_return *attempt.Error;

    SignInResult result = Outcome(*attempt.Value);
    // If this fails, the sign-in still succeeds: without the list of identities it is just not
    // known whether to link, and the link counts as failed.
    const auto me = co_await GetMeAsync();
    result.Me = me.Value;
    // Nothing to link without a platform, or when its proof has just opened this session.
    if (!platform || result.SignedInWith == platform->Provider()) {
        result.Link = LinkOutcome::NotAttempted;
    } else if (attempt.Value->platformDeletion) {
        result.Link = LinkOutcome::PendingDeletion;
        result.LinkError = attempt.Value->platformDeletion;
    } else if (!me.IsSuccess()) {
        result.Link = LinkOutcome::Failed;
        result.LinkError = me.Error;
    } else if (me.Value->Contains(platform->Provider())) {
        result.Link = LinkOutcome::AlreadyLinked;
    } else {
        result = co_await LinkDuringSignInAsync(platform, result);
    }
    // Has to come after the branches above, since it judges by the outcome of the link.
    result.PreviousAccountDeleted = IsRememberedGone(result, attempt.Value->wasRememberedRefused);
    if (result.PreviousAccountDeleted) log->Info("Skarvolt: the account this device used before was deleted.");
    co_return result;
}

// Tries the platform's proof first and registers a guest if there is none, if it is refused, or if
// its account waits for deletion. Credentials are replaced after a readable, successful answer and
// not before.
SkarvoltClient::Call<SkarvoltClient::Attempt> SkarvoltClient::NewSession(Platform platform) {
    // RestoreSessionAsync clears the account id when the server refuses the guest credential. On a
    // first run the id is missing too, but then no deletion is remembered, and IsRememberedGone
    // stays false.
    Attempt attempt{.wasRememberedRefused = !credentials.AccountId};
    std::optional<SkarvoltResult<AuthResponse>> auth;
    if (const auto proof = co_await GetProofAsync(platform)) {
        const Reply reply = co_await Post("v1/auth/" + proof->PathEnding(), ProofBody(*proof, false));
        if (reply.Is(403, "account.deletion_pending")) {
            attempt.platformDeletion = MapError(reply);
            log->Info("Skarvolt: the platform's account waits to be deleted; continuing as a new guest.");
        } else if (reply.Is(401, "auth.invalid_credentials")) {
            log->Warning("Skarvolt: the platform proof was refused; continuing as a guest.");
        } else {
            attempt.name = proof->Provider;
            auth = Read(reply, ContractJson::ReadAuth);
        }
    }
    if (!auth) {
        const Reply reply = co_await Post("v1/auth/guest", ContractJson::Write(GuestRegisterRequest{options.DeviceModel}));
        attempt.name = "new_guest";
        auth = Read(reply, ReadNewGuest);
    }
    if (!auth->IsSuccess()) co_return *auth->Error;

    ApplySession(*auth->Value);
    attempt.isNewAccount = auth->Value->IsNewAccount;
    log->Info("Skarvolt: signed in (" + attempt.name + (attempt.isNewAccount ? ", new account" : "") + ").");
    co_return attempt;
}

// Called after the session is applied, so the account id is the new one while the remembered
// deletion may still name an older account.
SignInResult SkarvoltClient::Outcome(const Attempt& attempt) {
    return {.AccountId = AccountId().value_or(0),
            .IsNewAccount = attempt.isNewAccount,
            .PreviousAccountLost = std::exchange(accountLost, false),
            .PreviousAccountPendingDeletion = attempt.platformDeletion.has_value(),
            .RememberedDeletionPending = credentials.DeletionPendingAccountId,
            .SignedInWith = attempt.name};
}

// A link that fails does not fail the sign-in: the outcome and the error are noted in the result.
Task<SignInResult> SkarvoltClient::LinkDuringSignInAsync(Platform platform, SignInResult result) {
    result.Link = LinkOutcome::PlatformUnavailable;
    const auto proof = co_await GetProofAsync(platform);
    if (!proof) co_return result;

    const Linking linking = co_await LinkCoreAsync(*proof, {});
    result.LinkError = linking.result.Error;
    if (result.LinkError) {
        result.Link = linking.identityBanned ? LinkOutcome::Banned : OutcomeOfFailedLink(result.LinkError->Kind);
        co_return result;
    }
    result.Link = LinkOutcome::Linked;
    // The link's answer replaces the earlier one, which was read before the platform belonged to
    // the account.
    result.Me = linking.result.Value;
    log->Info("Skarvolt: " + platform->Provider() + " linked to this account.");
    co_return result;
}

// Drops the note about a banned identity; the caller still gets the error itself.
SkarvoltClient::Call<MeResponse> SkarvoltClient::LinkAsync(PlatformProof proof, Cancellation cancel) {
    const Linking linking = co_await LinkCoreAsync(proof, cancel);
    co_return linking.result;
}

// The ban is looked for before the general reading of the answer, because the same code on another
// request would concern the account.
Task<SkarvoltClient::Linking> SkarvoltClient::LinkCoreAsync(PlatformProof proof, Cancellation cancel) {
    const Sent sent = co_await SendAuthorizedAsync("POST", "v1/auth/link/" + proof.PathEnding(), ProofBody(proof, false), cancel);
    if (!sent.Value || !sent.Value->Is(403, "account.banned")) co_return Linking{ReadAuthorized(sent, ContractJson::ReadMe)};
    log->Info("Skarvolt: the " + proof.Provider + " identity is banned; not linked.");
    // MapError, unlike ToError, does not raise Blocked.
    co_return Linking{MapError(*sent.Value), true};  // the account itself is not, so nothing is blocked
}

// Returns nothing for a missing platform, a timeout, a failure or a proof of the wrong provider,
// so callers have a single case to handle and can go on without it.
Task<std::optional<PlatformProof>> SkarvoltClient::GetProofAsync(Platform platform) {
    if (!platform) co_return std::nullopt;
    const std::string provider = platform->Provider();
    CancellationSource giveUp;
    std::optional<PlatformProof> proof;
    try {
        const auto asked = Ask(platform, giveUp.Token());
        Observe(asked);
        // Ends our wait after PlatformTimeout, but not the question itself, which may still be
        // running.
        co_await DoneOrCancelled(asked, CancellationSource({}, options.PlatformTimeout).Token());
        if (asked.IsDone()) proof = asked.Result();
        else log->Warning("Skarvolt: " + provider + " gave no proof in time; continuing without it.");
    } catch (const std::exception& failure) {
        log->Warning("Skarvolt: " + provider + " failed (" + TypeName(typeid(failure)) + "); continuing without it.");
    }
    // Tells a platform that is still busy that its answer is no longer wanted.
    giveUp.Cancel();
    // PathEnding chooses the address by the provider, so a proof that names another one would go
    // to the wrong place. An empty result passes through here.
    if (!proof || proof->Provider == provider) co_return proof;
    log->Warning("Skarvolt: the platform returned a proof for another provider; ignored.");
    co_return std::nullopt;
}

// A server auth code decides for the Play Games form; without one the Game Center form is written,
// blank if there is no identity.
std::string SkarvoltClient::ProofBody(const PlatformProof& proof, bool cancelDeletion) const {
    if (proof.ServerAuthCode)
        return ContractJson::Write(GooglePlayGamesRequest{proof.ServerAuthCode, options.DeviceModel, cancelDeletion});
    GameCenterRequest request = proof.GameCenterIdentity.value_or(GameCenterRequest());
    // The device and the wish to cancel a deletion are set here, whatever the proof carried in
    // these fields.
    request.DeviceModel = options.DeviceModel;
    request.CancelDeletion = cancelDeletion;
    return ContractJson::Write(request);
}
