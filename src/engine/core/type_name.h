#pragma once

#include "engine/standard.h"

// The name of a type as the source writes it.
std::string TypeName(const std::type_info& type);
