#pragma once

#include "engine/core/ordered_map.h"
#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class Picture;
class Sprite;

// Shows the player's avatar from sprites of its own, so without waiting for a load, and follows when he chooses another.
class PlayerAvatarAtlasImage : public Component {
public:
    Ref<Picture> image;  // empty: that of its own object
    Ref<Sprite> defaultSprite;
    OrderedMap<std::string, Ref<Sprite>> entries;  // by the avatar's id

    void OnEnable();
    void OnDisable();
    void Refresh();

private:
    Subscriptions subscriptions{this};
};
