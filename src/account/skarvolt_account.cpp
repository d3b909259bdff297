/*
 * Answers the game's questions about the online account and makes its calls through the client
 * that SkarvoltStartup holds. The last profile is kept in memory and in the preferences together
 * with its account's id, so that names can be shown before the backend answers. A new profile
 * replaces both copies, and Changed tells the listeners. Calls that replace the account, or keep
 * it from deletion, update this state and then have SkarvoltStartup sign in again. The start-up
 * reports back through the Report methods.
 */
#include "account/skarvolt_account.h"

#include "account/account_log.h"
#include "account/client/skarvolt_client.h"
#include "account/skarvolt_startup.h"
#include "engine/routines/raised_flag.h"
#include "engine/storage/preferences.h"
#include "engine/text/format.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"

namespace Quenbrel::Backend {
namespace {

constexpr const char* kProfileKey = "quenbrel.account.profile.v1";
constexpr int kLongestProfileText = 64;  // 16-bit units
constexpr int kLongestName = 16;         // as long as a player may make it; the screens have room for that

// What is known of the profile before the backend answers.
struct Cache {
    int64_t accountId = 0;
    std::string friendCode, supportCode, displayName;
    int64_t usernameChangeAvailableAtUnixMs = 0;

    // A text that TryParse refuses gives the id 0 and empty words; a single bad member loses only
    // itself.
    static Cache Parse(const std::string& text) {
        const Json json = JsonParser::TryParse(text).value_or(Json());
        const auto words = [&json](const char* name) { return AsString(json[name]).value_or(""); };
        return {AsInt64(json["accountId"]).value_or(0), words("friendCode"), words("supportCode"), words("displayName"),
                AsInt64(json["usernameChangeAvailableAtUnixMs"]).value_or(0)};
    }
    // The names must be those that Parse reads, or the value is back at its default in the next
    // run.
    std::string Text() const {
        return Json::MakeObject({{"accountId", accountId},
                                 {"friendCode", friendCode},
                                 {"supportCode", supportCode},
                                 {"displayName", displayName},
                                 {"usernameChangeAvailableAtUnixMs", usernameChangeAvailableAtUnixMs}})
            .Text();
    }
};

// Shared by the whole program and not destroyed at exit; ResetStatics empties it.
[[clang::no_destroy]] struct {
    std::optional<Cache> cache;
    // Up while RefreshAsync is at work, so that a second call returns at once instead of asking
    // again.
    bool refreshing = false;
    OptionalText analyticsId;
    bool analyticsIdDescribed = false;
} account;

Cache CurrentCache() {
    // The preferences are read when the profile is first needed; after that the copy in memory
    // serves.
    if (!account.cache && Preferences::Has(kProfileKey)) account.cache = Cache::Parse(Preferences::GetText(kProfileKey));
    // A profile of another account counts as none, but stays stored until Store or ClearProfile
    // replaces or removes it. Without an account the optional is empty and equals no number, not
    // even the 0 of an unreadable cache.
    return account.cache && account.cache->accountId == SkarvoltAccount::AccountId() ? *account.cache : Cache();
}

void Store(const ProfileResponse& profile) {
    // They go into every save and onto the screen, and an answer may hold a megabyte.
    const auto cut = [](std::string_view text, int length = kLongestProfileText) {
        return std::string(Utf16Prefix(text, length));
    };
    // The id is the client's, not one from the answer, because CurrentCache compares it with the
    // client's again.
    account.cache = {SkarvoltAccount::AccountId().value_or(0), cut(profile.FriendCode), cut(profile.SupportCode.value_or("")),
                     cut(profile.DisplayName, kLongestName), profile.UsernameChangeAvailableAtUnixMs.value_or(0)};
    Preferences::SetText(kProfileKey, account.cache->Text());
    Preferences::Flush();
}

// Logs the error and sorts it: SignedOut means that the player could not prove who he is, and
// anything else may be tried again. Some callers want only the line in the log and drop the
// result.
AccountCallResult Failed(const std::string& what, const SkarvoltError& error) {
    AccountLog::Warning(what + ": " + error.ToString() + ".");
    return error.Kind == SkarvoltErrorKind::SignedOut ? AccountCallResult::CannotProve : AccountCallResult::TryLater;
}

PlatformLinkResult LinkRefused(const SkarvoltError& error) {
    if (error.Kind == SkarvoltErrorKind::Banned) {
        AccountLog::Warning("Link (button): the identity is banned" + AccountLog::Until(error.BannedUntilUnixMs) + ".");
        // Assigned even when empty, so that a ban without an end does not keep the end of an
        // earlier one.
        SkarvoltAccount::LinkBannedUntilUnixMs = error.BannedUntilUnixMs;
        return PlatformLinkResult::Banned;
    }
    if (error.Kind == SkarvoltErrorKind::Conflict) {
        AccountLog::Warning("Link (button): " + AccountLog::Conflict(error));
        return PlatformLinkResult::Conflict;
    }
    // Without a time this falls through to TryLater, so whoever gets PendingDeletion also finds
    // PreviousAccountDeletionAtUnixMs set.
    if (error.Kind == SkarvoltErrorKind::DeletionPending && error.DeletionAtUnixMs) {
        AccountLog::Warning("Link (button): the identity's account waits to be deleted.");
        SkarvoltAccount::PreviousAccountDeletionAtUnixMs = error.DeletionAtUnixMs;
        return PlatformLinkResult::PendingDeletion;
    }
    AccountLog::Warning("Link (button): failed (" + error.ToString() + ").");
    return PlatformLinkResult::TryLater;
}

}  // namespace

bool SkarvoltAccount::HasBackend() { return SkarvoltStartup::Client() != nullptr; }

std::optional<int64_t> SkarvoltAccount::AccountId() {
    return SkarvoltStartup::Client() ? SkarvoltStartup::Client()->AccountId() : std::nullopt;
}

bool SkarvoltAccount::IsOnline() {
    return SkarvoltStartup::Client() && SkarvoltStartup::Client()->Connection() == SkarvoltConnection::Online;
}

std::optional<int64_t> SkarvoltAccount::TryGetServerNow() {
    return SkarvoltStartup::Client() ? SkarvoltStartup::Client()->ServerTime.TryGetNowUnixMs() : std::nullopt;
}

std::string SkarvoltAccount::DisplayName() { return CurrentCache().displayName; }
std::string SkarvoltAccount::SupportCode() { return CurrentCache().supportCode; }

std::optional<int64_t> SkarvoltAccount::UsernameChangeAvailableAtUnixMs() {
    // Parse and Store both write 0 for a time that is not known, so only 1 and above count as a
    // time.
    const int64_t from = CurrentCache().usernameChangeAvailableAtUnixMs;
    return from >= 1 ? std::optional(from) : std::nullopt;
}

// Null both without a platform and with one that has no sign-in screen, so callers need a single
// test. Each call goes to the factory again; keep the pointer while a sign-in is running.
std::shared_ptr<IInteractivePlatformSignIn> SkarvoltAccount::InteractivePlatform() {
    return std::dynamic_pointer_cast<IInteractivePlatformSignIn>(SkarvoltStartup::CreatePlatformSignIn());
}

std::string SkarvoltAccount::PlatformProvider() {
    const auto platform = InteractivePlatform();
    return platform ? platform->Provider() : "";
}

std::string SkarvoltAccount::PlatformPlayerName() {
    const auto platform = InteractivePlatform();
    return platform ? platform->SignedInPlayerName() : "";
}

Task<> SkarvoltAccount::RefreshAsync() {
    if (!IsOnline() || account.refreshing) co_return;
    {
        // The inner block ends the guard before Changed is raised, so a listener may call
        // RefreshAsync again without being turned away.
        const RaisedFlag busy(account.refreshing);
        const auto profile = co_await SkarvoltStartup::Client()->GetProfileAsync();
        // A failed request keeps the old profile, and Changed is raised all the same.
        if (profile.IsSuccess()) Store(*profile.Value);
        if (const auto platform = InteractivePlatform()) {
            const auto me = co_await SkarvoltStartup::Client()->GetMeAsync();
            if (me.IsSuccess()) IsPlatformLinked = me.Value->Contains(platform->Provider());
        }
    }
    Changed();
}

Task<UsernameChangeResult> SkarvoltAccount::UpdateUsernameAsync(std::string username) {
    if (!IsOnline()) co_return UsernameChangeResult{.TryLater = true};
    const auto result = co_await SkarvoltStartup::Client()->UpdateUsernameAsync(username);
    if (result.IsSuccess()) {
        Store(*result.Value);
        Changed();
        co_return UsernameChangeResult{.Changed = true};
    }
    const SkarvoltError& error = *result.Error;
    // Here the server has judged the name itself, so there is no doubt about what happened and no
    // need to refresh.
    if (error.Kind == SkarvoltErrorKind::Rejected && error.Code == "profile.username_invalid")
        co_return UsernameChangeResult{.RejectionReason = error.Reason.value_or("invalid_format")};
    // Not awaited: the caller gets its result without waiting for the profile.
    RefreshAsync();  // the name may have been taken, and only the answer to that was lost
    // ToError fills this only for a 409 that is Rejected, so it tells a change made too soon from
    // the other failures.
    if (error.UsernameChangeAvailableAtUnixMs)
        co_return UsernameChangeResult{.AvailableAtUnixMs = error.UsernameChangeAvailableAtUnixMs};
    Failed("Username not changed", error);
    co_return UsernameChangeResult{.TryLater = true};
}

Task<PlatformLinkResult> SkarvoltAccount::LinkPlatformAsync() {
    const auto platform = InteractivePlatform();
    // Needs a client but not a connection that is Online, unlike the change of the name.
    if (!SkarvoltStartup::Client() || !platform) co_return PlatformLinkResult::Cancelled;
    const std::string link = "Link (button): " + platform->Provider();
    const auto proof = co_await platform->SignInWithUiAsync();
    if (!proof) {
        // Asked only once the sign-in has brought no proof: it tells a player who declined from a
        // device whose settings stand in the way.
        const bool system = platform->NeedsSystemSignIn();
        AccountLog::Info(link +
                         (system ? " sign-in UI unavailable, system settings needed." : " sign-in cancelled or unavailable."));
        co_return system ? PlatformLinkResult::NeedsSystemSignIn : PlatformLinkResult::Cancelled;
    }
    const auto result = co_await SkarvoltStartup::Client()->LinkAsync(*proof);
    if (!result.IsSuccess()) co_return LinkRefused(*result.Error);
    // Taken from the list in the answer rather than set to true, as in RefreshAsync.
    IsPlatformLinked = result.Value->Contains(platform->Provider());
    AccountLog::Info(link + " linked to this account.");
    Changed();
    co_return PlatformLinkResult::Linked;
}

Task<AccountCallResult> SkarvoltAccount::RequestDeletionAsync() {
    if (!IsOnline()) co_return AccountCallResult::TryLater;
    const auto result = co_await SkarvoltStartup::Client()->RequestAccountDeletionAsync();
    if (!result.IsSuccess()) {
        // An earlier request was heard, and only its answer was lost. This refusal has been reported already.
        if (result.FailedWith(SkarvoltErrorKind::DeletionPending) && result.Error->DeletionAtUnixMs)
            co_return AccountCallResult::Done;
        // The result of Failed is dropped, so even SignedOut is TryLater here.
        Failed("Account deletion not requested", *result.Error);
        co_return AccountCallResult::TryLater;
    }
    // The same path as when the client finds the account blocked by a deletion, so the game hears
    // of both in one way.
    ReportDeletionPending(result.Value->DeletionAtUnixMs);
    co_return AccountCallResult::Done;
}

Task<AccountCallResult> SkarvoltAccount::CancelDeletionAsync() {
    // IsOnline would be the wrong test: a pending deletion is a state of the connection in its own
    // right, and in it the player must still be able to cancel.
    if (!SkarvoltStartup::Client()) co_return AccountCallResult::TryLater;
    const auto result = co_await SkarvoltStartup::Client()->CancelAccountDeletionAsync(SkarvoltStartup::CreatePlatformSignIn());
    if (!result.IsSuccess()) co_return Failed("Account deletion not cancelled", *result.Error);
    // Reset before Changed, so that listeners no longer see a deletion, and before the new
    // sign-in, which may report one again.
    DeletionAtUnixMs.reset();
    Changed();
    SkarvoltStartup::Restart();
    co_return AccountCallResult::Done;
}

Task<> SkarvoltAccount::StartWithNewAccountAsync(std::function<void()> deleteLocalProgress) {
    if (!SkarvoltStartup::Client()) co_return;
    // Comes before the first wait: if the run ends during the logout, the old progress is already
    // gone and cannot end up with the new account.
    deleteLocalProgress();
    co_await SkarvoltStartup::Client()->LogoutAsync(true);
    DeletionAtUnixMs.reset();
    // Must come before Restart, because RunAsync asks for the profile itself only if DisplayName
    // is empty.
    ClearProfile();
    SkarvoltStartup::Restart();
}

Task<AccountCallResult> SkarvoltAccount::RestorePreviousAccountAsync() {
    if (!SkarvoltStartup::Client()) co_return AccountCallResult::TryLater;
    const auto result = co_await SkarvoltStartup::Client()->RestorePlatformAccountAsync(SkarvoltStartup::CreatePlatformSignIn());
    // Forgotten even after a failure, since the sign-in that follows reports the account again if
    // it still waits to be deleted.
    PreviousAccountDeletionAtUnixMs.reset();
    // After a failure the present account stays, and so does its profile.
    if (result.IsSuccess()) ClearProfile();
    SkarvoltStartup::Restart();
    co_return result.IsSuccess() ? AccountCallResult::Done : Failed("Previous account not restored", *result.Error);
}

void SkarvoltAccount::ClearProfile() {
    account.cache.reset();
    IsPlatformLinked.reset();
    // Both copies must go: with the text left in the preferences, CurrentCache would read the old
    // profile again.
    Preferences::Delete(kProfileKey);
    Preferences::Flush();
    Changed();
}

void SkarvoltAccount::SetOrvanAnalyticsUserId(std::string id) {
    account.analyticsId = id.empty() ? OptionalText() : id;
    // The flag is exchanged only for an id that is not empty, so opting out first does not use up
    // the single line in the log.
    if (!id.empty() && !std::exchange(account.analyticsIdDescribed, true))
        AccountLog::Info("Orvan Analytics user id: " + Describe(id) + ".");
    // An empty id is passed on too, so that the client drops the earlier one. Without a client the
    // id waits in account until Begin applies it.
    if (SkarvoltStartup::Client()) SkarvoltStartup::Client()->SetOrvanAnalyticsUserId(account.analyticsId);
}

const OptionalText& SkarvoltAccount::OrvanAnalyticsUserId() { return account.analyticsId; }

void SkarvoltAccount::ApplyOrvanAnalyticsUserId(SkarvoltClient& client) {
    if (account.analyticsId) client.SetOrvanAnalyticsUserId(account.analyticsId);
}

// Counts UTF-16 units and names the kinds of character, each once: "Ab3-" gives "length 4,
// characters A-Z a-z 0-9 '-'".
std::string SkarvoltAccount::Describe(std::string_view id) {
    const std::u16string units = ToUtf16(id);
    std::set<char16_t> others(units.begin(), units.end());
    std::vector<std::string> kinds;
    // Each text is both the label and the range, with its ends at positions 0 and 2. erase_if
    // returns how many units it removed, so a range with none is not listed.
    for (const char* range : {"A-Z", "a-z", "0-9"})
        if (std::erase_if(others, [range](char16_t unit) { return unit >= range[0] && unit <= range[2]; }))
            kinds.push_back(range);
    // What is left is shown singly: printable ASCII in quotes, the rest by number, such as U+00E9.
    // An int is needed for the hexadecimal format.
    for (const int unit : others)
        kinds.push_back(unit < 32 || unit > 126 ? Format("U+{0:X4}", unit) : Format("'{0}'", static_cast<char>(unit)));
    return Format("length {0}, characters {1}", units.size(), Join(kinds, " "));
}

void SkarvoltAccount::ReportDeletionPending(int64_t atUnixMs) {
    // Set before the events, so that listeners to either find the time in place.
    DeletionAtUnixMs = atUnixMs;
    Changed();
    DeletionPending(atUnixMs);
}

void SkarvoltAccount::ReportPreviousAccountPendingDeletion(int64_t atUnixMs) {
    PreviousAccountDeletionAtUnixMs = atUnixMs;
    PreviousAccountPendingDeletion(atUnixMs);
}

void SkarvoltAccount::ReportPreviousAccountDeleted() {
    // ClearProfile raises Changed, so the time must be gone before it.
    DeletionAtUnixMs.reset();
    ClearProfile();
    PreviousAccountDeleted();
}

void SkarvoltAccount::ResetStatics() {
    // Listeners stay on their events, and the stored profile stays in the preferences.
    account = {};
    IsPlatformLinked.reset();
    DeletionAtUnixMs = PreviousAccountDeletionAtUnixMs = LinkBannedUntilUnixMs = std::nullopt;
}

}  // namespace Quenbrel::Backend
