// The people in the other cars.
#pragma once

#include "engine/assets/asset.h"

class DriverCharacter_SO;
class UserProfileAvatar;
class UserProfileAvatarFrame;

class Driver_SO : public DataAsset {
public:
    std::string driverName;
    Ref<UserProfileAvatar> userProfileAvatar;
    Ref<UserProfileAvatarFrame> userProfileAvatarFrame;
    Ref<DriverCharacter_SO> character;  // empty: the avatar's

    virtual std::string DriverName() const { return driverName; }
    virtual Ref<DriverCharacter_SO> Character() const;
    virtual bool IdentityFromAvatar() const { return false; }
    void SetData(std::string newName, Ref<UserProfileAvatar> avatar, Ref<UserProfileAvatarFrame> frame);
};

// One who speaks to the player, and whose car keeps its paint. With an avatar he has its name and figure.
class Boss_Driver_SO : public Driver_SO {
public:
    std::string driverNameForTranslationKey;  // empty: his name

    std::string DriverName() const override;
    Ref<DriverCharacter_SO> Character() const override;
    bool IdentityFromAvatar() const override { return static_cast<bool>(userProfileAvatar); }

    std::string GetDriverName() const;                      // as it stands in the keys of his lines
    std::string GetMessage(std::string_view suffix) const;  // empty when he has no such line
    std::string FindMeMessage() const { return GetMessage("FIND_ME"); }
    std::string RaceWinMessage() const { return GetMessage("RACE_WIN"); }
    std::string RaceLoseMessage() const { return GetMessage("RACE_LOSE"); }
};
