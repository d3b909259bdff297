// What the benchmark's races are put together from.
#pragma once

#include "engine/core.h"
#include "engine/text/words.h"

class AICarHolder;

// The first whose name holds the text, in any case; empty when there is none.
template <class T>
Ref<T> FindNamed(const List<Ref<T>>& all, std::string_view text) {
    for (const Ref<T>& asset : all)
        if (asset && ContainsIgnoringCase(asset->name, text)) return asset;
    return {};
}

List<Ref<AICarHolder>> CopiesOf(const List<Ref<AICarHolder>>& holders);  // with cars of their own, for one race
