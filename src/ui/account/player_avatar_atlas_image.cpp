/*
 * Puts the sprite of the active avatar into a picture when the component is enabled, and again
 * whenever OnAvatarChanged is raised until it is disabled.
 */
#include "ui/account/player_avatar_atlas_image.h"

#include "cars/catalogue/profile_avatars.h"
#include "engine/ui/picture.h"
#include "engine/ui/sprite.h"
#include "ui/framework/core/ui_events.h"

DESCRIBE(PlayerAvatarAtlasImage) {
    FIELD(image).MayBeEmpty();
    FIELD(defaultSprite);
    FIELD(entries);
}

void PlayerAvatarAtlasImage::OnEnable() {
    subscriptions.Add(Quenbrel::UI::EventManager::OnAvatarChanged, Bind<&PlayerAvatarAtlasImage::Refresh>(this));
    // Changes made while it was disabled raised no call here, so it catches up now.
    Refresh();
}

void PlayerAvatarAtlasImage::OnDisable() { subscriptions.Clear(); }

void PlayerAvatarAtlasImage::Refresh() {
    if (!image) image = Get<Picture>();
    // An id without an entry gets defaultSprite.
    const Ref<Sprite>* own = entries.Find(AllUserProfileAvatars_SO::Instance()->activeId);
    image->SetSprite(own ? *own : defaultSprite);
}
