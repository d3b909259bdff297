#pragma once

#include "engine/standard.h"

// Always the same numbers for the same seed, and none taken from the game's own chance.
class SeededChance {
public:
    explicit SeededChance(int seed) : state(static_cast<uint32_t>(seed) * 2654435761u + 12345u) {}

    float Between(float low, float high) {
        state = state * 1664525u + 1013904223u;
        return low + (high - low) * static_cast<float>(state >> 8) / 16777216.f;
    }
    template <class Items>
    const auto& OneOf(const Items& items) {
        return items[std::min(static_cast<size_t>(Between(0, static_cast<float>(items.size()))), items.size() - 1)];
    }

private:
    uint32_t state;
};
