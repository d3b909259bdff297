// A driver's picture in its frame.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Sprite;
class SpriteUIAddressedAtlas;
class UserProfileAvatar;
class UserProfileAvatarFrame;
class UserProfileAvatarPartBase;

class UserProfileAvatarUI : public ElementBase {
public:
    Ref<SpriteUIAddressedAtlas> avatarSpriteUI;
    Ref<SpriteUIAddressedAtlas> frameSpriteUI;  // may be empty, as may the badge
    Ref<SceneObject> vipImage;                  // only the player's own picture can have it

    void InitAsLocalPlayer(const Ref<Sprite>& avatarOverride = {});
    virtual void Init(const Ref<UserProfileAvatar>& avatar, const Ref<UserProfileAvatarFrame>& frame);
    virtual void Init(const Ref<UserProfileAvatarPartBase>& part);

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void UpdateVIPImage();

    bool isMe = false;
};

// The player's own, whichever he has chosen.
class LocalPlayerAvatarUI : public UserProfileAvatarUI {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Refresh() { InitAsLocalPlayer(); }
    Subscriptions subscriptions{this};
};
