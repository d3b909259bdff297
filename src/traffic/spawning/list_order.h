#pragma once

#include "engine/core/list.h"
#include "engine/math/random.h"

template <class T>
void Shuffle(List<T>& items) {
    for (int i = 0; i < items.Count(); ++i) std::swap(items[i], items[Random::Range(i, items.Count())]);
}

// Sorts a short list by a key, lowest first. Equal ones keep their order, and nothing is allocated.
template <class T, class Key>
void SortInPlace(List<T>& items, Key key) {
    for (auto next = items.begin(); next != items.end(); ++next)
        std::rotate(std::ranges::upper_bound(items.begin(), next, std::invoke(key, *next), {}, key), next, next + 1);
}
