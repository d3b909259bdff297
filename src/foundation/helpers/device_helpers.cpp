/*
 * Answers questions about the device, the player and the program's version with the help of the
 * engine's device and player services.
 */
#include "foundation/helpers/device_helpers.h"

#include "engine/services/device.h"
#include "engine/services/platform_player.h"
#include "engine/text/parse.h"
#include "engine/text/words.h"

DeviceMemory MemoryInfoHelper::GetInfo() { return Device::Get().Memory(); }

void UniqueIdHelper::Init() {
    uint32_t hash = 5381;
    // The unsigned hash wraps around on overflow, and the cast gives the same number whether char
    // is signed or not.
    for (char letter : Device::Get().UniqueId()) hash = hash * 33 ^ static_cast<uint8_t>(letter);
    UniqueIdBasedOnDevice = static_cast<int>(hash);
}

Task<std::string> OrvanSignInHelper::TrySignIn() {
    PlatformPlayer& player = PlatformPlayer::Get();
    if (!player.IsSignedIn()) co_await player.SignInAnonymously();
    co_return player.PlayerId();
}

std::optional<std::string> SocialHelper::GetAvatarURL() { return PlatformPlayer::Get().AvatarAddress(); }

int AppVersionHelper::CompareOrvanVersions(std::string_view a, std::string_view b) {
    const List<std::string> own = Split(a, "."), other = Split(b, ".");
    // A missing part counts as 0, so "1.2" equals "1.2.0". With "1.10" and "1.9" the second parts
    // give 10 - 9, so the first is newer, although it sorts lower as text.
    auto part = [](const List<std::string>& parts, size_t i) { return i < parts.size() ? ParseOrvanVersionPart(parts[i]) : 0; };
    for (size_t i = 0; i < std::max(own.size(), other.size()); ++i)
        if (int difference = part(own, i) - part(other, i)) return difference < 0 ? -1 : 1;
    return 0;
}

int AppVersionHelper::CompareOrvanVersion(std::string_view version) {
    return CompareOrvanVersions(version, Device::Get().ApplicationVersion());
}

int AppVersionHelper::ParseOrvanVersionPart(std::string_view part) {
    // Cuts at the first character that is no digit: "10b" gives 10, while "beta" leaves nothing to
    // parse and gives 0.
    return ParseInteger<int>(part.substr(0, part.find_first_not_of("0123456789"))).value_or(0);
}
