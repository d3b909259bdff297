// The game's one way to the player's online account. Without a client every question has no answer and every call ends at once.
#pragma once

#include "account/client/platform_proof.h"
#include "engine/events/event.h"

class SkarvoltClient;

namespace Quenbrel::Backend {

// A platform that can also ask the player on a screen of its own.
class IInteractivePlatformSignIn : public IPlatformSignIn {
public:
    virtual Task<std::optional<PlatformProof>> SignInWithUiAsync() = 0;
    virtual bool NeedsSystemSignIn() const { return false; }  // only the device's settings can do it
    virtual std::string SignedInPlayerName() const { return {}; }
};

struct UsernameChangeResult {  // exactly one of them
    bool Changed = false;
    OptionalText RejectionReason;  // "too_short", "profane", ...
    std::optional<int64_t> AvailableAtUnixMs;
    bool TryLater = false;
};

enum class AccountCallResult { Done, TryLater, CannotProve };
enum class PlatformLinkResult { Linked, Cancelled, NeedsSystemSignIn, Conflict, PendingDeletion, Banned, TryLater };

class SkarvoltAccount {
public:
    [[clang::no_destroy]] static inline Event<> Changed, PreviousAccountDeleted;
    [[clang::no_destroy]] static inline Event<int64_t> SignedIn;                                         // the account's id
    [[clang::no_destroy]] static inline Event<int64_t> DeletionPending, PreviousAccountPendingDeletion;  // when it will be

    static inline std::optional<bool> IsPlatformLinked;  // unknown until the backend has told
    // The previous account is the one to which the platform's identity belongs. A ban without an end is for ever.
    static inline std::optional<int64_t> DeletionAtUnixMs, PreviousAccountDeletionAtUnixMs, LinkBannedUntilUnixMs;

    static bool HasBackend();  // reached or not
    static std::optional<int64_t> AccountId();
    static bool IsOnline();
    static std::optional<int64_t> TryGetServerNow();
    // Of the last profile that was seen of this account, also in an earlier run; else empty.
    static std::string DisplayName();
    static std::string SupportCode();
    static std::optional<int64_t> UsernameChangeAvailableAtUnixMs();
    // Empty without a platform.
    static std::shared_ptr<IInteractivePlatformSignIn> InteractivePlatform();
    static std::string PlatformProvider();
    static std::string PlatformPlayerName();

    static Task<> RefreshAsync();
    static Task<UsernameChangeResult> UpdateUsernameAsync(std::string username);
    static Task<PlatformLinkResult> LinkPlatformAsync();
    static Task<AccountCallResult> RequestDeletionAsync();
    static Task<AccountCallResult> CancelDeletionAsync();
    static Task<> StartWithNewAccountAsync(std::function<void()> deleteLocalProgress);
    static Task<AccountCallResult> RestorePreviousAccountAsync();
    static void ClearProfile();

    // The player's id with the platform's analytics; an empty one when he has opted out.
    static void SetOrvanAnalyticsUserId(std::string id);
    static const OptionalText& OrvanAnalyticsUserId();
    static std::string Describe(std::string_view id);  // its shape, for the log, which must not hold it

    // From the start-up.
    static void ApplyOrvanAnalyticsUserId(SkarvoltClient& client);
    static void ReportSignedIn(int64_t accountId) { SignedIn(accountId); }
    static void ReportDeletionPending(int64_t atUnixMs);
    static void ReportPreviousAccountPendingDeletion(int64_t atUnixMs);
    static void ReportPreviousAccountDeleted();
    static void ResetStatics();
};

}  // namespace Quenbrel::Backend
