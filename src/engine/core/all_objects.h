#pragma once

#include "engine/core/object.h"

// Everything that references keep: assets, textures, meshes, plain things; not the objects of scenes. `use` may neither make nor
// end any.
void ForEachCounted(const std::function<void(Object&)>& use);
