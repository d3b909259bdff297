// Connects to the backend in the background, if the settings name one, and tells the account what comes of it.
#pragma once

#include "engine/standard.h"

class IPlatformSignIn;
class SkarvoltClient;

namespace Quenbrel::Backend {

class SkarvoltStartup {
public:
    static inline std::shared_ptr<IPlatformSignIn> (*PlatformSignInFactory)() = nullptr;  // set before the first scene

    static SkarvoltClient* Client();  // null without a backend
    static std::shared_ptr<IPlatformSignIn> CreatePlatformSignIn();
    static void CreateOnLaunch();
    static void Begin(std::unique_ptr<SkarvoltClient> client);  // nothing when there is one already
    static void Restart();                                      // the way to being online, unless it is under way
    static bool IsStoreLink(const std::string& address);
    static void ResetStatics();  // the client's work must have ended
};

}  // namespace Quenbrel::Backend
