// Who plays, as the platform knows them.
#pragma once

#include "engine/services/service.h"

class PlatformPlayer : public Service<PlatformPlayer> {
public:
    virtual bool IsSignedIn() const = 0;
    virtual Task<> SignInAnonymously() = 0;
    virtual std::string PlayerId() const = 0;                      // empty until then
    virtual std::optional<std::string> AvatarAddress() const = 0;  // of the player's picture
};
