#pragma once

#include "engine/objects/scene_object.h"

// The objects that are in memory without standing in a scene.
class Templates {
public:
    template <class T>
    static List<Ref<T>> FindAll() {
        List<Ref<T>> all;
        for (Component* found : FindComponents([](Component& one) { return dynamic_cast<T*>(&one) != nullptr; }))
            all.push_back(dynamic_cast<T*>(found));
        return all;
    }

private:
    static std::vector<Component*> FindComponents(bool (*isWanted)(Component&));  // the oldest first
};
