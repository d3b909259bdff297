#include "foundation/helpers/sprite_provider.h"

#include "engine/core/log.h"
#include "engine/network/http.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"

DESCRIBE(AssetReferenceUrlSprite) { FIELD(Url); }
DESCRIBE(SpriteProvider) {
    FIELD(address);
    FIELD(sprite).MayBeEmpty();
    FIELD(url).MayBeEmpty();
}

void AssetReferenceUrlSprite::Load(Handler<Ref<Sprite>> loaded) {
    if (sprite) return loaded(sprite);
    SendHttp({.address = Url, .redirects = 5})
        .response.Then([self = Ref<AssetReferenceUrlSprite>(this), loaded](const Task<HttpResponse>& task) {
            if (task.HasFailed() || task.Result().status != 200) return LogWarning("The picture " + self->Url + " cannot be had");
            const std::string& body = task.Result().body;
            std::optional<Image> image = Image::Decode({reinterpret_cast<const uint8_t*>(body.data()), body.size()});
            if (!image) return LogWarning(self->Url + " is no picture");
            self->sprite = New<Sprite>(New<Texture>(std::move(*image)));
            loaded(self->sprite);
        });
}
