// Pictures of the player's profile, and the frames around them.
#pragma once

#include "foundation/save/saveable.h"
#include "foundation/types/cars.h"

class UserProfileAvatarPartBase : public SaveableDataAsset {
public:
    ::LockStatus LockStatus = ::LockStatus::Locked;
    // Judged by the lock alone, so an unlocked part counts as changed. That includes the part "0"
    // after a reset of the collection, which unlocks it.
    bool IsDefault() const override { return LockStatus == ::LockStatus::Locked; }
    void SetToDefaultValues() override { LockStatus = ::LockStatus::Locked; }
};
class UserProfileAvatar : public UserProfileAvatarPartBase {};
class UserProfileAvatarFrame : public UserProfileAvatarPartBase {};

template <class Part>
class AllUserProfileAvatarParts_Base_SO : public SaveableDatabaseRootOnly<Part> {
public:
    std::string activeId;
    // The part "0" is everybody's from the beginning.
    void SetToDefaultValues() override {
        // Goes first, so that whatever the base resets can't undo the steps below, which choose
        // the part "0" and unlock it.
        SaveableDatabaseRootOnly<Part>::SetToDefaultValues();
        activeId = "0";
        // Without a part "0" nothing is unlocked here, though activeId still names it.
        if (const Ref<Part> first = this->FindItemById(activeId)) first->LockStatus = LockStatus::Unlocked;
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
