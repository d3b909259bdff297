#pragma once

#include "engine/core/type_name.h"
#include "foundation/save/saveable.h"

// The one asset of that name, without which the caller cannot go on: throws while it is missing.
template <class T>
const Ref<T>& RequiredAsset(std::string_view name) {
    const Ref<T>& asset = OnlyAsset<T>(name);
    if (!asset) throw std::logic_error(Format("[{0}] Resources/{1} bulunamadı.", TypeName(typeid(T)), name));
    return asset;
}
