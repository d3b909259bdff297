/*
 * Puts an error's kind, status and code into one line for the log.
 */
#include "account/protocol/skarvolt_result.h"

std::string SkarvoltError::ToString() const {
    // Indexed by Kind: keep the order of SkarvoltErrorKind.
    static constexpr const char* kKinds[] = {"Offline",  "UpdateRequired", "Maintenance",    "RateLimited",
                                             "Banned",   "SignedOut",      "Conflict",       "ProviderUnavailable",
                                             "Rejected", "ServerError",    "DeletionPending"};
    return kKinds[static_cast<int>(Kind)] + (" (" + std::to_string(HttpStatus)) + (Code ? ", " + *Code : "") + ")";
}
