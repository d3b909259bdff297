// The platform's service for games in its two roles: it vouches for the player, and it keeps his achievements and scores.
#pragma once

#include "account/skarvolt_account.h"
#include "challenges/achievements/game_services.h"

namespace Quenbrel::Backend {

class PlayGamesSignIn : public IInteractivePlatformSignIn {
public:
    std::string Provider() const override { return PlatformProof::kPlayGames; }
    Task<std::optional<PlatformProof>> GetProofAsync(Cancellation) override;  // the client bounds its own wait
    Task<std::optional<PlatformProof>> SignInWithUiAsync() override;
    std::string SignedInPlayerName() const override;
};

class PlayGamesServices : public IGameServicesPlatform {
public:
    GameServicesStore Store() const override { return GameServicesStore::Google; }
    bool IsSignedIn() const override;
    void ReportAchievements(const List<AchievementProgress>& achievements) override;
    void SubmitScore(const std::string& leaderboardId, int64_t score) override;
};

class PlayGamesSignInRegistration {
public:
    static void Register();  // both, on a device that has the service; else neither
};

}  // namespace Quenbrel::Backend
