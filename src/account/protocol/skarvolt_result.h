// How a call of the backend ends. What can be expected to go wrong is a value, never thrown.
#pragma once

#include "account/protocol/wire_json.h"
#include "engine/text/date_time.h"

enum class SkarvoltErrorKind {
    Offline,  // no usable answer
    UpdateRequired,
    Maintenance,
    RateLimited,
    Banned,
    SignedOut,            // the session is no longer accepted
    Conflict,             // the platform's identity belongs to another account
    ProviderUnavailable,  // the server cannot reach the platform
    Rejected,
    ServerError,
    DeletionPending,
};

struct SkarvoltError {
    SkarvoltErrorKind Kind = SkarvoltErrorKind::Offline;
    int HttpStatus = 0;  // 0: nothing was reached
    OptionalText Code;
    std::optional<TimeSpan> RetryAfter;
    OptionalText StoreUrl;
    OptionalText MaintenanceMessageKey;
    std::optional<int64_t> MaintenanceEndsAtUnixMs;
    std::optional<int64_t> BannedUntilUnixMs;
    std::optional<int64_t> OtherAccountId;
    std::optional<int64_t> DeletionAtUnixMs;
    OptionalText Reason;  // the server's, for a rejection
    std::optional<int64_t> UsernameChangeAvailableAtUnixMs;
    OptionalText Detail;  // why it is offline

    static SkarvoltError Offline(std::string reason) { return {.Detail = std::move(reason)}; }
    std::string ToString() const;  // "Banned (403, account.banned)"
};

// A value or an error; each converts to it.
template <class T>
struct SkarvoltResult {
    SkarvoltResult(T value) : Value(std::move(value)) {}
    SkarvoltResult(SkarvoltError error) : Error(std::move(error)) {}
    static SkarvoltResult Success(T value) { return value; }
    static SkarvoltResult Failure(SkarvoltError error) { return error; }

    bool IsSuccess() const { return !Error; }
    bool FailedWith(SkarvoltErrorKind kind) const { return Error && Error->Kind == kind; }

    std::optional<T> Value;
    std::optional<SkarvoltError> Error;
};
