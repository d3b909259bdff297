// What the benchmark's races are put together from.
#pragma once

#include "engine/core.h"
#include "engine/text/words.h"

class AICarHolder;
class CarDatabase_SO;

// The first whose name holds the text, in any case; empty when there is none.
template <class T>
Ref<T> FindNamed(const List<Ref<T>>& all, std::string_view text) {
    for (const Ref<T>& asset : all)
        if (asset && ContainsIgnoringCase(asset->name, text)) return asset;
    return {};
}

// Without the upgrades and the looks that the player may have given it: no measurement shall depend on his progress.
Ref<CarDatabase_SO> StockCopyOf(const CarDatabase_SO& car);
List<Ref<AICarHolder>> CopiesOf(const List<Ref<AICarHolder>>& holders);  // with cars of their own, for one race
