/*
 * Shows an image from the web once it has arrived. Each Init stops the former load and hides the
 * picture.
 */
#include "ui/framework/pictures/sprite_ui_from_url.h"

#include "engine/render/texture.h"
#include "engine/ui/picture.h"
#include "foundation/helpers/remote_image_loader.h"

DESCRIBE(SpriteUIFromURL) { FIELD(image); }

void SpriteUIFromURL::Init(const std::string& url) {
    Release();
    // A stopped source cannot be used again. The older Load keeps its own token and still sees the
    // stop.
    cancellationTokenSource = {};
    Load(url, cancellationTokenSource.get_token());
}

void SpriteUIFromURL::Release() {
    cancellationTokenSource.request_stop();
    image->SetSprite(nullptr);
    image->SetShown(false);
}

Task<> SpriteUIFromURL::Load(std::string url, std::stop_token cancellation) {
    try {
        const Ref<Texture> loadedTexture = co_await RemoteImageLoader::Instance()->LoadTexture(url, cancellation);
        // The stop may come just as the texture is ready, and an outdated one must not replace the
        // newer.
        if (!loadedTexture || cancellation.stop_requested()) co_return;
        loadedTexture->SetWrap(Wrap::Clamp);
        image->SetTexture(loadedTexture);
        image->SetShown(true);
    } catch (const RemoteImageLoader::Cancelled&) {
        // Another picture has taken its place.
    }
}
