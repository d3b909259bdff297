/*
 * Plays the platform's games service for the player named in the device file; without one the
 * service isn't there. Both ways of signing in run through SignIn and differ in the fact that
 * decides success. Achievements and scores are just passed to Answer and not kept.
 */
#include "engine/services/platform_games.h"

#include "engine/services/stand_in.h"
#include "engine/storage/encoding.h"

namespace {

class LocalPlatformGames : public PlatformGames, StandIn {
public:
    LocalPlatformGames() : StandIn("platformGames") {}

    bool IsThere() const override { return Facts().Has("player"); }
    Task<SignInStatus> Authenticate() override { return SignIn("Authenticate", Fact("automatic", true)); }
    Task<SignInStatus> ManuallyAuthenticate() override { return SignIn("ManuallyAuthenticate", Fact("agrees", true)); }
    bool IsAuthenticated() const override { return signedIn; }
    std::string UserName() const override { return Fact("player", std::string()); }
    Task<std::string> RequestServerSideAccess(bool) override {
        co_await Answer("RequestServerSideAccess");
        // A new random code at every call, or an empty text while nobody is signed in.
        co_return signedIn ? RandomId() : "";
    }

    // Hands on the task of Answer itself, so a ServiceError reaches whoever awaits it, unlike in
    // SignIn, which turns it into a status.
    Task<> UnlockAchievement(std::string id) override { return Answer("UnlockAchievement", Json::MakeObject({{"id", id}})); }
    Task<> SetStepsAtLeast(std::string id, int steps) override {
        return Answer("SetStepsAtLeast", Json::MakeObject({{"id", id}, {"steps", steps}}));
    }
    Task<> ReportScore(int64_t score, std::string id) override {
        return Answer("ReportScore", Json::MakeObject({{"id", id}, {"score", score}}));
    }

private:
    Task<SignInStatus> SignIn(std::string call, bool succeeds) {
        try {
            co_await Answer(call);
        } catch (const ServiceError&) {
            // An earlier sign-in outlasts this failure, as signedIn isn't touched.
            co_return SignInStatus::InternalError;
        }
        // Signing in can't be undone by a later refusal: if Authenticate has succeeded and
        // "agrees" is false, ManuallyAuthenticate still reports Success.
        signedIn |= succeeds;
        co_return signedIn ? SignInStatus::Success : SignInStatus::Canceled;
    }

    bool signedIn = false;
};
const PlatformGames::Default<LocalPlatformGames> localGames;

}  // namespace
