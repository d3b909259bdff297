// Pictures of the player's profile, and the frames around them.
#pragma once

#include "cars/catalogue/dynamic_item_price.h"
#include "foundation/holders/buyable.h"

class DriverCharacter_SO;

enum class AvatarCategories { Animal, Fantastic, Mask, Misc, Racing, Robot, Sorcerer, Boss, Legacy };

// What avatars and frames have in common: lock state, price and place in a list. Each derived
// class keeps its own sprite address and hands it out through Picture.
class UserProfileAvatarPartBase : public Buyable {
public:
    AvatarDynamicItemPrice dynamicItemPrice;
    ::LockStatus LockStatus = ::LockStatus::Locked;
    std::string itemName;
    Rarity rarity = Rarity::Common;
    AvatarCategories category = AvatarCategories::Animal;

    // Worked out anew at each call from the rule and the rarity; null means that the part is not
    // for sale.
    Ref<Currency> Price() const override { return dynamicItemPrice.GetCurrency(rarity); }
    // An unlocked part, even the one everybody owns, is not in its default state.
    bool IsDefault() const override { return LockStatus == ::LockStatus::Locked; }
    void SetToDefaultValues() override { LockStatus = ::LockStatus::Locked; }

    bool IsListable() const;
    int ListRank() const;  // higher ones come first: what is owned, then what is for sale from the rarest down
    virtual const std::string& Picture() const = 0;  // address of a sprite
};

class UserProfileAvatar : public UserProfileAvatarPartBase {
public:
    std::string avatarAssetReference;
    Ref<DriverCharacter_SO> driverCharacter;  // who sits in the player's car; none: the default driver

    const std::string& Picture() const override { return avatarAssetReference; }
};

class UserProfileAvatarFrame : public UserProfileAvatarPartBase {
public:
    std::string avatarFrameAssetReference;

    const std::string& Picture() const override { return avatarFrameAssetReference; }
};

// The part "0" is everybody's from the beginning.
template <class Part>
class AllUserProfileAvatarParts_Base_SO : public SaveableDatabaseRootOnly<Part> {
public:
    std::string defaultItemId = "0";
    std::string activeId;

    Ref<Part> Active() const { return this->FindItemById(activeId); }
    // The part must not be null; its lock state is not looked at here.
    void SetActive(const Ref<Part>& part) { activeId = part->id; }
    // An empty id, with nothing chosen yet, counts as the default too.
    bool IsDefaultActive() const { return activeId.empty() || activeId == "0"; }
    // Null is still possible, when the database has no part "0" either.
    Ref<Part> GetItemByIdOrDefault(std::string_view id) const {
        const Ref<Part> part = this->FindItemById(id);
        return part ? part : this->FindItemById("0");
    }
    List<Ref<Part>> GetListableParts() const {
        // A copy, so that filtering and sorting leave the database's own order alone.
        List<Ref<Part>> parts = this->items;
        std::erase_if(parts, [](const Ref<Part>& part) { return !part->IsListable(); });
        // Stable, so parts of equal rank keep the database's order, as all owned ones do at 1000.
        std::stable_sort(parts.begin(), parts.end(), [](const auto& a, const auto& b) { return a->ListRank() > b->ListRank(); });
        return parts;
    }
    // The base class resets first, so that it cannot undo the unlocking below. activeId must be
    // set before Active() is asked, which looks the part up by it.
    void SetToDefaultValues() override {
        SaveableDatabaseRootOnly<Part>::SetToDefaultValues();
        activeId = "0";
        if (const Ref<Part> first = Active()) first->LockStatus = LockStatus::Unlocked;
    }
};

class AllUserProfileAvatars_SO : public AllUserProfileAvatarParts_Base_SO<UserProfileAvatar> {
public:
    static const Ref<AllUserProfileAvatars_SO>& Instance();
};
class AllUserProfileAvatarFrames_SO : public AllUserProfileAvatarParts_Base_SO<UserProfileAvatarFrame> {
public:
    static const Ref<AllUserProfileAvatarFrames_SO>& Instance();
};
