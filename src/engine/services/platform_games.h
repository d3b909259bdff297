// The platform's service for games: the player's account there, his achievements and his scores.
#pragma once

#include "engine/routines/task.h"
#include "engine/services/service.h"

class PlatformGames : public Service<PlatformGames> {
public:
    enum class SignInStatus { Success, InternalError, Canceled };

    virtual bool IsThere() const = 0;  // on this device
    virtual Task<SignInStatus> Authenticate() = 0;          // without asking the player
    virtual Task<SignInStatus> ManuallyAuthenticate() = 0;  // on the platform's own screen
    virtual bool IsAuthenticated() const = 0;
    virtual std::string UserName() const = 0;
    virtual Task<std::string> RequestServerSideAccess(bool forceRefreshToken) = 0;  // a code for one use; empty: none

    // They fail with a ServiceError.
    virtual Task<> UnlockAchievement(std::string id) = 0;
    virtual Task<> SetStepsAtLeast(std::string id, int steps) = 0;
    virtual Task<> ReportScore(int64_t score, std::string leaderboardId) = 0;
};
