#include "engine/services/platform_player.h"

#include "engine/services/device.h"
#include "engine/services/stand_in.h"
#include "engine/storage/encoding.h"

namespace {

// "platformPlayer": { "id": "ida", "avatar": "https://..." }
class LocalPlatformPlayer : public PlatformPlayer, StandIn {
public:
    LocalPlatformPlayer() : StandIn("platformPlayer") {}
    bool IsSignedIn() const override { return !id.empty(); }
    Task<> SignInAnonymously() override {
        co_await Answer("SignInAnonymously");
        id = Fact("id", ToHex(Sha256(Device::Get().UniqueId() + " player")).substr(0, 28));
    }
    std::string PlayerId() const override { return id; }
    std::optional<std::string> AvatarAddress() const override { return Fact("avatar", std::optional<std::string>()); }

private:
    std::string id;
};
const PlatformPlayer::Default<LocalPlatformPlayer> localPlayer;

}  // namespace
