// Fills an avatar picture and an optional frame, either from the local player's active choice or
// from given parts. Init for a part marks the avatar as someone else's, so InitAsLocalPlayer sets
// isMe only after it and then updates the VIP mark again.
DESCRIBE(UserProfileAvatarUI) {
    FIELD(avatarSpriteUI);
    FIELD(frameSpriteUI).MayBeEmpty();
    FIELD(vipImage).MayBeEmpty();
}

void UserProfileAvatarUI::InitAsLocalPlayer(const Ref<Sprite>& avatarOverride) {
    Init(AllUserProfileAvatars_SO::Instance()->Active(), AllUserProfileAvatarFrames_SO::Instance()->Active());
    if (avatarOverride) avatarSpriteUI->Init(avatarOverride);
    isMe = true;
    UpdateVIPImage();
}

void UserProfileAvatarUI::Init(const Ref<UserProfileAvatar>& avatar, const Ref<UserProfileAvatarFrame>& frame) {
    Init(avatar);
    Init(frame);
}

void UserProfileAvatarUI::Init(const Ref<UserProfileAvatarPartBase>& part) {
    // Only the picture that matches the kind of part changes; an empty part changes neither.
    if (const auto avatar = part.As<UserProfileAvatar>()) avatarSpriteUI->Init(avatar->avatarAssetReference);
    if (const auto frame = part.As<UserProfileAvatarFrame>(); frame && frameSpriteUI) frameSpriteUI->Init(frame->avatarFrameAssetReference);
    isMe = false;
    UpdateVIPImage();
}

void UserProfileAvatarUI::UpdateVIPImage() {
    if (vipImage) vipImage->object->SetActive(isMe && GlobalVariablesHolder_SO::Instance()->IsVipActive());
}

void UserProfileAvatarUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    // VIP may have begun or ended while this was disabled.
    UpdateVIPImage();
}

void UserProfileAvatarUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    // Enabling does not load these again: the owner has to call Init once more.
    avatarSpriteUI->ReleaseAddressed();
    if (frameSpriteUI) frameSpriteUI->ReleaseAddressed();
}
