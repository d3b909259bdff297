/*
 * Shows a driver's picture, its frame and a VIP badge. The two-part Init and InitAsLocalPlayer
 * both pass through the Init for a single part, which picks the sprite by the part's type, and
 * then work out the badge. Disabling releases both addressed sprites, and the base class does not
 * ask for them again on enable; LocalPlayerAvatarUI does.
 */
#include "ui/account/user_profile_avatar_ui.h"

#include "cars/catalogue/profile_avatars.h"
#include "engine/ui/sprite.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"

DESCRIBE(UserProfileAvatarUI) {
    FIELD(avatarSpriteUI);
    FIELD(frameSpriteUI).MayBeEmpty();
    FIELD(vipImage).MayBeEmpty();
}
DESCRIBE(LocalPlayerAvatarUI) {}

void UserProfileAvatarUI::InitAsLocalPlayer(const Ref<Sprite>& avatarOverride) {
    // An override replaces the avatar alone; the frame is still the active one.
    if (avatarOverride) avatarSpriteUI->Init(avatarOverride);
    else Init(AllUserProfileAvatars_SO::Instance()->Active());
    Init(AllUserProfileAvatarFrames_SO::Instance()->Active());
    // Set before the badge is updated, which reads it.
    isMe = true;
    UpdateVIPImage();
}

void UserProfileAvatarUI::Init(const Ref<UserProfileAvatar>& avatar, const Ref<UserProfileAvatarFrame>& frame) {
    Init(avatar);
    Init(frame);
    isMe = false;
    UpdateVIPImage();
}

void UserProfileAvatarUI::Init(const Ref<UserProfileAvatarPartBase>& part) {
    // A part of neither type leaves both pictures as they are.
    if (const auto avatar = part.As<UserProfileAvatar>()) avatarSpriteUI->Init(avatar->avatarAssetReference);
    if (const auto frame = part.As<UserProfileAvatarFrame>(); frame && frameSpriteUI)
        frameSpriteUI->Init(frame->avatarFrameAssetReference);
}

void UserProfileAvatarUI::UpdateVIPImage() {
    // VIP state is read here and not listened to, so a change shows at the next Init or enable.
    if (vipImage) vipImage->SetActive(isMe && GlobalVariablesHolder_SO::Instance()->IsVipActive());
}

void UserProfileAvatarUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    UpdateVIPImage();
}

void UserProfileAvatarUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    avatarSpriteUI->ReleaseAddressed();
    if (frameSpriteUI) frameSpriteUI->ReleaseAddressed();
}

void LocalPlayerAvatarUI::OnEnableInit() {
    UserProfileAvatarUI::OnEnableInit();
    // Needed on each enable, because the last disable released the pictures.
    Refresh();
    subscriptions.Add(Quenbrel::UI::EventManager::OnAvatarChanged, Bind<&LocalPlayerAvatarUI::Refresh>(this));
}

void LocalPlayerAvatarUI::OnDisableInit() {
    UserProfileAvatarUI::OnDisableInit();
    subscriptions.Clear();
}
