// How a platform vouches for its player, once, so that the backend can tie the account to him.
#pragma once

#include "account/protocol/contracts.h"
#include "engine/routines/cancellation.h"

struct PlatformProof {
    static constexpr const char* kPlayGames = "google_play_games";

    std::string Provider;
    OptionalText ServerAuthCode;                          // a secret; either this
    std::optional<GameCenterRequest> GameCenterIdentity;  // or this

    static PlatformProof GooglePlayGames(std::string serverAuthCode) {
        if (serverAuthCode.empty()) throw std::invalid_argument("The server auth code is empty.");
        return {kPlayGames, std::move(serverAuthCode)};
    }
    std::string PathEnding() const { return Provider == kPlayGames ? "google" : "apple"; }
};

class IPlatformSignIn {
public:
    virtual ~IPlatformSignIn() = default;
    virtual std::string Provider() const = 0;
    virtual Task<std::optional<PlatformProof>> GetProofAsync(Cancellation cancel) = 0;
};
