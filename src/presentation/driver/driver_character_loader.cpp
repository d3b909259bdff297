#include "presentation/driver/driver_character_loader.h"

#include "cars/catalogue/driver_characters.h"
#include "cars/catalogue/profile_avatars.h"
#include "foundation/helpers/addressed_load.h"

namespace {

[[clang::no_destroy]] std::map<std::string, Ref<AssetLoad>> characterLoads;  // by address

bool IsThere(const std::string& address) { return !address.empty() && Assets::Exists(address); }

}  // namespace

Ref<DriverCharacter_SO> DriverCharacterLoader::PlayerSelected() {
    const Ref<UserProfileAvatar> avatar = AllUserProfileAvatars_SO::Instance()->Active();
    return avatar ? avatar->driverCharacter : nullptr;
}

bool DriverCharacterLoader::HasPrefab(const Ref<DriverCharacter_SO>& character) {
    return character && IsThere(character->playerPrefabRef);
}
bool DriverCharacterLoader::HasAIPrefab(const Ref<DriverCharacter_SO>& character) {
    return character && IsThere(character->aiPrefabRef);
}

Ref<AssetLoad> DriverCharacterLoader::Load(const Ref<DriverCharacter_SO>& character, bool ai) {
    const std::string& address = ai ? character->aiPrefabRef : character->playerPrefabRef;
    Ref<AssetLoad>& load = characterLoads[address];
    if (!load) load = AddressedLoadWrapper::LoadAssetAsync<SceneObject>(address);
    return load;
}

void DriverCharacterLoader::ReleaseAll() {
    for (const auto& [address, load] : std::exchange(characterLoads, {})) load->Release();
}
