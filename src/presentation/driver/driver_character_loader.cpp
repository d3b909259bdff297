/*
 * Finds the player's chosen character, tells whether a character's prefabs exist and loads them,
 * keeping the handles in one list. Load reuses a handle from that list where it can, and
 * ReleaseAll gives them all back.
 */
#include "presentation/driver/driver_character_loader.h"

#include "cars/catalogue/driver_characters.h"
#include "cars/catalogue/profile_avatars.h"
#include "foundation/helpers/addressed_load.h"

namespace {

struct CharacterSlot {
    Ref<DriverCharacter_SO> Character;
    bool AI = false;
    Ref<AssetLoad> Handle;
};
// Not destroyed at program exit, so no handle is let go while other static objects are being torn
// down.
[[clang::no_destroy]] std::vector<CharacterSlot> characterSlots;

bool IsThere(const std::string& address) { return !address.empty() && Assets::Exists(address); }

}  // namespace

Ref<DriverCharacter_SO> DriverCharacterLoader::PlayerSelected() {
    const Ref<AllUserProfileAvatars_SO> avatars = AllUserProfileAvatars_SO::Instance();
    const Ref<UserProfileAvatar> avatar = avatars ? avatars->Active() : nullptr;
    return avatar ? avatar->driverCharacter : nullptr;
}

bool DriverCharacterLoader::HasPrefab(const Ref<DriverCharacter_SO>& character) {
    return character && IsThere(character->playerPrefabRef);
}
bool DriverCharacterLoader::HasAIPrefab(const Ref<DriverCharacter_SO>& character) {
    return character && IsThere(character->aiPrefabRef);
}

Ref<AssetLoad> DriverCharacterLoader::Load(const Ref<DriverCharacter_SO>& character, bool ai) {
    // The same character and kind share one load, even while it is still running. The kind is part
    // of the key because the two prefabs have separate addresses. A released handle is passed over
    // and a new load is added.
    for (const CharacterSlot& slot : characterSlots)
        if (slot.Character == character && slot.AI == ai && slot.Handle->GetStatus() != AssetLoad::Status::Released)
            return slot.Handle;
    // The character must not be null here.
    const std::string& address = ai ? character->aiPrefabRef : character->playerPrefabRef;
    characterSlots.push_back({character, ai, AddressedLoadWrapper::LoadAssetAsync<SceneObject>(address)});
    return characterSlots.back().Handle;
}

void DriverCharacterLoader::ReleaseAll() {
    // Whoever still holds a handle can see from its status that it was released, as the AI
    // driver's routine does after its wait.
    for (const CharacterSlot& slot : characterSlots) slot.Handle->Release();
    characterSlots.clear();
}
