// A driver's picture in its frame.
class UserProfileAvatarUI : public ElementBase {
public:
    Ref<SpriteUIAddressedAtlas> avatarSpriteUI;
    Ref<SpriteUIAddressedAtlas> frameSpriteUI;
    Ref<Graphic> vipImage;  // is seen only on the player's own

    void InitAsLocalPlayer(const Ref<Sprite>& avatarOverride = {});
    virtual void Init(const Ref<UserProfileAvatar>& avatar, const Ref<UserProfileAvatarFrame>& frame);
    virtual void Init(const Ref<UserProfileAvatarPartBase>& part);

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void UpdateVIPImage();
    bool isMe = false;
};
