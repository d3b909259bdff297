// What GetAllInChildren finds, without a list: for what runs while a race does.
#pragma once

#include "engine/objects/scene_object.h"

// Calls `use` with each T on the object or below it, in the order of the hierarchy, which it must leave as it is.
template <class T, class Use>
void ForEachBelow(const SceneObject& object, const Use& use, bool inactiveToo = false) {
    if (!inactiveToo && !object.IsActive()) return;
    for (Component* component : object.Components())
        if (T* found = ComponentAs<T>(component)) use(*found);
    for (const Transform* child : object.transform->Children()) ForEachBelow<T>(*child->object, use, inactiveToo);
}
