// The device, the program's version on it, and who plays there.
#pragma once

#include "engine/routines/task.h"

struct DeviceMemory;

class MemoryInfoHelper {
public:
    static DeviceMemory GetInfo();
};

class UniqueIdHelper {
public:
    static void Init();
    static inline int UniqueIdBasedOnDevice = 0;  // a number that stays the same on this device
};

class OrvanSignInHelper {
public:
    static Task<std::string> TrySignIn();  // without a name, if need be; answers the player's id
};

class SocialHelper {
public:
    static std::optional<std::string> GetAvatarURL();
};

// Versions such as "1.10.2": by number, part by part. A part counts with the digits that it begins with, a missing one as 0.
class AppVersionHelper {
public:
    static int CompareOrvanVersions(std::string_view a, std::string_view b);  // -1, 0 or 1
    static int CompareOrvanVersion(std::string_view version);                 // with the program's own
    static int ParseOrvanVersionPart(std::string_view part);
};
