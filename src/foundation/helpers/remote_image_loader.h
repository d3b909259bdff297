#pragma once

#include <stop_token>

#include "engine/objects/component.h"
#include "engine/routines/task.h"

class Texture;

// Pictures from the web. Each is downloaded once, and comes from its file from then on, whatever the server holds later.
//
//     Ref<Texture> picture = co_await RemoteImageLoader::Instance()->LoadTexture(address, stop.get_token());
class RemoteImageLoader : public Component {
public:
    class Cancelled : public std::runtime_error {
    public:
        Cancelled() : std::runtime_error("nobody wants the picture any more") {}
    };

    static const Ref<RemoteImageLoader>& Instance();

    // Empty, and an error in the log, when it cannot be had. Fails with Cancelled when that was asked for.
    Task<Ref<Texture>> LoadTexture(std::string url, std::stop_token cancellation = {});
    static Ref<Texture> LoadTextureFromCache(const std::string& url);  // empty when it is not there, or no picture
    static void SaveTextureToCache(const std::string& url, std::string_view file);
    static std::string GetCacheFilePath(const std::string& url);
    static std::string CreateMD5(std::string_view text);  // of its letters in ASCII, as 32 hexadecimal digits
};
