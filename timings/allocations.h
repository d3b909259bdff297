#pragma once

#include <cstdint>

uint64_t Allocations();  // by this thread so far, with new
