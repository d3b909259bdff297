/*
 * Describes avatars, frames and their databases, and decides which parts a list shows and in which
 * order. The lock state of a part and the active id of a database have save keys.
 */
#include "cars/catalogue/profile_avatars.h"

#include "cars/catalogue/driver_characters.h"
#include "foundation/currency/currency.h"

DESCRIBE_ENUM(AvatarCategories, Animal, Fantastic, Mask, Misc, Racing, Robot, Sorcerer, Boss, Legacy);
DESCRIBE(UserProfileAvatarPartBase) {
    FIELD(dynamicItemPrice);
    FIELD(LockStatus).Saved("ls");
    FIELD(itemName);
    FIELD(rarity);
    FIELD(category);
}
DESCRIBE(UserProfileAvatar) {
    FIELD(avatarAssetReference);
    FIELD(driverCharacter).MayBeEmpty();
}
DESCRIBE(UserProfileAvatarFrame) { FIELD(avatarFrameAssetReference); }
DESCRIBE(AllUserProfileAvatars_SO) {
    Base<SaveableDatabaseRootOnly<UserProfileAvatar>>();
    FIELD(defaultItemId);
    FIELD(activeId).Saved("ai");
}
DESCRIBE(AllUserProfileAvatarFrames_SO) {
    Base<SaveableDatabaseRootOnly<UserProfileAvatarFrame>>();
    FIELD(defaultItemId);
    FIELD(activeId).Saved("ai");
}

// A locked part without a price still shows if it has a name; with neither it is hidden.
bool UserProfileAvatarPartBase::IsListable() const {
    return LockStatus == ::LockStatus::Unlocked || Price() || !itemName.empty();
}

// Rarity outweighs currency as long as currency categories stay below 16: rarity 2 with category 1
// gives 16 * 3 + 1 = 49. The 1 added to the rarity lifts a priced part of rarity 0 to 16, above
// unpriced ones at 0.
int UserProfileAvatarPartBase::ListRank() const {
    constexpr int kOwned = 1000, kPerRarity = 16;
    if (LockStatus == ::LockStatus::Unlocked) return kOwned;
    const Ref<Currency> price = Price();
    return price ? kPerRarity * (static_cast<int>(rarity) + 1) + static_cast<int>(price->CurrencyCategory()) : 0;
}

const Ref<AllUserProfileAvatars_SO>& AllUserProfileAvatars_SO::Instance() {
    return OnlyAsset<AllUserProfileAvatars_SO>("All User Profile Avatars");
}
const Ref<AllUserProfileAvatarFrames_SO>& AllUserProfileAvatarFrames_SO::Instance() {
    return OnlyAsset<AllUserProfileAvatarFrames_SO>("All User Profile Avatar Frames");
}
