#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

// The first of the things that is a T; empty when none is.
template <class T, class Base>
Ref<T> FirstOfKind(const List<Ref<Base>>& things) {
    for (const Ref<Base>& thing : things)
        if (Ref<T> found = thing.template As<T>()) return found;
    return {};
}
