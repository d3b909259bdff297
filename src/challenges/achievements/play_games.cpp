/*
 * Connects Play Games to the account and to the achievements, on devices that have it. At start
 * Register fills two factories or leaves both empty; the objects they make hold no state and ask
 * PlatformGames each time. Both ways to sign in end in ProofAfter, which turns a successful
 * sign-in into a server code for the account.
 */
#include "challenges/achievements/play_games.h"

#include "account/skarvolt_startup.h"
#include "engine/app/loop.h"
#include "engine/services/platform_games.h"

namespace Quenbrel::Backend {
namespace {

const AtStart registration(StartMoment::BeforeFirstScene, PlayGamesSignInRegistration::Register, -1);

// The task comes by value because a coroutine keeps its parameters in its own frame, and this one
// is still needed after the caller has returned.
Task<std::optional<PlatformProof>> ProofAfter(Task<PlatformGames::SignInStatus> signIn) {
    if (co_await signIn != PlatformGames::SignInStatus::Success) co_return std::nullopt;
    // Told before the code is requested: the sign-in is announced even when no proof for the
    // account comes of it.
    GameServices::NotifySignedIn();
    try {
        const std::string code = co_await PlatformGames::Get().RequestServerSideAccess(false);
        if (!code.empty()) co_return PlatformProof::GooglePlayGames(code);
    } catch (const ServiceError&) {
    }
    co_return std::nullopt;
}

// What is lost here is sent again with the next sign-in.
Task<> OnReported(Task<> report) {
    try {
        co_await report;
    } catch (const ServiceError&) {
        LogWarning("[PlayGames] An achievement or score was not reported.");
    }
}

}  // namespace

Task<std::optional<PlatformProof>> PlayGamesSignIn::GetProofAsync(Cancellation) {
    return ProofAfter(PlatformGames::Get().Authenticate());
}

Task<std::optional<PlatformProof>> PlayGamesSignIn::SignInWithUiAsync() {
    return ProofAfter(PlatformGames::Get().ManuallyAuthenticate());
}

std::string PlayGamesSignIn::SignedInPlayerName() const {
    return PlatformGames::Get().IsAuthenticated() ? PlatformGames::Get().UserName() : "";
}

bool PlayGamesServices::IsSignedIn() const { return PlatformGames::Get().IsAuthenticated(); }

void PlayGamesServices::ReportAchievements(const List<AchievementProgress>& achievements) {
    if (!IsSignedIn()) return;
    PlatformGames& games = PlatformGames::Get();
    // Nothing waits for these reports. An entry with 3 of 10 steps goes out as SetStepsAtLeast(id,
    // 3); one whose TotalSteps is 1 or less is unlocked as soon as Steps reaches 1.
    for (const AchievementProgress& one : achievements)
        if (!one.Id.empty() && one.Steps >= 1)
            OnReported(one.TotalSteps <= 1 ? games.UnlockAchievement(one.Id) : games.SetStepsAtLeast(one.Id, one.Steps));
}

void PlayGamesServices::SubmitScore(const std::string& leaderboardId, int64_t score) {
    if (IsSignedIn() && !leaderboardId.empty()) OnReported(PlatformGames::Get().ReportScore(score, leaderboardId));
}

void PlayGamesSignInRegistration::Register() {
    // Cleared first, so that neither factory is left over from an earlier call when the service is
    // not there.
    SkarvoltStartup::PlatformSignInFactory = nullptr;
    GameServices::PlatformFactory = nullptr;
    if (!PlatformGames::Get().IsThere()) return;
    SkarvoltStartup::PlatformSignInFactory = []() -> std::shared_ptr<IPlatformSignIn> {
        return std::make_shared<PlayGamesSignIn>();
    };
    GameServices::PlatformFactory = []() -> std::unique_ptr<IGameServicesPlatform> {
        return std::make_unique<PlayGamesServices>();
    };
}

}  // namespace Quenbrel::Backend
