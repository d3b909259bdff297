#pragma once

#include "engine/events/event.h"

class Sprite;

// A picture from the web, downloaded when it is first wanted.
class AssetReferenceUrlSprite : public Object {
public:
    std::string Url;
    // Calls back with it; at once when it is there, and never when it cannot be had. The next load tries again.
    void Load(Handler<Ref<Sprite>> loaded);

private:
    Ref<Sprite> sprite;
};

// A picture in one of three ways. Empty: none.
struct SpriteProvider {
    std::string address;  // of a sprite in the content
    Ref<Sprite> sprite;
    Ref<AssetReferenceUrlSprite> url;
    bool IsEmpty() const { return address.empty() && !sprite && !url; }
};
