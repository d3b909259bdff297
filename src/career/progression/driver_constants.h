#pragma once

#include "engine/assets/asset.h"

class Race_SO_Base;
class UserProfileAvatar;
class UserProfileAvatarFrame;

struct DriverConstantData {
    std::string driverName;
    Ref<::UserProfileAvatar> UserProfileAvatar;
    Ref<::UserProfileAvatarFrame> UserProfileAvatarFrame;
};

// Names and faces for the rivals whom nobody has named.
class DriverConstants_SO : public DataAsset {
public:
    List<DriverConstantData> list;

    // The same each time; in repeated series until a race has been driven. It leaves the generator of chance seeded.
    DriverConstantData GetRandomDriverNameWithSeed(const Ref<Race_SO_Base>& race, int driverIndex) const;
};
