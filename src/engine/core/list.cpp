#include "engine/core/list.h"

void ThrowOutOfRange(size_t index, size_t size) {
    throw std::out_of_range("index " + std::to_string(static_cast<ptrdiff_t>(index)) + " in a list of " + std::to_string(size));
}
