#pragma once

#include "engine/render/texture.h"

// All that are in memory, whether anything is drawn with them or not.
const std::unordered_set<Texture*>& LoadedTextures();
