#pragma once

#include "engine/standard.h"

// 32-bit FNV-1a over the text's UTF-16 units: for choices that must come out the same on every device.
uint32_t StableHash(std::string_view text);
