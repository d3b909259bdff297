/*
 * Registers the saved fields of avatars and frames, the lock state and the active id, under short
 * keys, and gives access to the collection asset of each kind.
 */
#include "cars/profile_avatars.h"

DESCRIBE(UserProfileAvatarPartBase) { Field("LockStatus", &UserProfileAvatarPartBase::LockStatus).Saved("ls"); }
DESCRIBE(UserProfileAvatar) {}
DESCRIBE(UserProfileAvatarFrame) {}
DESCRIBE(AllUserProfileAvatars_SO) {
    // The shared template holds activeId but has no description here, so both collections register
    // the field themselves.
    Base<SaveableDatabaseRootOnly<UserProfileAvatar>>();
    Field("activeId", &AllUserProfileAvatars_SO::activeId).Saved("ai");
}
DESCRIBE(AllUserProfileAvatarFrames_SO) {
    Base<SaveableDatabaseRootOnly<UserProfileAvatarFrame>>();
    Field("activeId", &AllUserProfileAvatarFrames_SO::activeId).Saved("ai");
}

const Ref<AllUserProfileAvatars_SO>& AllUserProfileAvatars_SO::Instance() {
    return OnlyAsset<AllUserProfileAvatars_SO>("All User Profile Avatars");
}
const Ref<AllUserProfileAvatarFrames_SO>& AllUserProfileAvatarFrames_SO::Instance() {
    return OnlyAsset<AllUserProfileAvatarFrames_SO>("All User Profile Avatar Frames");
}
