#pragma once

#include "engine/assets/asset.h"

// The one asset of a kind, by its name. While there is none, each call looks again.
template <class T>
const Ref<T>& AssetInstance(std::string_view name) {
    static auto& found = *new Ref<T>;
    if (!found) found = Assets::Load<T>(name);
    return found;
}
