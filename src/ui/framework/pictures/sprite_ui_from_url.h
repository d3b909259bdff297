#pragma once

#include <stop_token>

#include "engine/core.h"

class Picture;

// A picture from the web. Where it cannot be had, there is none.
class SpriteUIFromURL : public Component {
public:
    Ref<Picture> image;

    void Init(const std::string& url);
    void Release();

    void OnDestroy() { cancellationTokenSource.request_stop(); }

private:
    Task<> Load(std::string url, std::stop_token cancellation);

    std::stop_source cancellationTokenSource;
};
