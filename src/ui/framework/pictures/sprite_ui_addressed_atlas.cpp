/*
 * Brings a sprite from an address, a download, a texture or directly into one picture. All ways
 * end in SetImage, and a new sprite or address first goes through ReleaseAddressed, which empties
 * the picture, lets the load go and raises a counter that outdates pending downloads.
 */
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"

#include "engine/render/texture.h"
#include "engine/ui/picture.h"
#include "foundation/helpers/sprite_provider.h"

DESCRIBE(SpriteUIAddressedAtlas) {
    FIELD(image).MayBeEmpty();
    FIELD(useNativeSize);
    FIELD(preserveAspect);
}
DESCRIBE(SpriteUIAddressedAtlasAddressedSetter) {
    FIELD(spriteRef);
    FIELD(spriteUIAddressedAtlas);
}

const Ref<Picture>& SpriteUIAddressedAtlas::Image() {
    if (!image) image = Get<Picture>();
    return image;
}

void SpriteUIAddressedAtlas::Init(const std::string& address) {
    ReleaseAddressed();
    // An unknown address ends here, with the picture already switched off by the release.
    if (!address.empty() && Assets::Exists(address)) helper = {address, Bind<&SpriteUIAddressedAtlas::OnLoaded>(this)};
}

void SpriteUIAddressedAtlas::Init(const SpriteProvider& provider) {
    // A url wins over an address, and an address over a ready sprite. During the download the
    // former picture stays, since only the Init in the callback releases it.
    if (provider.url)
        provider.url->Load([self = Ref<SpriteUIAddressedAtlas>(this), asked = ++releases](Ref<Sprite> sprite) {
            // If this request got number 5 and another Init has raised the counter to 6, the late
            // sprite is dropped.
            if (self && self->releases == asked) self->Init(sprite);
        });
    else if (!provider.address.empty()) Init(provider.address);
    else if (provider.sprite) Init(provider.sprite);
}

void SpriteUIAddressedAtlas::Init(const Ref<Sprite>& sprite) {
    ReleaseAddressed();
    SetImage(sprite);
}

void SpriteUIAddressedAtlas::Init(const Ref<Texture>& texture) { Init(texture ? New<Sprite>(texture) : nullptr); }

void SpriteUIAddressedAtlas::OnLoaded(AssetLoad& load) { SetImage(load.Result<Sprite>()); }

void SpriteUIAddressedAtlas::SetImage(const Ref<Sprite>& sprite) {
    if (!sprite) return;  // the picture would be a plain rectangle
    // Image() fills the field if it was empty, so the lines below can use it directly.
    Image()->SetEnabled(true);
    image->SetSprite(sprite);
    if (useNativeSize) image->TakeSpriteSize();
    if (preserveAspect) image->SetKeepsAspect(true);
    SpriteAssigned(sprite);
}

void SpriteUIAddressedAtlas::ReleaseAddressed() {
    ++releases;
    // The picture lets go of the sprite before the load that it came from is released.
    Image()->SetSprite(nullptr);
    image->SetEnabled(false);
    helper.ReleaseInstance();
}

void SpriteUIAddressedAtlasAddressedSetter::OnEnableInit() {
    ElementBase::OnEnableInit();
    spriteUIAddressedAtlas->Init(spriteRef);
}

void SpriteUIAddressedAtlasAddressedSetter::OnDisableInit() {
    ElementBase::OnDisableInit();
    spriteUIAddressedAtlas->ReleaseAddressed();
}
