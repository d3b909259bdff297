// What happened in a sign-in.
#pragma once

#include "account/protocol/contracts.h"
#include "account/protocol/skarvolt_result.h"

enum class LinkOutcome {
    NotAttempted,  // no platform was offered, or it signed in itself
    AlreadyLinked,
    Linked,
    PlatformUnavailable,
    Conflict,
    Failed,
    PendingDeletion,
    Banned,
};

struct SignInResult {
    int64_t AccountId = 0;
    bool IsNewAccount = false;
    bool PreviousAccountLost = false;             // the backend no longer knows the stored guest
    bool PreviousAccountPendingDeletion = false;  // the platform's account waits to be deleted, so this is a new guest
    bool PreviousAccountDeleted = false;          // the one that was remembered as waiting is gone
    std::optional<int64_t> RememberedDeletionPending;
    std::string SignedInWith;  // "session", "new_guest", "guest", or a provider
    std::optional<MeResponse> Me;
    LinkOutcome Link = LinkOutcome::NotAttempted;
    std::optional<SkarvoltError> LinkError;
};
