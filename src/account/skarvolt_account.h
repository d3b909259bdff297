#pragma once

#include "engine/events/event.h"

namespace Quenbrel::Backend {

// The player's online account.
class SkarvoltAccount {
public:
    static inline std::string SupportCode;  // by which the support finds it; empty while no profile is known
    static inline std::string DisplayName;  // what others call the player; empty while he has no name
    static inline std::optional<int64_t> AccountId;
    [[clang::no_destroy]] static inline Event<int64_t> SignedIn;  // with the account's id

    // The player's id with the platform's analytics; an empty one when he has opted out.
    static void SetOrvanAnalyticsUserId(std::string id) { orvanAnalyticsUserId = std::move(id); }
    static inline std::string orvanAnalyticsUserId;
};

}  // namespace Quenbrel::Backend
