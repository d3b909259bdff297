#include "foundation/helpers/remote_image_loader.h"

#include "engine/core/log.h"
#include "engine/network/http.h"
#include "engine/objects/scene.h"
#include "engine/render/texture.h"
#include "engine/storage/encoding.h"
#include "engine/storage/files.h"
#include "engine/text/utf8.h"

DESCRIBE(RemoteImageLoader) {}

namespace {
Ref<Texture> Decode(std::string_view file) {
    std::optional<Image> image = Image::Decode({reinterpret_cast<const uint8_t*>(file.data()), file.size()});
    return image ? New<Texture>(std::move(*image)) : nullptr;
}
}  // namespace

const Ref<RemoteImageLoader>& RemoteImageLoader::Instance() {
    [[clang::no_destroy]] static Ref<RemoteImageLoader> instance;
    if (!instance) {
        Ref<SceneObject> object = SceneObject::Make("RemoteImageLoader");
        Scenes::KeepAcrossScenes(*object);
        instance = object->Add<RemoteImageLoader>();
    }
    return instance;
}

Task<Ref<Texture>> RemoteImageLoader::LoadTexture(std::string url, std::stop_token cancellation) {
    if (cancellation.stop_requested()) throw Cancelled();
    if (Ref<Texture> kept = LoadTextureFromCache(url)) co_return kept;

    Ref<Texture> texture;
    std::string problem;
    try {
        const HttpResponse response = co_await SendHttp({.address = url, .redirects = 5}).response;
        if (response.status != 200) problem = "HTTP status " + std::to_string(response.status);
        else if (!(texture = Decode(response.body))) problem = "it is no picture";
        else SaveTextureToCache(url, response.body);
    } catch (const std::exception& error) {
        problem = error.what();
    }
    if (!problem.empty()) LogError("Failed to load texture from URL: " + url + ". Error: " + problem);
    else if (cancellation.stop_requested()) throw Cancelled();
    co_return texture;
}

Ref<Texture> RemoteImageLoader::LoadTextureFromCache(const std::string& url) {
    const std::optional<std::string> file = Files::Read(GetCacheFilePath(url));
    return file ? Decode(*file) : nullptr;
}

void RemoteImageLoader::SaveTextureToCache(const std::string& url, std::string_view file) {
    Files::Write(GetCacheFilePath(url), file);
}

std::string RemoteImageLoader::GetCacheFilePath(const std::string& url) {
    return Files::TemporaryFolder() + "/TextureCache/" + CreateMD5(url);
}

std::string RemoteImageLoader::CreateMD5(std::string_view text) {
    std::string ascii;
    for (char32_t letter : ToCharacters(text)) ascii += letter < 128 ? static_cast<char>(letter) : '?';
    return ToUpper(ToHex(Md5(ascii)));
}
