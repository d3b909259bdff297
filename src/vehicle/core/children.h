#pragma once

#include "engine/objects/scene_object.h"

// The first T on a direct child, in their order and inactive ones included. Empty when none has one.
class Torvex_TryGetComponentInChildren {
public:
    template <class T>
    static Ref<T> Get(const Transform& parent) {
        for (const Transform* child : parent.Children())
            if (Ref<T> found = child->object->Get<T>()) return found;
        return {};
    }
};
