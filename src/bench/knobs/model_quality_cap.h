#pragma once

#include "engine/core.h"

class LodGroup;

// Shows models in a coarser level of detail than their size on the screen asks for.
class ModelQualityCap {
public:
    static inline int Cap = 0;  // the finest level that is shown
    [[clang::no_destroy]] static inline std::string LastText;

    static std::string Apply(int cap, const std::function<bool(const LodGroup&)>& exclude = {});
    static void Restore();
    static int LastRealLod(const LodGroup& group);  // that has something to show
};
